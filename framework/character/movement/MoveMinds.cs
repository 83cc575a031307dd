namespace Norvane;

/// <summary>
/// Keeps the point that an actor walks to in its place in the world while the actor moves. It does not steer the actor.
/// </summary>
public class TarvosPathfindingMoveMind : MonoStateComponent
{
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _moveSpeed = new();
    [Authored, Resolved] DSGetter<MoveInputDataSet> _moveInput = new();
    [Authored] PathfindingCalculatorLite _calculator = new();
    [Authored] Transform _targetPoint;
    Transform? _previousTargetPointParent;

    protected override void OnEnter()
    {
        base.OnEnter();
        _previousTargetPointParent = _targetPoint.Parent;
        _targetPoint.SetParent(null);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_targetPoint.IsAlive()) _targetPoint.SetParent(_previousTargetPointParent.OrNull());
    }
}

/// <summary>Reserved for actors that follow a path. It does not steer the actor.</summary>
public class TarvosSplineMoveMind : MonoStateComponent
{
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _moveSpeed = new();
    [Authored, Resolved] DSGetter<MoveInputDataSet> _moveInput = new();
}
