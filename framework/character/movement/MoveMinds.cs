namespace Norvane;

/// <summary>
/// Keeps an actor's destination at its position in the world while the actor moves. Subclasses steer the actor.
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

/// <summary>Base class for actors that follow a path. Subclasses steer the actor.</summary>
public class TarvosSplineMoveMind : MonoStateComponent
{
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _moveSpeed = new();
    [Authored, Resolved] DSGetter<MoveInputDataSet> _moveInput = new();

    protected MoveInputDataSet MoveInput => _moveInput.Required;
}
