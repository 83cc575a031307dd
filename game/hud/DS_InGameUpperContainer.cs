namespace Blastrix;

/// <summary>The upper strip of the run's screen: room for one bar at a time, and the cargo beside it.</summary>
public class DS_InGameUpperContainer : DataSet
{
    /// <summary>Shown while no other bar asks for the place; none leaves it free.</summary>
    public Actor? DefaultProgressBar;
    public Progressor CargoProgressor;
    public Animator? CargoIcon;
    public SceneObject? FullIcon;
    public Label? CargoCountText;
    /// <summary>Reads "/120", behind the count.</summary>
    public Label? CargoCapacityText;
    /// <summary>One for each level of free room, the last one for an empty cargo.</summary>
    public SceneObject[] CargoIcons = [];

    /// <summary>Bars that asked while a more important one was shown.</summary>
    public List<IActor> ActivationQueue { get; } = [];
}

public class MNF_InGameUpperContainer : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_InGameUpperContainer> _upperContainer = new();

    public override void OnInstallManifestData(IActor? actor) => _upperContainer.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_upperContainer];
}
