namespace Engine;

/// <summary>All loaded content by name. Names are unique within a kind; a path such as "Blueprint/Main/P_Main" names an asset too.</summary>
public static class Assets
{
    static readonly Dictionary<(Type Kind, string Name), EngineObject> byName = [];
    static readonly List<(string Folder, EngineObject Asset)> inOrder = [];

    static Assets() => Statics.OnReset(() =>
    {
        byName.Clear();
        inOrder.Clear();
    });

    /// <summary>Makes an asset or blueprint known under its name and the folder it lies in.</summary>
    public static void Add(EngineObject asset, string folder = "")
    {
        byName[(asset.GetType(), asset.name)] = asset;
        inOrder.Add((folder, asset));
    }

    /// <summary>The asset of that name or path; null and no word if there is none.</summary>
    public static T? Find<T>(string nameOrPath) where T : EngineObject
    {
        var slash = nameOrPath.LastIndexOf('/');
        var name = nameOrPath[(slash + 1)..];
        if (byName.TryGetValue((typeof(T), name), out var exact)) return (T)exact;
        foreach (var (_, asset) in inOrder)
            if (asset is T match && asset.name == name) return match;
        return null;
    }

    /// <summary>Every asset of the kind in the folder and below it, in the order of the files.</summary>
    public static List<T> FindAll<T>(string folder = "") where T : EngineObject
    {
        var found = new List<T>();
        foreach (var (place, asset) in inOrder)
            if (asset is T match && (folder == "" || place == folder || place.StartsWith(folder + "/") || place.EndsWith("/" + folder) || place.Contains("/" + folder + "/")))
                found.Add(match);
        return found;
    }
}
