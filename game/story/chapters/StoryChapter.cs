namespace Blastrix;

/// <summary>
/// Base class for the places of the story. A chapter plays one cut-scene at a time, and only during a run. Everything that a cut-scene has
/// changed is reset when it ends, even if the player goes home, is wrecked or leaves the map during the cut-scene.
/// </summary>
public abstract class StoryChapter : Actor
{
    const float HighestFall = 5, FlightSeconds = 0.5f;

    static readonly QueryFilter _floors =
        BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround, BrixLayersHelper.KnownLayers.Environment);

    [Authored] EventField _playerDied = new();
    readonly Stack<Action> _undoActions = [];

    public bool IsInScene { get; private set; }

    protected static DS_StoryFlowGlobal StoryFlow => DS_StoryFlowGlobal.GlobalSingle;
    protected static IMissionsController MissionsController => GlobalServices.GetService<IMissionsController>();

    protected override void OnBegin()
    {
        base.OnBegin();
        BrixGameStateProvider.onPlayerReleasedChanged += OnReleasedChanged;
        _playerDied.Register(this, OnPlayerDied);
    }

    protected override void OnStop()
    {
        base.OnStop();
        BrixGameStateProvider.onPlayerReleasedChanged -= OnReleasedChanged;
        _playerDied.Unregister(this, OnPlayerDied);
        CutSceneShort();
    }

    protected virtual void OnReleasedChanged(bool isReleased)
    {
        if (!isReleased) CutSceneShort();
    }

    void OnPlayerDied(EventArgs args) => CutSceneShort();

    protected static bool IsCompleted(ItemKeyProvider? mission) => MissionsController.IsMissionCompleted(mission!);
    protected static bool IsSectionCompleted(ItemKeyProvider? section) => MissionsController.IsMissionSectionAllMissionsCompleted(section!);
    protected static void Complete(ItemKeyProvider? mission) => mission!.GetDataSet<DS_MissionItem>().TryUnlockMission();

    /// <summary>Does nothing outside a run, or while another cut-scene of this chapter is playing.</summary>
    protected void PlayScene(IEnumerator steps)
    {
        if (IsInScene || !BrixGameStateProvider.IsPlayerReleased) return;
        IsInScene = true;
        StartRoutine(Run(steps));
    }

    /// <summary>Runs the action when the cut-scene ends for any reason. The last one added runs first.</summary>
    protected void AtSceneEnd(Action undo) => _undoActions.Push(undo);

    /// <summary>Shows the lines, waits until the player has read them, and closes the dialogue.</summary>
    protected IEnumerator Say(params BrixDialogue[] lines)
    {
        var dialogues = DS_DialogueSystem.GlobalSingle;
        var request = dialogues.RequestDialogue(lines);
        AtSceneEnd(() => { if (!request.IsDialogueSequenceEnded) Close(); });
        while (!request.IsDialogueSequenceEnded) yield return Wait.Frame;
        Close();

        // Another dialogue may have replaced this one.
        void Close()
        {
            if (dialogues.ActiveDialogueRequest == request) dialogues.CloseDialogue();
        }
    }

    /// <summary>Freezes the unit until the cut-scene ends, and hides its arrows. If the unit was falling, it lands first.</summary>
    protected void Hold(IActor unit, string freezeRequestID)
    {
        HoldInPlace(unit, freezeRequestID);
        StartRoutine(SetDown(unit.MovementTransform, unit.GetDataSet<BasePhysicsDataSet>().CircleCollider!.Radius));
    }

    /// <summary>Like <see cref="Hold"/>, for a cut-scene that moves the unit itself. A falling unit stays in the air.</summary>
    protected void HoldInPlace(IActor unit, string freezeRequestID)
    {
        unit.Hold(this, freezeRequestID);
        AtSceneEnd(() => unit.LetGo(this, freezeRequestID));
        HideArrows();
    }

    protected void HideArrows()
    {
        var arrows = DS_PlayerNavigationAssistGlobal.GlobalSingle;
        arrows.AddNavigationDisableRequester(this);
        AtSceneEnd(() => arrows.RemoveNavigationDisableRequester(this));
    }

    /// <summary>Flies a find into the unit.</summary>
    protected static IEnumerator FlyInto(IActor unit, Transform find)
    {
        find.ScaleTo(0, FlightSeconds).Eased(Ease.InBack);
        yield return find.JumpTo(unit.MovementTransform.Position, height: 0.7f, FlightSeconds);
    }

    protected void ShowDuringScene(SceneObject thing)
    {
        thing.SetActive(true);
        AtSceneEnd(() => thing.OrNull()?.SetActive(false));
    }

    /// <summary>
    /// Makes the robot fly in from the right. It leaves at the end of the cut-scene, unless it has already been sent away.
    /// </summary>
    protected Task CallRobot(StoryAIModel robot, IActor unit)
    {
        AtSceneEnd(() => { if (robot.IsAlive() && robot.IsFollowing) SendOff(robot); });
        return robot.ShowUp(unit, StoryAIModel.Direction.Right);
    }

    protected Task SendOff(StoryAIModel robot) => robot.Disappear(StoryAIModel.Direction.Right);

    protected static IEnumerator WaitFor(Task task)
    {
        while (!task.IsCompleted) yield return Wait.Frame;
    }

    /// <summary>Returns a copy, so that the line in the content keeps its placeholder.</summary>
    protected static BrixDialogue Filled(BrixDialogue line, string placeholder, int value) =>
        new() { DialogueText = line.DialogueText.Replace(placeholder, $"{value}"), DialogueImage = line.DialogueImage };

    IEnumerator Run(IEnumerator steps)
    {
        while (IsInScene && TryStep(steps)) yield return steps.Current;
        EndScene();
    }

    // A frozen body does not fall, so move it down here.
    IEnumerator SetDown(Transform unit, float radius)
    {
        var start = unit.Position;
        var floor = Physics.CircleCast(start.XY(), radius, -Vector2.UnitY, HighestFall, _floors);
        if (!floor) yield break;
        for (var (fallen, speed) = (0f, 0f); IsInScene && fallen < floor.Distance;)
        {
            speed -= Physics.Gravity.Y * Clock.Delta;
            fallen = Math.Min(fallen + speed * Clock.Delta, floor.Distance);
            unit.Position = start - Vector3.UnitY * fallen;
            yield return Wait.Frame;
        }
    }

    // An error must not leave the unit frozen.
    bool TryStep(IEnumerator steps)
    {
        try { return steps.MoveNext(); }
        catch (Exception error) { Log.Exception(error, this); }
        return false;
    }

    void CutSceneShort()
    {
        StopAllRoutines();
        EndScene();
    }

    void EndScene()
    {
        IsInScene = false;
        while (_undoActions.TryPop(out var undo)) Guard.Run(undo, this);
    }
}
