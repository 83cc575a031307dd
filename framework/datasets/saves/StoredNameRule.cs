namespace Norvane;

/// <summary>
/// No two data sets that last may be stored under one name, or each would overwrite the other: every item needs an ID of its
/// own, and so do the actors of a scene.
/// </summary>
sealed class StoredNameRule : IContentRule
{
    readonly Dictionary<(string Scene, string Category, string Key), (EngineObject Owner, Type? GlobalType)> _taken = [];
    readonly List<(string Place, IDataSetInstaller Installer)> _installers = [];
    readonly List<string> _faults = [];

    public IEnumerable<string> Faults()
    {
        foreach (var asset in Assets.FindAll<DataAsset>())
            if (asset is IDataSetContext context) Check(asset, context, "");
            else if (asset is SODataSetManifest manifest) Check(asset, manifest.Context, "");
        foreach (var scene in Assets.FindAll<SceneAsset>())
            foreach (var root in scene.Roots)
                foreach (var actor in root.GetComponentsInChildren<Actor>(includeInactive: true))
                    foreach (var manifest in (actor.DataSetManifestObject as SceneObject ?? actor.sceneObject).GetComponents<MBDataSetManifest>())
                        Check(manifest, actor, scene.name);
        return _faults;
    }

    void Check(EngineObject owner, IDataSetContext? context, string scene)
    {
        _installers.Clear();
        Hooks.FindAll(owner, "", _installers);
        foreach (var (path, installer) in _installers)
        {
            if (installer.StoredAs(context) is not var (category, key)) continue;
            // What is global can be declared in several places, as only one of them counts.
            var globalType = context is null || installer.InstallGlobal ? installer.DataSetType : null;
            if (_taken.TryAdd((scene, category, key), (owner, globalType))) continue;
            var first = _taken[(scene, category, key)];
            if (globalType is not null && first.GlobalType == globalType) continue;
            _faults.Add($"{Content.PlaceOf(owner)}: {owner.name}/{owner.GetType().Name}{path}: Saved in {category} as \"{key}\", " +
                $"like {first.Owner.name} in {Content.PlaceOf(first.Owner)}. Give one of them another ID or key.");
        }
    }
}
