/*
 * Mirrors the boosts of the unit's container on the unit while the state runs. OnEnter applies the
 * boosts that are already active and then follows the container's events; the exit unsubscribes
 * and takes tags and effects away again. While a type is active, changes of its blueprint replace
 * its effect, and _activeBoostInstances records the running one, at most one for each type. The
 * state is registered in the DurationDelegation of an effect from before its start until
 * StopEffect.
 */
namespace Blastrix;

/// <summary>
/// Adds a tag and an effect to the unit for each active boost. Other features check the tag, which is the ID of the boost's key.
/// </summary>
public class State_BlastrixBoostTagAndBlueprintControl : MonoStateComponent, IDelegationObject
{
    [Authored, Resolved] DSGetter<IBoostContainer> _boostDataset = new();
    readonly Dictionary<BoostTypeData, IActor> _activeBoostInstances = [];

    public int Priority => 0;
    public bool CanDelegate { get; set; }
    public event Action<IDelegationObject>? DelegationEnded;

    protected override void OnEnter()
    {
        base.OnEnter();
        var container = _boostDataset.Required;
        foreach (var type in container.Boosts)
            if (type.IsActive) OnBoostActivated(type);
            else Actor.RemoveTag(type.BoostKey.ID);
        container.OnBoostActivated += OnBoostActivated;
        container.OnBoostDeactivated += OnBoostDeactivated;

        UntilExit(() =>
        {
            container.OnBoostActivated -= OnBoostActivated;
            container.OnBoostDeactivated -= OnBoostDeactivated;
            foreach (var type in container.Boosts) OnBoostDeactivated(type);
            DelegationEnded?.Invoke(this);
        });
    }

    void OnBoostActivated(BoostTypeData type)
    {
        Log.Info("Adding boost tag: " + type.BoostKey.ID);
        Actor.AddTag(type.BoostKey.ID);
        SpawnBoostBlueprint(type);
        // The type sets its blueprint before the container raises OnBoostActivated, so the first
        // change is not heard here and needs the direct spawn above.
        type.OnActiveActorBlueprintChanged += OnBoostActiveBlueprintChanged;
    }

    void OnBoostDeactivated(BoostTypeData type)
    {
        Actor.RemoveTag(type.BoostKey.ID);
        StopEffect(type);
        type.OnActiveActorBlueprintChanged -= OnBoostActiveBlueprintChanged;
    }

    /// <summary>
    /// Suppose A with effect X came first and B with effect Y second. When A ends, X stops and Y
    /// starts, but the tag stays. When B ends too, the blueprint becomes null and Y only stops.
    /// </summary>
    void OnBoostActiveBlueprintChanged(BoostTypeData type, SceneObject? old, SceneObject? blueprint) => SpawnBoostBlueprint(type);

    void SpawnBoostBlueprint(BoostTypeData type)
    {
        Log.Info("Spawning boost blueprint for boost: " + type.BoostKey.ID);
        StopEffect(type);
        if (type.ActiveActorBlueprint is not { } blueprint) return;

        Log.Info("Spawning boost blueprint: " + blueprint.name);
        var effect = Actor.TryAddEffect(Actor, Actor, blueprint, beginEffect: true, setParentOnEnter: true, snapPosRotToParent: true,
            OnBeforeStartEffect);
        // An effect that did not start or has already ended must not be recorded, because no later
        // stop would call Forget for it.
        if (effect is not { IsRunning: true }) return;
        _activeBoostInstances[type] = effect;
        effect.onActorStop += Forget;
    }

    void OnBeforeStartEffect(IActor effect) => effect.GetDataSet<EffectApplierDataset>().DurationDelegation.Register(this);

    void StopEffect(BoostTypeData type)
    {
        if (!_activeBoostInstances.TryGetValue(type, out var effect)) return;
        // Comes before the stop, so that stopping the effect does not call Forget a second time.
        Forget(effect);
        effect.GetDataSet<EffectApplierDataset>().DurationDelegation.UnRegister(this);
        effect.StopIfNot();
    }

    // The effect can also end for other reasons. It is pooled, so keeping it in the list would stop it during its next use.
    void Forget(IActor effect)
    {
        effect.onActorStop -= Forget;
        foreach (var (type, recorded) in _activeBoostInstances)
            if (recorded == effect) _activeBoostInstances.Remove(type);
    }
}
