namespace Blastrix;

/// <summary>The great door without power. The robot sends the player for a cell, and opens the way to the socket once it is found.</summary>
public class Actor_BasePlanetEnergyCellGateControl : StoryChapter
{
    public const string UploadRequest = "UnlockEnergyCellMissionSection";
    const float SecondsBetweenReminders = 45;

    DS_EnergyCellGate gate = null!;
    float _lastActivatedTime = -SecondsBetweenReminders;

    public static ItemKeyProvider EnergyCellSection => StoryFlow.MissionSection_EnergyCell!;
    public ItemKeyProvider FindEnergyCellMission => gate.FindEnergyCellMissionKey;
    public ItemKeyProvider BringEnergyCellMission => gate.BringEnergyCellMissionKey;

    static bool IsTaskKnown => MissionsController.IsMissionSectionUnlocked(EnergyCellSection);

    protected override void OnInitialize()
    {
        base.OnInitialize();
        gate = GetDataSet<DS_EnergyCellGate>();
        gate.PlatformConnector.UserActor = this;
        gate.PlatformConnector.InitializeIfNot();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        var isOpen = IsSectionCompleted(EnergyCellSection);
        gate.PlatformConnector.sceneObject.SetActive(false);
        gate.EnergyPlugNavigateZone.SetActive(false);
        gate.BlockingGO.SetActive(!isOpen);
        gate.Door.SetActive(!isOpen);
        gate.PluggedEnergyCell.SetActive(isOpen);
        if (isOpen || IsTaskKnown) Connect();
        if (isOpen) return;
        gate.AIModel.sceneObject.SetActive(true);
        gate.Filter.onTriggerEnterEvent += OnApproached;
        GreetWhoeverIsInside();
    }

    protected override void OnStop()
    {
        base.OnStop();
        gate.Filter.onTriggerEnterEvent -= OnApproached;
        gate.EnergyPlugTimelineTrigger.onTriggerEnterEvent -= OnSocketReached;
        gate.PlatformConnector.StopIfNot();
        if (IsBeingDestroyed) return;
        gate.BlockingGO.SetActive(false);
        gate.Door.SetActive(false);
        gate.AIModel.sceneObject.SetActive(false);
    }

    protected override void OnReleasedChanged(bool isReleased)
    {
        base.OnReleasedChanged(isReleased);
        if (isReleased) GreetWhoeverIsInside();
    }

    /// <summary>Lets the unit plug the cell in.</summary>
    public void TestPlugTimeline() => ArmSocket();

    void GreetWhoeverIsInside()
    {
        if (gate.Filter.TriggeredActors.FirstOrDefault() is { Value: { } unit } inside) OnApproached(inside.Key, unit);
    }

    void OnApproached(Collider collider, IActor? unit)
    {
        if (IsCompleted(BringEnergyCellMission) && IsCompleted(FindEnergyCellMission)) return;
        if (IsCompleted(FindEnergyCellMission)) PlayScene(UnlockGate(unit!));
        else if (!IsTaskKnown || Clock.Now - _lastActivatedTime > SecondsBetweenReminders) PlayScene(AskForCell(unit!));
    }

    IEnumerator AskForCell(IActor unit)
    {
        yield return BringRobotIn(unit);
        BrixDialogue[] lines = IsTaskKnown ? gate.BlockedDialogue : [.. gate.FirstMeetDialogues, .. gate.BlockedDialogue];
        if (!IsTaskKnown)
        {
            MissionsController.UnlockMissionSection(EnergyCellSection);
            DS_GameCloudSyncPersistent.GlobalSingle.RequestUpload(UploadRequest);
            Connect();
        }
        yield return Say(lines);
        _lastActivatedTime = Clock.Now;
    }

    IEnumerator UnlockGate(IActor unit)
    {
        yield return BringRobotIn(unit);
        yield return Say(gate.BlockEndedDialogue);
        gate.EnergyPlugCamera.SetActive(false);
        Complete(BringEnergyCellMission);
        // The mission is complete, so the way must open even if the robot's exit is cut short.
        AtSceneEnd(OpenWayToSocket);
        yield return WaitFor(SendOff(gate.AIModel));
    }

    IEnumerator BringRobotIn(IActor unit)
    {
        yield return WaitFor(CallRobot(gate.AIModel, unit));
        yield return Wait.Seconds(0.25f);
        ShowDuringScene(gate.EnergyPlugCamera);
    }

    void OpenWayToSocket()
    {
        if (!IsRunning) return;
        Log.Info("Unlocking gate", this);
        gate.BlockingGO.SetActive(false);
        Connect();
        ArmSocket();
    }

    void Connect()
    {
        gate.PlatformConnector.sceneObject.SetActive(true);
        gate.PlatformConnector.BeginIfNot();
    }

    void ArmSocket()
    {
        gate.Door.SetActive(true);
        gate.PluggedEnergyCell.SetActive(false);
        gate.EnergyPlugNavigateZone.SetActive(true);
        var socket = gate.EnergyPlugTimelineTrigger;
        socket.onTriggerEnterEvent -= OnSocketReached;
        socket.onTriggerEnterEvent += OnSocketReached;
        if (socket.TriggeredActors.FirstOrDefault() is { Value: { } unit } inside) OnSocketReached(inside.Key, unit);
    }

    void OnSocketReached(Collider collider, IActor? unit)
    {
        gate.EnergyPlugTimelineTrigger.onTriggerEnterEvent -= OnSocketReached;
        gate.EnergyPlugNavigateZone.SetActive(false);
        gate.PluggedEnergyCell.SetActive(true);
        gate.EnergyPlugTimeline.Play();
        PlayScene(WatchDoor());
    }

    IEnumerator WatchDoor()
    {
        ShowDuringScene(gate.EnergyPlugCamera);
        while (gate.EnergyPlugTimeline.IsPlaying) yield return Wait.Frame;
    }
}

public class DS_EnergyCellGate : DataSet
{
    public SceneObject BlockingGO = null!;
    public StoryAIModel AIModel = null!;
    public TriggerArea2D Filter = null!;
    public ItemKeyProvider FindEnergyCellMissionKey = null!, BringEnergyCellMissionKey = null!;
    /// <summary>The cable up to the platform. It runs once the robot has explained the task.</summary>
    public Actor PlatformConnector = null!;
    /// <summary>Opens the door.</summary>
    public TimelineDirector EnergyPlugTimeline = null!;
    public SceneObject Door = null!;
    public SceneObject PluggedEnergyCell = null!;
    public TriggerArea2D EnergyPlugTimelineTrigger = null!;
    public SceneObject EnergyPlugNavigateZone = null!;
    public SceneObject EnergyPlugCamera = null!;
    public BrixDialogue[] FirstMeetDialogues = [], BlockedDialogue = [];
    public BrixDialogue BlockEndedDialogue = new();
}

public class MNF_EnergyCellGate : TemplateSingleDataManifest<DS_EnergyCellGate>;
