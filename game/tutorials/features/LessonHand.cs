namespace Blastrix;

/// <summary>
/// The pointing hand for one tutorial. It knows whether it still has the hand, so it never ends another tutorial's focus.
/// </summary>
public class LessonHand
{
    Transform? _shown;

    public bool IsShown => _shown is not null;

    /// <summary>Can be called every frame: while the target is inactive, the hand is hidden.</summary>
    public void Point(Transform target, Vector2 size, string? text = null, float textOffset = 0, Vector2 handOffset = default,
        bool isTextBesideHand = false, RectTransform? captionPlace = null, bool followsText = false)
    {
        if (_shown == target || !target.IsAlive() || !target.sceneObject.IsActive) return;
        Request(new(target, size, handOffset, OnEnded, IsWorldSpaceTransform: false, text, textOffset)
        {
            IsTextBesideHand = isTextBesideHand, CaptionPlace = captionPlace, FollowsText = followsText,
        });
        _shown = target;
    }

    public virtual void Hide()
    {
        if (IsShown) FocusRequestProvider.EndFocus();
        _shown = null;
    }

    protected virtual void Request(FocusPanelRequestArgs focus) => FocusRequestProvider.RequestFocusWithHand(focus);

    void OnEnded() => _shown = null;
}

/// <summary>
/// A <see cref="LessonHand"/> that is registered under a name while its step runs, so that only one tutorial runs at a time.
/// </summary>
/// <param name="earlierSteps">The steps that can run just before this one and leave the focus to it.</param>
public sealed class LessonStep(string name, TutorialRunStage stage, params string[] earlierSteps) : LessonHand
{
    /// <summary>A button at the base begins in the third frame after it was activated, and with it the popup that introduces it.</summary>
    const int FramesForPopups = 3;

    readonly string[] _ownSteps = [name, .. earlierSteps];
    DS_Tutorial? _registry;
    (DS_MenuPanel Menu, string Entry)? _held;

    /// <summary>True if no other tutorial has the screen.</summary>
    public bool MayFocus => !DS_Tutorial.GlobalSingle.AnyFocusedTutorial(stage, _ownSteps);
    public bool HasBegun => _registry is not null;

    public bool MayHold(DS_MenuPanel menu) => menu.MayIntroduce && MayFocus;

    /// <summary>
    /// Wait for this before <see cref="MayHold"/>. Popups come first, because each of them comes only once, whereas a tutorial that the
    /// player ignores is back at every return.
    /// </summary>
    public static IEnumerator LetPopupsBegin()
    {
        for (var frame = 0; frame < FramesForPopups; frame++) yield return Wait.Frame;
    }

    public void Begin(bool isFocused) => (_registry = DS_Tutorial.GlobalSingle).AddTutorial(name, stage, isFocused);

    /// <summary>Prevents the menu's other tutorials and popups from starting until <see cref="End"/>.</summary>
    public void Hold(DS_MenuPanel menu, string entry)
    {
        _held = (menu, entry);
        menu.MenuRunningTutorials.Add(entry);
    }

    public override void Hide()
    {
        base.Hide();
        _registry?.NotifyTutorialFocusEnded(name);
    }

    public void End()
    {
        base.Hide();
        _registry?.RemoveTutorial(name);
        _held?.Menu.MenuRunningTutorials.Remove(_held.Value.Entry);
        (_registry, _held) = (null, null);
    }

    protected override void Request(FocusPanelRequestArgs focus)
    {
        // A later step may have removed the focus, and then been interrupted.
        Begin(isFocused: true);
        if (!_registry!.RunningTutorials[name].FocusOnScreen) _registry.NotifyTutorialFocusStarted(name);
        base.Request(focus);
    }
}
