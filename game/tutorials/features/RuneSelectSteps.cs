namespace Blastrix;

/// <summary>Points at the unit panel when the player has a first rune.</summary>
public class State_ReleasePanel_RuneSelectTutorial() : ReleasePanelLessonState(StepName, "RuneSelect", "New Gear Unlocked!")
{
    public const string StepName = "RuneSelect_Menu";

    /// <summary>The tutorial for a new skin comes first.</summary>
    public static bool IsRuneRequested => Tutorial is { SelectTutorialRequestedBlastrix: null, SelectTutorialRequestedRune: not null };

    protected override bool IsDue => IsRuneRequested;
}

/// <summary>Points at the first rune slot while the list of runes is closed.</summary>
public class State_BlastrixPanel_RuneSelectTutorial()
    : LessonStepState(new(StepName, TutorialRunStage.Menu, State_ReleasePanel_RuneSelectTutorial.StepName))
{
    public const string StepName = "RuneSelect_BlastrixPanel";

    [Authored, Resolved] DSGetter<DS_BlastrixPanel> _blastrixPanel = new();
    [Authored] Vector2 _focusSize = new(220, 220);

    protected override bool IsDue => State_ReleasePanel_RuneSelectTutorial.IsRuneRequested && Step.MayFocus;

    protected override IEnumerator MainRoutine()
    {
        Tutorial.RemoveTutorial(State_ReleasePanel_RuneSelectTutorial.StepName);
        Step.Begin(isFocused: true);
        yield return Wait.Frame;
        while (State_ReleasePanel_RuneSelectTutorial.IsRuneRequested)
        {
            if (Step.MayFocus) Step.Point(_blastrixPanel.Required.SlotActors[0].transform, _focusSize);
            yield return Wait.Frame;
        }
    }
}

/// <summary>Points at the new rune in the list.</summary>
public class State_RunePanel_RuneSelectTutorial() : LessonStepState(new(
    StepName, TutorialRunStage.Menu, State_ReleasePanel_RuneSelectTutorial.StepName, State_BlastrixPanel_RuneSelectTutorial.StepName))
{
    public const string StepName = "RuneSelect_RunePanel";

    [Authored, Resolved] DSGetter<DS_ItemDisplays> _runeDisplays = new();
    [Authored] Vector2 _focusSize = new(500, 800);

    protected override bool IsDue => State_ReleasePanel_RuneSelectTutorial.IsRuneRequested && Step.MayFocus;

    protected override IEnumerator MainRoutine()
    {
        if (!_runeDisplays.Required.ItemKeyProviderActorDictionary.TryGetValue(Tutorial.SelectTutorialRequestedRune!, out var card))
            yield break;
        Tutorial.RemoveTutorial(State_BlastrixPanel_RuneSelectTutorial.StepName);
        Step.Begin(isFocused: true);
        // The card's own button has no key, but the button inside it has one.
        var button = card.GetComponentsInChildren<Button>().FirstOrDefault(button => button.Key != Key.None)?.transform ?? card.transform;
        while (State_ReleasePanel_RuneSelectTutorial.IsRuneRequested)
        {
            Step.Point(button, _focusSize);
            yield return Wait.Frame;
        }
    }
}
