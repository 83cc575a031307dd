namespace Engine;

/// <summary>
/// All loaded content by name. Names are unique within a kind; the folders before a name tell namesakes apart, as in
/// "Blueprint/Main/P_Main".
/// </summary>
public static partial class Assets
{
    static readonly Dictionary<string, List<(string Folder, EngineObject Asset)>> byName = [];
    static readonly List<(string Folder, EngineObject Asset)> inOrder = [];

    static Assets() => Statics.OnReset(() =>
    {
        byName.Clear();
        inOrder.Clear();
        held.Clear();
        loading.Clear();
        FreeingUnused = null;
        TakesOneFrame = false;
    });

    /// <summary>Makes an asset or blueprint known under its name and the folder it lies in; a namesake of its kind makes room.</summary>
    public static void Add(EngineObject asset, string folder = "")
    {
        if (!byName.TryGetValue(asset.name, out var namesakes)) byName[asset.name] = namesakes = [];
        var old = namesakes.FindIndex(other => other.Asset.GetType() == asset.GetType());
        if (old >= 0)
        {
            inOrder.Remove(namesakes[old]);
            namesakes.RemoveAt(old);
        }
        namesakes.Add((folder, asset));
        inOrder.Add((folder, asset));
    }

    /// <summary>The asset of that name or path; null and no word if there is none.</summary>
    public static T? Find<T>(string nameOrPath) where T : EngineObject => (T?)Find(typeof(T), nameOrPath);

    public static EngineObject? Find(Type type, string nameOrPath)
    {
        EngineObject? found = null;
        foreach (var (folder, asset) in Namesakes(nameOrPath))
            if (type.IsInstanceOfType(asset) && LiesIn(folder, nameOrPath) && (found is null || asset.GetType() == type)) found = asset;
        return found;
    }

    /// <summary>Every asset of the kind in the folder and below it, in the order of the files.</summary>
    public static List<T> FindAll<T>(string folder = "") where T : EngineObject
    {
        var found = new List<T>();
        foreach (var (place, asset) in inOrder)
            if (asset is T match && (folder == "" || $"/{place}/".Contains($"/{folder}/", StringComparison.Ordinal)))
                found.Add(match);
        return found;
    }

    /// <summary>
    /// What a name in a content file can mean where such a thing is wanted: assets, blueprints, or the component at the
    /// top of a blueprint. An asset of exactly the wanted type is the only answer.
    /// </summary>
    internal static List<EngineObject> Matching(Type wanted, string nameOrPath)
    {
        var found = new List<EngineObject>();
        foreach (var (folder, asset) in Namesakes(nameOrPath))
        {
            if (!LiesIn(folder, nameOrPath)) continue;
            if (asset.GetType() == wanted) return [asset];
            if (wanted.IsInstanceOfType(asset)) found.Add(asset);
            else if (asset is SceneObject blueprint && blueprint.GetComponent(wanted) is { } component) found.Add(component);
        }
        return found;
    }

    /// <summary>Lets every asset hear that it is over, at the end of the program.</summary>
    internal static void EndAll()
    {
        foreach (var (_, asset) in inOrder.ToArray()) (asset as DataAsset)?.End();
    }

    internal static bool Contains(Type type, string name) => byName.TryGetValue(name, out var namesakes) && namesakes.Exists(other => other.Asset.GetType() == type);

    static List<(string Folder, EngineObject Asset)> Namesakes(string nameOrPath) =>
        byName.TryGetValue(nameOrPath[(nameOrPath.LastIndexOf('/') + 1)..], out var namesakes) ? namesakes : none;

    static readonly List<(string, EngineObject)> none = [];

    internal static bool LiesIn(string folder, string path)
    {
        var end = path.LastIndexOf('/');
        if (end < 0) return true;
        return folder.Length == end ? path.StartsWith(folder, StringComparison.Ordinal)
            : folder.Length > end && folder[folder.Length - end - 1] == '/' && folder.AsSpan(folder.Length - end).SequenceEqual(path.AsSpan(0, end));
    }
}
