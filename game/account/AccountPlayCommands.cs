namespace Blastrix;

static class AccountPlayCommands
{
    [PlayCommand("copy-invitation")]
    static void CopyInvitation() => Clipboard.Text = Environment.GetEnvironmentVariable("BLASTRIX_INVITATION")
        ?? throw new FormatException("There is no server. Play the script with ./tour, which starts one.");

    [PlayCommand("compared")]
    static bool HasComparedSaves() => GlobalDataSets.TryGetDataSet<DS_GameCloudSyncPersistent>() is { LastConflict: not null }
        && Objects.FindFirst<State_CloudDataSynchroizeHandler>() is { IsSynchronizing: false } && !App.WantsToRestart;
}
