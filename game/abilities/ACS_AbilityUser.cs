namespace Blastrix;

/// <summary>Queries, uses and deactivates the unit's abilities by item key. An ability without a running actor cannot be used.</summary>
public interface IAbilityUserService
{
    bool IsAbilityActive(ItemKeyProvider key);
    /// <summary>Returns the remaining seconds.</summary>
    float GetAbilityCooldown(ItemKeyProvider key);
    bool CanUseAbility(ItemKeyProvider? key);
    void AddAbility(ItemKeyProvider key);
    void RemoveAbility(ItemKeyProvider key);
    bool TryUseAbility(ItemKeyProvider key, Action? onBeforeUse);
    bool TryGetAbility(ItemKeyProvider? key, [NotNullWhen(true)] out IBlastrixAbility? ability);
    void DeactivateIfNotAbility(ItemKeyProvider key);
    void DeactivateAllAbilities();
    IActor Actor { get; }
}

/// <summary>Starts an actor for each of the unit's abilities when a run begins, and cancels them when it ends or the unit dies.</summary>
public class ACS_AbilityUser : ActorMonoService<IAbilityUserService>, IAbilityUserService
{
    const string RequestID = "AbilityActor";

    [Authored] DSGetter<INumericAttribute> _health = new();
    [Authored] DSGetter<ActorUserDataSet> _actorUser = new();
    [Authored] DSGetter<DS_BlastrixGameState> _baseGameState = DSGetter<DS_BlastrixGameState>.SingleGlobal();
    [Authored] DSVarGetter<ItemKeyProvider> _activeBlastrixSkin = new();
    [Authored] EventField<AbilityUsedArgs> _onAbilityUsed = new();
    DS_AbilityUser _abilityUser = new();

    public ActorUserDataSet ActorUser => _actorUser.Required;
    protected override IAbilityUserService Service => this;

    public override void OnServiceBegin()
    {
        _abilityUser = Actor.GetDataSet<DS_AbilityUser>();
        _health.GetDataSet(Actor);
        _actorUser.GetDataSet(Actor);
        _activeBlastrixSkin.TryGetDataSet(Actor);
        var gameState = _baseGameState.GetDataSet(Actor)!;
        gameState.onGameStateChanged += OnGameStateChanged;
        OnGameStateChanged(BlastrixGameState.None, gameState.GameState);
    }

    public override void OnServiceStop()
    {
        _baseGameState.Required.onGameStateChanged -= OnGameStateChanged;
        EndRun();
    }

    public bool IsAbilityActive(ItemKeyProvider key) => TryGetAbility(key, out var ability) && ability.IsAbilityActive;
    public float GetAbilityCooldown(ItemKeyProvider key) => TryGetAbility(key, out var ability) ? ability.RemainingCooldown : 0;
    public bool CanUseAbility(ItemKeyProvider? key) => TryGetAbility(key, out var ability) && ability.CanUseAbility;

    public void AddAbility(ItemKeyProvider key) => _abilityUser.AvailableAbilities.Add(key);

    public void RemoveAbility(ItemKeyProvider key)
    {
        _abilityUser.AvailableAbilities.Remove(key);
        if (_abilityUser.AbilityActors.Remove(key, out var actor)) actor.StopIfNot();
    }

    public bool TryUseAbility(ItemKeyProvider key, Action? onBeforeUse)
    {
        if (!TryGetAbility(key, out var ability)) return false;
        var abilityActor = _abilityUser.AbilityActors[key];
        var couldUse = ability.TryUseAbility(onBeforeUse);
        _onAbilityUsed.Raise(Actor, new(key, Actor, abilityActor, couldUse));
        return couldUse;
    }

    public bool TryGetAbility(ItemKeyProvider? key, [NotNullWhen(true)] out IBlastrixAbility? ability)
    {
        ability = null;
        return key is not null && _abilityUser.AbilityActors.TryGetValue(key, out var actor) && actor.TryGetDataSet(out ability);
    }

    public void DeactivateIfNotAbility(ItemKeyProvider key)
    {
        if (TryGetAbility(key, out var ability)) ability.IsAbilityActive = false;
    }

    public void DeactivateAllAbilities()
    {
        foreach (var key in _abilityUser.AbilityActors.Keys.ToArray()) DeactivateIfNotAbility(key);
    }

    void OnGameStateChanged(BlastrixGameState oldState, BlastrixGameState state)
    {
        if (state == BlastrixGameState.Release) return;
        EndRun();
        if (state == BlastrixGameState.PreRelease) BeginRun();
    }

    void BeginRun()
    {
        foreach (var key in _abilityUser.AvailableAbilities.ToArray()) SpawnAbility(key);
        _abilityUser.AvailableAbilities.onAdd += OnAddAbility;
        _abilityUser.AvailableAbilities.onRemove += OnRemoveAbility;
        _health.Required.onCurrentChanged += OnHealthChanged;
    }

    void EndRun()
    {
        CancelAll();
        _abilityUser.AvailableAbilities.onAdd -= OnAddAbility;
        _abilityUser.AvailableAbilities.onRemove -= OnRemoveAbility;
        _health.Required.onCurrentChanged -= OnHealthChanged;
    }

    void SpawnAbility(ItemKeyProvider key)
    {
        if (key.GetDataSet<DS_AbilityItem>().UsableBlueprint is not { } blueprint) return;
        if (ActorUser.RequestStartAnActor(blueprint, out var actor, RequestID,
            instance => instance.GetVariable<ItemKeyProvider>().Value = key))
            _abilityUser.AbilityActors[key] = actor!;
    }

    void OnAddAbility(SignalingList<ItemKeyProvider, ItemKeyProvider> list, ItemKeyProvider? key)
    {
        if (key is null || _health.Required.Current <= 0) return;
        var item = key.GetDataSet<DS_AbilityItem>();
        if (!item.ActiveOnlyIfBlastrixIsBeingUsed || item.ActivatedBlastrixs.Contains(_activeBlastrixSkin.Value)) SpawnAbility(key);
    }

    void OnRemoveAbility(SignalingList<ItemKeyProvider, ItemKeyProvider> list, ItemKeyProvider key)
    {
        if (_abilityUser.AbilityActors.Remove(key, out var actor)) ActorUser.RequestCancelAnActor(actor);
    }

    void OnHealthChanged(IActor? unit, float oldHealth, float health)
    {
        if (oldHealth > 0 && health <= 0) CancelAll();
    }

    void CancelAll()
    {
        ActorUser.CancelAllRunningInstancesByRequestID(RequestID);
        _abilityUser.AbilityActors.Clear();
    }
}

/// <summary>Raised for every attempt to use an ability that has an actor.</summary>
public readonly record struct AbilityUsedArgs(ItemKeyProvider AbilityKey, IActor AbilityUser, IActor AbilityActor, bool CouldUse);

public class DS_AbilityUser : DataSet
{
    public SignalingList<ItemKeyProvider, ItemKeyProvider> AvailableAbilities = new() { IsUnique = true };

    /// <summary>Empty outside a run.</summary>
    public Dictionary<ItemKeyProvider, IActor> AbilityActors { get; } = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        AvailableAbilities.InitializeIfNot();
    }
}

public class MNF_AbilityUser : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_AbilityUser> _abilityUser = new();

    public override void OnInstallManifestData(IActor? actor) => _abilityUser.InstallField(actor);
}
