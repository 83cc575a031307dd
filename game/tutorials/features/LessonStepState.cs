namespace Blastrix;

/// <summary>
/// Base class for a tutorial's step on a panel. If the step is due on entry, its routine runs, and everything is cleaned up however it
/// ends.
/// </summary>
public abstract class LessonStepState(LessonStep step) : MonoStateComponent
{
    protected LessonStep Step => step;
    protected abstract bool IsDue { get; }

    protected static DS_Tutorial Tutorial => DS_Tutorial.GlobalSingle;
    protected static DS_TutorialPersistent Progress => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
    protected static IInventory Inventory => GlobalDataSets.GetDataSet<IInventory>();
    protected static bool IsFirstRunOver => Progress.InitialStage == InitialTutorialStage.Completed;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!Lessons.AreSkipped && IsDue) Teach();
    }

    protected override void OnExit()
    {
        base.OnExit();
        End();
    }

    // Deactivating the object stops the routine without exiting the state.
    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        End();
    }

    protected abstract IEnumerator MainRoutine();

    /// <summary>Restores what the routine has changed. Only called for a step that has started.</summary>
    protected virtual void Restore() { }

    protected void Teach()
    {
        if (!Lessons.AreSkipped && IsActiveAndEnabled) StartRoutine(Run());
    }

    protected void End()
    {
        StopAllRoutines();
        if (step.HasBegun) Restore();
        step.End();
    }

    protected static void TopUp(ItemKeyProvider item, int count, bool save)
    {
        if (Inventory.GetItemCount(item) < count) Inventory.SetItemCount(item, count, save);
    }

    IEnumerator Run()
    {
        yield return MainRoutine();
        End();
    }
}

/// <summary>
/// Base class for the first step of a tutorial at the base. It only begins if no other tutorial or popup is running there.
/// </summary>
public abstract class LeadingLessonState(string stepName, string menuEntry, bool isFocused)
    : LessonStepState(new(stepName, TutorialRunStage.Menu))
{
    protected abstract DS_MenuPanel Menu { get; }

    protected sealed override IEnumerator MainRoutine()
    {
        yield return LessonStep.LetPopupsBegin();
        if (!Step.MayHold(Menu)) yield break;
        Step.Begin(isFocused);
        Step.Hold(Menu, menuEntry);
        yield return Lead();
    }

    protected abstract IEnumerator Lead();
}

/// <summary>Points from the release page to the unit panel, and hides the release button until the player has opened that.</summary>
public abstract class ReleasePanelLessonState(string stepName, string menuEntry, string text)
    : LeadingLessonState(stepName, menuEntry, isFocused: true)
{
    static readonly Wait _focusDelay = Wait.Seconds(1);

    [Authored, Resolved] DSGetter<DS_MenuPanel> _menuPanel = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored, Resolved] DSGetter<DS_ReleasePanel> _releasePanel = new();
    [Authored, Resolved] DSGetter<DS_ReleaseLogic> _releaseButtonData = DSGetter<DS_ReleaseLogic>.SingleGlobal();
    [Authored] Vector2 _focusSize = new(500, 420);

    protected override DS_MenuPanel Menu => _menuPanel.Required;

    // The page stays open behind the unit panel, so check here whether the tutorial has ended.
    protected override IEnumerator Lead()
    {
        _releaseButtonData.Required.Blocking.Add(this);
        yield return _focusDelay;

        var button = _releasePanel.Required.UpgradeButton.GetDataSet<DS_MenuUpgradeButton>().UpgradeButton.transform;
        var hasHandedOn = false;
        while (IsDue)
        {
            if (Step.MayFocus)
            {
                // If the player has opened the panel and come back, for example because the skin needs a repair, a run may be started.
                if (hasHandedOn) Restore();
                Step.Point(button, _focusSize, text);
            }
            else hasHandedOn = true;
            yield return Wait.Frame;
        }
    }

    protected override void Restore()
    {
        var blocking = _releaseButtonData.Required.Blocking;
        if (blocking.Contains(this)) blocking.Remove(this);
    }
}

/// <summary>Points at the armory tab.</summary>
public abstract class ArmoryTabLessonState(string stepName, string menuEntry) : LeadingLessonState(stepName, menuEntry, isFocused: false)
{
    [Authored, Resolved] DSGetter<DS_MenuPanel> _menuPanel = new();
    [Authored, Resolved] DSGetter<ToggleableGroupDataSet> _menuLayer = new();
    [Authored] GenericKey _armoryPanelKey;
    [Authored] protected GenericKey _releasePanelKey;
    /// <summary>Beside the hand. Above it, the caption would seem to mean the button that starts a run.</summary>
    [Authored] RectTransform _captionPlace;

    protected override DS_MenuPanel Menu => _menuPanel.Required;
    protected ToggleableGroupDataSet Pages => _menuLayer.Required;
    protected bool IsArmoryOpen => Pages.Shows(_armoryPanelKey);

    protected void PointAtArmory(string text)
    {
        // On any other page the caption would cover the content.
        if (!Pages.Shows(_releasePanelKey)) Step.Hide();
        else if (Step.MayFocus) Step.Point(Menu.TabOf(_armoryPanelKey), MenuTabs.FocusSize, text, captionPlace: _captionPlace);
    }
}

static class MenuTabs
{
    public static readonly Vector2 FocusSize = new(150, 250);

    public static bool Shows(this ToggleableGroupDataSet pages, GenericKey page) => (pages.Opening ?? pages.Opened)?.ActorID == page.ID;

    public static Transform TabOf(this DS_MenuPanel menu, GenericKey page)
    {
        foreach (var tab in menu.MenuTabButtons)
            if (tab.GetDataSet<DS_MenuTabButton>().TargetPanelKey == page) return tab.transform;
        throw new InvalidOperationException($"The menu has no tab for {page.ID}. Add one to MenuTabButtons.");
    }
}
