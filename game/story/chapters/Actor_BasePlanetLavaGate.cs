/*
 * Reacts to the first touch of the Filter in each run while the player is released. A unit without
 * the skin hears the lines that fit the progress so far, has the rocket launch section unlocked,
 * and then receives the damage effect. A unit wearing the skin completes the passage mission,
 * unless the section for finding the skin is already complete. Both reactions run as scenes
 * through PlayScene.
 */
namespace Blastrix;

/// <summary>
/// The lava pool that only the lava-proof skin can cross. Once per run, it tells any other unit what to do, and burns it.
/// </summary>
public class Actor_BasePlanetLavaGate : StoryChapter
{
    const float BurnSeconds = 5;

    DS_BasePlanetLavaGate _gate = null!;
    /// <summary>
    /// The run count at the last reaction; -1 means none yet.
    /// </summary>
    int _lastTriggeredAttempt = -1;

    public static bool IsLavaProofBlastrix => GateBarrier.IsWorn(StoryFlow.Blastrix_LavaGate);

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _gate = GetDataSet<DS_BasePlanetLavaGate>();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _gate.BlockingGO.SetActive(true);
        _gate.Filter.Register(OnTouched);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _gate.BlockingGO.OrNull()?.SetActive(false);
        _gate.Filter.Unregister(OnTouched);
    }

    void OnTouched(Collider collider, IActor? unit)
    {
        var attempt = GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelCount;
        // A touch before release returns without storing the run, so it does not use up the run's
        // one reaction.
        if (attempt == _lastTriggeredAttempt || !BrixGameStateProvider.IsPlayerReleased) return;
        _lastTriggeredAttempt = attempt;
        if (!IsLavaProofBlastrix) PlayScene(TurnAway(unit!));
        else if (!IsSectionCompleted(StoryFlow.MissionSection_FindLavaBlastrix)) PlayScene(LetPass());
    }

    IEnumerator TurnAway(IActor unit)
    {
        // Read before the section is unlocked below, since Advice would otherwise find it unlocked
        // and never reach FirstMeetDialogues.
        var lines = Advice();
        MissionsController.UnlockMissionSection(StoryFlow.MissionSection_RocketLaunch!);
        yield return Say(lines);
        unit.TryAddEffect(this, this, _gate.DamageBlueprint, BurnSeconds, beginEffect: true, setParentOnEnter: true,
            snapPosRotToParent: true);
    }

    // Check the skin's own lock: the mission section of the skin also contains the passage through this gate, so it says nothing about the
    // skin.
    BrixDialogue[] Advice() =>
        StoryFlow.Blastrix_LavaGate!.GetDataSet<DS_LockedItem>().IsUnlocked ? [_gate.BlastrixFoundButNotEquippedDialogue]
        : IsSectionCompleted(StoryFlow.MissionSection_RocketLaunch) ? [_gate.RocketLaunchedButBlastrixNotFoundDialogue]
        : MissionsController.IsMissionSectionUnlocked(StoryFlow.MissionSection_RocketLaunch!) ? [_gate.RocketNotLaunchedDialogue]
        : _gate.FirstMeetDialogues;

    IEnumerator LetPass()
    {
        // Completed before the lines, so that cutting them short does not lose the passage.
        Complete(StoryFlow.Mission_LavaGatePassed);
        yield return Say(_gate.BlockEndedDialogue);
    }
}

public class DS_BasePlanetLavaGate : DataSet
{
    /// <summary>
    /// Active for as long as the chapter runs, for a unit with the skin too.
    /// </summary>
    public SceneObject BlockingGO;
    public Trigger2DFilter Filter;
    public SceneObject DamageBlueprint;
    public BrixDialogue[] FirstMeetDialogues = [], BlockEndedDialogue = [];
    public BrixDialogue RocketNotLaunchedDialogue = new(), RocketLaunchedButBlastrixNotFoundDialogue = new(),
        BlastrixFoundButNotEquippedDialogue = new();
}

public class MNF_BasePlanetLavaGate : TemplateSingleDataManifest<DS_BasePlanetLavaGate>;
