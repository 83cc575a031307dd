namespace Blastrix;

/// <summary>The strip at the top of the run's HUD, with room for one bar at a time and the cargo beside it.</summary>
public class DS_InGameUpperContainer : DataSet
{
    /// <summary>Shown when no other bar needs the place; if null, the place stays empty.</summary>
    public Actor? DefaultProgressBar;
    public Progressor CargoProgressor;
    public Animator? CargoIcon;
    public SceneObject? FullIcon;
    public Label? CargoCountText;
    /// <summary>The capacity after the count, such as "/120".</summary>
    public Label? CargoCapacityText;
    /// <summary>One icon for each level of free space; the last one is for an empty cargo.</summary>
    public SceneObject[] CargoIcons = [];

    /// <summary>Bars that were requested while a more important one was visible.</summary>
    public List<IActor> ActivationQueue { get; } = [];
}

public class MNF_InGameUpperContainer : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_InGameUpperContainer> _upperContainer = new();

    public override void OnInstallManifestData(IActor? actor) => _upperContainer.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_upperContainer];
}
