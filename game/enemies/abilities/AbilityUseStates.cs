namespace Blastrix;

/// <summary>Keeps trying the in-range ability with the highest priority that is not cooling down.</summary>
public class State_DefaultAbilitySelector : MonoStateComponent
{
    [Authored] SceneObject[] _abilities = [];

    readonly List<AbilityConfig> _abilityConfigs = [];
    IAbilityControllerService _controllerService = null!;

    public bool UsingAbility { get; private set; }

    protected override void OnEnter()
    {
        base.OnEnter();
        _controllerService = Actor.FinalUser.GetService<IAbilityControllerService>();
        _abilityConfigs.Clear();
        foreach (var blueprint in _abilities)
        {
            if (!blueprint.TryGetComponent<AbilityConfig>(out var config)) continue;
            _abilityConfigs.Add(config);
            _controllerService.GiveAbility(blueprint);
        }
        _abilityConfigs.Sort(static (a, b) => b.Priority.CompareTo(a.Priority));
        UsingAbility = false;
        _controllerService.onAbilityStart += OnAbilityStart;
        _controllerService.onAbilityEnd += OnAbilityEnd;
        RegisterUpdate(UpdateMode.Update, SelectAndStartAbility);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _controllerService.onAbilityStart -= OnAbilityStart;
        _controllerService.onAbilityEnd -= OnAbilityEnd;
    }

    void OnAbilityStart() => UsingAbility = true;
    void OnAbilityEnd() => UsingAbility = false;

    void SelectAndStartAbility()
    {
        if (!IsRunning || _controllerService.GetTarget() is not { } target) return;
        foreach (var config in _abilityConfigs)
        {
            if (!config.IsInRange(Actor, target) || Actor.FinalUser.ContainsTag(config.GetCooldownTag())) continue;
            _controllerService.TryActivateAbility(config.sceneObject);
            return;
        }
    }
}

/// <summary>
/// Uses one ability. Finishes its group of states when the ability has ended, or a frame after it was refused. Exiting cancels the ability.
/// </summary>
public class State_RunAbility : MonoStateComponent
{
    [Authored] SceneObject _ability;

    IActor? _running;

    protected override void OnEnter()
    {
        base.OnEnter();
        var service = Actor.FinalUser.GetService<IAbilityControllerService>();
        service.GiveAbility(_ability);
        if (service.TryActivateAbility(_ability, out var started) && started.IsRunning)
        {
            _running = started;
            started.onActorStop += OnAbilityStopped;
        }
        // Wait a frame: finishing at once could make the state machine enter and exit this state endlessly within one evaluation.
        else RegisterUpdate(UpdateMode.Update, Finish);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Forget()?.StopIfNot();
    }

    void OnAbilityStopped(IActor ability)
    {
        Forget();
        Finish();
    }

    void Finish()
    {
        FinishIfNot();
        GetComponent<GOMultiState>()?.ForceFinish();
    }

    IActor? Forget()
    {
        var ability = _running;
        _running = null;
        ability?.onActorStop -= OnAbilityStopped;
        return ability;
    }
}

/// <summary>On an effect: makes the effect's target use an ability, such as a stagger.</summary>
[Toolkit]
public class State_Effect_TryActivateAbility : MonoStateComponent
{
    [Authored] bool _activateWithTag;
    [Authored] SceneObject? _abilityToActivate;
    [Authored] GenericKey? _abilityTagToActivate;
    [Authored] bool _cancelCurrent;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!Actor.FinalUser.TryGetService<IAbilityControllerService>(out var service)) return;
        if (_cancelCurrent) service.CancelCurrentAbility(0);
        if (_activateWithTag) service.TryActivateAbilityWithTag(_abilityTagToActivate!);
        else service.TryActivateAbility(_abilityToActivate!);
    }
}

/// <summary>Cancels the abilities on these layers on exit, so that a dying enemy does not finish its attack.</summary>
public class State_CancelAbilitiesOnExit : MonoStateComponent
{
    [Authored] int[] _layers = [0, 1];

    protected override void OnExit()
    {
        base.OnExit();
        if (!Actor.FinalUser.TryGetService<IAbilityControllerService>(out var service)) return;
        foreach (var layer in _layers) service.CancelCurrentAbility(layer);
    }
}
