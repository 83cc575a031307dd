namespace Blastrix;

/// <summary>Sets the flag behind the unit panel's badge when one of its abilities is unlocked.</summary>
public class SAB_NewAbilityNotificationControl : AmbrelApplicationBehaviour
{
    [Authored] DSGetter<DS_PlayerAbilityLogicPersistent> _abilityLogicPersistent = DSGetter<DS_PlayerAbilityLogicPersistent>.SingleGlobal();
    readonly List<ItemLock> _watched = [];

    public DS_PlayerAbilityLogicPersistent PersistentData => _abilityLogicPersistent.Required;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _abilityLogicPersistent.GetDataSet(null);
        foreach (var ability in DS_PlayerAbilityLogic.GlobalSingle.UpgradePanelAbilities.KeyDictionary.Values)
        {
            if (ability.GetDataSet<DS_LockedItem>() is not { IsUnlocked: false, Lock: { } itemLock }) continue;
            itemLock.OnCompletedFirstTime += OnAbilityUnlocked;
            _watched.Add(itemLock);
        }
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        foreach (var itemLock in _watched) itemLock.OnCompletedFirstTime -= OnAbilityUnlocked;
    }

    void OnAbilityUnlocked(string key) => PersistentData.HasNewUnlockedAbilityNotification = true;
}

/// <summary>Repairs a save in which an ability has been used but is locked.</summary>
public class SAB_RecoverAbilities : AmbrelApplicationBehaviour
{
    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        var uses = GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>().UsedAbilityDictionary;
        foreach (var (key, ability) in DS_PlayerAbilityLogic.GlobalSingle.Abilities.KeyDictionary)
        {
            var lockedItem = ability.GetDataSet<DS_LockedItem>();
            if (lockedItem.IsUnlocked || uses.GetValueOrDefault(ability.MinimizedKey) <= 0) continue;
            lockedItem.Lock!.Unlock();
            Log.Error("Recovered ability: " + key);
        }
    }
}
