namespace Blastrix;

/// <summary>A number of an actor. Its change event also passes the owner.</summary>
[Toolkit]
public class FloatDataset : DataSet
{
    [Authored] float _value;

    public event Action<IActor?, float, float>? onValueChanged;

    public float Value { get => _value; set => Change(ref _value, value, onValueChanged); }
}

[Toolkit]
public class FloatManifest : TemplateSingleDataManifest<FloatDataset>;

/// <summary>A text of an actor. Its change event also passes the owner.</summary>
[Toolkit]
public class StringDataset : DataSet
{
    [Authored] string? _value;

    public event Action<IActor?, string?, string?>? onValueChanged;

    public string? Value { get => _value; set => Change(ref _value, value, onValueChanged); }

    public static implicit operator string?(StringDataset dataSet) => dataSet.Value;
}

/// <summary>Gives an actor a text, optionally a global one.</summary>
[Toolkit]
public class StringManifest : MBDataSetManifest
{
    [Authored] DSInstaller<StringDataset> _stringDataset = new();
    [Authored] bool _alsoGlobal;

    public override void OnInstallManifestData(IActor? actor)
    {
        _stringDataset.InstallField(actor);
        if (_alsoGlobal) _stringDataset.InstallField(null);
    }
}

public class BrixIntegerManifest : TemplateSingleDataManifest<IntVar>;

public class BrixBoolManifest : MBDataSetManifest
{
    [Authored] DSInstaller<BoolVar> _boolVar = new();

    public override void OnInstallManifestData(IActor? actor) => _boolVar.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_boolVar];
}

public class BrixItemKeyManifest : TemplateSingleDataManifest<RefVar<ItemKeyProvider>>;

public class AnimationCurveManifest : TemplateSingleDataManifest<RefVar<AnimationCurve>>;

/// <summary>Gives an actor its own pool, or the level's shared one.</summary>
public class MNF_GOPool : MBDataSetManifest
{
    [Authored] DSInstaller<GOPoolDataSet> _field = new();

    public override void OnInstallManifestData(IActor? actor) => _field.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_field];
}

/// <summary>Gives an actor a list of other actors by name.</summary>
[Toolkit]
public class MNFList_Actor : TemplateDataListManifest<RefVar<Actor>>;
