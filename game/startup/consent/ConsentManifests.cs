namespace Blastrix;

public class SOManifest_UserConsent : SODataSetManifest
{
    [Authored] DSInstaller<DS_UserConsent> _userConsent = new();
    [Authored] DSInstaller<DS_UserConsent_Persistent> _userConsentPersistent = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        // Answers must only come from the player's save, not from content.
        _userConsentPersistent.DataSet = new();
        return [_userConsent, _userConsentPersistent];
    }
}

/// <summary>Provides the start-up with the information whether the player has already answered.</summary>
[Toolkit]
public class ZelkAppInitializeDataSetManifest : SODataSetManifest
{
    [Authored] DSInstaller<BoolVar> _isGDPRDone = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [_isGDPRDone];
}
