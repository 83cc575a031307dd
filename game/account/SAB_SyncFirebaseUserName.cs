namespace Blastrix;

/// <summary>Keeps the player's name and the account's display name equal. If they differ at the start, the account's one is used.</summary>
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
        if (_authenticationService.IsSignedIn) SetName();
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        _authenticationService?.OnSigningInEnded -= OnSigningInEnded;
        _playerDBPersistent?.PlayerName.onValueChanged -= OnPlayerNameChanged;
    }

    void OnSigningInEnded(SignInResult signInResult)
    {
        if (signInResult.IsSuccess) SetName();
    }

    void SetName()
    {
        var name = _playerDBPersistent!.PlayerName;
        if (_authenticationService!.UserName is { Length: > 0 } accountName)
        {
            name.Value = accountName;
            return;
        }
        if (string.IsNullOrEmpty(name.Value)) name.Value = RandomName();
        _authenticationService.SetUserNameAsync(name.Value!).Forget(this);
    }

    static string RandomName()
    {
        var names = DS_PlayerDB.GlobalSingle.FakeNames;
        return BlastrixPlayerInformation.ValidatePlayerName(names[Chance.Cosmetic.Next(names.Length)]);
    }

    void OnPlayerNameChanged(string? old, string? name)
    {
        if (!_authenticationService!.IsSignedIn || name == _authenticationService.UserName) return;
        StopAllRoutines();
        StartRoutine(WaitForADelayBeforeSetName(name!));
    }

    IEnumerator WaitForADelayBeforeSetName(string name)
    {
        yield return _quietPeriod;
        _authenticationService!.SetUserNameAsync(name).Forget(this);
    }
}
