namespace Blastrix;

/// <summary>The unit in the guessing game: it waits for the countdown, blasts its way down, and rests when it has no bombs left.</summary>
public class SM_BrixAI_GuessExplosion : MoldedStateMachineComponent
{
    const float AtRest = 1e-10f;

    [Authored] StateField _empty = new(), _goDown = new(), _wait = new();
    [Authored, Resolved] DSGetter<IInventory> _inventory = new();
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physics = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_Blastrix> _blastrix = new();
    [Authored] EventField _onCountDownFinish = new();
    bool _readyToGoDown;

    protected override StateField InitialState => _empty;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_empty, _goDown, () => _readyToGoDown);
        AddCallbackTransition(_goDown, _wait, () => _inventory.Required.GetItemCount(_blastrix.Required.DefaultBomb!) <= 0
            && !_blastrix.Required.ActiveUsableInstance.IsAlive() && _physics.Required.Rigidbody!.Velocity.LengthSquared() < AtRest);
    }

    protected override void OnEnter()
    {
        RegisterToEventField(_onCountDownFinish, OnCountDownFinish);
        Log.Info("Registered");
        base.OnEnter();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _readyToGoDown = false;
        Log.Info("Unregistered");
    }

    void OnCountDownFinish(EventArgs args)
    {
        _readyToGoDown = true;
        Log.Info("True ready2godown");
    }
}

/// <summary>Uses all of the unit's bombs, and pushes it into the hole after each one.</summary>
public class State_BrixAI_GuessExplosion : MonoStateComponent
{
    const float PushSeconds = 0.5f, Push = 10;

    [Authored, Resolved] DSGetter<IInventory> _inventory = new();
    [Authored, Resolved] DSGetter<DS_Blastrix> _blastrixDataset = new();
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSVarGetter<bool> _isAirborne = new();
    [Authored] EventField<FireRequest> _fireEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(DropBombs());
        UntilExit(StopAllRoutines);
        FinishIfNot();
    }

    IEnumerator DropBombs()
    {
        yield return Wait.Frame;
        while (_inventory.Required.GetItemCount(_blastrixDataset.Required.SelectedBombKey!) > 0)
        {
            while (_isAirborne.Value) yield return Wait.Frame;
            _fireEvent.Raise(Actor, new(-Vector2.UnitY));
            while (_blastrixDataset.Required.ActiveUsableInstance.IsAlive()) yield return Wait.Frame;
            for (var pushed = 0f; pushed < PushSeconds; pushed += Clock.FixedStep)
            {
                _physicsDataset.Required.Rigidbody!.AddForce(new(0, -Push));
                yield return Wait.Step;
            }
        }
    }
}
