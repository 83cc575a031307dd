namespace Norvane;

/// <summary>
/// Checks that no two persistent data sets are stored under the same name, because they would overwrite each other. Every item needs its
/// own ID, and so do the actors of a scene.
/// </summary>
[Toolkit]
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
                    foreach (var manifest in (actor.DataSetManifestObject as SceneObject
                        ?? actor.sceneObject).GetComponents<MBDataSetManifest>())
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
            // A global data set may be declared in several places, because only one of them is used.
            var globalType = context is null || installer.InstallGlobal ? installer.DataSetType : null;
            if (_taken.TryAdd((scene, category, key), (owner, globalType))) continue;
            var first = _taken[(scene, category, key)];
            if (globalType is not null && first.GlobalType == globalType) continue;
            _faults.Add($"{Content.PlaceOf(owner)}: {owner.name}/{owner.GetType().Name}{path}: Saved in {category} as \"{key}\", " +
                $"like {first.Owner.name} in {Content.PlaceOf(first.Owner)}. Give one of them another ID or key.");
        }
    }
}
