namespace Blastrix;

/// <summary>
/// Shows where to find keys: if the player owns a locked box, it places a key in the ground below the unit, once per run, until two have
/// been dug up.
/// </summary>
public class Tutorial_SpawnCardItemBoxKey : Actor
{
    const int KeyCount = 2, FewDefaultBombs = 19;
    const float KeyRadius = 0.5f;
    static readonly Vector2 _belowUnit = new(0, -8);
    static readonly QueryFilter _ground = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);
    static readonly Wait _checkInterval = Wait.Seconds(0.5f);

    [Authored] EventField<int, float> _boxHealthChanged = new();
    [Authored] SceneObject _spawnedBlueprint;
    [Authored] ItemKeyProvider _cardItemBox;
    [Authored] ItemKeyProvider _cardItemBoxTerrainSpawnedKey;
    IActor? _spawnedKeyInstance;
    bool _isBroken;

    static DS_TutorialPersistent Progress => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();

    bool IsKeyDue => BrixGameStateProvider.IsPlayerReleased && _cardItemBox.GetCountInDefaultInventory() > 0
        && BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb?.GetCountInDefaultInventory() <= FewDefaultBombs;

    protected override void OnBegin()
    {
        base.OnBegin();
        _boxHealthChanged.Register(this, OnBoxHealthChanged);
        if (!Lessons.AreSkipped) StartRoutine(MainRoutine());
    }

    protected override void OnStop()
    {
        base.OnStop();
        _boxHealthChanged.Unregister(this, OnBoxHealthChanged);
        StopAllRoutines();
        RemoveKey();
    }

    /// <summary>Returns whether there is rock at the point that every bomb can cut, rather than a cave, a hidden room or a hole.</summary>
    public static bool IsSpawnAllowed(Vector2 point) =>
        GlobalDataSets.TryGetDataSet<DS_MapHollows>()?.IsSoftRock(point) != false
        && Physics.OverlapCircle(point, KeyRadius, _ground) is not null;

    IEnumerator MainRoutine()
    {
        while (Progress.CardItemBoxKeySpawnCount.Value < KeyCount)
        {
            yield return _checkInterval;
            if (BrixGameStateProvider.PlayerInBase) RemoveKey();
            else if (_spawnedKeyInstance is null && IsKeyDue)
                TrySpawn(BRIXPlayerHelper_Blastrix.MovementTransform.Position.XY() + _belowUnit);
        }
        // Wait until the last key has been collected.
        while (_spawnedKeyInstance is not null && !BrixGameStateProvider.PlayerInBase) yield return _checkInterval;
        this.StopIfNot();
    }

    void TrySpawn(Vector2 point)
    {
        if (!IsSpawnAllowed(point)) return;
        var clone = GOPool!.Retrieve(_spawnedBlueprint, point.XYZ(), Quaternion.Identity)!;
        clone.SetActive(true);
        var key = _spawnedKeyInstance = clone.GetComponent<IActor>()!;
        key.UserActor = this;
        key.InitializeIfNot();
        key.GetDataSet<NumericAttributeDataSet>().Current = 1;
        var spawned = key.GetDataSet<DS_TerrainSpawned>();
        (spawned.ID, spawned.ItemKey, spawned.IsBuried) = (0, _cardItemBoxTerrainSpawnedKey, false);
        _isBroken = false;
        key.BeginIfNot();
    }

    void OnBoxHealthChanged(EventArgs args, int id, float newHealth)
    {
        if (newHealth > 0 || _isBroken) return;
        _isBroken = true;
        Progress.CardItemBoxKeySpawnCount.Value++;
        Progress.SaveData(null);
    }

    // A collected key may already be back in the pool and used as another object.
    void RemoveKey()
    {
        var key = _spawnedKeyInstance;
        _spawnedKeyInstance = null;
        if (key.IsAlive() && key.UserActor == this) key.StopIfNot();
    }
}
