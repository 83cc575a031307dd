/*
 * Runs the sonar glow, the detection and the marker for new kinds on one piece of ore. On enter, a
 * piece that is not buried counts as detected and goes straight to SetParticle, while a buried one
 * listens for the sonar and for its detection. Detection ends both, clears IsBuried and raises the
 * sync event. The marker's routine waits until the camera sees the piece, then moves the effect
 * along until the kind is discovered, the look is hidden or the state exits.
 */
namespace Blastrix;

/// <summary>
/// Makes buried ore glow when the sonar's wave passes, brighter for more valuable ore, and reveals it when it is detected. Kinds that the
/// player has never collected are marked as new.
/// </summary>
public class State_MineResourceParticleAndRadar : MonoStateComponent
{
    static readonly Wait _betweenLooks = Wait.Seconds(0.5f);

    [Authored, Resolved]
    DSGetter<DS_ItemDiscoveryGlobalPersistent> _playerLogic = DSGetter<DS_ItemDiscoveryGlobalPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_MineResource> _resourceDataset = new();
    [Authored, Resolved] DSGetter<DS_TerrainSpawned> _terrainSpawned = new();
    [Authored, Resolved] DSGetter<DS_RadarDetectable> _radarDetectable = new();
    [Authored] EventField<IsBuriedSyncArgs> _detectedSync = new();
    [Authored] EventField _radarEvent = new();
    [Authored] SceneObject _newMineEffect;
    /// <summary>A kind that is never marked as new.</summary>
    [Authored] ItemKeyProvider? _excludedMine;
    Routine? _routine;
    GOPoolMember? _activeRadarInstance, _newMineEffectInstance;

    DS_ItemDiscoveryGlobalPersistent Discovery => _playerLogic.Required;
    DS_TerrainSpawned TerrainSpawned => _terrainSpawned.Required;
    DS_RadarDetectable Radar => _radarDetectable.Required;
    Vector3 Place => Actor.MovementTransform.Position;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!sceneObject.IsActive) return;
        // Set before the handler is added below, so this assignment does not reach
        // IsDetectedChanged.
        Radar.IsDetected = !TerrainSpawned.IsBuried;
        if (Radar.IsDetected)
        {
            SetParticle();
            return;
        }
        RegisterToEventField(_radarEvent, OnRadar);
        Radar.onIsDetectedChanged += IsDetectedChanged;
        UntilExit(() => Radar.onIsDetectedChanged -= IsDetectedChanged);
    }

    protected override void OnExit()
    {
        StopRoutine(_routine);
        if (_activeRadarInstance is { } glimmer)
        {
            // Clears the field and unsubscribes first. Otherwise the return to the pool could call
            // ForgetRadarInstance again while the field is already null.
            ForgetRadarInstance();
            glimmer.ReturnToPool();
        }
        ReturnNewMineEffect();
        base.OnExit();
    }

    void OnRadar(EventArgs args)
    {
        var particles = _resourceDataset.Required.RadarParticles;
        // A piece has one glow at a time, so waves are ignored until the last one has returned to
        // the pool.
        if (_activeRadarInstance is not null || particles.Length == 0) return;
        // Without the cast, integer division would turn 7 / 15 into 0.
        var share = Math.Clamp((float)_resourceDataset.Required.ValueClass / _resourceDataset.Required.MaxClassValue, 0, 1);
        // With 4 particles, class 7 of 15 gives 4 * 0.47 = 1.87 and so index 1. Class 15 gives 4,
        // one past the end, which Math.Min lowers to 3.
        _activeRadarInstance = Play(particles[Math.Min((int)(particles.Length * share), particles.Length - 1)]);
        _activeRadarInstance.onReturnPool += ForgetRadarInstance;
    }

    void ForgetRadarInstance()
    {
        _activeRadarInstance!.onReturnPool -= ForgetRadarInstance;
        _activeRadarInstance = null;
    }

    /// <summary>
    /// Removes both listeners, so one detection is handled once. The removal that OnEnter left for
    /// the exit then finds nothing, which does no harm for a delegate.
    /// </summary>
    void IsDetectedChanged(IActor? actor, bool old, bool isDetected)
    {
        if (!isDetected) return;
        UnRegisterFromEventField(_radarEvent, OnRadar);
        SetParticle();
        Radar.onIsDetectedChanged -= IsDetectedChanged;
        // State_TerrainSpawnedStable shows or hides the intact object by this value.
        TerrainSpawned.IsBuried = false;
        _detectedSync.Raise(Actor, new(TerrainSpawned.ID, false));
    }

    void SetParticle()
    {
        if (Discovery.IsItemDiscovered(TerrainSpawned.ItemKey) || TerrainSpawned.ItemKey == _excludedMine) return;
        this.StartCleanRoutine(WaitUntilVisibleInCameraAndSpawnNewMine(), ref _routine);
    }

    IEnumerator WaitUntilVisibleInCameraAndSpawnNewMine()
    {
        var camera = Camera.Main;
        // Discovery is checked again on each look, because another piece of the same kind may be
        // collected while this one is still off screen. Then no effect is played.
        while (camera.IsAlive() && !Discovery.IsItemDiscovered(TerrainSpawned.ItemKey))
        {
            if (camera.Sees(Place))
            {
                _newMineEffectInstance = Play(_newMineEffect);
                // Hundreds of pieces are off screen, so only those with an effect subscribe.
                Discovery.OnNewItemDiscovered += OnDiscoveredItem;
                break;
            }
            yield return _betweenLooks;
        }

        // The effect is not a child of the ore, because a magnet can pull the ore away and other actors can break it. So move and remove it
        // here.
        while (_newMineEffectInstance is { } effect)
        {
            yield return Wait.Frame;
            var look = TerrainSpawned.StableSceneObject;
            // Collecting the ore turns its look off. ReturnNewMineEffect then clears the field,
            // which ends this loop.
            if (look.ActiveSelf) effect.transform.Position = look.transform.Position;
            else ReturnNewMineEffect();
        }
    }

    /// <summary>
    /// Discoveries of other kinds are ignored. The effect has to be returned here, because the
    /// stopped routine can no longer do it.
    /// </summary>
    void OnDiscoveredItem(string minimizedKey)
    {
        if (minimizedKey != TerrainSpawned.ItemKey.MinimizedKey) return;
        ReturnNewMineEffect();
        StopRoutine(_routine);
    }

    /// <summary>
    /// The effect and the subscription to Discovery begin and end together, so one null check
    /// covers both. OnExit can therefore call this when no effect was played.
    /// </summary>
    void ReturnNewMineEffect()
    {
        if (_newMineEffectInstance is null) return;
        Discovery.OnNewItemDiscovered -= OnDiscoveredItem;
        _newMineEffectInstance.ReturnToPool();
        _newMineEffectInstance = null;
    }

    /// <summary>
    /// The effect needs a ParticleSystem on itself or a child, and a GOPoolMember on its root,
    /// through which the callers return it.
    /// </summary>
    GOPoolMember Play(SceneObject effect)
    {
        var played = GOPool!.Retrieve(effect, Place, Quaternion.Identity)!;
        played.GetComponentInChildren<ParticleSystem>()!.Play();
        return played.GetComponent<GOPoolMember>()!;
    }
}
