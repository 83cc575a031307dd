namespace Blastrix;

/// <summary>A list of areas in a level.</summary>
public class MNF_RectList : MBDataSetManifest
{
    [Authored] DSInstaller<ListDataSet<Rect>> _data = new();

    public override void OnInstallManifestData(IActor? actor) => _data.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_data];
}

/// <summary>A list of positions in a level.</summary>
public class MNF_TransformList : MBDataSetManifest
{
    [Authored] DSInstaller<ListDataSet<Transform>> _transforms = new();

    public override void OnInstallManifestData(IActor? actor) => _transforms.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_transforms];
}

/// <summary>A list of actors that raises events when it changes or becomes empty.</summary>
public class SignalingListMainBehaviourDataset : DataSet
{
    public SignalingList<IActor, Actor> SignalingList = new();

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        SignalingList.InitializeIfNot();
    }
}

public class SignalingListMainBehaviourManifest : MBDataSetManifest
{
    [Authored] DSInstaller<SignalingListMainBehaviourDataset> _signalingList = new();
    [Authored] bool _installGlobal;

    public override void OnInstallManifestData(IActor? actor) => _signalingList.InstallField(_installGlobal ? null : actor);
}
