/*
 * Runs the gate as a chain of scenes, each chosen from the missions completed so far. OnBegin sets
 * the objects for an open or a closed gate. A unit in the Filter area then starts either
 * AskForCell, which unlocks the mission section and starts the cable, or UnlockGate, which
 * completes the mission of bringing the cell. The end of UnlockGate clears the block and arms the
 * socket trigger, and reaching the socket plays the timeline. Both triggers are also checked for a
 * unit that is already inside, since it would raise no new enter event.
 */
namespace Blastrix;

/// <summary>
/// The great door, which has no power. The robot sends the player to find an energy cell, and opens the way to the socket once it is found.
/// </summary>
public class Actor_BasePlanetEnergyCellGateControl : StoryChapter
{
    public const string UploadRequest = "UnlockEnergyCellMissionSection";
    const float SecondsBetweenReminders = 45;

    DS_EnergyCellGate _gate = null!;
    /// <summary>
    /// Starts 45 seconds in the past, so that the first reminder is due as soon as the clock has
    /// passed 0.
    /// </summary>
    float _lastActivatedTime = -SecondsBetweenReminders;

    public static ItemKeyProvider EnergyCellSection => StoryFlow.MissionSection_EnergyCell!;
    public ItemKeyProvider FindEnergyCellMission => _gate.FindEnergyCellMissionKey;
    public ItemKeyProvider BringEnergyCellMission => _gate.BringEnergyCellMissionKey;

    static bool IsTaskKnown => MissionsController.IsMissionSectionUnlocked(EnergyCellSection);

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _gate = GetDataSet<DS_EnergyCellGate>();
        _gate.PlatformConnector.UserActor = this;
        _gate.PlatformConnector.InitializeIfNot();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        var isOpen = IsSectionCompleted(EnergyCellSection);
        _gate.PlatformConnector.sceneObject.SetActive(false);
        _gate.EnergyPlugNavigateZone.SetActive(false);
        _gate.BlockingGO.SetActive(!isOpen);
        _gate.Door.SetActive(!isOpen);
        _gate.PluggedEnergyCell.SetActive(isOpen);
        // With the task already known, AskForCell will not start the cable again, so it is started
        // here.
        if (isOpen || IsTaskKnown) Connect();
        if (isOpen) return;
        _gate.AIModel.sceneObject.SetActive(true);
        _gate.Filter.onTriggerEnterEvent += OnApproached;
        GreetWhoeverIsInside();
    }

    protected override void OnStop()
    {
        base.OnStop();
        _gate.Filter.onTriggerEnterEvent -= OnApproached;
        _gate.EnergyPlugTimelineTrigger.onTriggerEnterEvent -= OnSocketReached;
        _gate.PlatformConnector.StopIfNot();
        if (IsBeingDestroyed) return;
        _gate.BlockingGO.SetActive(false);
        _gate.Door.SetActive(false);
        _gate.AIModel.sceneObject.SetActive(false);
    }

    protected override void OnReleasedChanged(bool isReleased)
    {
        base.OnReleasedChanged(isReleased);
        if (isReleased) GreetWhoeverIsInside();
    }

    /// <summary>For testing: lets the unit insert the cell.</summary>
    public void TestPlugTimeline() => ArmSocket();

    void GreetWhoeverIsInside()
    {
        if (_gate.Filter.TriggeredActors.FirstOrDefault() is { Value: { } unit } inside) OnApproached(inside.Key, unit);
    }

    void OnApproached(Collider collider, IActor? unit)
    {
        // With both missions complete there is nothing left to do. With the search complete, the
        // gate is unlocked. Otherwise the robot asks for the cell: at once if the task is new, and
        // after that only when more than 45 seconds have passed, so a talk that ended at 100 is
        // not repeated before 145.
        if (IsCompleted(BringEnergyCellMission) && IsCompleted(FindEnergyCellMission)) return;
        if (IsCompleted(FindEnergyCellMission)) PlayScene(UnlockGate(unit!));
        else if (!IsTaskKnown || Clock.Now - _lastActivatedTime > SecondsBetweenReminders) PlayScene(AskForCell(unit!));
    }

    IEnumerator AskForCell(IActor unit)
    {
        yield return BringRobotIn(unit);
        // Chosen before the section is unlocked below, because IsTaskKnown is true from then on
        // and the first greeting would be left out.
        BrixDialogue[] lines = IsTaskKnown ? _gate.BlockedDialogue : [.. _gate.FirstMeetDialogues, .. _gate.BlockedDialogue];
        if (!IsTaskKnown)
        {
            MissionsController.UnlockMissionSection(EnergyCellSection);
            DS_GameCloudSyncPersistent.GlobalSingle.RequestUpload(UploadRequest);
            Connect();
        }
        yield return Say(lines);
        // Set after the lines, so that the pause counts from the end of the talk.
        _lastActivatedTime = Clock.Now;
    }

    IEnumerator UnlockGate(IActor unit)
    {
        yield return BringRobotIn(unit);
        yield return Say(_gate.BlockEndedDialogue);
        _gate.EnergyPlugCamera.SetActive(false);
        Complete(BringEnergyCellMission);
        // The mission is complete, so the way must open even if the robot's exit is interrupted.
        AtSceneEnd(OpenWayToSocket);
        yield return WaitFor(SendOff(_gate.AIModel));
    }

    IEnumerator BringRobotIn(IActor unit)
    {
        yield return WaitFor(CallRobot(_gate.AIModel, unit));
        yield return Wait.Seconds(0.25f);
        ShowDuringScene(_gate.EnergyPlugCamera);
    }

    void OpenWayToSocket()
    {
        // If the chapter has stopped by the time the scene ends, the gate must stay put away;
        // arming the socket would bring the door back.
        if (!IsRunning) return;
        Log.Info("Unlocking gate", this);
        _gate.BlockingGO.SetActive(false);
        Connect();
        ArmSocket();
    }

    void Connect()
    {
        _gate.PlatformConnector.sceneObject.SetActive(true);
        _gate.PlatformConnector.BeginIfNot();
    }

    void ArmSocket()
    {
        _gate.Door.SetActive(true);
        _gate.PluggedEnergyCell.SetActive(false);
        _gate.EnergyPlugNavigateZone.SetActive(true);
        var socket = _gate.EnergyPlugTimelineTrigger;
        // Removed first so that arming twice, as a test call can do, leaves a single handler.
        socket.onTriggerEnterEvent -= OnSocketReached;
        socket.onTriggerEnterEvent += OnSocketReached;
        if (socket.TriggeredActors.FirstOrDefault() is { Value: { } unit } inside) OnSocketReached(inside.Key, unit);
    }

    void OnSocketReached(Collider collider, IActor? unit)
    {
        // One entry is enough; without this, stepping out and in again would replay the timeline.
        _gate.EnergyPlugTimelineTrigger.onTriggerEnterEvent -= OnSocketReached;
        _gate.EnergyPlugNavigateZone.SetActive(false);
        _gate.PluggedEnergyCell.SetActive(true);
        _gate.EnergyPlugTimeline.Play();
        PlayScene(WatchDoor());
    }

    IEnumerator WatchDoor()
    {
        yield return Wait.Frame; // if the unit was already at the socket, the end of the last cut-scene still turns off the camera
        ShowDuringScene(_gate.EnergyPlugCamera);
        while (_gate.EnergyPlugTimeline.IsPlaying) yield return Wait.Frame;
    }
}

/// <summary>
/// The two barriers go one after the other: BlockingGO when the scene about the found cell ends,
/// Door only through the timeline that the socket starts.
/// </summary>
public class DS_EnergyCellGate : DataSet
{
    public SceneObject BlockingGO;
    public StoryAIModel AIModel;
    public TriggerArea2D Filter;
    public ItemKeyProvider FindEnergyCellMissionKey, BringEnergyCellMissionKey;
    /// <summary>The cable to the platform. It runs once the robot has explained the task.</summary>
    public Actor PlatformConnector;
    /// <summary>Opens the door.</summary>
    public TimelineDirector EnergyPlugTimeline;
    public SceneObject Door;
    public SceneObject PluggedEnergyCell;
    public TriggerArea2D EnergyPlugTimelineTrigger;
    public SceneObject EnergyPlugNavigateZone;
    public SceneObject EnergyPlugCamera;
    public BrixDialogue[] FirstMeetDialogues = [], BlockedDialogue = [];
    public BrixDialogue BlockEndedDialogue = new();
}

public class MNF_EnergyCellGate : TemplateSingleDataManifest<DS_EnergyCellGate>;
