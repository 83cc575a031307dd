namespace Blastrix;

/// <summary>A bar's place among those that want to stand over the unit.</summary>
public class DS_InGameProgressBar : DataSet
{
    /// <summary>The higher one is shown first.</summary>
    public int Priority;
    /// <summary>Seconds that it stays after it was last asked for; with none it stays until it is hidden.</summary>
    public float MaxDuration;

    /// <summary>When it was last asked for, in game time.</summary>
    public float UpdatedTime { get; set; }
}

public class MNF_InGameProgressBar : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_InGameProgressBar> _progressBar = new();

    public override void OnInstallManifestData(IActor? actor) => _progressBar.InstallField(actor);
}
