/*
 * Holds the ability lists and the abilities now highlighted for the player, and tells listeners
 * when a highlight comes or goes. Callers such as a trigger area reach it through its global
 * instance and go through the add and remove methods, which raise their events only on a real
 * change. The manifest installs it together with the persistent data set.
 */
namespace Blastrix;

/// <summary>The game's abilities, the panels that list them, and those that are highlighted for the player.</summary>
public class DS_PlayerAbilityLogic : DataSet<DS_PlayerAbilityLogic>
{
    public ItemRepresentationList Abilities;
    /// <summary>The abilities that the player can choose from during a run.</summary>
    public ItemRepresentationList AbilitiesSelectionPanel;
    public ItemRepresentationList UpgradePanelAbilities;
    public ItemKeyProvider? SonarAbility;
    public ItemKeyProvider? MagnetAbility;
    public ItemKeyProvider? CopyBlastrixsBlastrixSkin;

    public event Action<ItemKeyProvider>? onAbilityNotificationAdded;
    public event Action<ItemKeyProvider>? onAbilityNotificationRemoved;

    /// <summary>
    /// Change it through the two methods below, because editing the list directly raises no event.
    /// </summary>
    public List<ItemKeyProvider> AbilityNotifications { get; } = [];

    public void AddNewAbilityNotification(ItemKeyProvider key)
    {
        if (AbilityNotifications.Contains(key)) return;
        AbilityNotifications.Add(key);
        onAbilityNotificationAdded?.Invoke(key);
    }

    public void RemoveAbilityNotification(ItemKeyProvider key)
    {
        // Remove returns false for a key that is not listed, so removing twice raises one event.
        if (AbilityNotifications.Remove(key)) onAbilityNotificationRemoved?.Invoke(key);
    }
}

public class MNF_PlayerAbilityLogic : MBDataSetManifest
{
    [Authored] DSInstaller<DS_PlayerAbilityLogic> _abilityLogic = new();
    [Authored] DSInstaller<DS_PlayerAbilityLogicPersistent> _abilityLogicPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _abilityLogic.InstallField(actor);
        _abilityLogicPersistent.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_abilityLogic, _abilityLogicPersistent];
}
