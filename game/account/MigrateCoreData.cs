namespace Blastrix;

/// <summary>Moves level, launches, settings and the number of ads from data sets that were stored on this computer only.</summary>
public class MigrateCoreData : InitializeSaveFileProcess
{
    public string ProcessName => "The core data moves to data sets that follow the player";

    public void Process()
    {
        Move<ProgressionDataSet, DS_CloudSyncedProgression>((old, synced) => synced.TakeOver(old));
        Move<ApplicationPersistentDataSet, DS_CloudSyncedApplicationPersistent>((old, synced) => synced.TakeOver(old));
        Move<GameSettingsDataSet, DS_CloudSyncedGameSettings>((old, synced) => synced.TakeOver(old));
        Move<PersistentAdDataSet, DS_CloudSyncedPersistentAd>((old, synced) => synced.TakeOver(old));
    }

    static void Move<TOld, TNew>(Action<TOld, TNew> takeOver) where TOld : DataSet where TNew : DataSet, new()
    {
        if (SaveMigrations.Load<TOld>(DataSet.DefaultCategoryString) is not { } old) return;
        var synced = new TNew();
        takeOver(old, synced);
        SaveMigrations.Save(DataSet.DefaultCategoryString, synced);
        SaveMigrations.Remove<TOld>(DataSet.DefaultCategoryString);
    }
}
