namespace Blastrix;

/// <summary>While the player is at the base, places those of a cell's roofs that have a hole below them. Blasts destroy them.</summary>
public class DestructibleRoofControlState : ExplosionListenState
{
    [Authored, Resolved] DSGetter<DS_Destructible> _destructible = new();
    [Authored, Resolved] DSGetter<DS_CommandTile> _commandTile = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored, Resolved] DSGetter<DS_TerrainTile> _terrainTile = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored, Resolved] DSGetter<DS_BlastrixGameState> _gameState = DSGetter<DS_BlastrixGameState>.SingleGlobal();
    [Authored] EventField<ResetMapRequestArgs> _onResetMap = new();
    [Authored] int _maxFrameWaitedForDestructibeToBeReady = 10;
    [Authored] int _alphaTestCount = 10;
    [Authored] Roof[] _roofs = [];

    Routine? _decision;

    DestructibleSprite Pixels => _destructible.Required.DSpriteDestructible;

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var roof in _roofs) roof.Collider2D ??= roof.RoofComponent.GetComponent<Collider>();
        var gameState = _gameState.Required;
        OnInBaseChanged(gameState.PlayerInBase);
        gameState.onPlayerInBaseChanged += OnInBaseChanged;
        UntilExit(() => gameState.onPlayerInBaseChanged -= OnInBaseChanged);
        RegisterToEventField(_onResetMap, OnResetMap);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_decision);
        DeactivateRoofs();
    }

    protected override void OnExplosion(EventArgs eventArgs, ExplosionSignalArgs explosion)
    {
        foreach (var roof in _roofs) roof.RoofComponent.CollapseIfReached(explosion);
    }

    /// <summary>Tests all roofs at once.</summary>
    public void TestRoof()
    {
        foreach (var roof in _roofs) StartRoutine(Test(roof));
    }

    void OnInBaseChanged(bool isInBase)
    {
        if (!isInBase) return;
        StopRoutine(_decision);
        _decision = StartRoutine(Decide());
    }

    // The holes below the roofs are gone.
    void OnResetMap(EventArgs args, ResetMapRequestArgs reset) => DeactivateRoofs();

    IEnumerator Decide()
    {
        DeactivateRoofs();
        // A cell without cuts has no pixels, and needs no roof.
        for (var frames = 0; frames < _maxFrameWaitedForDestructibeToBeReady; frames++)
        {
            var wasReady = Pixels.IsReady;
            yield return null;
            if (wasReady) break;
            // Once the run has started, a first cut would be the player's, and the roof would close over the unit.
            if (_gameState.Required.PlayerReleased) yield break;
        }
        if (!Pixels.IsReady) yield break;

        while (_terrainTile.Required.IsBeginRoutineWorking) yield return null;
        for (var isReplaying = true; isReplaying;)
        {
            isReplaying = _commandTile.Required.IsCommandRoutineWorking;
            yield return null;
        }
        yield return null;
        yield return null;
        foreach (var roof in _roofs)
            for (var test = Test(roof); test.MoveNext();) yield return null;
    }

    IEnumerator Test(Roof roof)
    {
        var (left, right) = (roof.LeftPoint.Position.XY(), roof.RightPoint.Position.XY());
        for (var i = 0; i < _alphaTestCount; i++)
        {
            if (Pixels.AlphaAt(Vector2.Lerp(left, right, i / Math.Max(1f, _alphaTestCount - 1))) == 0)
            {
                roof.RoofComponent.Stable();
                yield break;
            }
            yield return null;
        }
    }

    void DeactivateRoofs()
    {
        foreach (var roof in _roofs) roof.RoofComponent.Deactivate();
    }

    public class Roof
    {
        /// <summary>The ends of the line that is checked for holes. Both must be inside the cell.</summary>
        public Transform LeftPoint, RightPoint;
        public TerrainRoof RoofComponent;
        public Collider? Collider2D;
    }
}
