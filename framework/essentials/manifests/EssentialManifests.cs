namespace Norvane;

/// <summary>Base class for manifests with one data set. Derived classes only define its type.</summary>
public abstract class TemplateSingleDataManifest<TDataSet> : MBDataSetManifest where TDataSet : class, IBindableData
{
    [Authored, Inlined] DSInstaller<TDataSet> _field = new();

    protected TDataSet? Installed => _field.DataSet;

    public override void OnInstallManifestData(IActor? actor) => _field.InstallField(actor);
}

/// <summary>Base class for manifests with any number of data sets of one type. Global ones are removed with the manifest.</summary>
public abstract class TemplateDataListManifest<TDataSet> : MBDataSetManifest where TDataSet : class, IBindableData
{
    [Authored] List<DSInstaller<TDataSet>> _attributeList = [];

    public override void OnInstallManifestData(IActor? actor)
    {
        foreach (var installer in _attributeList) installer.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => _attributeList;
}

/// <summary>The data that almost every actor has: its transforms, its use by other actors, and its relations.</summary>
public class CoreManifest : MBDataSetManifest
{
    [Authored] DSInstaller<DS_Positioning> _positioning = new();
    [Authored] DSInstaller<UsableActorDataSet> _mainUsedMainData = new();
    [Authored] DSInstaller<RelationDataSet> _relationData = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _positioning.InstallField(actor);
        _mainUsedMainData.InstallField(actor);
        _relationData.InstallField(actor);
    }
}

[Toolkit]
public class MNF_Positioning : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_Positioning> _positioning = new();

    public override void OnInstallManifestData(IActor? actor) => _positioning.InstallField(actor);
}

public class MNF_MovingObject : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<MovementDataSet> _movingObject = new();

    public override void OnInstallManifestData(IActor? actor) => _movingObject.InstallField(actor);
}

/// <summary>A variable that refers to an actor.</summary>
[Toolkit]
public class IActorManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<RefVar<IActor>> _value = new();

    public override void OnInstallManifestData(IActor? actor) => _value.InstallField(actor);
}

/// <summary>A variable that refers to a scene object or a blueprint.</summary>
public class MNF_SceneObjectVar : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<RefVar<SceneObject>> _value = new();

    public override void OnInstallManifestData(IActor? actor) => _value.InstallField(actor);
}

/// <summary>Installs the manifests of another object, so that they can be kept separate from the actor.</summary>
[Toolkit]
public class RedirectedManifest : MBDataSetManifest
{
    [Authored] SceneObject _manifestGO;

    internal SceneObject ManifestObject => _manifestGO;

    public override void OnInstallManifestData(IActor? actor)
    {
        foreach (var manifest in _manifestGO.GetComponents<MBDataSetManifest>()) manifest.InstallManifestData(actor);
    }
}
