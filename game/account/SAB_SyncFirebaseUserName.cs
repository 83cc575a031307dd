namespace Blastrix;

/// <summary>
/// Keeps the player's name and the account's display name equal. If they differ after a sign-in, the account's one is used. At later
/// starts, the game only has a copy of it, so a name that the player has chosen since then is newer.
/// </summary>
public class SAB_SyncFirebaseUserName : AmbrelApplicationBehaviour
{
    /// <summary>Waits for the last of several quick changes.</summary>
    static readonly Wait _quietPeriod = Wait.Seconds(5);

    IAuthenticationService? _authenticationService;
    DS_PlayerDBPersistent? _playerDBPersistent;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _authenticationService = GlobalServices.GetService<IAuthenticationService>();
        _playerDBPersistent = GlobalDataSets.GetDataSet<DS_PlayerDBPersistent>();
        _playerDBPersistent.PlayerName.onValueChanged += OnPlayerNameChanged;
        _authenticationService.OnSigningInEnded += OnSigningInEnded;
        if (_authenticationService.IsSignedIn) SetName(isAccountNewer: !_playerDBPersistent.IsPlayerNameSet.Value);
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        _authenticationService?.OnSigningInEnded -= OnSigningInEnded;
        _playerDBPersistent?.PlayerName.onValueChanged -= OnPlayerNameChanged;
    }

    void OnSigningInEnded(SignInResult signInResult)
    {
        if (signInResult.IsSuccess) SetName(isAccountNewer: true);
    }

    void SetName(bool isAccountNewer)
    {
        var name = _playerDBPersistent!.PlayerName;
        var accountName = _authenticationService!.UserName;
        if (isAccountNewer && !string.IsNullOrEmpty(accountName)) name.Value = accountName;
        else if (string.IsNullOrEmpty(name.Value)) name.Value = RandomName();
        if (name.Value != accountName) _authenticationService.SetUserNameAsync(name.Value!).Forget(this);
    }

    static string RandomName()
    {
        var names = DS_PlayerDB.GlobalSingle.FakeNames;
        return BlastrixPlayerInformation.ValidatePlayerName(names[Chance.Cosmetic.Next(names.Length)]);
    }

    void OnPlayerNameChanged(string? old, string? name)
    {
        StopAllRoutines();
        if (_authenticationService!.IsSignedIn && name != _authenticationService.UserName) StartRoutine(WaitForADelayBeforeSetName(name!));
    }

    IEnumerator WaitForADelayBeforeSetName(string name)
    {
        yield return _quietPeriod;
        _authenticationService!.SetUserNameAsync(name).Forget(this);
    }
}
