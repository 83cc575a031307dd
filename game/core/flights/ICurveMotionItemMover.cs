namespace Blastrix;

/// <summary>Flies an existing UI object to an item's counter.</summary>
public interface ICurveMotionItemMover
{
    /// <summary>The routine ends when the object has landed, or when the service stops.</summary>
    Routine MoveItem(CurveMotionItemMoverArgsPack moverArgsPack);

    Routine MoveItem(CurveMotionItemMoverArgs moverArgs, CurveMotionMovementArgs movementArgs,
        CurveMotionOrientatingArgs orientatingArgs) =>
            MoveItem(new() { MoverArgs = moverArgs, MovementArgs = movementArgs, OrientatingArgs = orientatingArgs });
}

/// <summary>One for the whole application, on the current level's canvas.</summary>
public class APS_CurveMotionItemMover : ApplicationMonoService<ICurveMotionItemMover>, ICurveMotionItemMover
{
    [Authored] DSGetter<DS_Canvas> _canvas = DSGetter<DS_Canvas>.SingleGlobal();
    [Authored] CurveMotionSetup _curveMotionSetup;
    readonly CurveMotionItemMover _itemMover = new();

    protected override ICurveMotionItemMover Service => this;

    public override void OnServiceBegin() => _itemMover.Configure(_curveMotionSetup);
    public override void OnServiceStop() => StopAllRoutines();

    public Routine MoveItem(CurveMotionItemMoverArgsPack moverArgsPack)
    {
        _canvas.TryGetDataSet(null, out var canvas);
        _canvas.Forget(); // the canvas is destroyed with its map
        return StartRoutine(_itemMover.MoveItemRoutine(moverArgsPack, this, canvas, CurveMotionSpawner.UICamera));
    }
}

/// <summary>On one actor's canvas.</summary>
[Toolkit]
public class ACS_CurveMotionItemMover : ActorMonoService<ICurveMotionItemMover>, ICurveMotionItemMover
{
    [Authored] DSGetter<DS_Canvas> _canvas = new();
    [Authored] CurveMotionSetup _curveMotionSetup;
    readonly CurveMotionItemMover _itemMover = new();

    protected override ICurveMotionItemMover Service => this;

    public override void OnServiceBegin() => _itemMover.Configure(_curveMotionSetup);
    public override void OnServiceStop() => StopAllRoutines();

    public Routine MoveItem(CurveMotionItemMoverArgsPack moverArgsPack)
    {
        _canvas.TryGetDataSet(Actor, out var canvas);
        return StartRoutine(_itemMover.MoveItemRoutine(moverArgsPack, this, canvas, CurveMotionSpawner.UICamera));
    }
}
