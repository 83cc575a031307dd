/*
 * Installs the application's data sets on an actor through three manifests: one for data of the
 * running session, one for saved data, and one for pools. Each manifest holds an authored
 * installer per data set and runs them in a fixed order in OnInstallManifestData. The session
 * manifest also saves the items when the application is paused.
 */
namespace Norvane;

/// <summary>Data about the running application that is not saved: its status, the current level, and all items.</summary>
public class ApplicationNonPersistentManifest : MBDataSetManifest
{
    [Authored] DSInstaller<MainLoadDataSet> _loadData = new();
    [Authored] DSInstaller<MainFlowDataSet> _mainFlowData = new();
    [Authored] DSInstaller<GameModeDataSet> _gameModeData = new();
    [Authored] DSInstaller<GameSessionDataSet> _gameSessionData = new();
    [Authored] DSInstaller<InventoryRepresentationKeeper> _representationKeeper = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _loadData.InstallField(actor);
        _mainFlowData.InstallField(actor);
        _gameModeData.InstallField(actor);
        _gameSessionData.InstallField(actor);
        _representationKeeper.InstallField(actor);
    }

    /// <summary>
    /// Names only the item keeper for removal; the other four data sets of this manifest are not in
    /// the list.
    /// </summary>
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_representationKeeper];

    protected override void WhenPaused(bool paused)
    {
        // Acts only on pausing, not on resuming, and does nothing while the keeper has no data
        // set.
        if (!paused || _representationKeeper.DataSet is not { } items) return;
        // Loops over a copy, so the dictionary may change while an item saves its data.
        foreach (var item in items.Dictionary.Values.ToArray()) Guard.Run(item.SaveContextData, this);
    }
}

/// <summary>Data about the application that is saved.</summary>
[Toolkit]
public class ApplicationPersistentManifest : MBDataSetManifest
{
    [Authored] DSInstaller<ProgressionDataSet> _progressionData = new();
    [Authored] DSInstaller<ApplicationPersistentDataSet> _appData = new();
    [Authored] DSInstaller<GameSettingsDataSet> _gameSettingsData = new();
    [Authored] DSInstaller<InventoryData> _mainInventoryData = new();

    /// <summary>
    /// A new saved data set needs both a field above and a call here, since the fields are not
    /// installed by themselves.
    /// </summary>
    public override void OnInstallManifestData(IActor? actor)
    {
        _progressionData.InstallField(actor);
        _appData.InstallField(actor);
        _gameSettingsData.InstallField(actor);
        _mainInventoryData.InstallField(actor);
    }
}

/// <summary>Installs the object and asset pools.</summary>
public class MNF_NorvanePool : MBDataSetManifest
{
    [Authored] DSInstaller<SOPoolDataSet> _soPoolDataSet = new();
    [Authored] DSInstaller<GOPoolDataSet> _goPoolDataSet = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _soPoolDataSet.InstallField(actor);
        _goPoolDataSet.InstallField(actor);
    }
}
