namespace Blastrix;

/// <summary>Shows whether the player can spin, and otherwise for how long not.</summary>
public abstract class SpinAvailabilityState : MonoStateComponent
{
    [Authored] List<SceneObject> _ableToSpin = [];
    [Authored] SceneObject _notAbleToSpin;
    Routine? _coroutine;

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_coroutine);
        _coroutine = null;
    }

    protected abstract void ShowTime(string time);

    protected void Evaluate()
    {
        StopRoutine(_coroutine);
        _coroutine = null;
        var isAble = SpinTimes.IsAbleToSpin;
        foreach (var look in _ableToSpin) look.SetActive(isAble);
        _notAbleToSpin.SetActive(!isAble);
        if (!isAble) _coroutine = StartRoutine(CountDown());
    }

    IEnumerator CountDown()
    {
        while (!SpinTimes.IsAbleToSpin)
        {
            ShowTime(SpinTimes.Remaining.FormatClock());
            yield return Wait.Seconds(1);
        }
        // The spin is ready now, so show the button at once.
        Evaluate();
    }
}

/// <summary>The spin machine beside the home station.</summary>
public class State_SpinMachine : SpinAvailabilityState
{
    [Authored, Resolved] DSGetter<DS_BlastrixGameState> _baseState = DSGetter<DS_BlastrixGameState>.SingleGlobal();
    [Authored] SceneObject? _locked, _unlocked;
    [Authored] WorldText _notAbleToSpinTimer;
    DS_Spin? _spin;

    protected override void OnEnter()
    {
        base.OnEnter();
        _unlocked?.SetActive(true);
        _locked?.SetActive(false);
        Evaluate();

        var gameState = _baseState.Required;
        gameState.onPlayerInBaseChanged += PlayerBaseChanged;
        // The panel with the reels is only loaded while it is used.
        DataSetRegistry<DS_Spin>.RegisterDataChanged(OnSpinReplaced);
        Follow(DataSetRegistry<DS_Spin>.TryGetGlobalData());
        DefaultPlayerInventory.RegisterItemChange(DS_BlastrixCurrencyProvider.SpinKey, OnSpinsChanged);
        UntilExit(() =>
        {
            gameState.onPlayerInBaseChanged -= PlayerBaseChanged;
            DataSetRegistry<DS_Spin>.UnRegisterDataChanged(OnSpinReplaced);
            Follow(null);
            DefaultPlayerInventory.UnregisterItemChange(DS_BlastrixCurrencyProvider.SpinKey, OnSpinsChanged);
        });
    }

    protected override void ShowTime(string time) => _notAbleToSpinTimer.Text = time;

    void OnSpinReplaced(DataChangeArgs<DS_Spin> change) => Follow(change.NewData);

    void Follow(DS_Spin? spin)
    {
        _spin?.onReadyToSpinChanged -= ReadyToSpinChanged;
        _spin = spin;
        _spin?.onReadyToSpinChanged += ReadyToSpinChanged;
    }

    void ReadyToSpinChanged(IActor actor, bool ready)
    {
        if (ready) Evaluate();
    }

    void PlayerBaseChanged(bool isInBase) => Evaluate();

    void OnSpinsChanged(string key, int oldCount, int newCount)
    {
        if (newCount > oldCount) Evaluate();
    }
}

/// <summary>The button at the base that opens the spin machine.</summary>
public class State_SpinPointNotification : SpinAvailabilityState
{
    [Authored] Button _spinButton;
    [Authored] Label _notAbleToSpinTimer;

    protected override void OnEnter()
    {
        base.OnEnter();
        _spinButton.Clicked += OnSpinButton;
        UntilExit(() => _spinButton.Clicked -= OnSpinButton);
        Evaluate();
    }

    protected override void ShowTime(string time) => _notAbleToSpinTimer.Text = time;

    static void OnSpinButton() => GlobalServices.GetService<ISpinPanelRequestProvider>().OpenSpinPanel();
}

/// <summary>Asks for that button while the player has spins.</summary>
public class State_SpinPointNotificationRequest() : PointNotificationRequestState("Spin")
{
    protected override void OnEnter()
    {
        base.OnEnter();
        DefaultPlayerInventory.RegisterItemChange(DS_BlastrixCurrencyProvider.SpinKey, OnSpinsChanged);
        UntilExit(() => DefaultPlayerInventory.UnregisterItemChange(DS_BlastrixCurrencyProvider.SpinKey, OnSpinsChanged));
        Request(SpinTimes.HasSpin);
    }

    void OnSpinsChanged(string key, int oldCount, int newCount) => Request(SpinTimes.HasSpin);
}
