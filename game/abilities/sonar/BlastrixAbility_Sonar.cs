/*
 * Grows one or two circular waves around the user and detects what they reach. TryUseAbility
 * starts WaveRoutine, which resizes the waves each frame and regularly calls Scan; Scan gathers
 * actors from colliders, buried items and a global group, then marks them as detected.
 * OnAbilityDeactivated hides the waves and ends the camera requests, also when a pulse is cut
 * short. AttentionRoutine runs independently from begin to stop and uses the same search methods
 * to decide on the highlight. Both routines share the list fields, so no result in them may be
 * kept across a yield.
 */
namespace Blastrix;

/// <summary>
/// Sends out a wave that detects hidden objects and reveals buried ones. With the VIP perk a second wave follows. While it is ready, it is
/// highlighted if something important is within reach.
/// </summary>
public class BlastrixAbility_Sonar : BlastrixAbility
{
    /// <summary>
    /// At one scan in 4 frames, 60 frames give 15 scans. The highlight needs 5 successful checks in
    /// a row with a second between them, so something must stay within reach for a little over 4
    /// seconds.
    /// </summary>
    const int FramesPerScan = 4, ChecksUntilAttention = 5;
    const float RegularShake = 1, VIPShake = 0.75f, DirtProbeRadius = 0.2f;

    static readonly QueryFilter ResourceFilter = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Resource);
    static readonly QueryFilter DirtFilter = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);
    static readonly QueryFilter InteractableFilter = new(
        BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.PlayerInteractable, BrixLayersHelper.KnownLayers.Environment), true);
    static readonly Wait BetweenAttentionChecks = Wait.Seconds(1);

    [Authored] DSGetter<DS_Sonar> _sonar = new();
    [Authored] DSGetter<DS_TerrainSpawnedResourcesGlobal> _resourceController = DSGetter<DS_TerrainSpawnedResourcesGlobal>.SingleGlobal();
    [Authored] DSGetter<ListDataSet<Rect>> _mineSpawnForbiddenZones = DSGetter<ListDataSet<Rect>>.SingleGlobal();
    [Authored] EventField<FollowTargetChangeArgs> _targetChangeEvent = new();
    [Authored] EventField<CameraChangeArgs> _cameraSwitchEvent = new();
    [Authored] EventField<Transform> _endFollowEvent = new();
    [Authored] EventField<string> _endCameraEvent = new();
    [Authored] EventField<CameraRigImpulseArgs> _impulse = new();
    [Authored] EventField _radarEvent = new();
    [Authored] GenericKey _cameraKey;
    /// <summary>The global group of undetected actors.</summary>
    [Authored] GenericKey _radarDetectableKey;

    /// <summary>
    /// Reused buffers: each query replaces the content, so read the result before starting the next
    /// one.
    /// </summary>
    readonly List<Collider> _colliders = [];
    readonly List<IActor> _detected = [];
    readonly List<(DS_TerrainSpawnedItemPack Pack, int Index)> _buried = [];
    Routine? _sonarRoutine;
    DS_PlayerAbilityLogic _abilityLogic = null!;
    ItemKeyProvider _item = null!;

    public DS_Sonar Sonar => _sonar.Required;
    public SonarWaveRenderer RegularSonar => Sonar.RegularSonar;
    public SonarWaveRenderer VIPSonar => Sonar.VIPSonar;
    /// <summary>Null on a map without ore.</summary>
    public DS_TerrainSpawnedResourcesGlobal? ResourceController => _resourceController.Data;
    public bool IsVIPBuryEnabled => ResourceController?.IsVIPBuryEnabled == true;

    Vector2 UserPosition => FinalUser.MovementTransform.Position.XY();

    protected override void OnBegin()
    {
        base.OnBegin();
        _sonar.GetDataSet(this);
        // May find nothing, and then there is no VIP wave and FindBuried returns an empty list.
        _resourceController.TryGetDataSet(this);
        _mineSpawnForbiddenZones.TryGetDataSet(this);
        _abilityLogic = DS_PlayerAbilityLogic.GlobalSingle;
        _item = this.GetVariable<ItemKeyProvider>().Value;
        HideWaves();
        StartRoutine(AttentionRoutine());
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        // Without this, a highlight set by AttentionRoutine would outlast the ability, since the
        // stopped routine can't remove it any more.
        _abilityLogic.RemoveAbilityNotification(_item);
    }

    public override bool TryUseAbility(Action? onBeforeUse)
    {
        if (!CanUseAbility)
        {
            Log.Info($"Can't use ability, remaining cooldown: {RemainingCooldown} IsAbilityActive: {IsAbilityActive}");
            return false;
        }
        onBeforeUse?.Invoke();
        IsAbilityActive = true;
        _sonarRoutine = StartRoutine(WaveRoutine());
        _impulse.Raise(this, new(RegularShake));
        PlaySound(Sonar.RegularSonarSound);
        OnAbilityUsed();
        return true;
    }

    protected override void OnAbilityDeactivated()
    {
        this.StopRoutineIfNotNull(ref _sonarRoutine);
        HideWaves();
        // The camera requests would end by themselves, but only after the full pulse.
        _endFollowEvent.Raise(this, transform);
        _endCameraEvent.Raise(this, _cameraKey.ID);
    }

    public void PlaySound(SonarSoundData sonarSoundData) => GlobalServices.GetService<IPooledSoundPlayer>()
        .PlaySound(new(sonarSoundData.SonarSound, sonarSoundData.Volume) { Pitch = sonarSoundData.Pitch });

    void HideWaves() => RegularSonar.IsShown = VIPSonar.IsShown = false;

    IEnumerator WaveRoutine()
    {
        var total = Sonar.DurationTimer;
        var hasVIPWave = IsVIPBuryEnabled;
        // As an example, a duration of 4 with a VIP start of 0.5 and a regular end of 0.75 lets
        // the regular wave run from 0 to 3 and the VIP wave from 2 to 4, so they overlap for 1.
        // Without a VIP wave the regular one takes the whole duration.
        var vipDelay = total.Duration * Sonar.VIPSonarStartIfVIPExist;
        var regular = new Timer(total.Duration * (hasVIPWave ? Sonar.RegularSonarEndIfVIPExist : 1));
        var vip = new Timer(total.Duration - vipDelay);

        RegularSonar.IsShown = true;
        RegularSonar.ShowAndFade(regular.Duration);
        FollowUser();
        _targetChangeEvent.Raise(this, new(transform, total.Duration, 0));
        _cameraSwitchEvent.Raise(this, new(_cameraKey, total.Duration, 0));

        total.Reset();
        for (var frame = 1; total.Tick(); frame++)
        {
            if (regular.Tick()) Grow(RegularSonar, regular);
            else RegularSonar.IsShown = false;

            // The order of the conditions matters: Tick comes last, so the VIP timer doesn't run
            // during the delay and then fills the rest of the pulse.
            if (hasVIPWave && total.ElapsedTime > vipDelay && vip.Tick())
            {
                // IsShown also tells whether the wave has started, so its sound and camera impulse
                // come once per pulse.
                if (!VIPSonar.IsShown) StartVIPWave(vip.Duration);
                Grow(VIPSonar, vip);
            }
            FollowUser();
            if (frame % FramesPerScan == 0) Scan();
            yield return null;
        }
        IsAbilityActive = false;
    }

    /// <summary>
    /// X and Y come from the user, but the sonar keeps its own Z.
    /// </summary>
    void FollowUser() => transform.SetPositionAndRotation(UserPosition.XYZ(transform.Position.Z), Quaternion.Identity);

    /// <summary>
    /// A start scale of 1 and a maximum of 9 give 5 at a percentage of 0.5.
    /// </summary>
    void Grow(SonarWaveRenderer wave, Timer timer) =>
        wave.transform.LocalScale = new(float.Lerp(Sonar.StartScale, Sonar.MaxScale, timer.Percentage));

    void StartVIPWave(float duration)
    {
        VIPSonar.IsShown = true;
        VIPSonar.ShowAndFade(duration);
        PlaySound(Sonar.VipSonarSound);
        _impulse.Raise(this, new(VIPShake));
    }

    /// <summary>
    /// Gathers first and detects afterwards, so that changes caused by a detection can't disturb
    /// the lists and the group while they are being enumerated. The regular wave searches every
    /// source but skips VIP items; the VIP wave reveals nothing but those.
    /// </summary>
    void Scan()
    {
        _detected.Clear();
        if (RegularSonar.IsShown)
        {
            var (center, radius) = (RegularSonar.Center, RegularSonar.Radius);
            GatherColliders(center, radius, ResourceFilter);
            GatherColliders(center, radius, InteractableFilter);
            DetectBuriedTerrainSpawnedItems(center, radius, vipBuriedDetectable: false);
            GatherGroup(center, radius);
        }
        if (VIPSonar.IsShown) DetectBuriedTerrainSpawnedItems(VIPSonar.Center, VIPSonar.Radius, vipBuriedDetectable: true);

        // An actor can be in the list twice, but must only be detected once.
        foreach (var actor in _detected)
        {
            if (Undetected(actor) is not { } detectable) continue;
            _radarEvent.Raise(actor);
            // From here on Undetected returns null for this actor, which covers both a second
            // entry in the list and later scans.
            detectable.IsDetected = true;
            PlaySound(Sonar.DetectSound);
        }
    }

    void GatherColliders(Vector2 center, float radius, QueryFilter filter)
    {
        Physics.OverlapCircle(center, radius, filter, _colliders);
        foreach (var collider in _colliders)
            if (ActorOf(collider, filter) is { } actor) _detected.Add(actor);
    }

    void GatherGroup(Vector2 center, float radius)
    {
        // Without such a group there is nothing to add. The members are tested by their position
        // alone, so they need no collider.
        if (ActorUtility.GetGlobalList(_radarDetectableKey.ID) is not { } group) return;
        foreach (var actor in group)
            if (Vector2.Distance(actor.MovementTransform.Position.XY(), center) < radius) _detected.Add(actor);
    }

    /// <summary>
    /// Reveals the buried items in the circle. Unimportant ones that are no longer in rock stay buried, or they would hang in the air.
    /// </summary>
    void DetectBuriedTerrainSpawnedItems(Vector2 center, float radius, bool vipBuriedDetectable)
    {
        foreach (var (pack, index) in FindBuried(center, radius))
        {
            if (pack.IsVIPBury != vipBuriedDetectable) continue;
            // Important items skip the probe and are revealed even in the open. For the others,
            // null means that no rock lies within DirtProbeRadius of the saved position.
            if (!pack.IsImportantBury && Physics.OverlapCircle(pack.SpawnedItemsSave.Positions[index], DirtProbeRadius, DirtFilter) is null)
                continue;
            pack.OnBuryCancelRequested?.Invoke(index);
            // Read after the request, because the item may only get its actor when it is
            // uncovered.
            if (pack.SpawnedActors[index] is { } actor) _detected.Add(actor);
        }
    }

    /// <summary>Returns a reused snapshot, since revealing an item changes the global lists.</summary>
    List<(DS_TerrainSpawnedItemPack Pack, int Index)> FindBuried(Vector2 center, float radius)
    {
        _buried.Clear();
        if (ResourceController is null) return _buried;
        foreach (var (pack, indexes) in ResourceController.BuriedMines)
        {
            var save = pack.SpawnedItemsSave;
            foreach (var index in indexes)
            {
                // Items in a forbidden zone are left out for both callers: no wave reveals them
                // and they can't cause a highlight.
                if (Vector2.Distance(save.Positions[index], center) >= radius || IsForbidden(save.Positions[index])) continue;
                // The list still contains items that the sonar has already revealed or a blast has destroyed.
                if (pack.IsIDBuried(index) && save.Healths[index] > 0) _buried.Add((pack, index));
            }
        }
        return _buried;
    }

    bool IsForbidden(Vector2 position)
    {
        // A map without zones forbids nothing.
        if (_mineSpawnForbiddenZones.Data is not { } zones) return false;
        foreach (var zone in zones.List)
            if (zone.Contains(position)) return true;
        return false;
    }

    IEnumerator AttentionRoutine()
    {
        // The scale is a diameter, so half of the maximum is the radius of a fully grown wave: a
        // MaxScale of 10 gives a reach of 5.
        var reach = Sonar.MaxScale / 2;
        var checks = 0;
        var hasFlagged = false;
        while (true)
        {
            // One query per frame.
            var isFound = false;
            // Stops at the first hit. While the ability can't be used, no query runs and isFound
            // stays false, so the branch below removes the highlight.
            for (var query = 0; query < 3 && !isFound && CanUseAbility; query++)
            {
                isFound = query switch
                {
                    0 => HasUndetected(reach, ResourceFilter, importantOnly: true),
                    1 => HasUndetected(reach, InteractableFilter, importantOnly: false),
                    _ => FindBuried(UserPosition, reach).Exists(static item => item.Pack.IsImportantBury),
                };
                yield return null;
            }

            if (!isFound)
            {
                // A single failed check starts the count again, so something that is only passed
                // by briefly causes no highlight.
                checks = 0;
                if (hasFlagged) _abilityLogic.RemoveAbilityNotification(_item);
                hasFlagged = false;
            }
            else if (++checks == ChecksUntilAttention)
            {
                // The count restarts while the highlight stays, so the notification is added again
                // after five more successful checks.
                checks = 0;
                _abilityLogic.AddNewAbilityNotification(_item);
                hasFlagged = true;
            }
            yield return BetweenAttentionChecks;
        }
    }

    /// <summary>
    /// Looks around the user and not around the wave, since it serves the check that runs while the
    /// ability is ready.
    /// </summary>
    bool HasUndetected(float reach, QueryFilter filter, bool importantOnly)
    {
        Physics.OverlapCircle(UserPosition, reach, filter, _colliders);
        foreach (var collider in _colliders)
            if (Undetected(ActorOf(collider, filter)) is { } detectable && (detectable.IsImportantForRadar || !importantOnly)) return true;
        return false;
    }

    /// <summary>For interactables the actor is on the collider's object, for resources on the body's.</summary>
    static IActor? ActorOf(Collider collider, QueryFilter filter) =>
        InteractionExtension.TryGetActorFrom(filter == InteractableFilter ? collider.sceneObject : collider.TouchedObject(), out var actor)
            ? actor : null;

    /// <summary>
    /// An actor without radar data counts as nothing to detect, just like one that is already
    /// detected or a missing one.
    /// </summary>
    static DS_RadarDetectable? Undetected(IActor? actor) =>
        actor is not null && actor.TryGetDataSet<DS_RadarDetectable>(out var detectable) && !detectable.IsDetected ? detectable : null;
}

/// <summary>Active while a sonar pulse runs: runs an actor for the length of the pulse and reports it to the unit's radar.</summary>
public class State_AnnounceSonarPulse : MonoStateComponent
{
    [Authored] Actor _pulse;
    [Authored] EventField<IActor> _sonarUsed = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        // The pulse begins before the event is raised, so its listeners receive a running actor.
        // The stop is registered in between and runs when the state is left, whether or not the
        // pulse has ended by itself.
        _pulse.BeginIfNot();
        UntilExit(() => _pulse.StopIfNot());
        _sonarUsed.Raise(Actor.FinalUser, _pulse);
    }
}
