namespace Norvane;

/// <summary>Runs one state while the actor has the airborne tag, and another while it has not.</summary>
public class TarvosLocomotionBranchState : BranchMonoStateComponent
{
    [Authored] GenericKey _airborneTag;
    [Authored] StateField _groundedState = new();
    [Authored] StateField _airborneState = new();

    protected override IActorState InitialState => (Actor.ContainsTag(_airborneTag.ID) ? _airborneState : _groundedState).State;

    protected override void OnInitialize(ISOPool? pool)
    {
        _groundedState.InitializeIfNeedsInitialize(pool);
        _airborneState.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Actor is not ITagOwner owner) return;
        owner.onTagsChanged += OnTagsChanged;
        UntilExit(() => owner.onTagsChanged -= OnTagsChanged);
    }

    void OnTagsChanged(ITagOwner owner, string tag)
    {
        if (tag == _airborneTag.ID) SwitchStateIfNotEntered(InitialState);
    }
}

/// <summary>Chooses between two states by whether the actor stands on walkable ground when it enters.</summary>
public class TarvosIsGroundedBranch : BranchMonoStateComponent
{
    [Authored] StateField _grounded = new();
    [Authored] StateField _airborne = new();
    [Authored, Resolved] DSGetter<MovementDataSet> _movementData = new();

    protected override IActorState InitialState => (_movementData.Required.IsOnWalkableGround ? _grounded : _airborne).State;

    protected override void OnInitialize(ISOPool? pool)
    {
        _grounded.InitializeIfNeedsInitialize(pool);
        _airborne.InitializeIfNeedsInitialize(pool);
    }
}
