namespace Blastrix;

/// <summary>Updates the account card in the settings: who is signed in, where, and whether the progress is saved there.</summary>
public class State_AccountCard : MonoStateComponent
{
    static readonly TimeSpan _newsFor = TimeSpan.FromDays(1);
    const float LargestName = 112, LargestServer = 70;
    static readonly Wait _betweenLooks = Wait.RealSeconds(0.25f);

    [Authored, Resolved] DSGetter<DS_GameCloudSync> _sync = DSGetter<DS_GameCloudSync>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_GameCloudSyncPersistent> _savedSync = DSGetter<DS_GameCloudSyncPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_PlayerDBPersistent> _player = DSGetter<DS_PlayerDBPersistent>.SingleGlobal();
    [Authored] Label _nameText;
    [Authored] Label _statusText;
    [Authored] SceneObject _signedInMark;
    [Authored] Label _serverText;
    [Authored] SceneObject _computerIcon;
    [Authored] SceneObject _serverIcon;
    [Authored] Label _savedHint;
    [Authored] Label _savedText;
    [Authored] SceneObject _savedIcon;
    [Authored] SceneObject _troubleIcon;
    [Authored] Color _savedColor;
    [Authored] Color _troubleColor;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(KeepUpToDate(Entry));
    }

    IEnumerator KeepUpToDate(int entry)
    {
        for (; Entry == entry; Show()) yield return _betweenLooks;
    }

    void Show()
    {
        var login = GlobalServices.GetService<IAuthenticationService>();
        _nameText.WriteFitting(_player.Required is { IsPlayerNameSet.Value: true, PlayerName.Value: { Length: > 0 } name } ? name : "You",
            LargestName);
        _statusText.Text = login.IsSignedIn ? "Signed in" : login.IsSigningIn ? "Signing in…" : "Signed out";
        _signedInMark.SetActive(login.IsSignedIn);

        var backends = AccountPlace.Backends;
        _serverText.WriteFitting(backends.Current.Name, LargestServer);
        _computerIcon.SetActive(backends.IsLocal);
        _serverIcon.SetActive(!backends.IsLocal);

        var (hint, text, isTrouble) = DescribeSave(login.IsSignedIn);
        (_savedHint.Text, _savedText.Text) = (hint, text);
        _savedText.Color = isTrouble ? _troubleColor : _savedColor;
        _savedIcon.SetActive(!isTrouble);
        _troubleIcon.SetActive(isTrouble);
    }

    (string Hint, string Text, bool IsTrouble) DescribeSave(bool isSignedIn)
    {
        var saved = _savedSync.Required;
        if (isSignedIn && _sync.Required.LastProblem is { } problem) return (problem, "Trying again…", true);
        if (!CloudConnection.IsOnThisComputer && !Device.IsReachable) return ("Your game is safe on this computer", "No network", true);
        if (_sync.Required.IsUploadingSaveFiles) return ("Your progress", "Saving…", false);
        if (saved.LastConflict is { } conflict && Clock.LocalTime - conflict.Date < _newsFor) return Describe(conflict);
        // The save files are written all the time; the copy beside them, only now and then.
        if (CloudConnection.IsOnThisComputer)
            return SaveStore.Local.IsFailing ? ("Your progress", "Not saved yet", true) : ("Your progress", "Saved", false);
        return ("Last saved", saved.LastSyncDate == default ? "Not yet" : PastTime.DescribeShortly(saved.LastSyncDate), false);
    }

    static (string, string, bool) Describe(SyncConflict conflict)
    {
        var (here, there) = (Duration(conflict.DugHere), Duration(conflict.DugElsewhere));
        return conflict.HasOtherComputerWon
            ? ($"Yours is in the folder \"{ReplacedSaves.FolderName}\"", "The other computer won", false)
            : ($"{here} dug here, {there} there", "This computer won", false);
    }

    static string Duration(float seconds) => TimeSpan.FromSeconds(seconds).FormatDuration();
}
