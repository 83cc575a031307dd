namespace Norvane;

/// <summary>The saved data about the player's sign-in.</summary>
[LocalSave]
public class DS_AuthenticationPersistent : DataSet
{
    /// <summary>The provider of the last successful sign-in.</summary>
    public LoginServiceType LoginServiceType;
    /// <summary>True if this computer and the account have been synced once, after the first sign-in.</summary>
    public bool SignInSaveProcessCompleted;
}

public class SOManifest_Authentication : SODataSetManifest
{
    [Authored] DSInstaller<DS_AuthenticationPersistent> _persistent = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [_persistent];
}
