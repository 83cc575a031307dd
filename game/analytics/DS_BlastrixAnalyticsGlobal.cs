namespace Blastrix;

public class DS_BlastrixAnalyticsGlobal : DataSet;

/// <summary>The key points of the game that have been reported. The field names are part of the save format.</summary>
public class DS_BlastrixAnalyticsGlobalPersistent : DS_CloudSaveFileContent
{
    public bool TenBlastSent;
    public bool OneUpgradeSent;
    public bool FindMiniMapSent;
    public bool PowerUpgradeSent;
    public bool FindSonarSent;
    public bool BuildSecondBaseSent;
    public bool Kill2MineBugSent;
    public bool KillSkeletonsSent;
    public bool Has170PowerSent;
    public bool Kill4MineBugSent;
    public bool Collect20RubiesSent;
    public bool FindJumpSent;
    public bool FindZIONSent;
    public bool Collect10MinesInDozidirerSent;
    public bool Collect1FossilSent;
    public bool DozidirerDepth10Sent;
    public bool DozidirerDepth20Sent;
    public bool DesertDepth20Sent;
    public bool DesertDepth30Sent;
    public bool BeachDepth00Sent;
    public bool BeachDepth10Sent;
    public bool MoonDepth00Sent;
}

public class MNF_BlastrixAnalyticsGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixAnalyticsGlobal> _global = new();
    [Authored] DSInstaller<DS_BlastrixAnalyticsGlobalPersistent> _persistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _global.InstallField(actor);
        _persistent.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_global, _persistent];
}
