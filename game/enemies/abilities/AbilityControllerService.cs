/*
 * An ability is registered under its blueprint's ID and started through TryActivateAbility, which
 * checks the conditions and then runs a pooled copy. While it runs, its layer is taken and the
 * enemy carries its granted tags; a cooldown tag stays until a timer removes it. Ending goes one
 * way, whether the ability finishes or is cancelled: its actor stops, and the stop handler removes
 * the tags, frees the layer and raises the end event. Cancelling therefore just stops the actor
 * and leaves the records to that handler.
 */
namespace Blastrix;

/// <summary>Starts and cancels an enemy's abilities.</summary>
public interface IAbilityControllerService
{
    event Action onAbilityStart;
    event Action onAbilityEnd;

    void CancelCurrentAbility(int layer);
    bool TryActivateAbility(SceneObject blueprint);
    /// <summary>The returned actor has already stopped if the ability ended at once.</summary>
    bool TryActivateAbility(SceneObject blueprint, [NotNullWhen(true)] out IActor? abilityActor);
    /// <summary>Only tries the first registered ability with that tag.</summary>
    bool TryActivateAbilityWithTag(GenericKey tag);
    bool CanActivateAbility(AbilityConfig config);
    IActor? GetTarget();
    void SetTarget(IActor? target);
    /// <summary>Does nothing if the blueprint is already registered.</summary>
    void GiveAbility(SceneObject blueprint);
}

/// <summary>
/// Registers an enemy's abilities and starts them: checks layer, cooldown, range and tags, and runs a pooled copy as the enemy's child.
/// </summary>
public class AbilityControllerService : ActorMonoService<IAbilityControllerService>, IAbilityControllerService
{
    /// <summary>
    /// Instance is the registered blueprint, not a running copy. Config is null if GiveAbility was
    /// called with a blueprint that has none.
    /// </summary>
    public record AbilityEntry(AbilityConfig? Config, SceneObject Instance);

    public SceneObject[] Abilities = [];
    /// <summary>The ability that <see cref="TestStart"/> starts.</summary>
    public SceneObject? Test;

    /// <summary>
    /// Holds the config on the running copy, not the one on the blueprint, so that cancelling by
    /// layer reaches the object that has to stop.
    /// </summary>
    readonly Dictionary<int, AbilityConfig> _runningLayers = [];
    readonly List<AbilityEntry> _abilityEntries = [];
    readonly Dictionary<string, AbilityEntry> _abilityEntryDictionary = [];
    /// <summary>
    /// Timers by cooldown tag. The tag on the actor is what blocks the ability; the timer is kept
    /// so that it can be killed when the actor stops.
    /// </summary>
    readonly Dictionary<string, Tween> _cooldowns = [];

    public event Action? onAbilityStart;
    public event Action? onAbilityEnd;

    public IActor? Target { get; private set; }

    protected override IAbilityControllerService Service => this;
    protected override bool BeginOnActorInitialize => true;

    public override void OnServiceBegin()
    {
        foreach (var blueprint in Abilities) AddAbility(blueprint);
    }

    public override void OnServiceStop() { }

    // Enemies are pooled: no ability, cooldown or target may carry over into the next life.
    protected override void OnActorStop(IActor actor)
    {
        base.OnActorStop(actor);
        // Loops over a copy of the keys, because each cancelled ability removes its own layer from
        // the dictionary as it stops.
        foreach (var layer in _runningLayers.Keys.ToArray()) CancelCurrentAbility(layer);
        foreach (var (tag, timer) in _cooldowns)
        {
            timer.Kill();
            Actor.RemoveTag(tag);
        }
        _cooldowns.Clear();
        Target = null;
    }

    /// <summary>
    /// Target may still hold an actor that is no longer alive, so read it through this method.
    /// </summary>
    public IActor? GetTarget() => Target.IsAlive() ? Target : null;

    public void SetTarget(IActor? target) => Target = target;

    /// <summary>
    /// Logs an error and returns null if the config is missing or the ID is taken. GiveAbility
    /// skips a known ID silently and does not check for a config.
    /// </summary>
    public AbilityEntry? AddAbility(SceneObject blueprint)
    {
        if (!blueprint.HasComponent<AbilityConfig>())
            Log.Error($"Ability System : Ability blueprint '{blueprint.name}' is missing AbilityConfig.", this);
        else if (_abilityEntryDictionary.ContainsKey(IdOf(blueprint)))
            Log.Error($"Ability System : Ability blueprint '{blueprint.name}' has the same Id as one of the previous ones.", this);
        else return Register(blueprint);
        return null;
    }

    public void GiveAbility(SceneObject blueprint)
    {
        if (!_abilityEntryDictionary.ContainsKey(IdOf(blueprint))) Register(blueprint);
    }

    public bool TryActivateAbility(SceneObject blueprint) => TryActivateAbility(blueprint, out _);

    /// <summary>
    /// The entry is found by ID, so the blueprint has to be registered first. The config checked is
    /// the registered one, while the copy is made from the blueprint passed in.
    /// </summary>
    public bool TryActivateAbility(SceneObject blueprint, [NotNullWhen(true)] out IActor? abilityActor)
    {
        abilityActor = null;
        if (!_abilityEntryDictionary.TryGetValue(IdOf(blueprint), out var entry)) return false;
        if (entry.Config is null) Log.Warning("Ability System : AbilityConfig is needed on the ability blueprint", this);
        else if (CanActivateAbility(entry.Config)) abilityActor = ActivateAbilityInternal(blueprint, entry.Config);
        return abilityActor is not null;
    }

    public bool TryActivateAbilityWithTag(GenericKey tag)
    {
        foreach (var entry in _abilityEntries)
            if (entry.Config is not null && entry.Config.AbilityTags.Contains(tag)) return TryActivateAbility(entry.Instance);
        return false;
    }

    public bool CanActivateAbility(AbilityConfig config)
    {
        // An equal priority does not interrupt: while a 2 runs on the layer, another 2 is refused
        // and a 3 passes.
        if (_runningLayers.TryGetValue(config.Layer, out var running) && running.Priority >= config.Priority) return false;
        if (Actor.ContainsTag(config.GetCooldownTag())) return false;
        // Range and the target's blocker tags count only for abilities that need a target.
        return (!config.NeedTarget || ValidateTarget(config)) && ValidateUserTags(config);
    }

    public void CancelCurrentAbility(int layer)
    {
        if (_runningLayers.TryGetValue(layer, out var running)) CancelAbility(running.sceneObject);
    }

    public void CancelAbility(SceneObject instance)
    {
        var config = instance.GetComponent<AbilityConfig>()!;
        if (!_runningLayers.ContainsKey(config.Layer)) return;
        Log.Info("Trying to cancel ability on " + instance, this);
        // The stop handler added in ActivateAbilityInternal clears the layer and the tags.
        instance.GetComponent<IActor>()!.StopIfNot();
    }

    /// <summary>For trying out an ability during development.</summary>
    public void TestStart()
    {
        if (Test is null) return;
        GiveAbility(Test);
        TryActivateAbility(Test);
    }

    static string IdOf(SceneObject ability) => ability.GetComponent<IIDDefiner>()!.ID;

    /// <summary>
    /// Does not look for duplicates: a second blueprint with the same ID would replace the
    /// dictionary entry while the list kept both. Callers check first.
    /// </summary>
    AbilityEntry Register(SceneObject blueprint)
    {
        var entry = new AbilityEntry(blueprint.GetComponent<AbilityConfig>(), blueprint);
        _abilityEntries.Add(entry);
        return _abilityEntryDictionary[IdOf(blueprint)] = entry;
    }

    bool ValidateTarget(AbilityConfig config) =>
        GetTarget() is { } target && config.IsInRange(Actor, target) && !target.HasAnyTag(config.ActivationBlockerTagsTarget);

    bool ValidateUserTags(AbilityConfig config) =>
        !Actor.HasAnyTag(config.ActivationBlockerTagsUser) && Actor.HasAllTags(config.ActivationRequiredTags);

    /// <summary>
    /// Expects that CanActivateAbility has passed. Returns null if the layer is taken again after
    /// the cancel.
    /// </summary>
    IActor? ActivateAbilityInternal(SceneObject blueprint, AbilityConfig config)
    {
        CancelCurrentAbility(config.Layer);
        // A listener to the interrupted ability's end may have started another one.
        if (_runningLayers.ContainsKey(config.Layer)) return null;

        var instance = Actor.GOPool!.Retrieve(blueprint)!;
        instance.transform.SetParent(Actor.transform);
        (instance.transform.LocalPosition, instance.transform.LocalRotation) = (default, Quaternion.Identity);
        var ability = instance.GetComponent<IActor>()!;
        // Set before the ability initializes and begins, so that both steps can already reach the
        // user.
        ability.UserActor = Actor;
        ability.InitializeIfNot();

        // Update all records before the ability begins, because it can end at once.
        _runningLayers[config.Layer] = instance.GetComponent<AbilityConfig>()!;
        foreach (var tag in config.GrantedTagsToUser)
            if (!Actor.HasTag(tag)) Actor.AddTag(tag.ID);
        StartCooldown(config);
        var isAnnounced = false;
        // Subscribe before the begin, or a stop during it would be missed and the layer would stay
        // taken.
        ability.onActorStop += OnStop;
        ability.BeginIfNot();
        Announce();
        return ability;

        // Keeps the start event ahead of the end event. If the ability stops while it begins,
        // OnStop announces the start before the end, and the call after the begin does nothing.
        void Announce()
        {
            if (isAnnounced) return;
            isAnnounced = true;
            onAbilityStart?.Invoke();
        }

        void OnStop(IActor stopped)
        {
            // The copy is pooled, so a handler left on it would run again when a later use stops.
            stopped.onActorStop -= OnStop;
            Announce();
            OnAbilityActorStop(config);
        }
    }

    /// <summary>
    /// With the ID "Slash" and a cooldown of 3, the actor carries "Slash_Cooldown" for 3 seconds,
    /// and CanActivateAbility refuses the ability for that time.
    /// </summary>
    void StartCooldown(AbilityConfig config)
    {
        var tag = config.GetCooldownTag();
        Actor.AddTag(tag);
        _cooldowns[tag] = Tweens.Call(config.Cooldown, () =>
        {
            _cooldowns.Remove(tag);
            Actor.RemoveTag(tag);
        });
    }

    void OnAbilityActorStop(AbilityConfig config)
    {
        foreach (var tag in config.GrantedTagsToUser)
            if (Actor.HasTag(tag)) Actor.RemoveTag(tag.ID);
        // Free the layer before raising the event, so that a listener can start the next ability
        // on it at once.
        _runningLayers.Remove(config.Layer);
        onAbilityEnd?.Invoke();
    }
}
