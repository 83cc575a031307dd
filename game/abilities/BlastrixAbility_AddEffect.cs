namespace Blastrix;

/// <summary>An ability that adds an effect to the unit, and is active while that effect runs.</summary>
public class BlastrixAbility_AddEffect : BlastrixAbility
{
    [Authored] SceneObject _effectBlueprint;
    [Authored] float _duration;
    IActor? _effectInstance;

    protected override void OnStop()
    {
        base.OnStop();
        OnAbilityDeactivated();
    }

    public override bool TryUseAbility(Action? onBeforeUse)
    {
        if (!CanUseAbility || !FinalUser.TryGetDataSet<EffectApplyAbleDataset>(out _)) return false;
        onBeforeUse?.Invoke();
        var effect = FinalUser.TryAddEffect(FinalUser, this, _effectBlueprint, _duration, beginEffect: false, setParentOnEnter: true,
            snapPosRotToParent: true);
        if (effect is null) return false;

        effect.onActorStop += OnEffectStop;
        IsAbilityActive = true;
        _effectInstance = effect;
        effect.BeginIfNot();
        OnAbilityUsed();
        return true;
    }

    protected override void OnAbilityDeactivated()
    {
        if (_effectInstance is not { } effect) return;
        _effectInstance = null;
        effect.onActorStop -= OnEffectStop;
        effect.StopIfNot();
    }

    void OnEffectStop(IActor stopped)
    {
        stopped.onActorStop -= OnEffectStop;
        if (stopped != _effectInstance) return;
        _effectInstance = null;
        IsAbilityActive = false;
    }
}
