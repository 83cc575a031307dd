namespace Blastrix;

/// <summary>Takes over the player level that older versions saved as a variable of its own.</summary>
public class MigrateExpData : AmbrelApplicationBehaviour
{
    const string OldKey = "Global-IntVar-PlayerLevel", OldFile = "Default.save";

    public override void OnApplicationInjected(bool wasInjected)
    {
        base.OnApplicationInjected(wasInjected);
        var progress = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        var store = SaveStore.Local;
        if (progress.IsSaveMigrated || store.Load<IntVar?>(OldKey, OldFile, null) is not { } oldLevel) return;

        progress.PlayerLevel = oldLevel.Value;
        progress.IsSaveMigrated = true;
        progress.SaveData(null);
        // The old entry is the only copy until the new one is stored.
        if (store.Load<DS_PlayerExpGlobalPersistent?>(progress.SaveKey, progress.SavePath + ".save", null) is { IsSaveMigrated: true })
            store.Remove(OldKey, OldFile);
    }
}
