namespace Blastrix;

public class SOManifest_UserConsent : SODataSetManifest
{
    [Authored] DSInstaller<DS_UserConsent> _userConsent = new();
    [Authored] DSInstaller<DS_UserConsent_Persistent> _userConsentPersistent = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        // Answers come from the player's save and from nowhere else.
        _userConsentPersistent.DataSet = new();
        return [_userConsent, _userConsentPersistent];
    }
}

/// <summary>Tells the start-up whether the player has been asked about his data.</summary>
public class ZelkAppInitializeDataSetManifest : SODataSetManifest
{
    [Authored] DSInstaller<BoolVar> _isGDPRDone = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [_isGDPRDone];
}
