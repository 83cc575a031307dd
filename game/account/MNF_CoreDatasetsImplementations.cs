namespace Blastrix;

/// <summary>Installs the core data that is synced with the account: level, launches, settings, and the number of ads.</summary>
public class MNF_CoreDatasetsImplementations : MBDataSetManifest
{
    [Authored] DSInstaller<DS_CloudSyncedProgression> _cloudSyncedProgression = new();
    [Authored] DSInstaller<DS_CloudSyncedApplicationPersistent> _cloudSyncedApplicationPersistent = new();
    [Authored] DSInstaller<DS_CloudSyncedGameSettings> _cloudSyncedGameSettings = new();
    [Authored] DSInstaller<DS_CloudSyncedPersistentAd> _cloudSyncedPersistentAd = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _cloudSyncedApplicationPersistent.InstallField(actor);
        _cloudSyncedGameSettings.InstallField(actor);
        _cloudSyncedPersistentAd.InstallField(actor);
        _cloudSyncedProgression.InstallField(actor);
    }
}
