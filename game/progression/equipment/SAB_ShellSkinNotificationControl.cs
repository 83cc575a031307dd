namespace Blastrix;

/// <summary>Marks skins as new when they are unlocked. The two default skins and the selected one are not marked.</summary>
public class SAB_ShellSkinNotificationControl : AmbrelApplicationBehaviour
{
    [Authored] DSGetter<DS_PlayerShellSkinLogic> _shellSkinLogic = DSGetter<DS_PlayerShellSkinLogic>.SingleGlobal();
    [Authored]
    DSGetter<DS_PlayerShellSkinLogicPersistent> _shellSkinLogicPersistent = DSGetter<DS_PlayerShellSkinLogicPersistent>.SingleGlobal();
    [Authored] DSVarGetter<string> _selectedBlastrixSkin = DSVarGetter<string>.SingleGlobal();
    ItemLock[] _watchedLocks = [];

    public DS_PlayerShellSkinLogic ShellSkinLogic => _shellSkinLogic.Required;
    public DS_PlayerShellSkinLogicPersistent PersistentData => _shellSkinLogicPersistent.Required;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _shellSkinLogic.GetDataSet(null);
        _shellSkinLogicPersistent.GetDataSet(null);
        ItemKeyProvider?[] given = [ShellSkinLogic.InitialPlayerSkin, ShellSkinLogic.DefaultPlayerSkin];
        HInventoryExtensions.TryGetItemKeyProviderFromItemKey(_selectedBlastrixSkin.Get(null)!.Value ?? "", out var selected);
        PersistentData.AddEverSelectedBlastrix([.. given.Append(selected).OfType<ItemKeyProvider>().Select(skin => skin.MinimizedKey)]);

        _watchedLocks = [.. ShellSkinLogic.AvailableSkins.KeyDictionary.Values.Where(skin => !given.Contains(skin)).ClosedLocks()];
        foreach (var skinLock in _watchedLocks) skinLock.OnCompletedFirstTime += PersistentData.AddBlastrixNotification;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        foreach (var skinLock in _watchedLocks) skinLock.OnCompletedFirstTime -= PersistentData.AddBlastrixNotification;
    }
}
