namespace Blastrix;

/// <summary>A bar, and its priority in places that can only show one bar: over the unit, or at the top of the screen.</summary>
public class DS_InGameProgressBar : DataSet
{
    public Label[] AdditionalTexts = [];
    public Progressor[] Progressors = [];
    /// <summary>Higher priorities are shown first.</summary>
    public int Priority;
    /// <summary>Seconds for which it stays after the last request; 0 for no limit.</summary>
    public float MaxDuration;

    /// <summary>The time of the last request, in game time.</summary>
    public float UpdatedTime { get; set; }
}

public class MNF_InGameProgressBar : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_InGameProgressBar> _progressBar = new();

    public override void OnInstallManifestData(IActor? actor) => _progressBar.InstallField(actor);
}
