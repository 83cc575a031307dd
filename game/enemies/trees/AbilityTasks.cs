/*
 * Lets a behaviour tree check, start and await abilities through the ability service of its actor.
 * Some tasks handle one given blueprint, while the two selecting tasks hand their list to an
 * AbilityChoice, which sorts it in Prepare and picks from it in TryActivate. Tasks that wait
 * subscribe to an end event, which sets a flag that Tick reads. Each has to unsubscribe when it
 * ends or the tree stops.
 */
namespace Blastrix;

[Toolkit]
public class BT_CanActivateAbility : ConditionTask
{
    public SceneObject AbilityBlueprint;
    AbilityConfig? _config;

    /// <summary>
    /// The config is looked up until it is found and then kept, so a later change of the blueprint
    /// has no effect. A missing config or service counts as failure.
    /// </summary>
    protected override TaskResult Tick() =>
        SuccessIf((_config ??= AbilityBlueprint.GetComponent<AbilityConfig>()) is { } config
            && this.AbilityService()?.CanActivateAbility(config) == true);
}

/// <summary>Uses an ability and succeeds when it has ended. Fails if it is refused.</summary>
[Toolkit]
public class BT_UseAbilityAction : BehaviourTask
{
    public SceneObject AbilityBlueprint;
    public bool CancelCurrentAbility;
    IActor? _abilityActor;
    bool _isAbilityRunning;

    protected override void WhenStarted()
    {
        // Leaves _abilityActor null, which makes Tick fail.
        if (this.AbilityService() is not { } service) return;
        if (CancelCurrentAbility) service.CancelCurrentAbility(0);
        service.GiveAbility(AbilityBlueprint);
        // An ability may end while it is being activated. It is then not waited for, and Tick
        // succeeds at once because the actor is set.
        _isAbilityRunning = service.TryActivateAbility(AbilityBlueprint, out _abilityActor) && _abilityActor.IsRunning;
        if (_isAbilityRunning) _abilityActor!.onActorStop += OnAbilityStopped;
    }

    protected override TaskResult Tick() => _isAbilityRunning ? TaskResult.Running : SuccessIf(_abilityActor is not null);

    protected override void WhenEnded()
    {
        // Needed when the task is interrupted while the ability still runs. Clearing both fields
        // keeps the next start from reading an old result.
        _abilityActor?.onActorStop -= OnAbilityStopped;
        (_abilityActor, _isAbilityRunning) = (null, false);
    }

    void OnAbilityStopped(IActor ability) => _isAbilityRunning = false;
}

/// <summary>Succeeds when the enemy's next ability ends.</summary>
[Toolkit]
public class BT_WaitAbilityEnd : BehaviourTask
{
    IAbilityControllerService? _service;
    bool _isFinished;

    protected override void WhenStarted()
    {
        _isFinished = false;
        _service = this.RequireTreeActor(nameof(SelectAndActivateAbility)) is null ? null : this.AbilityService();
        // The event names no ability, so the end of whichever comes first finishes the task.
        _service?.onAbilityEnd += OnAbilityEnd;
    }

    protected override TaskResult Tick() => _service is null ? TaskResult.Failure : _isFinished ? TaskResult.Success : TaskResult.Running;
    protected override void WhenEnded() => _service?.onAbilityEnd -= OnAbilityEnd;

    void OnAbilityEnd() => _isFinished = true;
}

/// <summary>Only tries the in-range ability with the highest priority that is not cooling down.</summary>
[Toolkit]
public class SelectAndActivateAbility : BehaviourTask
{
    public List<SceneObject?> Abilities = [];
    readonly AbilityChoice _choice = new();

    protected override void WhenStarted() => _choice.Prepare(this, Abilities, nameof(SelectAndActivateAbility));
    protected override TaskResult Tick() => SuccessIf(_choice.TryActivate(onlyFirst: true));
}

/// <summary>Starts the first ability that is not refused, by priority. As a condition, it interrupts a chase when one starts.</summary>
public class BT_SelectAndActivateAbility : ConditionTask
{
    public List<SceneObject?> Abilities = [];
    readonly AbilityChoice _choice = new();
    bool _isAbilityRunning;

    protected override void WhenStarted() => _choice.Prepare(this, Abilities, "Conditional_CheckAvailableAbility");

    /// <summary>
    /// Returns success only in the tick that starts an ability, running while that ability lasts,
    /// and failure when none could be started.
    /// </summary>
    protected override TaskResult Tick()
    {
        if (_isAbilityRunning) return TaskResult.Running;
        if (!_choice.TryActivate(onlyFirst: false)) return TaskResult.Failure;
        _isAbilityRunning = _choice.Started!.IsRunning;
        // Subscribed only while the ability still runs. If it has already ended, no event would
        // come to clear the flag.
        if (_isAbilityRunning) _choice.Service!.onAbilityEnd += OnAbilityEnd;
        return TaskResult.Success;
    }

    /// <summary>
    /// Drops the subscription and the flag, so that a restarted tree can choose again even if the
    /// ability was still running.
    /// </summary>
    protected override void WhenTreeStopped() => OnAbilityEnd();

    void OnAbilityEnd()
    {
        _isAbilityRunning = false;
        _choice.Service?.onAbilityEnd -= OnAbilityEnd;
    }
}

/// <summary>A task's abilities, highest priority first.</summary>
class AbilityChoice
{
    readonly List<AbilityConfig> _configs = [];
    IActor? _owner;

    public IAbilityControllerService? Service { get; private set; }
    public IActor? Started { get; private set; }

    /// <summary>
    /// Has to run before TryActivate. It rebuilds the list at each start, skips blueprints that are
    /// null or have no config, and gives the rest to the service.
    /// </summary>
    public void Prepare(BehaviourTask task, List<SceneObject?> blueprints, string logName)
    {
        _configs.Clear();
        _owner = task.RequireTreeActor(logName)?.FinalUser;
        Service = task.AbilityService();
        foreach (var blueprint in blueprints)
        {
            if (blueprint?.GetComponent<AbilityConfig>() is not { } config) continue;
            _configs.Add(config);
            Service?.GiveAbility(blueprint);
        }
        // Priorities 1, 5, 3 become 5, 3, 1. The sort is not stable, so equal priorities have no
        // fixed order.
        _configs.Sort(static (a, b) => b.Priority.CompareTo(a.Priority));
    }

    /// <summary>
    /// Abilities out of range or cooling down are passed over in both modes. With 5 cooling down, 3
    /// refused and 1 free, onlyFirst gives up after 3, while the other mode goes on to 1. Started
    /// is meaningful only after a true result, since a call that tries nothing leaves the earlier
    /// value.
    /// </summary>
    public bool TryActivate(bool onlyFirst)
    {
        if (_owner is null || Service?.GetTarget() is not { } target) return false;
        foreach (var config in _configs)
        {
            if (!config.IsInRange(_owner, target) || _owner.ContainsTag(config.GetCooldownTag())) continue;
            Service.TryActivateAbility(config.sceneObject, out var started);
            Started = started;
            if (started is not null || onlyFirst) return started is not null;
        }
        return false;
    }
}
