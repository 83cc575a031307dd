namespace Blastrix;

/// <summary>Where the player's account is: on a server or on this computer. The save stays the same when that changes.</summary>
static class AccountPlace
{
    public static BackendChoice Backends => GlobalServices.GetService<BackendChoice>();

    public static async Task ReturnToThisComputer()
    {
        if (Backends.IsLocal) return;
        ForgetCloud();
        await Backends.Current.Accounts.SignOut();
        await Backends.Use(Backends.Local);
    }

    /// <summary>Clears the cached state of the old account, so that it is not compared with the next one.</summary>
    public static void ForgetCloud()
    {
        var login = GlobalDataSets.GetDataSet<DS_AuthenticationPersistent>();
        login.SignInSaveProcessCompleted = false;
        login.SaveData(null);

        var sync = DS_GameCloudSyncPersistent.GlobalSingle;
        (sync.WaitingSyncRequest, sync.LastConflict, sync.LastSyncDate, sync.IsSignedInUserAutoDownloadTriggered) =
            (null, null, default, false);
        sync.PlayerSaveFilePathsInCloud.Clear();
        sync.SaveData(null);

        var dates = GlobalDataSets.GetDataSet<DS_SyncDataSaveDates>();
        dates.CloudDatasetUpdateDates.Clear();
        dates.SaveData(null);
    }
}
