/*
 * Keeps a dictionary of minimap requests in step with what a repeated box search finds near the
 * user. OnBegin starts one routine that waits, searches, hands the colliders to Request, and then
 * lets RemoveUnseen drop the requests that this pass did not confirm. _seen holds the ore of the
 * current pass, while _requests lasts across passes, so ore that stays in range keeps its entry.
 */
namespace Blastrix;

/// <summary>During a run, adds the ore around its user to the minimap. Checks one collider per frame.</summary>
public class Actor_MinesMinimapRequester : StatelessActor
{
    static readonly QueryFilter ResourceFilter = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Resource);

    [Authored] ItemRepresentationList _mines;
    [Authored] SceneObject _blueprintToRequest;
    [Authored] Vector2 _overlapSize = new(5, 5);
    [Authored] float _overlapOffsetY = 2;
    /// <summary>Seconds between searches. Time at the base does not count.</summary>
    [Authored] float _overlapInterval = 1;

    readonly Dictionary<(ItemKeyProvider Kind, int ID), string> _requests = [];
    readonly HashSet<(ItemKeyProvider Kind, int ID)> _seen = [];
    /// <summary>
    /// Limits a pass to ten colliders. The routine reads it over several frames, so nothing else
    /// may refill it meanwhile.
    /// </summary>
    readonly Collider[] _overlapResults = new Collider[10];
    DS_MiniMapGlobal _miniMapGlobal = null!;
    Transform _overlapPoint = null!;
    Routine? _routine;

    protected override void OnBegin()
    {
        base.OnBegin();
        _miniMapGlobal = DS_MiniMapGlobal.GlobalSingle;
        _overlapPoint = UserActor?.MovementTransform ?? transform;
        this.StartCleanRoutine(OverlapRoutine(), ref _routine);
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopRoutine(_routine);
        // With _seen empty, RemoveUnseen removes every request.
        _seen.Clear();
        RemoveUnseen();
    }

    IEnumerator OverlapRoutine()
    {
        var game = DS_BlastrixGameState.GlobalSingle;
        while (true)
        {
            var waited = 0f;
            // The body runs before the test, so even an interval of zero yields a frame and cannot
            // freeze the game.
            do
            {
                if (game.GameState == BlastrixGameState.Release) waited += Clock.Delta;
                yield return null;
            } while (waited < _overlapInterval);

            _seen.Clear();
            var center = _overlapPoint.Position.XY() + new Vector2(0, _overlapOffsetY);
            var count = Physics.OverlapBox(center, _overlapSize, 0, ResourceFilter, _overlapResults);
            for (var i = 0; i < count; i++)
            {
                Request(_overlapResults[i]);
                yield return null;
            }
            RemoveUnseen();
        }
    }

    void Request(Collider collider)
    {
        // A collider can be destroyed in the frames between the search and this call.
        if (!collider.IsAlive() || !InteractionExtension.TryGetActorFrom(collider, out var mine)) return;
        if (!mine!.TryGetDataSet<DS_TerrainSpawned>(out var spawned) || spawned.ItemKey is not { } kind) return;
        // Ore that is buried or already collected keeps its collider, but is not shown.
        if (!_mines.KeyDictionary.ContainsKey(kind.Key) || !spawned.StableSceneObject.IsActive) return;

        var key = (kind, spawned.ID);
        // Adds to _seen first, so known ore also counts as confirmed and survives RemoveUnseen. A
        // second collider of the same ore stops here.
        if (!_seen.Add(key) || _requests.ContainsKey(key)) return;
        var id = _requests[key] = kind.MinimizedKey + "_" + spawned.ID;
        _miniMapGlobal.AddMiniMapContent<MiniMapContent>(id, _blueprintToRequest, new(mine.MovementTransform.Position.XY(), 1));
    }

    void RemoveUnseen()
    {
        // In modern .NET, Dictionary.Remove does not invalidate a running enumeration, so entries
        // can go during the loop. Adding one would throw.
        foreach (var (key, id) in _requests)
        {
            if (_seen.Contains(key)) continue;
            _miniMapGlobal.RemoveMiniMapContent<MiniMapContent>(id);
            _requests.Remove(key);
        }
    }
}
