namespace Blastrix;

/// <summary>State of the current run. It is not saved.</summary>
public class BRIXNonPersistentManifest : MBDataSetManifest
{
    [Authored] DSInstaller<IntVar> _attemptCount = new();
    /// <summary>True while blasts are being cut out of the ground.</summary>
    [Authored] DSInstaller<BoolVar> _isCalculatingForeground = new();
    /// <summary>True while freed resources are being collected.</summary>
    [Authored] DSInstaller<BoolVar> _isCalculatingResources = new();
    [Authored] DSInstaller<BoolVar> _isPlayerDeadLastAttempt = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _attemptCount.InstallField(actor);
        _isCalculatingForeground.InstallField(actor);
        _isCalculatingResources.InstallField(actor);
        _isPlayerDeadLastAttempt.InstallField(actor);
    }
}

/// <summary>Marks the unit's saved data as a whole.</summary>
[Toolkit]
public class BRIXPersistentDataSet : DataSet;

/// <summary>The unit's data that is kept between runs and saved.</summary>
[Toolkit]
public class BRIXPersistentManifest : MBDataSetManifest
{
    [Authored] DSInstaller<FloatVar> _totalReleaseTime = new();
    [Authored] DSInstaller<StringVar> _selectedShell = new();
    [Authored] DSInstaller<BRIXPersistentDataSet> _persistentDataSet = new();
    [Authored] AsyncEventField _saveEvent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _totalReleaseTime.InstallField(actor);
        _selectedShell.InstallField(actor);
        _persistentDataSet.InstallField(actor);
        _saveEvent.TryRegisterEvent(null, OnSaveEvent, null);
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        _saveEvent.TryUnregisterEvent(null);
    }

    void OnSaveEvent(IEventContext? eventContext)
    {
        Save(_totalReleaseTime);
        Save(_selectedShell);
        Save(_persistentDataSet);
        _saveEvent.FinishOperation();
    }

    static void Save<T>(DSInstaller<T> installer) where T : DataSet
    {
        if (installer.DataSet!.IsPersistent) installer.DataSet.SaveData(null);
    }
}
