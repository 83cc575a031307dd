/*
 * Watches for visits with one routine that prepares the cave when a visit begins and clears it
 * when the visit ends. Prepare looks at the saved victory and the unit's height, and either lands
 * the unit at once, waits for the floor trigger, or opens the connection. Landing starts Crash or
 * Challenge, depending on whether the wings are unlocked, and Challenge leads through Fight to
 * Complete. The running interaction and the open dialogue are kept in fields, so that Clear can
 * end them at any step.
 */
namespace Blastrix;

/// <summary>
/// The chapter in Razivod's cave: the long fall, the hard landing without wings, and the fight with wings. Its user is the chamber. Only
/// the victory and the first briefing are saved; everything else is set up on each visit.
/// </summary>
public class Actor_BasePlanetRazivodFall : Actor
{
    const float CrashDamage = 80;
    static readonly Wait Beat = Wait.Seconds(1);

    [Authored] DSGetter<DS_BasePlanetRazivodFall> _gateData = new();
    [Authored] DSGetter<DS_StoryFlowGlobal> _storyGlobal = DSGetter<DS_StoryFlowGlobal>.SingleGlobal();
    [Authored] DSGetter<DS_StoryFlowPersistent> _storyPersistent = DSGetter<DS_StoryFlowPersistent>.SingleGlobal();
    [Authored] DSGetter<DS_DialogueSystem> _dialogueSystem = DSGetter<DS_DialogueSystem>.SingleGlobal();
    /// <summary>Resolved on the boss.</summary>
    [Authored] DSGetter<INumericAttribute> _razivodHealth = new();
    /// <summary>Minimizes the HUD while it is enabled.</summary>
    [Authored] InGamePanelMinimizeRequester _inGamePanel;

    DS_InterLayer _interLayer = null!;
    Routine? _interaction;
    /// <summary>
    /// The dialogue that Say is waiting for, or null. Replacing or clearing it also ends that wait.
    /// </summary>
    BrixDialogueRequest? _talk;

    public bool IsRazivodDefeated => Missions.IsMissionCompleted(Cave.FallPassedMission);
    public static bool PlayerReleased => BrixGameStateProvider.IsPlayerReleased;

    static IMissionsController Missions => GlobalServices.GetService<IMissionsController>();
    DS_BasePlanetRazivodFall Cave => _gateData.Required;
    ItemKeyProvider Wings => _storyGlobal.Required.Ability_FallRequired!;
    ItemKeyProvider Section => _storyGlobal.Required.MissionSection_RazivodFall!;
    bool IsVisited => _interLayer.IsPlayerInLayer && PlayerReleased;
    /// <summary>
    /// The first member of the boss group, or null while the group is empty, so callers must expect
    /// null before the boss appears and after it is gone.
    /// </summary>
    IActor? Boss => ActorUtility.GetGlobalList(Cave.RazivodKey.ID) is [var boss, ..] ? boss : null;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        // Cave, Wings and Section read these getters through Required, so the lookups come before
        // the first use of Cave below.
        _gateData.GetDataSet(this);
        _storyGlobal.GetDataSet(this);
        _storyPersistent.GetDataSet(this);
        _dialogueSystem.GetDataSet(this);
        Cave.RazivodFightController.InitializeIfNot();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _interLayer = UserActor!.GetDataSet<DS_InterLayer>();
        Cave.RebasePlatformConnection.sceneObject.SetActive(false);
        Cave.BlockingGO.SetActive(!IsRazivodDefeated);
        if (IsRazivodDefeated) Connect();
        StartRoutine(WatchVisits());
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        // The connection outlives single visits, so Clear leaves it alone and it is taken down
        // only here.
        Disconnect();
        Clear();
    }

    /// <summary>
    /// Polls each frame. The unit is taken once, at the start of the visit, and a visit ends as
    /// soon as the player leaves the layer or is no longer released.
    /// </summary>
    IEnumerator WatchVisits()
    {
        while (true)
        {
            while (!IsVisited) yield return null;
            Prepare(_interLayer.BlastrixInLayer!);
            while (IsVisited) yield return null;
            Clear();
        }
    }

    void Prepare(IActor unit)
    {
        var isBeaten = IsRazivodDefeated;
        SetLocked(!isBeaten);
        Cave.BlockingGO.SetActive(!isBeaten);
        Cave.ExplosionForbiddingArea.SetActive(!isBeaten);
        if (isBeaten) Connect();
        else if (IsOnFloor(unit)) Land(unit); // the floor's trigger would not be raised again
        else Cave.FloorTriggerFilter.Register(OnLanded);

        var exitLock = Cave.SpeedyFall.ExitLockCollider;
        // A unit that is already under the exit lock when the visit begins skips the long fall,
        // and the way up is closed at once.
        var isBelow = unit.MovementTransform.Position.Y < exitLock.transform.Position.Y;
        Cave.SpeedyFall.sceneObject.SetActive(!isBelow);
        exitLock.enabled = isBelow;
        // Not reached together with the OnLanded registration above, which needs an undefeated
        // boss. After the victory, a unit that falls in starts flying when it touches the floor.
        if (isBeaten && !isBelow) Cave.FloorTriggerFilter.Register(OnLandedAfterVictory);
    }

    /// <summary>
    /// The margin of 1 counts a unit just above the trigger as landed: with the trigger at height
    /// 10, a unit at 10.9 is on the floor and one at 11 is not.
    /// </summary>
    bool IsOnFloor(IActor unit) => unit.MovementTransform.Position.Y < Cave.FloorTriggerFilter.transform.Position.Y + 1;

    /// <summary>
    /// Resets everything at the end of a visit, at any step. The door stays closed, or a unit on its way home would fall through.
    /// </summary>
    void Clear()
    {
        StopRoutine(_interaction);
        Cave.RazivodFightController.StopIfNot();
        Cave.SpeedyFall.sceneObject.SetActive(false);
        // Each handler removes itself on landing, so these calls matter when the visit ends in
        // mid-fall.
        Cave.FloorTriggerFilter.Unregister(OnLanded);
        Cave.FloorTriggerFilter.Unregister(OnLandedAfterVictory);
        Cave.AIModelParent.SetActive(false);
        Cave.ExplosionForbiddingArea.SetActive(false);
        Cave.GunSwitcher.DisableBossFightGun();
        SetLocked(false);
        EndTalk();
    }

    /// <summary>
    /// Lock and minimized HUD go together here, but Crash and a lost fight give back the HUD alone
    /// and leave the lock to Clear.
    /// </summary>
    void SetLocked(bool isLocked)
    {
        if (isLocked) _interLayer.LockRequestingActors.Add(this);
        else _interLayer.LockRequestingActors.Remove(this);
        _inGamePanel.enabled = isLocked;
    }

    void OnLandedAfterVictory(Collider collider, IActor? unit)
    {
        Cave.FloorTriggerFilter.Unregister(OnLandedAfterVictory);
        unit!.GetService<IAbilityUserService>().TryUseAbility(Wings, null);
    }

    void OnLanded(Collider collider, IActor? unit)
    {
        Cave.FloorTriggerFilter.Unregister(OnLanded);
        Land(unit!);
    }

    void Land(IActor unit) => _interaction = StartRoutine(Wings.GetDataSet<DS_LockedItem>().IsUnlocked ? Challenge(unit) : Crash(unit));

    IEnumerator Crash(IActor unit)
    {
        // Leave the unit one point of health, because the player still has to learn where the wings are.
        var spare = HealthOf(unit).Current - 1;
        // With 100 health, spare is 99 and the value is -80, which leaves 20. With 50 health,
        // spare is 49 and the value is -49, which leaves 1. At 1 or less, the clamp gives 0.
        unit.TryAddEffect(this, this, Cave.DamageBlueprint, beginEffect: true, setParentOnEnter: true, snapPosRotToParent: true,
            effect => effect.GetDataSet<FloatEffectDataset>().Value = -Math.Clamp(spare, 0, CrashDamage));
        BringOutCompanion(unit);
        yield return Beat;
        // Must be read before the section is unlocked, or the first meeting would never be told.
        // Later crashes play only the blocked line.
        var isFirstTime = !Missions.IsMissionSectionUnlocked(Section);
        if (isFirstTime) Missions.UnlockMissionSection(Section);
        yield return Say(isFirstTime ? [.. Cave.FirstMeetDialogues, Cave.BlockedDialogue] : [Cave.BlockedDialogue]);
        Cave.AIModel.Disappear(StoryAIModel.Direction.Top).Forget(this);
        _inGamePanel.enabled = false;
    }

    IEnumerator Challenge(IActor unit)
    {
        // Also needed here, because a unit can arrive with wings without ever having crashed.
        Missions.UnlockMissionSection(Section);
        var story = _storyPersistent.Required;
        if (!story.BeforeRazivodDialogueShown) BringOutCompanion(unit);
        Cave.GunSwitcher.EnableBossFightGun();
        yield return Beat;
        if (!story.BeforeRazivodDialogueShown)
        {
            yield return Say([Cave.BeforeRazivodFightDialogue]);
            // Set only after the dialogue, so a briefing that was cut off is not counted as shown.
            story.BeforeRazivodDialogueShown = true;
        }
        yield return Fight(unit);
    }

    IEnumerator Fight(IActor unit)
    {
        Cave.AIModelParent.SetActive(false);
        // Explosions are forbidden only from arrival until this point, while the blocking object
        // stays until the victory.
        Cave.ExplosionForbiddingArea.SetActive(false);
        // The boss may join its group some frames after the controller begins, hence the wait
        // below.
        Cave.RazivodFightController.BeginIfNot();
        while (Boss is null) yield return null;
        var (unitHealth, bossHealth) = (HealthOf(unit), _razivodHealth.GetDataSet(Boss)!);
        while (unitHealth.Current > 0 && bossHealth.Current > 0) yield return null;
        // The unit is checked first, so if both reach zero in the same frame, the fight counts as
        // lost and no victory is saved.
        if (unitHealth.Current <= 0)
        {
            _inGamePanel.enabled = false;
            Cave.GunSwitcher.DisableBossFightGun();
            yield break;
        }

        // Save this before the final dialogue, so that going home or quitting during it does not bring the boss back.
        Cave.FallPassedMission.GetDataSet<DS_MissionItem>().TryUnlockMission();
        Cave.RazivodReward.Pay();
        yield return Beat;
        BringOutCompanion(unit);
        yield return Beat;
        yield return Say([Cave.RazivodDefeatedDialogue]);
        Complete();
    }

    /// <summary>
    /// If the visit ends before this step, Clear releases the lock and the gun, and the next
    /// Prepare opens the way and connects the platform. Only the placing and the blast of the
    /// reward are missed.
    /// </summary>
    void Complete()
    {
        Cave.GunSwitcher.DisableBossFightGun();
        Cave.AIModel.Disappear(StoryAIModel.Direction.Top).Forget(this);
        SetLocked(false);
        Cave.BlockingGO.SetActive(false);
        // The boss can already have left its group after the dialogue; the reward then blasts from
        // where it stands.
        if (Boss is { } boss) Cave.RazivodReward.transform.Position = boss.MovementTransform.Position + new Vector3(0, 0.5f, 0);
        Cave.RazivodReward.StartBlast().Forget(this);
        Connect();
    }

    static INumericAttribute HealthOf(IActor unit) => unit.GetDataSet<IBlastrixAttributeProvider>().HealthAttribute!;

    void BringOutCompanion(IActor unit)
    {
        Cave.AIModelParent.SetActive(true);
        Cave.AIModel.ShowUp(unit, StoryAIModel.Direction.Right).Forget(this);
    }

    // A separate routine, because it must continue if the visit ends during the dialogue.
    IEnumerator Say(BrixDialogue[] lines)
    {
        var said = _talk = _dialogueSystem.Required.RequestDialogue(lines);
        while (_talk == said && !said.IsDialogueSequenceEnded) yield return null;
        // Skipped when another request has taken over or Clear has already ended this one.
        if (_talk == said) EndTalk();
    }

    void EndTalk()
    {
        // Closes the dialogue only while this chapter's request is the active one, so a dialogue
        // opened by something else stays open.
        if (_talk is not null && _dialogueSystem.Required.ActiveDialogueRequest == _talk && !IsBeingDestroyed)
            _dialogueSystem.Required.CloseDialogue();
        _talk = null;
    }

    void Connect()
    {
        Cave.RebasePlatformConnection.sceneObject.SetActive(true);
        // Reached from OnBegin, Prepare and Complete, so the connection may already be running.
        if (!Cave.RebasePlatformConnection.IsRunning) this.StartTransientUsedActor(Cave.RebasePlatformConnection);
    }

    void Disconnect()
    {
        Cave.RebasePlatformConnection.StopIfNot();
        Cave.RebasePlatformConnection.sceneObject.SetActive(false);
    }
}
