namespace Blastrix;

/// <summary>Points at the unit panel when there is a second skin to select.</summary>
public class State_ReleasePanel_BlastrixSelectTutorial() : ReleasePanelLessonState(StepName, "BlastrixSelect", "New Blastrix Unlocked!")
{
    public const string StepName = "BlastrixSelect_Menu";

    protected override bool IsDue => Tutorial.SelectTutorialRequestedBlastrix is not null;
}

/// <summary>Points at the skins tab and, while that page is open, at the new skin's button.</summary>
public class State_BlastrixPanel_BlastrixSelectTutorial() : LessonStepState(new(
    "BlastrixSelect_BlastrixPanel", TutorialRunStage.Menu, State_ReleasePanel_BlastrixSelectTutorial.StepName))
{
    const string Text = "Use the new Blastrix for a bigger blast radius and more fun!";
    static readonly Vector2 _tabSize = new(450, 450), _buttonSize = new(200, 100), _cardSize = new(2000, 200);

    [Authored, Resolved] DSGetter<DS_BlastrixPanel> _blastrixPanel = new();
    /// <summary>Covers no names.</summary>
    [Authored] RectTransform _captionPlace;

    public static ItemKeyProvider? TutorialRequestedBlastrix => Tutorial.SelectTutorialRequestedBlastrix;

    protected override bool IsDue => TutorialRequestedBlastrix is not null && Step.MayFocus;

    protected override IEnumerator MainRoutine()
    {
        Step.Begin(isFocused: true);
        yield return Wait.Frame;
        var panel = _blastrixPanel.Required;
        var (page, list) =
            (panel.BlastrixListPanel.GetDataSet<DS_IToggleable>(), panel.BlastrixListPanel.GetDataSet<IBlastrixSelectionPanel>());
        IActor? card = null;
        while (TutorialRequestedBlastrix is { } skin)
        {
            card = page.IsOpeningOrOpened ? card ?? list.FocusToBlastrixDisplay(skin) : null;
            if (card is not null) PointAt(card);
            else Step.Point(panel.BlastrixSelectionTabButton.transform, _tabSize);
            yield return Wait.Frame;
        }
    }

    void PointAt(IActor card)
    {
        if (!card.TryGetDataSet<IBlastrixListDisplay>(out var display)) Step.Point(card.transform, _cardSize, Text);
        // A broken one has to be repaired first.
        else if (card.transform.GetComponentInChildren<BlastrixRewardedBoostButton>() is { } repair)
            Step.Point(repair.transform, _buttonSize, Text, captionPlace: _captionPlace);
        else Step.Point(display.SelectButton.transform, _buttonSize, Text, captionPlace: _captionPlace);
    }
}
