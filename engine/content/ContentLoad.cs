namespace Engine;

/// <summary>One run of the content loader: parses the files, creates their assets, fills and links them, and runs the hooks.</summary>
sealed class ContentLoad
{
    const string Json = ".json";

    readonly TypeNames _types;
    readonly ContentSources _sources;
    readonly List<ContentFile> _files;
    readonly List<string> _errors = [];
    readonly ValueReader _reader;
    readonly TreeBuilder _trees;
    readonly AssetDeclarations _declarations;
    readonly List<DataAsset> _assets = [];
    readonly List<(DataAsset Asset, ContentNode Fields)> _records = [];

    public ContentLoad(List<ContentFile> files, TypeNames types, ContentSources sources)
    {
        (_files, _types, _sources) = (files, types, sources);
        _reader = new(types, sources, _errors);
        _trees = new(_reader, sources);
        _declarations = new(types);
    }

    /// <summary>
    /// Returns the errors. Unless <paramref name="checksAll"/> is set, blueprints and scenes are left until they are needed.
    /// </summary>
    public List<string> Run(bool checksAll)
    {
        var parsed = Parse();
        // Every reference to an unreadable file would fail too, and bury the one error that matters.
        if (_errors.Count > 0) return _errors;

        // All assets are created empty first, so that a field can refer to any of them.
        foreach (var (file, node) in parsed) Guarded(() => Declare(file, node));
        foreach (var declaration in _declarations.All) Guarded(() => Create(declaration));
        foreach (var (_, node) in parsed)
            if (node.Member("signals") is { } signals) Guarded(() => SignalCatalogue.Read(signals, _reader, CreateKey));
        SignalCatalogue.CheckListeners(_reader);
        if (checksAll) _trees.BuildAll();

        foreach (var asset in _assets) FieldDefaults.Complete(asset);
        foreach (var (asset, fields) in _records) Fill(asset, fields);
        var filled = _trees.Fill();

        foreach (var asset in _assets) _reader.RunHook(static asset => Hooks.RunLoaded(asset), asset);
        _trees.Finish(filled);
        foreach (var asset in _assets) _reader.RunHook(static asset => (asset as IConfigured)?.WhenConfigured(), asset);
        if (checksAll && _errors.Count == 0) _errors.AddRange(new ContentCheck(_types, _sources).FindFaults());
        return _errors;
    }

    /// <summary>Runs the created and enabled callbacks of the assets. Later errors are logged.</summary>
    public void Begin()
    {
        _reader.IsDone = true;
        // Without a window these are tests, which load the same files again and again.
        if (Gpu.IsOpen)
        {
            List<ContentNode> nodes = [.. _files.Select(file => file.TakeNodes()).OfType<ContentNode>()];
            Task.Run(() => _types.ReadComponentTables(nodes));
        }
        foreach (var asset in _assets) asset.Begin();
    }

    /// <summary>Parses the JSON files and the pictures' frames on other threads, which needs no types yet.</summary>
    public static Task ParseAhead(List<ContentFile> files)
    {
        // More threads would only contend with those that load the types and open the window.
        var few = new ParallelOptions { MaxDegreeOfParallelism = 3 };
        var unparsed = files.FindAll(file => file.Extension is Json or ".svg" && !file.IsParsed);
        return unparsed.Count == 0 ? Task.CompletedTask : Task.Run(() => Parallel.ForEach(unparsed, few, file =>
        {
            try
            {
                if (file.Extension == Json) ContentNode.Parse(file);
                else Pictures.FrameOf(file);
            }
            catch (Exception) { } // the load itself meets the error again, and reports it
        }));
    }

    /// <summary>Returns the parsed JSON files, and registers what the loaders make of the others. Uses all cores.</summary>
    List<(ContentFile File, ContentNode Node)> Parse()
    {
        var loaders = _types.CreateAll<IContentLoader>();
        var results = new (ContentNode? Node, DataAsset[]? Assets, ContentException? Error)[_files.Count];
        Parallel.For(0, _files.Count, i =>
        {
            var file = _files[i];
            try
            {
                if (LoaderOf(file, loaders) is { } loader) results[i].Assets = [.. loader.Load(file)];
                else if (file.Extension == Json) results[i].Node = ContentNode.Parse(file);
                else if (file.Extension != ".md") throw UnknownExtension(file, loaders);
            }
            catch (Exception error) { results[i].Error = error as ContentException ?? file.Wrong(error.Message); }
        });

        var parsed = new List<(ContentFile, ContentNode)>();
        foreach (var (file, (node, loaded, error)) in _files.Zip(results))
        {
            if (error is not null) _reader.Report(error);
            if (node is not null) parsed.Add((file, node));
            if (loaded is not null) Guarded(() => RegisterAll(loaded, file));
        }
        return parsed;
    }

    void RegisterAll(DataAsset[] loaded, ContentFile file)
    {
        foreach (var asset in loaded)
        {
            if (asset.name.Length == 0) asset.name = file.Name;
            Register(asset, file.Folder, ContentNode.StartOf(file));
        }
    }

    static IContentLoader? LoaderOf(ContentFile file, List<IContentLoader> loaders) =>
        file.Extension == Json
            ? loaders.Find(loader => loader.Files.EndsWith('/') && file.Path.StartsWith(loader.Files, StringComparison.Ordinal))
        : loaders.Find(loader => loader.Files == file.Extension);

    static ContentException UnknownExtension(ContentFile file, List<IContentLoader> loaders)
    {
        var known = loaders.Select(loader => loader.Files).Where(files => files.StartsWith('.')).Append(Json).Order();
        return file.Wrong($"Unknown file extension \"{file.Extension}\". Use one of: {string.Join(", ", known)}.");
    }

    void Declare(ContentFile file, ContentNode node)
    {
        if (node.Member("blueprint") is { } blueprint)
        {
            AllowOnly(node, "blueprint");
            RejectDuplicate(typeof(SceneObject), file.Name, node);
            var root = _trees.Declare(new(file, "blueprint", blueprint), file.Name);
            Assets.Add(root, file.Folder);
            _sources.Add(root, node);
        }
        else if (node.Member("scene") is { } objects)
        {
            AllowOnly(node, "scene");
            var scene = new SceneAsset { name = file.Name };
            Register(scene, file.Folder, node);
            _trees.Declare(scene, new(file, "scene", objects));
        }
        else if (node.Member("list") is { } type)
        {
            AllowOnly(node, "list", "assets");
            foreach (var item in node.Required("assets").AsList())
                Guarded(() => _declarations.Add(
                    new((item.Kind == NodeKind.Text ? item : item.Required("name")).AsText(), ListFolder(file), item, type)));
        }
        else if ((node.Member("type") ?? node.Member("extends")) is not null)
        {
            if (node.Member("name") is { } name)
                throw name.Wrong("The asset is named after its file. If the name is a field of its own, write \"_name\".");
            _declarations.Add(new(file.Name, file.Folder, node));
        }
        else if (node.Member("colors") is not null)
            ReadTable(node, "colors", (name, value) => Palette.Names.Define(name, value.AsColor(), value));
        else if (node.Member("orders") is not null)
            ReadTable(node, "orders", (name, value) => DrawOrders.Names.Define(name, DrawOrders.Read(value), value));
        else if (node.Member("defaults") is not null) ReadTable(node, "defaults", AddDefault);
        else if (node.Member("signals") is not null) AllowOnly(node, "signals");
        else if (node.Member("joins") is not null) ReadTable(node, "joins", Slots.Join);
        else throw node.Wrong(
            "Unknown kind of file. Start it with one of: type, extends, list, blueprint, scene, joins, signals, defaults, colors, orders.");
    }

    static void AllowOnly(ContentNode node, params ReadOnlySpan<string> names)
    {
        foreach (var (name, value) in node.Members)
            if (!names.Contains(name))
                throw value.Wrong($"Unexpected \"{name}\" beside \"{names[0]}\". Check the closing brackets before it.");
    }

    /// <summary>A file with several assets counts as their folder.</summary>
    static string ListFolder(ContentFile file) => $"{file.Folder}/{file.Name}".TrimStart('/');

    void ReadTable(ContentNode node, string kind, Action<string, ContentNode> readEntry)
    {
        AllowOnly(node, kind);
        foreach (var (name, value) in node.Required(kind).Members) Guarded(() => readEntry(name, value));
    }

    void AddDefault(string name, ContentNode value)
    {
        var (type, field) = _types.FindField(name, value);
        FieldDefaults.Add(type, field.Name, value, _reader);
    }

    void Create(AssetDeclaration declaration)
    {
        var asset = (DataAsset)Factory.New(_declarations.Resolve(declaration));
        asset.name = declaration.Name;
        Register(asset, declaration.Folder, declaration.Node);
        if (declaration.Base is { } extended) _sources.MarkAsBase(extended.Node.Place);
        AddRecords(declaration);

        void AddRecords(AssetDeclaration from)
        {
            if (from.Base is not null) AddRecords(from.Base);
            _records.Add((asset, from.Node));
        }
    }

    // The key may exist already: channels with different argument types can share one.
    void CreateKey(Type type, string name, ContentNode fields)
    {
        if (Assets.Find(type, name) is not DataAsset key)
        {
            key = (DataAsset)Factory.New(type);
            key.name = name;
            Register(key, ListFolder(fields.File), fields);
        }
        _records.Add((key, fields));
    }

    void Register(DataAsset asset, string folder, ContentNode definition)
    {
        RejectDuplicate(asset.GetType(), asset.name, definition);
        Assets.Add(asset, folder);
        _assets.Add(asset);
        _sources.Add(asset, definition);
    }

    static void RejectDuplicate(Type type, string name, ContentNode definition)
    {
        if (Assets.Find(type, name) is not { } first || first.GetType() != type) return;
        throw definition.Wrong(
            $"Duplicate {TypeNames.Kind(type)} \"{name}\", also defined in {Content.PlaceOf(first)}. Rename one of them.");
    }

    void Fill(DataAsset asset, ContentNode fields)
    {
        _reader.Fill(asset, fields, default, "type", "name", "extends", "set");
        foreach (var (path, value) in fields.Member("set")?.Members ?? []) Guarded(() => _reader.SetPath(asset, path, value, default));
    }

    void Guarded(Action work) => _reader.Guarded(work);
}
