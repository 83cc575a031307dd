/*
 * Runs the movable devices of a platform. The control state starts each module actor and keeps a
 * bool variable on it that is true only for the active module type. A change request sets that
 * type on the platform's data set, whose change event then refreshes the flags. Separate states
 * slide a module's container out or back in, and two more animate particular modules: the clamps
 * follow the game state, the arms follow upgrade and skin events.
 */
namespace Blastrix;

/// <summary>A movable device beside the landing point. Only one module of a platform is extended at a time.</summary>
public class DS_RebasePlatformModule : DataSet
{
    public AudioSource? ActivateSound;
    public SceneObject Container;
    /// <summary>The position of the retracted container; x is not used.</summary>
    public Vector3 DeactivePosition;
    /// <summary>
    /// Seconds for the vertical part of extending and retracting. The movement along z has its own
    /// fixed duration in the states.
    /// </summary>
    public float MoveInDuration = 0.5f, MoveOutDuration = 0.5f;
}

public class MNF_RebasePlatformModule : TemplateSingleDataManifest<DS_RebasePlatformModule>;

/// <summary>Runs a platform's modules, and tells each of them whether it is the active one.</summary>
public class State_RebasePlatformModulesControl : State_RebasePlatformBase
{
    [Authored, Resolved]
    DSGetter<DS_PlatformEstablished> _platformEstablished = new(DataSetInstallType.Single, DataSetAddressType.ContextOrUsers);
    [Authored] EventField<PlatformModuleType> _changeModule = new();

    DS_PlatformEstablished Platform => _platformEstablished.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Set before the change handler is attached, because the loop below gives each module its
        // first flag anyway.
        Platform.ActiveModuleType = Platform.DefaultModule;
        RegisterToEventField(_changeModule, OnChangeRequested);
        foreach (var module in Platform.PlatformModules)
        {
            // The order matters: the user link comes first because module states find the platform
            // through it, and the flag is written between initialization and begin, so that the
            // module starts with the right value.
            module.ModuleActor.UserActor = Actor;
            module.ModuleActor.InitializeIfNot();
            UpdateFlag(module);
            module.ModuleActor.BeginIfNot();
            // Ties the module's life to this state: leaving it stops the module.
            UntilExit(module.ModuleActor.StopIfNot);
        }
        Platform.onActiveModuleTypeChanged += OnActiveModuleChanged;
        UntilExit(() => Platform.onActiveModuleTypeChanged -= OnActiveModuleChanged);
    }

    /// <summary>
    /// The request carries only a module type and no platform, so a platform that is not the base
    /// has to ignore it.
    /// </summary>
    void OnChangeRequested(EventArgs args, PlatformModuleType type)
    {
        if (IsSelectedPlatform) Platform.ActiveModuleType = type;
    }

    /// <summary>
    /// Refreshes the whole list, not just the new module, because the one that was active must also
    /// get its false.
    /// </summary>
    void OnActiveModuleChanged(IActor platform, PlatformModuleType old, PlatformModuleType type) =>
        Platform.PlatformModules.ForEach(UpdateFlag);
    void UpdateFlag(PlatformModuleData module) =>
        module.ModuleActor.GetVariable<bool>().Value = module.ModuleType == Platform.ActiveModuleType;
}

/// <summary>Requests another module of the base on entry, on exit, or both.</summary>
public class State_ChangeModuleRequest : MonoStateComponent
{
    [Authored] EventField<PlatformModuleType> _changeModule = new();
    [Authored] bool _changeOnEnter, _changeOnExit;
    [Authored] PlatformModuleType _onEnterChanged, _onExitChanged;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_changeOnEnter) _changeModule.Raise(Actor, _onEnterChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_changeOnExit) _changeModule.Raise(Actor, _onExitChanged);
    }
}

/// <summary>Extends a module.</summary>
public class State_RebasePlatformModuleActive : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_RebasePlatformModule> _module = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var module = _module.Required;
        var body = module.Container.transform;
        module.Container.SetActive(true);
        // Ends a retraction that is still under way, so that two movements do not pull at the same
        // container.
        Tweens.Kill(body);
        // The two axes overlap. With the default duration, y moves from 0.05 to 0.55 seconds, and
        // z from 0.25 to 0.5 seconds.
        body.MoveLocalYTo(0, module.MoveInDuration).Eased(Ease.InSine).Delayed(0.05f);
        body.MoveLocalZTo(0, 0.25f).Eased(Ease.OutSine).Delayed(0.25f);
        module.ActivateSound?.Play();
        // The state finishes at once and does not wait for the movement, which goes on by itself.
        FinishIfNot();
    }
}

/// <summary>Retracts a module.</summary>
public class State_RebasePlatformModuleDeActive : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_RebasePlatformModule> _module = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var module = _module.Required;
        // A hidden container has nothing to retract, for example when a module starts out
        // inactive.
        if (!module.Container.ActiveSelf) return;
        var body = module.Container.transform;
        Tweens.Kill(body);
        body.MoveLocalYTo(module.DeactivePosition.Y, module.MoveOutDuration).Eased(Ease.OutSine);
        body.MoveLocalZTo(module.DeactivePosition.Z, 0.25f).Eased(Ease.OutSine).Then(() => module.Container.SetActive(false));
    }
}

/// <summary>Base class for the states of a module. The platform is found in the actor's chain of users.</summary>
public abstract class State_RebasePlatformModuleBase : State_RebasePlatformBase;

/// <summary>Clamps that hold the unit at the base and release it for a run.</summary>
public class State_RebasePlatformModule_Release : State_RebasePlatformModuleBase
{
    [Authored, Resolved] DSGetter<BrixSoundDataSet> _pumpsInSoundDataset = new();
    [Authored, Resolved] DSGetter<BrixTimelineDataset> _steamAndPumpSoundTimeline = new();
    [Authored, Resolved] DSGetter<DS_BlastrixGameState> _baseGameState = DSGetter<DS_BlastrixGameState>.SingleGlobal();
    [Authored] ParticleSystem[] _releaseParticles = [];
    [Authored] Pump[] _pumps = [];
    [Authored] float _pipeMoveDuration = 0.75f;

    protected override void OnEnter()
    {
        base.OnEnter();
        var game = _baseGameState.Required;
        // Entering at the base brings no game state change to react to, so the clamps are first
        // put in the open position and then closed from there, without the sound.
        if (game.PlayerInBase && IsSelectedPlatform)
        {
            foreach (var pump in _pumps) pump.PumpGO.transform.LocalPosition = pump.ReleasedPosition.XYZ();
            MovePumps(isReleased: false);
        }
        game.onGameStateChanged += OnGameStateChanged;
        UntilExit(() => game.onGameStateChanged -= OnGameStateChanged);
    }

    void OnGameStateChanged(BlastrixGameState old, BlastrixGameState state)
    {
        // The game state is global and reaches the clamps of other platforms too, so only those of
        // the base may move.
        if (!IsSelectedPlatform) return;
        if (state == BlastrixGameState.Base)
        {
            MovePumps(isReleased: false);
            _pumpsInSoundDataset.Required.PlayRandom(1, isVolumeDependOnDistance: false);
        }
        else if (state == BlastrixGameState.Release)
        {
            MovePumps(isReleased: true);
            foreach (var steam in _releaseParticles) steam.Play();
            _steamAndPumpSoundTimeline.Required.Play();
        }
    }

    /// <summary>
    /// Drops the movement in progress and starts from wherever each pump is now. The duration is
    /// the same for any distance, so a move reversed halfway runs at half the speed.
    /// </summary>
    void MovePumps(bool isReleased)
    {
        foreach (var pump in _pumps)
        {
            Tweens.Kill(pump.PumpGO.transform);
            pump.PumpGO.transform.MoveLocalTo((isReleased ? pump.ReleasedPosition : pump.RebasedPosition).XYZ(), _pipeMoveDuration)
                .Eased(Ease.Linear);
        }
    }

    /// <summary>
    /// Both positions are local to the pump's parent.
    /// </summary>
    public struct Pump
    {
        public SceneObject PumpGO;
        public Vector2 RebasedPosition, ReleasedPosition;
    }
}

/// <summary>Two arms that work on the unit when something is upgraded or its skin changes. They always play different animations.</summary>
public class State_RebasePlatformModule_Upgrade : MonoStateComponent
{
    static readonly int _idleIndex = Animator.IdOf("IdleIndex"), _upgradeIndex = Animator.IdOf("UpgradeIndex");
    static readonly int _upgrade = Animator.IdOf("Upgrade"), _changeBlastrix = Animator.IdOf("ChangeBlastrix");

    [Authored] EventField<UpgradedArgs> _upgradedArgsEvent = new();
    [Authored] EventField<ChangeBlastrixRequest> _changeBlastrixRequestEvent = new();
    [Authored] Animator _upgradeArm_Left, _upgradeArm_Right;
    /// <summary>
    /// The number of variants the animator offers. The chosen indices run from 0 to one less than
    /// this.
    /// </summary>
    [Authored] int _maxIdleAnimationCount = 2, _maxUpgradeAnimationCount = 4;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_upgradedArgsEvent, OnUpgraded);
        // A skin change has no variants to choose from, so only the trigger is set.
        RegisterToEventField(_changeBlastrixRequestEvent, (_, _) => Trigger(_changeBlastrix));
        ChooseMoves(_idleIndex, _maxIdleAnimationCount);
    }

    void OnUpgraded(EventArgs args, UpgradedArgs upgraded)
    {
        // The index is set before the trigger, so that the transition already sees the new choice.
        ChooseMoves(_upgradeIndex, _maxUpgradeAnimationCount);
        Trigger(_upgrade);
    }

    /// <summary>
    /// The right arm takes the left index plus an offset from 1 to count - 1, wrapped around, so
    /// the two cannot match. With a count of 4, left 3 and offset 2 give (3 + 2) % 4 = 1. This
    /// relies on the range leaving out its upper bound. With a count below 2 there is no choice,
    /// and both arms get 0.
    /// </summary>
    void ChooseMoves(int parameter, int count)
    {
        var left = count < 2 ? 0 : Chance.Range(0, count);
        _upgradeArm_Left.SetInt(parameter, left);
        _upgradeArm_Right.SetInt(parameter, count < 2 ? 0 : (left + Chance.Range(1, count)) % count);
    }

    void Trigger(int parameter)
    {
        _upgradeArm_Left.SetTrigger(parameter);
        _upgradeArm_Right.SetTrigger(parameter);
    }
}
