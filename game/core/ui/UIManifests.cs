namespace Blastrix;

/// <summary>Publishes an area of the screen that receives the player's fingers.</summary>
public class MNF_PointerDownUpBehaviour : MBDataSetManifest
{
    [Authored, Inlined] public DSInstaller<RefVar<PointerDownUpBehaviour>> InputPointer = new();

    public override void OnInstallManifestData(IActor? actor) => InputPointer.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [InputPointer];
}

/// <summary>Makes a text component available to an actor's states.</summary>
[Toolkit]
public class BrixTarvosTextDataset : DataSet
{
    public TarvosText TarvosText;

    public static implicit operator TarvosText(BrixTarvosTextDataset dataSet) => dataSet.TarvosText;
}

[Toolkit]
public class BrixTarvosTextManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<BrixTarvosTextDataset> _tarvosTextDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _tarvosTextDataset.InstallField(actor);
}
