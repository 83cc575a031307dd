namespace Blastrix;

/// <summary>Highlights an ability for the player when the unit enters.</summary>
public class TriggerArea_AbilityNotification : TriggerArea2D
{
    [Authored] ItemKeyProvider _abilityKey;
    [Authored] bool _triggerOnce = true;
    [Authored] bool _resetTriggerOnEnabled;
    bool _isTriggered;

    protected override void WhenEnabled()
    {
        if (_resetTriggerOnEnabled) _isTriggered = false;
    }

    protected override void OnEnterPassed(Collider other, IActor? actor)
    {
        base.OnEnterPassed(other, actor);
        if (_isTriggered && _triggerOnce) return;
        DS_PlayerAbilityLogic.GlobalSingle.AddNewAbilityNotification(_abilityKey);
        _isTriggered = true;
    }
}

/// <summary>Shortens the cooldown of one ability while the unit is inside.</summary>
public class AbilityCooldownBuffArea : TriggerArea2D
{
    [Authored] ItemKeyProvider _abilityKey;
    /// <summary>In seconds.</summary>
    [Authored] float _cooldownBuff = 10;
    /// <summary>The abilities to restore on exit. This excludes one gained inside the area, and one that has stopped since.</summary>
    readonly HashSet<IActor> _buffed = [];

    protected override void WhenDisabled()
    {
        foreach (var ability in _buffed.ToArray()) Restore(ability);
    }

    protected override void OnEnterPassed(Collider other, IActor? actor)
    {
        base.OnEnterPassed(other, actor);
        if (AbilityOf(actor) is not { } ability || !_buffed.Add(ability)) return;
        ability.GetDataSet<IBlastrixAbility>().CooldownModification -= _cooldownBuff;
        ability.onActorStop += Forget;
    }

    protected override void OnExitPassed(Collider other, IActor? actor)
    {
        base.OnExitPassed(other, actor);
        if (AbilityOf(actor) is { } ability && _buffed.Contains(ability)) Restore(ability);
    }

    IActor? AbilityOf(IActor? unit) => unit?.TryGetDataSet<DS_AbilityUser>()?.AbilityActors.GetValueOrDefault(_abilityKey);

    void Restore(IActor ability)
    {
        Forget(ability);
        ability.GetDataSet<IBlastrixAbility>().CooldownModification += _cooldownBuff;
    }

    void Forget(IActor ability)
    {
        _buffed.Remove(ability);
        ability.onActorStop -= Forget;
    }
}
