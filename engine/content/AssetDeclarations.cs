/*
 * Works out the concrete type of each declared data asset and which asset it extends. Add collects
 * the declarations; Resolve then settles one on demand, and FindBase calls back into Resolve for
 * every candidate, so a chain of bases is settled from its far end. Add all declarations before
 * the first Resolve, because a base is found only among those already added.
 */
namespace Engine;

/// <summary>A data asset as a file describes it: the whole file, or one entry of a list with the list's type.</summary>
sealed class AssetDeclaration(string name, string folder, ContentNode node, ContentNode? listType = null)
{
    public string Name { get; } = name;
    public string Folder { get; } = folder;
    public ContentNode Node { get; } = node;
    public ContentNode? ListType { get; } = listType;

    /// <summary>Null until resolved.</summary>
    public Type? Type { get; set; }
    /// <summary>The asset that this one extends.</summary>
    public AssetDeclaration? Base { get; set; }
}

/// <summary>All declared data assets. Finds the type and base of each, regardless of the order of the files.</summary>
sealed class AssetDeclarations(TypeNames types)
{
    /// <summary>
    /// Keyed by the bare name without its folder, so declarations that differ only in folder or
    /// type share one list.
    /// </summary>
    readonly Dictionary<string, List<AssetDeclaration>> _byName = [];
    readonly HashSet<AssetDeclaration> _resolving = [];

    public List<AssetDeclaration> All { get; } = [];

    public void Add(AssetDeclaration declaration)
    {
        All.Add(declaration);
        if (!_byName.TryAdd(declaration.Name, [declaration])) _byName[declaration.Name].Add(declaration);
    }

    /// <summary>Sets the declaration's type and base, and returns the type.</summary>
    public Type Resolve(AssetDeclaration asset)
    {
        if (asset.Type is not null) return asset.Type;
        var own = asset.Node.Member("type");
        var named = own ?? asset.ListType;
        var type = named is null ? null : types.Find(named.AsText(), typeof(DataAsset), named);

        if (asset.Node.Member("extends") is { } extends)
        {
            // The set holds the assets whose base is being sought further up the call stack. If A
            // extends B and B extends A, resolving A reaches A again, Add returns false and this
            // throws instead of recursing forever.
            if (!_resolving.Add(asset)) throw extends.Wrong($"\"{asset.Name}\" extends itself through \"{extends.AsText()}\".");
            try { asset.Base = FindBase(asset, extends, type, mayBeSubclass: own is null); }
            finally { _resolving.Remove(asset); }
            // An asset without a "type" of its own takes over a more derived base type: list type
            // Item with a base of type Sword gives Sword. A type that derives from the base's type
            // stays.
            if (type is null || type.IsAssignableFrom(asset.Base.Type)) type = asset.Base.Type;
        }
        if (type!.IsAbstract || type.ContainsGenericParameters)
            throw named!.Wrong($"{named.AsText()} is abstract. Name a type that derives from it.");
        return asset.Type = type;
    }

    AssetDeclaration FindBase(AssetDeclaration asset, ContentNode extends, Type? type, bool mayBeSubclass)
    {
        var path = extends.AsText();
        var namesakes = _byName.GetValueOrDefault(path[(path.LastIndexOf('/') + 1)..], [])
            .FindAll(other => other != asset && Assets.LiesIn(other.Folder, path));
        // This resolves all namesakes, even those that do not fit, so the message below can read
        // their types.
        return namesakes.FindAll(other => Fits(Resolve(other))) switch
        {
            [var only] => only,
            [] when namesakes is [var other, ..] =>
                throw extends.Wrong($"A {TypeNames.Written(type!)} cannot extend \"{path}\", which is a {TypeNames.Written(other.Type!)}."),
            [] => throw extends.Wrong(
                $"Unknown asset \"{path}\" to extend.{Spelling.Hint(path, _byName.Keys.Where(name => name != asset.Name))}"),
            var several => throw extends.Wrong(
                $"\"{path}\" is ambiguous: {string.Join(", ", several.Select(other => other.Node.Place))}. Add the folder or a \"type\"."),
        };

        bool Fits(Type other) => type is null || other.IsAssignableFrom(type) || mayBeSubclass && type.IsAssignableFrom(other);
    }
}
