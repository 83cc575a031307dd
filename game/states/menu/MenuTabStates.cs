namespace Blastrix;

/// <summary>Controls the look of a tab: locked, new, or normal. If it is both locked and new, it is shown as locked.</summary>
public class SM_MenuTabButton : MoldedStateMachineComponent
{
    [Authored] StateField _lockedState = new();
    [Authored] StateField _newContentState = new();
    [Authored] StateField _idleState = new();
    [Authored, Resolved] DSGetter<DS_MenuTabButton> _menuTabButtonDataset = new();

    protected override bool ForceManualUpdate => true;
    protected override StateField InitialState => _lockedState;

    DS_MenuTabButton Tab => _menuTabButtonDataset.Required;

    protected override void OnRequireAddTransitions()
    {
        AddAnyCallbackTransition(_newContentState, () => !Tab.IsLocked && Tab.HasNewContent);
        AddAnyCallbackTransition(_idleState, () => !Tab.IsLocked && !Tab.HasNewContent);
        AddAnyCallbackTransition(_lockedState, () => Tab.IsLocked);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Tab.onStateChanged += Refresh;
        UntilExit(() => Tab.onStateChanged -= Refresh);
        Refresh();
    }

    void Refresh()
    {
        Evaluate();
        foreach (var shown in Tab.LockedSceneObjects) shown.SetActive(Tab.IsLocked);
        foreach (var shown in Tab.UnlockedSceneObjects) shown.SetActive(!Tab.IsLocked);
    }
}

/// <summary>Base class for states through which a feature locks its tab or marks it as new.</summary>
public abstract class State_BaseMenuTabButton : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_MenuTabButton> _menuTabButtonDataset = new();

    public DS_MenuTabButton MenuTabButton => _menuTabButtonDataset.Required;
}

/// <summary>Covers a locked tab with a button that only shakes the padlock.</summary>
public class State_MenuTabLockIconAnimate : State_BaseMenuTabButton
{
    [Authored] Button _lockedButton;
    [Authored] RectTransform _lockIcon;

    protected override void OnEnter()
    {
        base.OnEnter();
        _lockedButton.sceneObject.SetActive(MenuTabButton.IsLocked);
        MenuTabButton.onIsLockedChanged += _lockedButton.sceneObject.SetActive;
        UntilExit(() => MenuTabButton.onIsLockedChanged -= _lockedButton.sceneObject.SetActive);
        _lockedButton.Clicked += Rattle;
        UntilExit(() => _lockedButton.Clicked -= Rattle);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _lockedButton.sceneObject.SetActive(false);
        Settle();
    }

    void Rattle()
    {
        Settle();
        _lockIcon.ShakeScale(new(0.5f), 0.5f);
    }

    void Settle()
    {
        Tweens.Kill(_lockIcon);
        _lockIcon.LocalScale = Vector3.One;
    }
}

/// <summary>
/// Opens the tab's panel on click, and runs one of two states, depending on whether it is open. A panel that is not one of the menu's own
/// pages is loaded on demand.
/// </summary>
public class SM_MenuTabSelection : MoldedStateMachineComponent
{
    [Authored] StateField _selectedState = new();
    [Authored] StateField _unselectedState = new();
    [Authored, Resolved] DSGetter<DS_MenuTabButton> _tab = new();
    [Authored, Resolved] DSVarGetter<Button> _button = new();
    [Authored, Resolved] DSGetter<ToggleableGroupDataSet> _pages = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    DS_IToggleable? _page;

    protected override bool ForceManualUpdate => true;
    protected override StateField InitialState => _unselectedState;

    protected override void OnRequireAddTransitions()
    {
        AddAnyCallbackTransition(_selectedState, () => _page is { IsOpeningOrOpened: true });
        AddAnyCallbackTransition(_unselectedState, () => _page is not { IsOpeningOrOpened: true });
    }

    protected override void OnEnter()
    {
        _page = _pages.Required.ToggleableMap.GetValueOrDefault(_tab.Required.TargetPanelKey.ID)?.GetDataSet<DS_IToggleable>();
        base.OnEnter();
        _page?.onStatusChanged += OnPageChanged;
        UntilExit(() => _page?.onStatusChanged -= OnPageChanged);
        _button.Value.Clicked += Open;
        UntilExit(() => _button.Value.Clicked -= Open);
        Evaluate();
    }

    void OnPageChanged(DS_IToggleable changed) => Evaluate();

    void Open()
    {
        if (_tab.Required is not { IsLocked: false, TargetPanelKey: var key }) return;
        if (_page is not null) ToggleableRequestProvider.OpenToggleable(key);
        else GlobalServices.GetService<IGameStateDependentPanelProvideService>().PreparePanel(key, null, null, alsoOpen: true);
    }
}

/// <summary>Switches buttons to their on or their off look.</summary>
public class State_SwitchMenuTabButtonState : MonoStateComponent
{
    [Authored] BlastrixSwitchButtonAnimation[] _switchers = [];
    [Authored] bool _isActiveState = true;

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var switcher in _switchers) switcher.IsActive = _isActiveState;
    }
}
