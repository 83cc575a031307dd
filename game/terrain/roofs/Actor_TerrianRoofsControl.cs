/*
 * Rebuilds the roofs over the base's holes each time the player arrives there, and passes blasts
 * on to them. OnBegin hides the roofs, registers the two events and then starts from the current
 * base state, since the change event only reports later changes. MainRoutine waits until the
 * terrain tiles at this actor's position have finished their work, then probes the ground under
 * one roof per frame. Leaving the base stops that check but leaves the roofs that are already
 * placed.
 */
namespace Blastrix;

/// <summary>While the player is at the base, shows those of its roofs under which the ground is gone. Blasts destroy them.</summary>
public class Actor_TerrianRoofsControl : StatelessActor
{
    const float TestRadius = 0.5f;
    /// <summary>Saved cuts take this long until the colliders are updated.</summary>
    const int FramesToSettle = 8;

    static readonly QueryFilter _ground = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    [Authored] EventField<ExplosionSignalArgs> _explosionSignal = new();
    [Authored] EventField<ResetMapRequestArgs> _onResetMap = new();
    /// <summary>
    /// The order matters: the right edge of the last roof is not probed in MainRoutine.
    /// </summary>
    [Authored] TerrainRoof[] _terrainRoofs = [];

    protected override void OnBegin()
    {
        base.OnBegin();
        HideRoofs();
        foreach (var roof in _terrainRoofs)
        {
            var pointer = roof.GetComponent<ColliderOwnerPointer>() ?? roof.sceneObject.AddComponent<ColliderOwnerPointer>();
            pointer.SetOwner(this);
        }
        _explosionSignal.Register(this, OnExplosion);
        _onResetMap.Register(this, OnResetMap);
        OnGameStateChanged(BrixGameStateProvider.PlayerInBase);
        BrixGameStateProvider.onPlayerInBaseChanged += OnGameStateChanged;
    }

    protected override void OnStop()
    {
        base.OnStop();
        // Stopped before the roofs are hidden, so that a running MainRoutine cannot show one
        // again.
        StopAllRoutines();
        HideRoofs();
        _explosionSignal.Unregister(this, OnExplosion);
        _onResetMap.Unregister(this, OnResetMap);
        BrixGameStateProvider.onPlayerInBaseChanged -= OnGameStateChanged;
    }

    void OnExplosion(EventArgs args, ExplosionSignalArgs explosion)
    {
        foreach (var roof in _terrainRoofs) roof.CollapseIfReached(explosion);
    }

    // The holes below them are gone.
    void OnResetMap(EventArgs args, ResetMapRequestArgs reset) => HideRoofs();

    void HideRoofs()
    {
        foreach (var roof in _terrainRoofs) roof.sceneObject.SetActive(false);
    }

    void OnGameStateChanged(bool isInBase)
    {
        if (isInBase) StartRoutine(MainRoutine());
        else StopAllRoutines();
    }

    IEnumerator MainRoutine()
    {
        yield return null;
        var tiles = TerrainTilesHelper.GetBelongingTerrainTilesAtPoint(transform.Position.XY());
        yield return null;
        while (tiles.Exists(IsBusy)) yield return null;
        for (var frames = 0; frames < FramesToSettle; frames++) yield return null;

        foreach (var roof in _terrainRoofs)
        {
            var (left, right) = (roof.LeftEdgePointInWorldSpace, roof.RightEdgePointInWorldSpace);
            // A point is open if no ground lies within TestRadius of it. For a roof from x = 0 to
            // x = 4, the probes are at 0, 2 and 4; a single open one is enough.
            if (IsOpen(left) || IsOpen((left + right) / 2) || roof != _terrainRoofs[^1] && IsOpen(right))
            {
                // Hiding the object ran TerrainRoof.Deactivate, which switched off its parts, so
                // activating it is not enough: Stable switches them on again. This also restores a
                // roof that was blasted earlier, if its hole is still there.
                roof.sceneObject.SetActive(true);
                roof.Stable();
            }
            yield return null;
        }
    }

    static bool IsBusy(IActor tile) =>
        tile.GetDataSet<DS_TerrainTile>().IsBeginRoutineWorking || tile.GetDataSet<DS_CommandTile>().IsCommandRoutineWorking;

    static bool IsOpen(Vector2 point) => Physics.OverlapCircle(point, TestRadius, _ground) is null;
}
