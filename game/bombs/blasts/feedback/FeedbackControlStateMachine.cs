namespace Blastrix;

public class ExplosionSignalEventResponseStateController : CustomEventResponseStateController<ExplosionSignalArgs>;

public class AttributeChangeEventResponseStateController : CustomEventResponseStateController<AttributeChange>;

/// <summary>Runs the game's feedback: each kind of event has a group of reactions, such as a camera shake or a vibration.</summary>
public class FeedbackControlStateMachine : InitializedMonoStateComponent
{
    [Authored] EventField<ExplosionSignalArgs> _explosionEventSignal = new();
    [Authored] ExplosionSignalEventResponseStateController _explosionFBState;
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _resourceCollectedEventSignal = new();
    [Authored] MineResourceSignalEventResponseStateController _resourceCollectedFBState;
    [Authored] EventField<CameraRigImpulseArgs> _cameraRigImpulseSignal = new();
    [Authored] CameraRigImpulseEventResponseStateController _cameraRigImpulseFBState;
    [Authored] EventField<ExplosionSignalArgs> _nuclearEventSignal = new();
    [Authored] ExplosionSignalEventResponseStateController _nuclearFBState;
    /// <summary>The argument is the depth at which the quake begins.</summary>
    [Authored] EventField<float> _earthQuakeEventSignal = new();
    [Authored] CustomEventResponseStateController _earthQuakeFBState;

    CustomEventResponseStateController[] All =>
        [_explosionFBState, _resourceCollectedFBState, _cameraRigImpulseFBState, _nuclearFBState, _earthQuakeFBState];

    protected override void OnInitialize(ISOPool? pool)
    {
        foreach (var controller in All) controller.Initialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_explosionEventSignal, OnExplosion);
        RegisterToEventField(_resourceCollectedEventSignal, OnResourceCollected);
        RegisterToEventField(_cameraRigImpulseSignal, OnCameraImpulse);
        RegisterToEventField(_nuclearEventSignal, OnNuclearExplosion);
        RegisterToEventField(_earthQuakeEventSignal, OnEarthQuake);
        foreach (var controller in All) controller.CheckoutEnter(Actor);
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var controller in All) controller.CheckoutExit();
    }

    void OnExplosion(EventArgs eventArgs, ExplosionSignalArgs explosion) => _explosionFBState.NotifyStates(explosion);
    void OnResourceCollected(EventArgs eventArgs, TerrainSpawnedItemCollectArgs collected) =>
        _resourceCollectedFBState.NotifyStates(collected);
    void OnCameraImpulse(EventArgs eventArgs, CameraRigImpulseArgs impulse) => _cameraRigImpulseFBState.NotifyStates(impulse);
    void OnNuclearExplosion(EventArgs eventArgs, ExplosionSignalArgs explosion) => _nuclearFBState.NotifyStates(explosion);
    void OnEarthQuake(EventArgs eventArgs, float depth) => _earthQuakeFBState.NotifyStates();
}
