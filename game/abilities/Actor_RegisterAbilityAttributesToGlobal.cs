namespace Blastrix;

/// <summary>
/// Gives its unit the attribute bonus of each unlocked ability, at its upgrade level, and registers it with the global attribute service,
/// so that panels show it.
/// </summary>
public class Actor_RegisterAbilityAttributesToGlobal : Actor
{
    readonly Dictionary<string, AttributeModificationTarget> _registered = [];
    DS_PlayerAbilityLogic _abilityLogic = null!;
    IGlobalAttributeProvideService _globalAttributeProvider = null!;
    IInventory _inventory = null!;
    Action? _unsubscribe;

    public ItemRepresentationList AbilityRepresentationList => _abilityLogic.Abilities;

    IBlastrixAttributeProvider? UnitAttributes => FinalUser.IsAlive() ? FinalUser.TryGetDataSet<IBlastrixAttributeProvider>() : null;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _abilityLogic = DS_PlayerAbilityLogic.GlobalSingle;
        _globalAttributeProvider = GlobalServices.GetService<IGlobalAttributeProvideService>();
        _inventory = DefaultPlayerInventory.Data;
        SetDataSet(new UsableActorDataSet());
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        foreach (var (key, ability) in AbilityRepresentationList.DSContextDictionary)
        {
            _inventory.RegisterItemChange(key, OnAbilityUpgradeLevelChanged);
            _unsubscribe += () => _inventory.UnregisterItemChange(key, OnAbilityUpgradeLevelChanged);
            if (ability.GetDataSet<DS_LockedItem>() is { IsUnlocked: false, Lock: { } itemLock })
            {
                itemLock.OnCompletedFirstTime += RegisterAbility;
                _unsubscribe += () => itemLock.OnCompletedFirstTime -= RegisterAbility;
            }
            RegisterAbility(key);
        }
    }

    protected override void OnStop()
    {
        base.OnStop();
        _unsubscribe.InvokeSafe();
        _unsubscribe = null;
        foreach (var key in _registered.Keys.ToArray()) UnRegisterAbility(key);
    }

    void OnAbilityUpgradeLevelChanged(string key, int oldLevel, int newLevel) => RegisterAbility(key);

    void RegisterAbility(string key)
    {
        UnRegisterAbility(key);
        var ability = AbilityRepresentationList.DSContextDictionary[key];
        if (!ability.GetDataSet<DS_LockedItem>().IsUnlocked) return;
        var level = ability.GetDataSet<UpgradeAbleItemDataset>().GetUpgradeLevel(_inventory);
        if (ability.GetDataSet<DS_AbilityItem>().GetAttributeProperty(level) is not { } bonus) return;
        _globalAttributeProvider.RegisterModificationTarget(_registered[key] = bonus);
        UnitAttributes?.AddPersistentModifier(bonus);
    }

    void UnRegisterAbility(string key)
    {
        if (!_registered.Remove(key, out var bonus)) return;
        _globalAttributeProvider.UnRegisterModificationTarget(bonus);
        UnitAttributes?.RemovePersistentModifier(bonus);
    }
}
