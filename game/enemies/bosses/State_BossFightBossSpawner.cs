/*
 * The spawner state clones the boss at its rest position and lets it wait. BeginBoss ends the
 * wait, called at once on entry, by WatchDistance or by OnBossAttacked, and ShowLife then switches
 * between the alive and died states. The boss's death finishes the spawner's actor, and the exit
 * destroys a boss that is still there. The camera state does not call the spawner: it finds both
 * fighters through the actor groups of their tags.
 */
namespace Blastrix;

/// <summary>
/// Runs a boss fight: places the boss, activates it when the unit comes near or hits it, and finishes its actor when the boss has died. The
/// boss is removed on exit.
/// </summary>
public class State_BossFightBossSpawner : InitializedMonoStateComponent
{
    /// <summary>These three run with the boss as their actor.</summary>
    [Authored]
    StateField _fightStartedState = StateField.Optional(), _bossAliveState = StateField.Optional(), _bossDiedState = StateField.Optional();
    /// <summary>Resolved on the boss.</summary>
    [Authored] DSVarGetter<SceneObject> _restPositionTransform = new();
    [Authored] SceneObject _bossBlueprint;
    /// <summary>Shown while the boss waits.</summary>
    [Authored] SceneObject? _navigateZone;
    [Authored] Transform _bossRestPosTransform;
    [Authored] GenericKey _playerGroupTag;
    /// <summary>An effect with this tag activates the boss.</summary>
    [Authored] GenericKey? _effectDamagerTag;
    /// <summary>0 starts the fight at once.</summary>
    [Authored] float _requiredDistanceToStart;

    IActor? _bossActor, _playerActor;
    bool _isWaiting;

    protected override void OnInitialize(ISOPool? pool)
    {
        _fightStartedState.InitializeIfNeedsInitialize(pool);
        _bossAliveState.InitializeIfNeedsInitialize(pool);
        _bossDiedState.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _bossActor = Objects.Clone(_bossBlueprint, _bossRestPosTransform.Position, Quaternion.Identity).GetComponent<IActor>()!;
        // The data sets are read right below, so the boss is initialized here, although it begins
        // only in BeginBoss.
        _bossActor.InitializeIfNot();
        _bossActor.GetDataSet<LivingDataSet>().onIsDied += OnBossDied;
        _bossActor.GetDataSet<EffectApplyAbleDataset>().onEffectAdded += OnBossAttacked;
        _restPositionTransform.Get(_bossActor)!.Value = _bossRestPosTransform.sceneObject;
        _navigateZone?.SetActive(true);
        // Looked up once per entry. If the group has no unit now, the distance cannot start this
        // fight, but a hit still can.
        _playerActor = ActorUtility.GetGlobalList(_playerGroupTag.ID)?.FirstOrDefault();
        Log.Info("Boss figth boss spawned", this);

        // Must be set before BeginBoss, which clears it.
        _isWaiting = true;
        if (_requiredDistanceToStart == 0) BeginBoss();
        else RegisterUpdate(UpdateMode.Update, WatchDistance);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _isWaiting = false;
        if (_bossActor.IsAlive())
        {
            _bossActor.StopIfNot();
            Objects.Destroy(_bossActor.sceneObject);
        }
        // From here on OnBossDied returns at once.
        _bossActor = null;
        foreach (var field in (ReadOnlySpan<StateField>)[_bossAliveState, _bossDiedState, _fightStartedState])
            if (field.State.IsRunning) field.State.CheckoutExit();
        _navigateZone.OrNull()?.SetActive(false);
        Log.Info("Boss figth boss despawned", this);
    }

    public void BeginBoss()
    {
        // Cleared first, so that neither a hit nor the distance starts the fight again while the
        // boss begins.
        _isWaiting = false;
        _bossActor!.BeginIfNot();
        _fightStartedState.State.CheckoutEnter(_bossActor);
        _navigateZone?.SetActive(false);
        // The boss may already be dead at this point; the died state is then entered without the
        // alive state.
        ShowLife(_bossActor.GetDataSet<LivingDataSet>().IsAlive);
    }

    /// <summary>
    /// Leaves one state before it enters the other. Because of the IsRunning checks, a repeated
    /// call with the same value changes nothing.
    /// </summary>
    void ShowLife(bool isAlive)
    {
        var (left, entered) = isAlive ? (_bossDiedState.State, _bossAliveState.State) : (_bossAliveState.State, _bossDiedState.State);
        if (left.IsRunning) left.CheckoutExit();
        if (!entered.IsRunning) entered.CheckoutEnter(_bossActor!);
    }

    void WatchDistance()
    {
        // The update is not unregistered when the fight starts, so _isWaiting is what keeps it
        // from calling BeginBoss again.
        if (!_isWaiting || !_playerActor.IsAlive() || !_bossActor.IsAlive()) return;
        var way = _playerActor.MovementTransform.Position - _bossActor.MovementTransform.Position;
        // Depth is ignored: with a required distance of 10, a way of (6, 8, 5) counts as 10 and
        // starts the fight.
        if (way.XY().Length() <= _requiredDistanceToStart) BeginBoss();
    }

    void OnBossAttacked(IActor effect)
    {
        if (_isWaiting && effect.HasTag(_effectDamagerTag)) BeginBoss();
    }

    void OnBossDied()
    {
        if (_bossActor is null) return;
        // The died state needs _bossActor, and finishing the actor can lead to OnExit, which
        // clears it. So this call comes first.
        ShowLife(isAlive: false);
        Actor.CheckoutFinished("Boss Died");
    }
}

/// <summary>Switches to a camera that frames the boss and the unit once they are close.</summary>
public class State_BossFightGroupComposerCamSetup : MonoStateComponent
{
    [Authored] RigCamera _bossFightCamera;
    /// <summary>Has two entries: the boss, then the unit.</summary>
    [Authored] TargetGroup _targetGroup;
    [Authored] GenericKey _bossGroupTag, _playerGroupTag;
    [Authored] float _requiredDistanceToStart;

    UniqueActorListDataSet _playerActorList = null!, _bossActorList = null!;

    /// <summary>
    /// Guards the accesses to the first entries, as either list can be empty.
    /// </summary>
    bool HasBoth => _playerActorList.Count > 0 && _bossActorList.Count > 0;

    protected override void OnEnter()
    {
        base.OnEnter();
        _playerActorList = ActorUtility.GetOrCreateActorGroupList(_playerGroupTag.ID);
        _bossActorList = ActorUtility.GetOrCreateActorGroupList(_bossGroupTag.ID);
        // If one group is empty at entry, neither the targets nor the update are set up, and this
        // state does not switch the camera on until it is entered again.
        if (!HasBoth) return;
        _targetGroup.sceneObject.SetActive(true);
        _targetGroup.Targets[0].Target = _bossActorList[0].MovementTransform;
        _targetGroup.Targets[1].Target = _playerActorList[0].MovementTransform;
        if (_requiredDistanceToStart == 0) _bossFightCamera.sceneObject.SetActive(true);
        else RegisterUpdate(UpdateMode.Update, WatchDistance);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _bossFightCamera.sceneObject.SetActive(false);
        _targetGroup.sceneObject.SetActive(false);
    }

    void WatchDistance()
    {
        if (!IsRunning || !HasBoth) return;
        var way = _playerActorList[0].MovementTransform.Position - _bossActorList[0].MovementTransform.Position;
        // The camera is not switched off again before the exit, even if the unit moves away.
        if (way.XY().Length() <= _requiredDistanceToStart) _bossFightCamera.sceneObject.SetActive(true);
    }
}
