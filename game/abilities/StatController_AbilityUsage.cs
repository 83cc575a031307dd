/*
 * Listens for the ability event and, when the player's use succeeded, raises a total and a count
 * per ability in the stat packs that Count hands to ApplyToStandart.
 */
namespace Blastrix;

/// <summary>Counts the abilities that the player uses.</summary>
public class StatController_AbilityUsage : StatControllerBase
{
    [Authored] EventField<AbilityUsedArgs> _onAnyBlastrixUsedAbility = new();
    [Authored] GenericKey _playerKey;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        Listen(_onAnyBlastrixUsedAbility, OnAnyBlastrixUsedAbility);
    }

    void OnAnyBlastrixUsedAbility(EventArgs _, AbilityUsedArgs use)
    {
        if (use.CouldUse && use.AbilityUser.ContainsTag(_playerKey.ID))
            Count<IAbilityUsageStat, ItemKeyProvider>(use.AbilityKey, ApplyToStandart);
    }

    static void ApplyToStandart(IAbilityUsageStat pack, ItemKeyProvider ability)
    {
        pack.UsedAbilityCount++;
        // The dictionary stays null in a pack until its first counted use, so readers must allow
        // for that.
        Add(pack.UsedAbilityDictionary ??= [], ability.MinimizedKey);
    }
}
