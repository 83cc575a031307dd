using System.Reflection;

namespace Engine;

/// <summary>
/// Reads everything below the content folder: each file becomes an asset, a blueprint or a scene under its own name. How
/// the files are written stands in <c>content/README.md</c>.
/// </summary>
public static class Content
{
    static TypeNames? types;

    static Content() => Statics.OnReset(() => types = null);

    /// <summary>The component type that files may call by this name, as far as an assembly has been named; null if there is none or more than one.</summary>
    internal static Type? ComponentNamed(string name) =>
        (types ??= new TypeNames([typeof(Content).Assembly])).Named(name, typeof(Component)) is [var only] ? only : null;

    /// <summary>
    /// Loads a folder. The assemblies are those whose types files may name; the engine's own is always among them.
    /// Throws <see cref="BrokenContentException"/> with every error if there is one.
    /// </summary>
    public static void Load(string folder, params ReadOnlySpan<Assembly> assemblies)
    {
        var root = Path.GetFullPath(folder);
        var files = Directory.Exists(root) ? Directory.GetFiles(root, "*", SearchOption.AllDirectories) : throw new DirectoryNotFoundException($"There is no content folder {root}.");
        Load(files.Select(file => new ContentFile(Path.GetRelativePath(root, file).Replace('\\', '/'), file)), assemblies);
    }

    public static void Load(IEnumerable<ContentFile> files, params ReadOnlySpan<Assembly> assemblies)
    {
        var errors = new List<string>();
        new Reading(types = new TypeNames([typeof(Content).Assembly, .. assemblies]), errors).Run([.. files.OrderBy(file => file.Path, StringComparer.Ordinal)]);
        if (errors.Count > 0) throw new BrokenContentException(errors);
        if (Gpu.IsOpen) Cloner.Rehearse();
    }

    sealed class Reading(TypeNames types, List<string> errors)
    {
        readonly ValueReader reader = new(types, errors);
        readonly List<DataAsset> assets = [];
        readonly AssetDeclarations declarations = new(types);
        readonly List<(DataAsset Asset, ContentNode Fields)> records = [];
        readonly List<(SceneAsset Scene, ContentNode Objects)> scenes = [];

        public void Run(List<ContentFile> files)
        {
            var trees = new TreeBuilder(reader);
            var parsed = Parse(files);

            // First everything is there, still empty; then every name can be found and the fields are filled.
            foreach (var (file, node) in parsed)
                if (node is not null) Guarded(() => Declare(file, node, trees));
            foreach (var declaration in declarations.All) Guarded(() => Make(declaration));
            foreach (var (file, node) in parsed)
                if (node?.Member("signals") is { } signals)
                    Guarded(() => SignalCatalogue.Read(signals, reader, (type, key, fields) => MakeKey(type, key, file, fields)));
            trees.BuildBlueprints();
            foreach (var (scene, objects) in scenes) trees.BuildScene(scene, objects);

            foreach (var asset in assets) FieldDefaults.Complete(asset);
            foreach (var (asset, fields) in records) Fill(asset, fields);
            trees.Fill();

            foreach (var asset in assets) reader.Try(() => Hooks.RunLoaded(asset), asset);
            trees.Finish();
            foreach (var asset in assets)
                if (asset is IConfigured configured) reader.Try(configured.WhenConfigured, asset);
            if (errors.Count == 0) CheckAll();
            if (errors.Count > 0) return;

            reader.IsDone = true;
            foreach (var asset in assets) asset.Begin();
        }

        /// <summary>Reads the records, and lets the loaders of other kinds of files do their work, on all cores.</summary>
        List<(ContentFile File, ContentNode? Node)> Parse(List<ContentFile> files)
        {
            var loaders = types.All.Where(type => type is { IsAbstract: false, IsInterface: false } && typeof(IContentLoader).IsAssignableFrom(type))
                .Select(type => (IContentLoader)Factory.New(type)).ToList();
            var nodes = new ContentNode?[files.Count];
            var made = new DataAsset[]?[files.Count];
            Parallel.For(0, files.Count, i =>
            {
                var file = files[i];
                try
                {
                    if (LoaderOf(file, loaders) is { } loader) made[i] = [.. loader.Load(file)];
                    else if (file.Extension == ".json") nodes[i] = ContentNode.Parse(file);
                }
                catch (ContentException error) { lock (errors) reader.Report(error); }
                catch (Exception error) { lock (errors) errors.Add($"{file.Path}(1): {error.Message}"); }
            });

            for (var i = 0; i < files.Count; i++)
                foreach (var asset in made[i] ?? [])
                {
                    if (asset.name.Length == 0) asset.name = files[i].Name;
                    Guarded(() => Register(asset, files[i], files[i].Folder, null, null));
                }
            return [.. files.Select((file, i) => (file, nodes[i]))];
        }

        static IContentLoader? LoaderOf(ContentFile file, List<IContentLoader> loaders) =>
            loaders.Find(loader => loader.Files.EndsWith('/') && file.Path.StartsWith(loader.Files, StringComparison.Ordinal))
            ?? loaders.Find(loader => loader.Files == file.Extension);

        void ReadDefaults(ContentNode defaults)
        {
            foreach (var (name, value) in defaults.Members)
                Guarded(() =>
                {
                    var (type, field) = FindField(types, name, value);
                    if (!FieldDefaults.Add(type, field.Name, value, reader)) throw value.Wrong($"{name} has a default already.");
                });
        }

        /// <summary>Makes every asset that the file holds, still empty, so that others can refer to it.</summary>
        void Declare(ContentFile file, ContentNode node, TreeBuilder trees)
        {
            if (node.Member("blueprint") is { } blueprint)
            {
                AllowOnly(node, "blueprint");
                RegisterAny(trees.Declare(blueprint, file.Name), file.Folder, node);
            }
            else if (node.Member("scene") is { } objects)
            {
                AllowOnly(node, "scene");
                var scene = new SceneAsset { name = file.Name };
                Register(scene, file, file.Folder, node, null);
                scenes.Add((scene, objects));
            }
            else if (node.Member("list") is { } kind)
            {
                AllowOnly(node, "list", "assets");
                foreach (var item in node.Required("assets").AsList())
                    Guarded(() =>
                    {
                        var name = item.Kind == NodeKind.Text ? item.AsText() : item.Required("name").AsText();
                        declarations.Add(new(name, $"{file.Folder}/{file.Name}".TrimStart('/'), item, kind));
                    });
            }
            else if ((node.Member("type") ?? node.Member("extends")) is not null) declarations.Add(new(file.Name, file.Folder, node));
            else if (node.Member("colors") is { } colors)
            {
                AllowOnly(node, "colors");
                foreach (var (name, value) in colors.Members) Guarded(() => Palette.Names.Define(name, value.AsColor(), value));
            }
            else if (node.Member("orders") is { } orders)
            {
                AllowOnly(node, "orders");
                foreach (var (name, value) in orders.Members) Guarded(() => DrawOrders.Names.Define(name, DrawOrders.Read(value), value));
            }
            else if (node.Member("defaults") is { } defaults)
            {
                AllowOnly(node, "defaults");
                ReadDefaults(defaults);
            }
            else if (node.Member("signals") is not null) AllowOnly(node, "signals");
            else throw node.Wrong("A file begins with \"type\", \"blueprint\", \"scene\", \"list\", \"signals\" or \"defaults\".");
        }

        static void AllowOnly(ContentNode node, params ReadOnlySpan<string> names)
        {
            foreach (var (name, value) in node.Members)
                if (!names.Contains(name)) throw value.Wrong($"\"{name}\" does not belong here.");
        }

        void Make(AssetDeclaration declaration)
        {
            var asset = (DataAsset)Factory.New(declarations.Resolve(declaration));
            asset.name = declaration.Name;
            Register(asset, declaration.Node.File, declaration.Folder, declaration.Node, null);
            AddRecords(declaration);

            void AddRecords(AssetDeclaration from)
            {
                if (from.Base is not null) AddRecords(from.Base);
                records.Add((asset, from.Node));
            }
        }

        void Fill(DataAsset asset, ContentNode fields)
        {
            reader.Fill(asset, fields, default, "type", "name", "extends", "set");
            foreach (var (path, value) in fields.Member("set")?.Members ?? []) Guarded(() => reader.SetPath(asset, path, value, default));
        }

        // Channels that carry different things can share a key.
        void MakeKey(Type type, string name, ContentFile file, ContentNode fields)
        {
            if (Assets.Find(type, name) is not DataAsset key)
            {
                key = (DataAsset)Factory.New(type);
                key.name = name;
                Register(key, file, $"{file.Folder}/{file.Name}".TrimStart('/'), fields, fields);
            }
            else if (fields.Members.Count > 0) records.Add((key, fields));
        }

        void Register(DataAsset asset, ContentFile file, string folder, ContentNode? place, ContentNode? record)
        {
            if (Assets.Contains(asset.GetType(), asset.name)) throw place?.Wrong(Twice(asset)) ?? file.Wrong(Twice(asset));
            Assets.Add(asset, folder);
            assets.Add(asset);
            if (record is not null) records.Add((asset, record));
        }

        void RegisterAny(SceneObject blueprint, string folder, ContentNode place)
        {
            if (Assets.Contains(typeof(SceneObject), blueprint.name)) throw place.Wrong(Twice(blueprint));
            Assets.Add(blueprint, folder);
        }

        static string Twice(EngineObject asset) => $"There already is a {(asset is SceneObject ? "blueprint" : asset.GetType().Name)} called {asset.name}.";

        /// <summary>Asks everything that has rules of its own.</summary>
        void CheckAll()
        {
            var rules = new List<(string Place, IChecked Rule)>();
            foreach (var asset in Assets.FindAll<EngineObject>())
                if (asset is SceneObject blueprint) FindRules(blueprint, $"The blueprint {blueprint.name}");
                else if (asset is SceneAsset scene) foreach (var root in scene.Roots) FindRules(root, $"The scene {scene.name}");
                else Hooks.FindAll(asset, $"{asset.GetType().Name} {asset.name}", rules);

            void FindRules(SceneObject root, string where)
            {
                foreach (var component in root.GetComponentsInChildren<Component>(includeInactive: true))
                    Hooks.FindAll(component, $"{where}, {component.name}/{component.GetType().Name}", rules);
            }

            foreach (var (place, rule) in rules)
                foreach (var fault in rule.Faults()) errors.Add($"{place}: {fault}");
            foreach (var type in types.All)
                if (type is { IsAbstract: false } && typeof(IContentRule).IsAssignableFrom(type)) errors.AddRange(((IContentRule)Factory.New(type)).Faults());
        }

        void Guarded(Action work)
        {
            try { work(); }
            catch (ContentException error) { reader.Report(error); }
        }
    }

    internal static (Type Class, AuthoredField Field) FindField(TypeNames types, string name, ContentNode place)
    {
        var dot = name.LastIndexOf('.');
        if (dot < 0) throw place.Wrong($"{name} names no field; write it as Class.field.");
        var classes = types.Candidates(name[..dot], place).ToList();
        if (classes.Count == 0) throw place.Wrong($"There is no type {name[..dot]}.");
        var owners = classes.Where(type => FieldTable.FindIgnoringCase(type, name[(dot + 1)..]) is not null).ToList();
        // A generic namesake may have it from the plain type.
        if (owners.Find(type => !type.ContainsGenericParameters) is { } plain) owners.RemoveAll(type => type.BaseType == plain);
        return owners switch
        {
            [var only] => (only, FieldTable.FindIgnoringCase(only, name[(dot + 1)..])!),
            [] => throw place.Wrong($"{name[..dot]} has no field {name[(dot + 1)..]}."),
            _ => throw place.Wrong($"There are several types named {name[..dot]}; write the outer type before it."),
        };
    }
}
