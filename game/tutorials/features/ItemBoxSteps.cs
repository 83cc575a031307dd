namespace Blastrix;

/// <summary>Points at the shelf's button when the player first has a box that can be opened.</summary>
public class ACM_OpenItemBoxTutorialOnButton : ActorBehaviour
{
    public const string StepName = "OpenItemBox_Menu";
    const string Text = "You have an item box ready to open! Select it from your inventory to open.";

    [Authored] Transform _focusTransform;
    [Authored] Vector2 _focusSize = new(150, 150);
    readonly LessonStep _step = new(StepName, TutorialRunStage.Menu);

    /// <summary>The box for the tutorial; null if there is none, or if the tutorial is completed or not due yet.</summary>
    public static ItemKeyProvider? LessonBox
    {
        get
        {
            if (IsCompleted || GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel < 1) return null;
            var inventory = GlobalDataSets.GetDataSet<IInventory>();
            return inventory.GetOwnedItemBoxes().CheckFirstReadyToOpenItemBox(inventory);
        }
    }

    static bool IsCompleted => GlobalDataSets.GetDataSet<DS_TutorialPersistent>().OpenItemBoxTutorialCompleted.Value;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        if (!Lessons.AreSkipped) StartRoutine(Teach());
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        StopAllRoutines();
        _step.End();
    }

    IEnumerator Teach()
    {
        yield return LessonStep.LetPopupsBegin();
        var menu = GetComponentInParent<MNF_MenuPanel>()!.GetComponent<IActor>()!.GetDataSet<DS_MenuPanel>();
        if (!_step.MayHold(menu) || LessonBox is null) yield break;

        _step.Begin(isFocused: true);
        _step.Hold(menu, StepName);
        while (!IsCompleted)
        {
            if (_step.MayFocus) _step.Point(_focusTransform, _focusSize, Text, isTextBesideHand: true);
            yield return Wait.Frame;
        }
        _step.End();
    }
}

/// <summary>Points at the box on the shelf, and hides the back button until a box has been opened.</summary>
public class State_OpenItemBoxTutorialOnPanel()
    : LessonStepState(new("OpenItemBox_Panel", TutorialRunStage.Menu, ACM_OpenItemBoxTutorialOnButton.StepName))
{
    const float FoldSeconds = 0.1f, ScrollSeconds = 0.25f;

    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();
    [Authored] AsyncEventField<ItemObtainShowRequest> _itemObtainShowRequest = new();
    [Authored] Vector2 _focusSize = new(150, 150);
    /// <summary>From the middle of a slot to its button.</summary>
    [Authored] Vector2 _handOffset;
    /// <summary>Has no buttons or texts that the caption could cover.</summary>
    [Authored] RectTransform _captionPlace;
    [Authored] ScrollRectScrollTo _scrollTo;
    [Authored] SceneObject _backButton;

    protected override bool IsDue => Step.MayFocus && Section is { SpawnedItemBoxes.Count: > 0 };

    Actor_ItemBoxListSection? Section => ACM_OpenItemBoxTutorialOnButton.LessonBox is { } box
        ? _itemDisplays.Required.ItemKeyMainDictionary.GetValueOrDefault(box.Key) as Actor_ItemBoxListSection
        : null;

    protected override IEnumerator MainRoutine()
    {
        var section = Section!;
        Step.Begin(isFocused: true);
        _itemObtainShowRequest.TryRegisterEvent(Actor, OnItemObtainShowRequest, ObtainedRequestPriorities.Tutorials, "OpenItemBoxTutorial");
        _backButton.SetActive(false);
        if (!section.IsFoldout) section.ToggleFoldout();
        yield return Wait.Seconds(FoldSeconds);
        _scrollTo.ScrollTo((RectTransform)section.transform, ScrollSeconds);
        yield return Wait.Seconds(ScrollSeconds);
        while (section.IsAlive() && section.SpawnedItemBoxes.Count > 0)
        {
            // The back button is hidden, so with a collapsed shelf the player would be stuck.
            if (!section.IsFoldout) section.ToggleFoldout();
            Step.Point(section.SpawnedItemBoxes[0].transform, _focusSize, "Open the item box to see what's inside!",
                handOffset: _handOffset, captionPlace: _captionPlace);
            yield return Wait.Frame;
        }

        // The last box is removed from the shelf before its contents are shown.
        _backButton.SetActive(true);
        while (true) yield return Wait.Frame;
    }

    protected override void Restore()
    {
        _backButton.SetActive(true);
        _itemObtainShowRequest.TryUnregisterEvent(Actor); // this also lets the next listener continue
    }

    void OnItemObtainShowRequest(IEventContext? context, ItemObtainShowRequest request)
    {
        Progress.OpenItemBoxTutorialCompleted.Value = true;
        Progress.SaveData(null);
        End();
    }
}
