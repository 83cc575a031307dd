namespace Blastrix;

/// <summary>A bar, and its place among those that want to be seen where there is room for one: over the unit, or at the top of the screen.</summary>
public class DS_InGameProgressBar : DataSet
{
    public Label[] AdditionalTexts = [];
    public Progressor[] Progressors = [];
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
