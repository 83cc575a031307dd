namespace Norvane;

/// <summary>Turns the actor to where the player or its mind looks.</summary>
public class TarvosInputLookDirectionToDesiredLookDirection : MonoStateComponent
{
    [Authored] ConfiguredUpdateField _update = new();
    [Authored, Resolved] DSGetter<MovementDataSet> _movementData = new();
    /// <summary>In degrees per second.</summary>
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _rotationRate = new();
    [Authored, Resolved] DSGetter<MoveInputDataSet> _inputData = new();
    [Authored] bool _immediate;
    /// <summary>If true, the actor only turns while it is told to move.</summary>
    [Authored] bool _doNotRotateMoveInputZero;

    protected override void OnEnter()
    {
        base.OnEnter();
        _update.RegisterUpdate(this, OnUpdate);
        UntilExit(() => _update.UnregisterUpdate(this, OnUpdate));
    }

    void OnUpdate()
    {
        var input = _inputData.Required;
        if (_doNotRotateMoveInputZero && input.MoveInputPercentage == Vector3.Zero) return;
        _movementData.Required.DesiredLookDirection = _immediate
            ? input.LookInputDirection
            : Actor.GetFinalFacingTransform().TurnTowards(input.LookInputDirection, _rotationRate.Required.Current);
    }
}

/// <summary>Lets the actor turn to where it looks only during certain windows of its animation, as while it swings.</summary>
public class TarvosWhileWindowLookInputDirection : MonoStateComponent
{
    [Authored] string _groupID = "";
    [Authored, Resolved] DSGetter<IAnimationMomentHolder> _momentHolder = new();
    /// <summary>In degrees per second.</summary>
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _rotateRate = new();
    [Authored, Resolved] DSGetter<MovementDataSet> _movementData = new();
    [Authored, Resolved] DSGetter<MoveInputDataSet> _inputData = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var group = _momentHolder.Required.GetWindowGroup(_groupID);
        group.whileGroupUpdate += OnGroupUpdate;
        UntilExit(() => group.whileGroupUpdate -= OnGroupUpdate);
    }

    void OnGroupUpdate(MomentWindowGroup group) => _movementData.Required.DesiredLookDirection =
        Actor.GetFinalFacingTransform().TurnTowards(_inputData.Required.LookInputDirection, _rotateRate.Required.Current);
}
