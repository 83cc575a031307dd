/*
 * Holds the catalogue of skins and the player's record of them. On initialization the market list
 * is derived from the available skins. The persistent set keeps two lists whose key forms must not
 * be mixed, minimized and full. Adding an ever selected skin saves the set, while the notification
 * methods only change their list in memory.
 */
namespace Blastrix;

/// <summary>The unit's skins, and those that the story refers to.</summary>
public class DS_PlayerShellSkinLogic : DataSet<DS_PlayerShellSkinLogic>
{
    public ItemKeyProvider? InitialPlayerSkin;
    public ItemKeyProvider? DefaultPlayerSkin;
    public ItemKeyProvider? FirstFoundSkin;
    public ItemRepresentationList AvailableSkins;

    /// <summary>The skins in the unit panel: all except the initial one.</summary>
    public List<ItemKeyProvider> MarketBlastrixs { get; private set; } = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        // A snapshot: later changes to AvailableSkins do not reach it until the next
        // initialization.
        MarketBlastrixs = [.. AvailableSkins.Pairs.Select(pair => pair.KeyProvider!).Where(skin => skin != InitialPlayerSkin)];
    }
}

/// <summary>The skins that the player has ever selected, and those that are marked as new.</summary>
public class DS_PlayerShellSkinLogicPersistent : DS_CloudDatabaseSynced
{
    /// <summary>Minimized keys.</summary>
    [CloudSyncedVariable] public StringListSyncVar EverSelectedBlastrixs = new();
    /// <summary>Full keys.</summary>
    public List<string> BlastrixSkinNotifications = [];

    public override string TableName => "Equipments";

    public void AddEverSelectedBlastrix(string minimizedKey) => AddEverSelectedBlastrix([minimizedKey]);

    public void AddEverSelectedBlastrix(string[] minimizedKeys)
    {
        // Except also drops duplicates in its input: with a and b stored, adding b, c, c gives
        // just c. ToArray fixes the result, because a lazy query counted after the loop would find
        // c already stored and skip the save.
        var added = minimizedKeys.Except(EverSelectedBlastrixs).ToArray();
        foreach (var key in added) EverSelectedBlastrixs.Add(key);
        if (added.Length > 0) SaveData(null);
    }

    public void AddBlastrixNotification(string fullKey)
    {
        // Keeps a key in the list once, so that a single Remove clears it.
        if (!BlastrixSkinNotifications.Contains(fullKey)) BlastrixSkinNotifications.Add(fullKey);
    }

    public void RemoveBlastrixNotification(string fullKey) => BlastrixSkinNotifications.Remove(fullKey);
}

public class MNF_PlayerShellSkinLogic : MBDataSetManifest
{
    [Authored] DSInstaller<DS_PlayerShellSkinLogic> _logic = new();
    [Authored] DSInstaller<DS_PlayerShellSkinLogicPersistent> _logicPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _logic.InstallField(actor);
        _logicPersistent.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_logic, _logicPersistent];
}
