namespace Norvane;

/// <summary>
/// Gives the tagged objects of a level the materials from its configurations. The last configuration with a material for the tag is used.
/// </summary>
[Toolkit]
public class TagMaterialHandler : NonPersistentSingleton<TagMaterialHandler>
{
    [Authored] List<TagMaterialConfiguration> _configurations = [];
    /// <summary>Raised to apply the materials again.</summary>
    [Authored] EventField _materialApplyEvent = new();
    [Authored] DSGetter<ISceneDataSet> _gameModeData = DSGetter<ISceneDataSet>.SingleGlobal();
    readonly HashSet<TagMaterialObject> _runtimeObjects = [];
    List<TagMaterialObject> _materialObjects = [];
    readonly List<Dictionary<string, TagMaterialPair>> _materialDictionaries = [];

    public void Register(TagMaterialObject materialObject)
    {
        _runtimeObjects.Add(materialObject);
        if (_gameModeData.GetDataSet(null)!.IsPrepared) Dress(materialObject);
    }

    public void Unregister(TagMaterialObject materialObject) => _runtimeObjects.Remove(materialObject);

    /// <summary>Collects the level's tagged objects, for the following operations for authors.</summary>
    public void ScanMaterialObjects() => _materialObjects = Objects.FindAll<TagMaterialObject>();

    /// <summary>Replaces the content of every configuration with the present materials, one set for each tag.</summary>
    public void SetConfiguration()
    {
        foreach (var configuration in _configurations)
            configuration.TagMaterialPairs = [.. _materialObjects.DistinctBy(tagged => tagged.Tag)
                .Select(tagged
                    => new TagMaterialPair { Tag = tagged.Tag, Materials = [.. tagged.GetComponent<Renderer>()!.SharedMaterials] })];
    }

    public void EditorApplyConfiguration()
    {
        ReadConfigurations();
        foreach (var materialObject in _materialObjects) Dress(materialObject);
    }

    // Blueprints are text files, which the game never changes.
    public void RevertAllToBlueprint() { }
    public void ApplyAllToBlueprint() { }

    protected override void OnInitialize()
    {
        ReadConfigurations();
        _materialApplyEvent.Register(null, ApplyRuntimeMaterials);
        if (_gameModeData.GetDataSet(null)!.IsPrepared) ApplyRuntimeMaterials(default);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _materialApplyEvent.Unregister(null, ApplyRuntimeMaterials);
    }

    void ReadConfigurations()
    {
        _materialDictionaries.Clear();
        foreach (var configuration in _configurations) _materialDictionaries.Add(configuration.RequestDictionary());
    }

    void ApplyRuntimeMaterials(EventArgs args)
    {
        foreach (var materialObject in _runtimeObjects) Dress(materialObject);
    }

    void Dress(TagMaterialObject materialObject)
    {
        for (var i = _materialDictionaries.Count - 1; i >= 0; i--)
        {
            if (!_materialDictionaries[i].TryGetValue(materialObject.Tag, out var pair)) continue;
            materialObject.ApplyMaterials(pair.Materials);
            return;
        }
    }
}

/// <summary>Gives an object the level's material for its tag.</summary>
[Toolkit]
public class TagMaterialObject : Component
{
    [Authored] string _tag = "";
    /// <summary>If true, the materials are only applied by authors.</summary>
    [Authored] bool _editorOnly;

    public string Tag { get => _tag; set => _tag = value; }

    protected override void WhenStarted()
    {
        if (_editorOnly) return;
        if (TagMaterialHandler.Instance is { } handler) handler.Register(this);
        else Log.Error($"{name} has a tag for its materials, but its level has no {nameof(TagMaterialHandler)}.", this);
    }

    protected override void WhenDestroyed() => TagMaterialHandler.Instance?.Unregister(this);

    public void ApplyMaterials(Material[] materials) => GetComponent<Renderer>()!.SharedMaterials = materials;
}

/// <summary>The materials of each tag.</summary>
[Toolkit]
public class TagMaterialConfiguration : DataAsset
{
    public List<TagMaterialPair> TagMaterialPairs = [];

    public Dictionary<string, TagMaterialPair> RequestDictionary() => TagMaterialPairs.ToDictionary(pair => pair.Tag);
}

public class TagMaterialPair
{
    public string Tag = "";
    public Material[] Materials = [];
}
