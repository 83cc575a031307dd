namespace Blastrix;

/// <summary>The rocket in its silo. The robot asks for fuel; with enough fuel, the rocket takes the unit to another map.</summary>
public class Actor_BeachMapRocketControl : StoryChapter
{
    const float SecondsBetweenTalks = 15, SizeInShip = 0.6f;

    [Authored] AsyncEventField<MapRequestArgs> _loadMap = new();
    [Authored] GenericKey _launchPanelKey;
    DS_BeachMapRocket _rocket = null!;
    float _lastInteractionTime = -50;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _rocket = GetDataSet<DS_BeachMapRocket>();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _rocket.Filter.Register(OnTouched);
        var isLaunched = RocketProgress.IsLaunched;
        ShowTankLevel();
        _rocket.Ship.SetActive(!isLaunched);
        _rocket.AIModel.SetActive(!isLaunched);
        _rocket.NavigateZone.SetActive(!IsCompleted(StoryFlow.Mission_FindRocketPot));
        if (!isLaunched) return;
        MissionsController.UnlockMissionSection(StoryFlow.MissionSection_FindLavaBlastrix!);
        StopIfNot();
    }

    protected override void OnStop()
    {
        base.OnStop();
        _rocket.Ship.OrNull()?.SetActive(false);
        _rocket.Filter.Unregister(OnTouched);
    }

    void OnTouched(Collider collider, IActor? unit)
    {
        if (Clock.Now - _lastInteractionTime >= SecondsBetweenTalks && !RocketProgress.IsLaunched) PlayScene(Visit(unit!));
    }

    IEnumerator Visit(IActor unit)
    {
        _lastInteractionTime = Clock.Now;
        ShowTankLevel();
        _rocket.NavigateZone.SetActive(false);
        ShowDuringScene(_rocket.Camera);
        Hold(unit, "RocketLaunch"); // at once, or the unit keeps rolling and is hidden by the rocket
        BrixDialogue[] greeting = IsCompleted(StoryFlow.Mission_FindRocketPot) ? [] : _rocket.FirstMeetDialogues;
        Complete(StoryFlow.Mission_FindRocketPot);
        if (!RocketProgress.HasEnoughFuel)
        {
            var tankLevel = Filled(Filled(_rocket.BlockedDialogue, "<current>", RocketProgress.Fuel), "<required>",
                RocketProgress.RequiredFuel.Count);
            yield return Say([.. greeting, tankLevel]);
            yield break;
        }

        // Do both at once. The rocket is gone from now on, so a player who quits during the flight needs the Moon on the map panel.
        Complete(StoryFlow.Mission_RocketLaunched);
        MissionsController.UnlockMissionSection(StoryFlow.MissionSection_FindLavaBlastrix!);
        yield return Say([.. greeting, .. _rocket.BlockEndedDialogue]);
        yield return Launch(unit);
    }

    void ShowTankLevel()
    {
        var share = RocketProgress.IsLaunched ? 0 : Math.Min(1, (float)RocketProgress.Fuel / RocketProgress.RequiredFuel.Count);
        _rocket.TankLevel.LocalScale = new(1, share, 1);
    }

    IEnumerator Launch(IActor unit)
    {
        GlobalServices.GetService<IGameStateDependentPanelProvideService>()
            .PreparePanel(_launchPanelKey, null, null, alsoOpen: true, BlastrixGameState.Release);
        _rocket.Timeline.Play();
        _rocket.AIModel.SetActive(false);
        Board(unit);
        for (var timer = new Timer(_rocket.Timeline.Duration - 0.5f); timer.Tick();)
        {
            unit.MovementTransform.Position = _rocket.BlastrixPositionInShip.Position;
            yield return Wait.Frame;
        }

        _rocket.Timeline.Stop();
        _rocket.Ship.SetActive(false);
        _loadMap.TryStartSequencedEvent(this, null, new(_rocket.RocketLoadedMap));
        // The unit stays frozen until this map is unloaded.
        while (true) yield return Wait.Frame;
    }

    void Board(IActor unit)
    {
        var body = unit.MovementTransform;
        unit.GetDataSet<DS_BlastrixSkinOwner>().ActiveSkinInstance?.GetDataSet<DS_BlastrixSkin>().Status =
            ShellVisualPartsStatus.SnappedToMin;
        (body.LocalRotation, body.LocalScale) = (Quaternion.Identity, new(SizeInShip));
        AtSceneEnd(() =>
        {
            body.OrNull()?.LocalScale = Vector3.One;
            _rocket.Timeline.OrNull()?.Stop();
        });
    }
}

public class DS_BeachMapRocket : DataSet
{
    public SceneObject Ship;
    /// <summary>The robot that waits beside the rocket.</summary>
    public SceneObject AIModel;
    public Trigger2DFilter Filter;
    public TimelineDirector Timeline;
    public ItemKeyProvider RocketLoadedMap;
    /// <summary>Points to the rocket until the player has found it.</summary>
    public SceneObject NavigateZone;
    public SceneObject Camera;
    public Transform BlastrixPositionInShip;
    /// <summary>The fuel in the tank's window, which is scaled to the amount.</summary>
    public Transform TankLevel;
    public BrixDialogue[] FirstMeetDialogues = [], BlockEndedDialogue = [];
    /// <summary>Its text contains "&lt;current&gt;" and "&lt;required&gt;" for the amounts of fuel.</summary>
    public BrixDialogue BlockedDialogue = new();
}

public class MNF_BeachMapRocket : TemplateSingleDataManifest<DS_BeachMapRocket>;
