using System.Globalization;

namespace Blastrix;

/// <summary>Today's progress of the holiday tree.</summary>
public class DS_XmasEventGlobalPersistent : DS_CloudDatabaseSynced
{
    /// <summary>From 0 to 1.</summary>
    public FloatSyncVar LastSavedProgress = new();
    /// <summary>The UTC time of the last change, in the round-trip format.</summary>
    public StringSyncVar LastSavedTime = new();
    /// <summary>The place of the last prize that has been paid today.</summary>
    public FloatSyncVar LastGivenPrizeProgress = new();
    /// <summary>Whether today's star is on the tree.</summary>
    public BoolSyncVar StarCollected = new();

    public override string TableName => "DiscoveryAndEvent";

    /// <summary>Also true if the time cannot be read, or if the computer's clock was set back, so that the tree cannot get stuck.</summary>
    public bool IsFromAnotherDay =>
        !DateTime.TryParseExact(LastSavedTime.Value, "O", CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out var time)
            || time.Date != Clock.UtcTime.Date;

    public void SetTime() => LastSavedTime.Value = Clock.UtcTime.ToString("O", CultureInfo.InvariantCulture);

    public void ResetProgress()
    {
        (LastSavedProgress.Value, LastGivenPrizeProgress.Value, StarCollected.Value) = (0, 0, false);
        SetTime();
    }
}

/// <summary>For screens that want to show the tree's progress. The tree itself doesn't use it.</summary>
public class DS_XmasEventGlobal : DataSet<DS_XmasEventGlobal>
{
    public float XmasCurrentProgress;
}

public class MNF_XmasEventGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_XmasEventGlobal> _xmasEventGlobal = new();
    [Authored] DSInstaller<DS_XmasEventGlobalPersistent> _xmasEventGlobalPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _xmasEventGlobal.InstallField(actor);
        _xmasEventGlobalPersistent.InstallField(actor);
    }
}
