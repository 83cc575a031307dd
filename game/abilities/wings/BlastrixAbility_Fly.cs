namespace Blastrix;

/// <summary>Makes the unit fly for some time.</summary>
public class BlastrixAbility_Fly : BlastrixAbility
{
    [Authored] DSGetter<IBlastrixFlyService> _flyService = OfUnit<IBlastrixFlyService>();
    float _duration;

    protected override void OnBegin()
    {
        base.OnBegin();
        _duration = GetAbilityProperty<FlyAbilityProperty>().FlyDuration;
    }

    public override bool TryUseAbility(Action? onBeforeUse)
    {
        if (!CanUseAbility) return false;
        onBeforeUse?.Invoke();
        OnAbilityUsed();
        return true;
    }

    protected override void OnAbilityUsed()
    {
        base.OnAbilityUsed();
        _flyService.GetDataSet(this)!.ActivateFly(this);
        StartRoutine(StayActive());
    }

    protected override void OnAbilityDeactivated()
    {
        StopAllRoutines();
        _flyService.Required.DeactivateFly(this);
    }

    // The first flight starts behind the panel that presents the wings. Its time must not run out before the panel closes.
    IEnumerator StayActive()
    {
        IsAbilityActive = true;
        for (var left = _duration; left > 0; left -= PlayArea.IsCovered ? 0 : Clock.Delta) yield return Wait.Frame;
        IsAbilityActive = false;
    }
}

public class FlyAbilityProperty : ActiveAbilityProperty
{
    public float FlyDuration;
}

public class SOContext_AbilityItem_Fly : SOContext_AbilityItemBase<FlyAbilityProperty>;

public class Actor_AbilityUpgradeDisplay_Fly : Actor_AbilityUpgradeDisplay
{
    protected override void SetAttributeFieldDisplays(int upgradeLevel, bool isMaxLevel)
    {
        base.SetAttributeFieldDisplays(upgradeLevel, isMaxLevel);
        ShowField<FlyAbilityProperty>("FlyDuration", upgradeLevel, isMaxLevel, level => level.FlyDuration);
    }
}
