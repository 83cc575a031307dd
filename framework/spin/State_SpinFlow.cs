namespace Norvane;

/// <summary>Runs a spin machine: ready, spinning, collecting, and ready again. A request only counts while it is ready.</summary>
public class State_SpinFlow : MonoStateComponent, IInitializedSubState
{
    [Authored] StateField _readyToSpin = StateField.Optional();
    /// <summary>Normally a <see cref="State_SpinControl"/>.</summary>
    [Authored] StateField _spinning = new();
    /// <summary>Normally a <see cref="State_CollectGridMidLine"/>.</summary>
    [Authored] StateField _collecting = new();
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    [Authored, Resolved] DSGetter<IInventory> _spinInventory = new();
    [Authored] EventField _spinRequest = new();
    bool _isInitialized;
    IActorState? _currentState;

    public bool IsInitialized => _isInitialized;
    DS_Spin Spin => _spin.Required;

    public void Initialize(ISOPool? dataAssetPool)
    {
        _isInitialized = true;
        _readyToSpin.InitializeIfNeedsInitialize(dataAssetPool);
        _spinning.InitializeIfNeedsInitialize(dataAssetPool);
        _collecting.InitializeIfNeedsInitialize(dataAssetPool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _spinInventory.Required.RemoveAll(true);
        _spinning.State.onStateFinish += SpinningEnded;
        _collecting.State.onStateFinish += CollectingEnded;
        Spin.ReadyToSpin = true;
        SwitchState(_readyToSpin.State);
        RegisterToEventField(_spinRequest, OnSpinRequested);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _spinning.State.onStateFinish -= SpinningEnded;
        _collecting.State.onStateFinish -= CollectingEnded;
        Spin.ReadyToSpin = Spin.IsSpinning = Spin.IsCollecting = false;
        SwitchState(null);
    }

    public void SwitchState(IActorState? state) => HStateExtensions.Switch(ref _currentState, state, Actor);

    public void OnSpinRequested()
    {
        if (!Spin.ReadyToSpin) return;
        Spin.ReadyToSpin = false;
        SwitchState(_spinning.State);
    }

    void OnSpinRequested(EventArgs eventArgs) => OnSpinRequested();

    void SpinningEnded(IActorState state) => SwitchState(_collecting.State);

    void CollectingEnded(IActorState state)
    {
        Spin.ReadyToSpin = true;
        SwitchState(_readyToSpin.State);
    }
}
