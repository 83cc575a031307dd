namespace Engine;

/// <summary>
/// All loaded content by name. Names are unique for each kind of asset. To distinguish assets of different kinds, a name can include
/// folders, as in "Blueprint/Main/P_Main".
/// </summary>
public static partial class Assets
{
    static readonly Dictionary<string, List<(string Folder, EngineObject Asset)>> _byName = [];
    static readonly List<(string Folder, EngineObject Asset)> _inOrder = [];

    static Assets() => Statics.OnReset(() =>
    {
        _byName.Clear();
        _inOrder.Clear();
        _held.Clear();
        _loading.Clear();
        FreeingUnused = null;
    });

    /// <summary>Registers an asset or blueprint, replacing one of the same name and type.</summary>
    public static void Add(EngineObject asset, string folder = "")
    {
        if (!_byName.TryGetValue(asset.name, out var namesakes)) _byName[asset.name] = namesakes = [];
        var old = namesakes.FindIndex(other => other.Asset.GetType() == asset.GetType());
        if (old >= 0)
        {
            _inOrder.Remove(namesakes[old]);
            namesakes.RemoveAt(old);
        }
        namesakes.Add((folder, asset));
        _inOrder.Add((folder, asset));
    }

    /// <summary>Returns the asset of that name or path, or null.</summary>
    public static T? Find<T>(string nameOrPath) where T : EngineObject => (T?)Find(typeof(T), nameOrPath);

    public static EngineObject? Find(Type type, string nameOrPath)
    {
        EngineObject? found = null;
        foreach (var (folder, asset) in Namesakes(nameOrPath))
            if (type.IsInstanceOfType(asset) && LiesIn(folder, nameOrPath) && (found is null || asset.GetType() == type)) found = asset;
        return found;
    }

    /// <summary>Returns all assets of the type in the folder and below it, in file order.</summary>
    public static List<T> FindAll<T>(string folder = "") where T : EngineObject
    {
        var found = new List<T>();
        foreach (var (place, asset) in _inOrder)
            if (asset is T match && (folder == "" || $"/{place}/".Contains($"/{folder}/", StringComparison.Ordinal)))
                found.Add(match);
        return found;
    }

    /// <summary>
    /// Returns what a name can mean in a field of the wanted type: assets, blueprints, or a component on a blueprint's root.
    /// An asset of exactly that type wins over all others.
    /// </summary>
    internal static List<EngineObject> Matching(Type wanted, string nameOrPath)
    {
        var found = new List<EngineObject>();
        var isAsset = typeof(DataAsset).IsAssignableFrom(wanted); // looking for components would build a namesake blueprint
        foreach (var (folder, asset) in Namesakes(nameOrPath))
        {
            if (!LiesIn(folder, nameOrPath)) continue;
            if (asset.GetType() == wanted) return [asset];
            if (wanted.IsInstanceOfType(asset)) found.Add(asset);
            else if (asset is SceneObject blueprint && !isAsset && blueprint.GetComponent(wanted) is { } component) found.Add(component);
        }
        return found;
    }

    /// <summary>Runs the disabled and destroyed callbacks of all assets when the program ends.</summary>
    internal static void EndAll()
    {
        foreach (var (_, asset) in _inOrder.ToArray()) (asset as DataAsset)?.End();
    }

    static List<(string Folder, EngineObject Asset)> Namesakes(string nameOrPath) =>
        _byName.TryGetValue(nameOrPath[(nameOrPath.LastIndexOf('/') + 1)..], out var namesakes) ? namesakes : _none;

    static readonly List<(string, EngineObject)> _none = [];

    internal static bool LiesIn(string folder, string path)
    {
        var end = path.LastIndexOf('/');
        if (end < 0) return true;
        return folder.Length == end ? path.StartsWith(folder, StringComparison.Ordinal)
            : folder.Length > end && folder[folder.Length - end - 1] == '/'
                && folder.AsSpan(folder.Length - end).SequenceEqual(path.AsSpan(0, end));
    }
}
