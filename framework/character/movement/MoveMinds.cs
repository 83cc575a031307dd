namespace Norvane;

/// <summary>
/// Keeps the point that an actor walks to in its place in the world while the actor moves. Steering the actor is up to its heirs.
/// </summary>
public class TarvosPathfindingMoveMind : MonoStateComponent
{
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _moveSpeed = new();
    [Authored, Resolved] DSGetter<MoveInputDataSet> _moveInput = new();
    [Authored] PathfindingCalculatorLite _calculator = new();
    [Authored] Transform _targetPoint;
    Transform? _previousTargetPointParent;

    protected MoveInputDataSet MoveInput => _moveInput.Required;
    protected Transform TargetPoint => _targetPoint;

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

/// <summary>For actors that follow a path. Steering the actor is up to its heirs.</summary>
public class TarvosSplineMoveMind : MonoStateComponent
{
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _moveSpeed = new();
    [Authored, Resolved] DSGetter<MoveInputDataSet> _moveInput = new();

    protected MoveInputDataSet MoveInput => _moveInput.Required;
}
