/*
 * Waits at a spawn point until the unit comes near, then clones a treasure bug and follows it
 * until it stops. OnEnter checks two cooldowns and starts SpawnOnOverlap, which calls Spawn once
 * and announces the bug. Every end of the bug goes through OnBugStop, including the one that
 * OnExit forces, and its health there decides whether it was caught. The time of the catch is
 * stored under this point's id, where the next OnEnter reads it.
 */
namespace Blastrix;

/// <summary>Spawns one treasure bug below the screen when the unit passes this point, and records whether it was caught.</summary>
public class State_TreasureBug_Spawn : MonoStateComponent
{
    /// <summary>In seconds of play time, after a catch and at the start of a new game.</summary>
    public const double SpawnCooldown = 1000;
    /// <summary>In seconds of game time, after a spawn.</summary>
    const float SpawnTryCooldown = 100;
    const float DepthBelowScreen = 5;
    static readonly Wait OverlapWait = Wait.Seconds(1);

    [Authored, Resolved] DSGetter<DS_TerrainBugSpawnPersistent> _globalPersistent = DSGetter<DS_TerrainBugSpawnPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_TreasureBugStatPersistent> _statsPersistent = DSGetter<DS_TreasureBugStatPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<BrixSoundDataSet> _goblinRevealedSound = new();
    [Authored, Resolved] DSGetter<EnCameraDataset> _cameraDataset = DSGetter<EnCameraDataset>.SingleGlobal();
    [Authored, Resolved]
    DSGetter<ICoreApplicationPersistentDataSet> _applicationPersistent = DSGetter<ICoreApplicationPersistentDataSet>.SingleGlobal();
    [Authored, Resolved(Optional = true)] DSGetter<DS_PointNotifications> _pointNotifications = new();
    [Authored, Resolved] DSGetter<DS_TerrainSectionsControl> _terrainSectionsControl = DSGetter<DS_TerrainSectionsControl>.SingleGlobal();
    /// <summary>Resolved on the bug.</summary>
    [Authored] DSGetter<INumericAttribute> _health = new();
    [Authored] SceneObject _treasureBugBlueprint;
    [Authored] SceneObject _treasureBugNotificationBlueprint;
    [Authored] Vector2 _overlapSize;

    IActor? _spawnedActor;
    string? _id;
    /// <summary>
    /// Low enough that the first check passes at time 0: 0 - (-1000) is more than 100.
    /// </summary>
    float _lastTryTime = -1000;

    static Transform PlayerTransform => BRIXPlayerHelper_Blastrix.MovementTransform;
    DS_TerrainBugSpawnPersistent GlobalPersistent => _globalPersistent.Required;
    ICoreApplicationPersistentDataSet ApplicationPersistent => _applicationPersistent.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _id ??= Actor.CategoryID + "_" + Actor.ActorID;
        // A missing entry leaves lastCatch at 0, so a point without a catch opens once total play
        // time exceeds 1000 seconds. After a catch at 5000 it opens again past 6000.
        GlobalPersistent.SpawnedTreasureBugs.TryGetValue(_id, out var lastCatch);
        if (ApplicationPersistent.ApplicationPlayDuration - lastCatch > SpawnCooldown && Clock.Now - _lastTryTime > SpawnTryCooldown)
            StartRoutine(SpawnOnOverlap());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        // Stop it properly, so that a bug that is still dying pays its reward and counts as caught.
        _spawnedActor?.StopIfNot();
    }

    IEnumerator SpawnOnOverlap()
    {
        var area = RectUtility.PointRect(Actor.MovementTransform.Position.XY(), _overlapSize);
        while (!area.Contains(PlayerTransform.Position.XY()) || _terrainSectionsControl.Required.IsTraveling) yield return OverlapWait;
        // Only true while no point has an entry. The recorded 0 does not change the cooldown
        // check, since a missing entry also reads as 0.
        if (GlobalPersistent.SpawnedTreasureBugs.Count == 0)
        {
            _statsPersistent.Required.UniqueSpawnedTreasureBugCount++;
            Record(0);
        }
        Spawn();
        // The notification is keyed by this point's actor, not by the bug, and OnBugStop removes
        // it with the same key. Without the optional data set there is neither an arrow nor a
        // sound.
        if (_pointNotifications.Data?.TryAddNotification(new(Actor.ActorID, _treasureBugNotificationBlueprint)) ?? false)
            _goblinRevealedSound.Required.PlayRandom(1, isVolumeDependOnDistance: false);
        _statsPersistent.Required.SpawnedTreasureBugCount++;
    }

    void Spawn()
    {
        var camera = _cameraDataset.Required.GamePlayCamera!;
        // The camera's distance to the plane z = 0 is passed as depth, so the result is the
        // screen's lower edge on that plane. With the edge at y = -10, the bug starts at y = -15,
        // straight below the unit.
        var screenBottom = camera.ScreenToWorldPoint(new(0, 0, MathF.Abs(camera.transform.Position.Z))).Y;
        var position = PlayerTransform.Position.WithY(screenBottom - DepthBelowScreen);
        var bug = _spawnedActor = Objects.Clone(_treasureBugBlueprint, position, Quaternion.Identity).GetComponent<IActor>()!;
        bug.UserActor = Actor;
        bug.InitializeIfNot();
        _health.GetDataSet(bug);
        // Subscribed before the bug begins, so that a stop during its start is handled too.
        // OnBugStop reads _health, which therefore has to be resolved on this bug first.
        bug.onActorStop += OnBugStop;
        bug.BeginIfNot();
        _lastTryTime = Clock.Now;
    }

    void OnBugStop(IActor bug)
    {
        if (_health.Required.Current <= 0)
        {
            // Has to be read before Record replaces the entry with the current play time.
            var isUnique = GlobalPersistent.SpawnedTreasureBugs.TryGetValue(_id!, out var lastCatch) && lastCatch < float.Epsilon;
            Record(ApplicationPersistent.ApplicationPlayDuration);
            _statsPersistent.Required.AddCaughtTreasureBug(isUnique);
            _statsPersistent.Required.SaveData(null);
        }
        _pointNotifications.Data?.TryRemoveNotification(Actor.ActorID);
        bug.onActorStop -= OnBugStop;
        Objects.Destroy(bug.sceneObject);
        _spawnedActor = null;
    }

    void Record(double playTime)
    {
        GlobalPersistent.SpawnedTreasureBugs[_id!] = playTime;
        GlobalPersistent.SaveData(null);
    }
}
