namespace Blastrix;

/// <summary>Base class for steps of the first tutorials that point at a button of the base. Only ends its own focus.</summary>
public abstract class MenuLessonState : FirstRunState
{
    protected const string UpgradePanelLesson = "Upgrade_UpgradePanel";

    [Authored] EventField<FocusPanelRequestArgs> _focusPanelRequest = new();
    [Authored] EventField _endFocus = new();
    [Authored] protected Vector2 _focusSize;
    bool _focused;

    static bool IsUpgradePanelTeaching => DS_Tutorial.GlobalSingle.TryGetTutorial(UpgradePanelLesson, out _);

    protected override void OnExit()
    {
        EndFocus();
        base.OnExit();
    }

    protected void Focus(Transform target, Vector2 size, string? text = null)
    {
        _focusPanelRequest.Raise(Actor, new(target, size, () => _focused = false, text: text));
        _focused = true;
    }

    /// <summary>
    /// For a button on the release page, which stays open behind the upgrade panel: sets the focus again when that has closed.
    /// </summary>
    protected IEnumerator KeepFocus(InitialTutorialStage stage, Transform target, string? text = null)
    {
        while (Stage == stage)
        {
            if (!_focused && !IsUpgradePanelTeaching && target.sceneObject.IsActive) Focus(target, _focusSize, text);
            yield return Wait.Frame;
        }
        EndFocus();
    }

    protected void EndFocus()
    {
        if (_focused) _endFocus.Raise(Actor);
        _focused = false;
    }
}

/// <summary>Blocks the next run and points at the upgrade button.</summary>
public class State_ReleasePanel_UpgradeTutorial : MenuLessonState
{
    const string Text = "Upgrade your Bomb Count to carry more bombs on your adventures";

    [Authored, Resolved] DSGetter<DS_ReleasePanel> _releasePanel = new();
    [Authored, Resolved] DSGetter<DS_ReleaseLogic> _releaseButtonData = DSGetter<DS_ReleaseLogic>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Stage <= InitialTutorialStage.Upgrade) StartRoutine(Teach());
    }

    IEnumerator Teach()
    {
        // After a restart, the page can open before the stage has been updated for the sale.
        while (Stage < InitialTutorialStage.Upgrade) yield return Wait.Frame;
        Register("Upgrade_ReleasePanel", TutorialRunStage.Menu, focusOnScreen: true);
        var blocking = _releaseButtonData.Required.Blocking;
        blocking.Add(this);
        UntilExit(() => blocking.Remove(this));
        yield return Wait.Seconds(1);
        var button = _releasePanel.Required.UpgradeButton.GetComponentInChildren<Button>(includeInactive: true)!;
        yield return KeepFocus(InitialTutorialStage.Upgrade, button.transform, Text);
        blocking.Remove(this);
        Unregister();
    }
}

/// <summary>Points at the upgrade of the bomb count, and after the purchase at the close button.</summary>
public class State_UpgradePanel_UpgradeTutorial : MenuLessonState
{
    static readonly Wait _pause = Wait.Seconds(0.5f);

    [Authored, Resolved] DSGetter<DS_UpgradePanel> _upgradePanel = new();
    [Authored, Resolved] DSGetter<DS_BlastrixPanel> _blastrixPanel = new();
    [Authored] Vector2 _exitFocusSize = new(200, 200);

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Stage != InitialTutorialStage.Upgrade) return;
        Register(UpgradePanelLesson, TutorialRunStage.Menu, focusOnScreen: true);
        StartRoutine(Teach());
    }

    IEnumerator Teach()
    {
        var exit = _blastrixPanel.Required.ExitButton;
        FocusRequestProvider.EndFocus();
        exit.IsInteractable = false;
        UntilExit(() => exit.IsInteractable = true);
        yield return _pause;

        var display = _upgradePanel.Required.AttributeActor_BombCount.GetDataSet<DS_ItemDisplayUpgradeAble>();
        Focus(display.NormalUpgradeButtons[0].transform, _focusSize);
        while (BRIXPlayerHelper_Upgrade.MaxLevelOfAllAttributeUpgrades < 1 && Stage == InitialTutorialStage.Upgrade)
            yield return Wait.Frame;
        EndFocus();
        Advance(InitialTutorialStage.Upgrade, InitialTutorialStage.Release);
        exit.IsInteractable = true;
        yield return _pause;
        Focus(exit.transform, _exitFocusSize);
    }
}

/// <summary>Points at the button that starts a run. That run completes the first tutorials.</summary>
public class State_ReleaseButtonActor_ReleaseTutorial : MenuLessonState
{
    [Authored, Resolved] DSGetter<DS_ReleaseLogic> _releaseLogic = DSGetter<DS_ReleaseLogic>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_ReleaseButtons> _releaseButton = new();
    [Authored] AsyncEventField _preReleaseEvent = new();
    [Authored] float _delay;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Stage == InitialTutorialStage.Completed) return;
        // Subscribe now, because the player can press the button before the hand appears.
        _preReleaseEvent.TryRegisterEvent(Actor, OnPreRelease, PreReleasePriorities.ReleaseTutorial, "ReleaseTutorial");
        UntilExit(() => _preReleaseEvent.TryUnregisterEvent(Actor));
        StartRoutine(Teach());
    }

    IEnumerator Teach()
    {
        while (Stage < InitialTutorialStage.Release) yield return Wait.Frame;
        Register("Release_Button", TutorialRunStage.Menu, focusOnScreen: true);
        yield return Wait.Seconds(_delay);
        yield return Wait.While(() => _releaseLogic.Required.Blocking.Count > 0);
        // Point at the last holder's button: the others are only for special cases, and a new player passes them at once.
        yield return KeepFocus(InitialTutorialStage.Release, _releaseButton.Required.ReleaseButtonHolders[^1].transform);
    }

    void OnPreRelease(IEventContext? context)
    {
        Guard.Run(() => Advance(InitialTutorialStage.Release, InitialTutorialStage.Completed), this);
        StopAllRoutines();
        EndFocus();
        Unregister();
        _preReleaseEvent.FinishOperation();
    }
}
