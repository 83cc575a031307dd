/*
 * Runs the frame around the menu's pages: the top display, the input, the tab buttons and the
 * opening of the panel. State_MenuPanelTrigger opens the panel of its actor when the menu flow
 * reaches it. State_MenuPanelControl then decides through SetShown whether the display is open and
 * input is taken, and State_ControlMenuButtons starts and stops the tabs along with itself.
 * Leaving for a run or another map wins over temporary requests to hide.
 */
namespace Blastrix;

/// <summary>Shows the top display and enables input, except while a run starts, the map changes, or the menu is asked to hide.</summary>
public class State_MenuPanelControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_MenuPanel> _menuPanel = new();
    [Authored] AsyncEventField<MapRequestArgs> _mapRequested = new();
    [Authored] AsyncEventField _preRelease = new();
    [Authored] EventField<DelegationClass> _hideRequested = new();
    DS_IToggleable _menuTopDisplayToggleable = null!;
    int _hideRequests;
    bool _isLeaving;

    protected override void OnEnter()
    {
        base.OnEnter();
        (_hideRequests, _isLeaving) = (0, false);
        // The display has to be initialized and begun before its toggleable is fetched, and
        // SetShown needs that toggleable.
        var topDisplay = _menuPanel.Required.MenuTopDisplay;
        topDisplay.InitializeIfNot();
        topDisplay.BeginIfNot();
        _menuTopDisplayToggleable = topDisplay.GetDataSet<DS_IToggleable>();
        SetShown(true);

        _preRelease.TryRegisterEvent(Actor, _ => Leave(_preRelease.FinishOperation), PreReleasePriorities.HideMenuPanelBottom,
            "HideMenuPanel");
        _mapRequested.TryRegisterEvent(Actor, (_, _) => Leave(_mapRequested.FinishOperation), MapRequestKnowPriorities.MenuPanel, null);
        RegisterToEventField(_hideRequested, OnHideRequested);
    }

    protected override void OnExit()
    {
        _menuTopDisplayToggleable.CloseIfNot(default);
        _preRelease.TryUnregisterEvent(Actor);
        _mapRequested.TryUnregisterEvent(Actor);
        StopAllRoutines();
        base.OnExit();
    }

    /// <summary>
    /// Stops the HideDuring routines first, since one of them could show the menu again when its
    /// delegation ends. _isLeaving makes later hide requests have no effect until the state is
    /// entered again. The event is finished last, when the menu is already closing.
    /// </summary>
    void Leave(Action finishOperation)
    {
        _isLeaving = true;
        StopAllRoutines();
        Guard.Run(() => SetShown(false), this);
        finishOperation();
    }

    void OnHideRequested(EventArgs args, DelegationClass delegation)
    {
        if (!_isLeaving) StartRoutine(HideDuring(delegation));
    }

    /// <summary>
    /// Counts overlapping requests, so that only the last one to end shows the menu. With two of
    /// them the count goes 1, 2, 1, 0, and the menu stays hidden at the second 1.
    /// </summary>
    IEnumerator HideDuring(DelegationClass delegation)
    {
        _hideRequests++;
        SetShown(false);
        while (delegation.IsDelegating) yield return Wait.Frame;
        if (--_hideRequests == 0) SetShown(true);
    }

    void SetShown(bool isShown)
    {
        var menu = _menuPanel.Required;
        // Both raycasters have to switch together, because the tab buttons have their own and
        // would otherwise still take clicks while the menu is hidden.
        menu.GraphicRaycaster.TakesInput = menu.TabButtonsRaycaster.TakesInput = isShown;
        if (isShown) _menuTopDisplayToggleable.OpenIfNot(default);
        else _menuTopDisplayToggleable.CloseIfNot(default);
    }
}

/// <summary>Opens its actor's panel as the last step of the menu flow.</summary>
public class State_MenuPanelTrigger : MonoStateComponent
{
    [Authored] AsyncEventField _menuFlowStarted = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _menuFlowStarted.TryRegisterEvent(Actor, OnFlowStarted, MenuFlowPriorities.OpenMenuPanel, null);
        UntilExit(() => _menuFlowStarted.TryUnregisterEvent(Actor));
    }

    /// <summary>
    /// Finishes the event even if the panel is not opened, so that the flow goes on during a run.
    /// The listener stays registered until the state exits.
    /// </summary>
    void OnFlowStarted(IEventContext? context)
    {
        Log.Info("MenuPanelTrigger Reached The Event");
        // The very first run starts automatically, possibly before this point.
        if (BrixGameStateProvider.PlayerInBase) ToggleableRequestProvider.OpenToggleable(Actor.ActorID);
        _menuFlowStarted.FinishOperation();
    }
}

/// <summary>Runs the tab buttons.</summary>
public class State_ControlMenuButtons : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_MenuPanel> _menuPanel = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var tab in _menuPanel.Required.MenuTabButtons)
        {
            tab.sceneObject.SetActive(true);
            // Set before the tab begins, so that whatever the tab starts can already reach the
            // menu's actor as its user.
            tab.UserActor = Actor;
            tab.InitializeIfNot();
            tab.BeginIfNot();
        }
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Stops the tabs but leaves their objects active. BeginIfNot starts them again on the next
        // entry.
        foreach (var tab in _menuPanel.Required.MenuTabButtons) tab.StopIfNot();
    }
}
