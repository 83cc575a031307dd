namespace Blastrix;

/// <summary>Base class for states that handle clicks on the actor's button while they run.</summary>
public abstract class EnButtonOwnerBaseState : MonoStateComponent
{
    [Authored] bool _getButtonFromDataset = true;
    [Authored] DSVarGetter<Button> _buttonDataset = new();
    [Authored] Button? _button;
    Button _pressed = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _pressed = _getButtonFromDataset ? _buttonDataset.Get(Actor)!.Value : _button!;
        _pressed.Clicked += OnButtonClicked;
        UntilExit(() => _pressed.Clicked -= OnButtonClicked);
    }

    protected abstract void OnButtonClicked();
}

[Toolkit]
public class EnButtonEventState : EnButtonOwnerBaseState
{
    [Authored] EventField _event = new();

    protected override void OnButtonClicked() => _event.Raise(Actor);
}

public class EnButtonIActorEventState : EnButtonOwnerBaseState
{
    [Authored] bool _sendSelf;
    [Authored] bool _getFromVariable;
    [Authored] DSVarGetter<IActor> _variable = new();
    [Authored] Actor? _actor;
    [Authored] EventField<IActor> _event = new();

    protected override void OnGetData()
    {
        base.OnGetData();
        if (!_sendSelf && _getFromVariable) _variable.Get(Actor);
    }

    protected override void OnButtonClicked() => _event.Raise(Actor, _sendSelf ? Actor : _getFromVariable ? _variable.Value : _actor!);
}

[Toolkit]
public class EnButtonItemKeyProviderEventState : EnButtonOwnerBaseState
{
    [Authored] bool _getFromVariable;
    [Authored] DSVarGetter<ItemKeyProvider> _variable = new();
    [Authored] ItemKeyProvider? _itemKeyProvider;
    [Authored] EventField<ItemKeyProvider> _event = new();

    protected override void OnGetData()
    {
        base.OnGetData();
        if (_getFromVariable) _variable.Get(Actor);
    }

    protected override void OnButtonClicked() => _event.Raise(Actor, _getFromVariable ? _variable.Value : _itemKeyProvider!);
}

/// <summary>Reports a click to the analytics, with the button's name.</summary>
public class EnButtonStringEventState : EnButtonOwnerBaseState
{
    [Authored] EventField<string> _analyticButtonClick = new();
    [Authored] string _buttonName = "";

    protected override void OnButtonClicked() => _analyticButtonClick.Raise(Actor, _buttonName);
}

[Toolkit]
public class EnButtonToggleAbleRequestEventState : EnButtonOwnerBaseState
{
    [Authored] EventField<ToggleableRequestArgs> _event = new();
    [Authored] string _requestedPanelID = "GamePlay";
    [Authored] GenericKey? _requestedPanelIDAsGenericKey;
    [Authored] OtherToggleableGroupHandling _handling;

    protected override void OnButtonClicked() => _event.Raise(Actor, new(_requestedPanelID, _requestedPanelIDAsGenericKey, _handling));
}

/// <summary>Marks a button whose click should vibrate. It does nothing, since computers do not vibrate.</summary>
[Toolkit]
public class EnButtonVibrateState : EnButtonOwnerBaseState
{
    protected override void OnButtonClicked() { }
}

/// <summary>Shows the value of a variable on a switch, whoever changes it.</summary>
[Toolkit]
public class EnSwitchButtonVisualControlState : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<bool> _boolDataset = new();
    [Authored, Resolved] DSGetter<DS_SwitchButton> _switchDataset = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _switchDataset.Required.Set(_boolDataset.Value);
        _boolDataset.onValueChanged += OnValueChanged;
        UntilExit(() => _boolDataset.onValueChanged -= OnValueChanged);
    }

    protected void Flip() => _boolDataset.Value = !_boolDataset.Value;

    void OnValueChanged(IDataSetContext? context, bool old, bool value) => _switchDataset.Required.Set(value);
}

/// <summary>Also flips the variable when its button is clicked.</summary>
[Toolkit]
public class EnSwitchButtonControlState : EnSwitchButtonVisualControlState
{
    [Authored, Resolved] DSVarGetter<Button> _buttonDataset = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _buttonDataset.Value.Clicked += Flip;
        UntilExit(() => _buttonDataset.Value.Clicked -= Flip);
    }
}

/// <summary>Closes the button's panel on click, optionally after a delay.</summary>
public class ACM_CloseToggleablePanelButton : ActorBehaviour
{
    /// <summary>In real seconds, so that it also works while the game is paused.</summary>
    [Authored] float _delayBeforeClose;
    /// <summary>If true, closes the panel through its group, which then knows about it.</summary>
    [Authored] bool _useGroup = true;
    [Authored] bool _openPreviouslyClosed;
    [Authored] Button? _button;
    DS_IToggleable? _toggleable;
    Routine? _delayedCloseRoutine;

    public DS_IToggleable? ToggleableData => _toggleable ??= Actor?.TryGetDataSet<DS_IToggleable>();

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        if (!_button.IsAlive()) _button = GetComponent<Button>();
        _button!.Clicked += OnButtonClicked;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _button!.Clicked -= OnButtonClicked;
        StopRoutine(_delayedCloseRoutine);
    }

    void OnButtonClicked()
    {
        if (_delayBeforeClose > 0) this.StartCleanRoutine(CloseLater(), ref _delayedCloseRoutine);
        else Close();
    }

    IEnumerator CloseLater()
    {
        yield return Wait.RealSeconds(_delayBeforeClose);
        Close();
    }

    void Close()
    {
        if (ToggleableData is not { IsOpeningOrOpened: true } panel) return;
        if (!_useGroup)
        {
            panel.CloseIfNot(default);
            return;
        }
        if (_openPreviouslyClosed)
        {
            ToggleableRequestProvider.OpenPreviousOfGivenToggleable(Actor.ActorID);
            if (!panel.IsOpeningOrOpened) return;
        }
        ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
    }
}
