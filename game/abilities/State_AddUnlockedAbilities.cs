/*
 * Splits the listed abilities on entry: one with a closed lock gets a listener, the others go
 * straight into the unit's AvailableAbilities. When a lock completes, its item key leads back to
 * the ability, which is then added too.
 */
namespace Blastrix;

/// <summary>Makes every unlocked ability available to the unit, including those that are unlocked while it runs.</summary>
public class State_AddUnlockedAbilities : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_PlayerAbilityLogic> _playerAbilityLogic = DSGetter<DS_PlayerAbilityLogic>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_AbilityUser> _abilityUser = new();

    public DS_PlayerAbilityLogic AbilityLogic => _playerAbilityLogic.Required;
    public ItemRepresentationList AbilityList => AbilityLogic.Abilities;

    protected override void OnEnter()
    {
        foreach (var ability in AbilityList.KeyDictionary.Values)
        {
            if (ability.GetDataSet<DS_LockedItem>() is { IsUnlocked: false, Lock: { } itemLock })
            {
                itemLock.OnCompletedFirstTime += OnUnlockCompleted;
                // Each pass captures its own itemLock. Without this, a lock completed after the
                // exit would still add its ability.
                UntilExit(() => itemLock.OnCompletedFirstTime -= OnUnlockCompleted);
            }
            else _abilityUser.Required.AvailableAbilities.Add(ability);
        }
    }

    void OnUnlockCompleted(string itemKey) => _abilityUser.Required.AvailableAbilities.Add(AbilityList.KeyDictionary[itemKey]);
}
