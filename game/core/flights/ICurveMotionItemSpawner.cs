namespace Blastrix;

/// <summary>Flies icons of gained items to their counters.</summary>
public interface ICurveMotionItemSpawner
{
    event Action<CurveMotionSpawnedItemInfo> OnItemReached
    {
        add => Movement.OnItemReached += value;
        remove => Movement.OnItemReached -= value;
    }

    event Action<CurveMotionSpawnedItemInfo> OnItemMovementStarted
    {
        add => Movement.OnItemMovementStarted += value;
        remove => Movement.OnItemMovementStarted -= value;
    }

    protected CurveMotionItemMovement Movement { get; }

    /// <summary>The routine ends when the last icon has landed, or when the service stops.</summary>
    Routine SpawnItem(CurveMotionItemSpawnArgs spawnArgs);
}

/// <summary>One for the whole application, on the current level's canvas.</summary>
public class APS_CurveMotionItemSpawner : ApplicationMonoService<ICurveMotionItemSpawner>, ICurveMotionItemSpawner
{
    [Authored] DSGetter<DS_Canvas> _canvas = DSGetter<DS_Canvas>.SingleGlobal();
    [Authored] CurveMotionSetup _curveMotionSetup;
    readonly CurveMotionItemFlowSpawner _flowSpawner = new();

    protected override ICurveMotionItemSpawner Service => this;
    CurveMotionItemMovement ICurveMotionItemSpawner.Movement => _flowSpawner.CurveMotionItemMovement;

    public override void OnServiceBegin() => _flowSpawner.Configure(_curveMotionSetup);

    public override void OnServiceStop()
    {
        StopAllRoutines();
        _flowSpawner.ClearInstances();
    }

    public Routine SpawnItem(CurveMotionItemSpawnArgs spawnArgs)
    {
        _canvas.TryGetDataSet(null, out var canvas);
        _canvas.Forget(); // the canvas is destroyed with its map
        return StartRoutine(_flowSpawner.SpawnFlowingItemsRoutine(spawnArgs, this, canvas, CurveMotionSpawner.UICamera));
    }
}

/// <summary>On one actor's canvas.</summary>
[Toolkit]
public class ACS_CurveMotionItemSpawner : ActorMonoService<ICurveMotionItemSpawner>, ICurveMotionItemSpawner
{
    [Authored] DSGetter<DS_Canvas> _canvas = new();
    [Authored] CurveMotionSetup _curveMotionSetup;
    readonly CurveMotionItemFlowSpawner _flowSpawner = new();

    protected override ICurveMotionItemSpawner Service => this;
    CurveMotionItemMovement ICurveMotionItemSpawner.Movement => _flowSpawner.CurveMotionItemMovement;

    public override void OnServiceBegin() => _flowSpawner.Configure(_curveMotionSetup);

    public override void OnServiceStop()
    {
        StopAllRoutines();
        _flowSpawner.ClearInstances();
    }

    public Routine SpawnItem(CurveMotionItemSpawnArgs spawnArgs)
    {
        _canvas.TryGetDataSet(Actor, out var canvas);
        return StartRoutine(_flowSpawner.SpawnFlowingItemsRoutine(spawnArgs, this, canvas, CurveMotionSpawner.UICamera));
    }
}
