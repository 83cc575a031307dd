namespace Engine;

/// <summary>
/// Builds the object trees of blueprints and scenes, each when it is first needed. A tree gets its objects and components first, so
/// that any name can be resolved; then the fields are filled in file order. A tree that such a field reaches into joins the batch.
/// </summary>
sealed class TreeBuilder(ValueReader reader, ContentSources sources)
{
    /// <summary>
    /// What a file describes as its <paramref name="member"/>. The nodes may go between two trees that need them, and are parsed again
    /// then.
    /// </summary>
    internal sealed class Source(ContentFile file, string member, ContentNode node)
    {
        readonly WeakReference<ContentNode> _parsed = new(node);

        public ContentNode Node
        {
            get
            {
                if (!_parsed.TryGetTarget(out var node)) _parsed.SetTarget(node = ContentNode.Read(file).Required(member));
                return node;
            }
        }

        public bool IsOpen { get; set; }
    }

    /// <summary>Trees that are filled and finished together, as they may refer to each other's components.</summary>
    internal sealed class Batch
    {
        public List<SceneObject> Trees { get; } = [];
        public List<(SceneAsset Scene, SceneObject Ground)> Scenes { get; } = [];
    }

    enum Step { Defaults, Fields, OwnField, Overrides, SceneRoots }

    /// <summary>
    /// Work that waits until the trees have their objects. There are some hundred thousand, so this is data and not a closure.
    /// </summary>
    readonly record struct Filling(Step Step, EngineObject Target, ContentNode Node, SceneObject Top, string Name = "");

    const int MaxSpareFillings = 1024;

    static readonly string[] _objectFields =
        ["name", "active", "layer", "tag", "position", "rotation", "scale", "rect", "components", "children", "set"];

    readonly Dictionary<SceneObject, Source> _blueprints = [];
    readonly List<Filling> _fillings = [];
    readonly List<SceneAsset> _scenes = [];

    /// <summary>Collects the trees until their fields are filled. The first batch is that of the data assets.</summary>
    Batch? _batch = new();

    /// <summary>
    /// While another blueprint is being copied into a tree: the nodes that brought it in, as in <see cref="ContentSource"/>.
    /// </summary>
    (ContentNode? Extension, ContentNode? Placement) _inclusion;

    /// <summary>Creates a blueprint's empty root.</summary>
    public SceneObject Declare(Source source, string name)
    {
        var root = SceneObject.Unplaced(name);
        _blueprints[root] = source;
        root.PendingBuild = () => Build(() =>
        {
            Grow(root, source.Node, root, "extends");
            _batch!.Trees.Add(root);
        });
        return root;
    }

    /// <summary>A scene's objects are built under a temporary root, so that they can refer to each other.</summary>
    public void Declare(SceneAsset scene, Source source)
    {
        _scenes.Add(scene);
        scene.PendingBuild = () => Build(() =>
        {
            var ground = SceneObject.Unplaced(scene.name);
            var objects = source.Node;
            reader.Guarded(() => AddChildren(ground, objects, ground));
            _fillings.Add(new(Step.SceneRoots, scene, objects, ground));
            _batch!.Scenes.Add((scene, ground));
        });
    }

    public void BuildAll()
    {
        foreach (var root in _blueprints.Keys) root.BuildIfNot();
        foreach (var scene in _scenes) scene.BuildIfNot();
    }

    void Build(Action grow)
    {
        var isAlone = _batch is null;
        _batch ??= new();
        reader.Guarded(grow);
        if (isAlone) Finish(Fill());
    }

    /// <summary>Fills the fields of the open batch, and closes it.</summary>
    public Batch Fill()
    {
        // A field may bring in another tree, so loop by index.
        for (var i = 0; i < _fillings.Count; i++)
            try { Fill(_fillings[i]); }
            catch (ContentException error) { reader.Report(error); }
        _fillings.Clear();
        if (_fillings.Capacity > MaxSpareFillings) _fillings.Capacity = MaxSpareFillings;
        var filled = _batch!;
        _batch = null;
        return filled;
    }

    void Fill(Filling filling)
    {
        var (step, target, node, top, name) = filling;
        switch (step)
        {
            case Step.Defaults: FieldDefaults.Complete(target); break;
            case Step.Fields: reader.Fill(target, node, new(((Component)target).sceneObject, top), "type", "enabled", "before"); break;
            case Step.OwnField: SetOwn((SceneObject)target, name, node, top); break;
            case Step.Overrides: Override((SceneObject)target, node, top); break;
            case Step.SceneRoots: ((SceneAsset)target).Roots = ChildrenOf(top); break;
        }
    }

    static List<SceneObject> ChildrenOf(SceneObject parent) => [.. parent.transform.Children.Select(child => child.sceneObject)];

    /// <summary>Runs the load hooks and turns the trees into blueprints.</summary>
    public void Finish(Batch filled)
    {
        var (trees, scenes) = (filled.Trees, filled.Scenes);
        foreach (var tree in trees.Concat(scenes.Select(scene => scene.Ground))) Each(tree, static component => Hooks.RunLoaded(component));

        foreach (var (scene, ground) in scenes)
            foreach (var root in scene.Roots)
            {
                root.transform.SetParent(null, keepWorldPose: false);
                trees.Add(root);
            }
        foreach (var tree in trees) tree.MakeBlueprint();
        foreach (var tree in trees) Each(tree, static component => (component as IConfigured)?.WhenConfigured());
        if (Gpu.IsOpen) Cloner.Rehearse(trees);
    }

    // A hook may add or remove components and children, so the loops run over copies.
    void Each(SceneObject at, Action<Component> action)
    {
        var components = Scratch<Component>.Rent();
        components.AddRange(at.ComponentList);
        foreach (var component in components) reader.RunHook(action, component);
        Scratch<Component>.Return(components);

        var children = Scratch<Transform>.Rent();
        foreach (var child in at.transform.Children) children.Add(child);
        foreach (var child in children) Each(child.sceneObject, action);
        Scratch<Transform>.Return(children);
    }

    /// <summary>Builds an object from its record: first the blueprint that it names, then its own additions and overrides.</summary>
    void Grow(SceneObject at, ContentNode node, SceneObject top, string origin)
    {
        if (node.Kind != NodeKind.Record) throw node.Wrong($"Expected an object written as a record, found {node}.");
        if (node.Member(origin) is { } named)
            try { GrowFrom(at, named, isPlaced: origin == "blueprint"); }
            catch (ContentException error) { reader.Report(error); }

        foreach (var (name, value) in node.MemberSpan)
            try { GrowMember(at, name, value, top, origin); }
            catch (ContentException error) { reader.Report(error); }
    }

    void GrowMember(SceneObject at, string name, ContentNode value, SceneObject top, string origin)
    {
        if (name == "components") AddComponents(at, value, top);
        else if (name == "children") AddChildren(at, value, top);
        else if (name == "set") _fillings.Add(new(Step.Overrides, at, value, top));
        else if (name == "abstract" && origin == "extends")
        {
            if (value.AsBool() && _inclusion == default) sources.MarkAsBase(sources.Of(at)!.Value.Definition);
        }
        else if (name != origin && (name != "name" || at == top && origin == "extends"))
        {
            if (name == "rect" && at.transform is not RectTransform) at.Attach(new RectTransform());
            _fillings.Add(new(Step.OwnField, at, value, top, name));
        }
    }

    void GrowFrom(SceneObject at, ContentNode named, bool isPlaced)
    {
        if (Assets.Matching(typeof(SceneObject), named.AsText()) is not [SceneObject found])
            throw named.Wrong($"Unknown blueprint {named}.{Spelling.Hint(named.AsText(), _blueprints.Keys.Select(other => other.name))}");
        var source = _blueprints[found];
        if (source.IsOpen || found == at) throw named.Wrong($"Blueprint \"{found.name}\" would contain itself.");
        if (sources.Of(found) is { } origin) sources.MarkAsBase(origin.Definition);

        var outer = _inclusion;
        (source.IsOpen, _inclusion) = (true, isPlaced ? (null, named) : (outer.Extension ?? named, outer.Placement));
        try { Grow(at, source.Node, at, "extends"); }
        finally { (source.IsOpen, _inclusion) = (false, outer); }
    }

    void AddChildren(SceneObject parent, ContentNode children, SceneObject top)
    {
        var inherited = parent.transform.Children.Count;
        foreach (var node in Slots.ItemsOf(children))
            try { AddChild(parent, inherited, node, top); }
            catch (ContentException error) { reader.Report(error); }
    }

    void AddChild(SceneObject parent, int inherited, ContentNode node, SceneObject top)
    {
        var name = node.Member("name")?.AsText() ?? node.Member("blueprint")?.AsText()
            ?? throw node.Wrong("An object needs a \"name\" or a \"blueprint\".");
        name = name[(name.LastIndexOf('/') + 1)..];
        // A record with the name of an inherited child adds to that child.
        var child = node.Member("blueprint") is null && IsAmongFirstChildren(parent, inherited, name)
            ? References.ChildOf(parent, name, node) : null;
        if (child is null)
        {
            child = SceneObject.Unplaced(name);
            child.transform.SetParent(parent.transform, keepWorldPose: false);
        }
        Grow(child, node, top, "blueprint");
    }

    static bool IsAmongFirstChildren(SceneObject parent, int count, string name)
    {
        for (var i = 0; i < count; i++)
            if (parent.transform.Children[i].name == name) return true;
        return false;
    }

    void AddComponents(SceneObject owner, ContentNode components, SceneObject top)
    {
        foreach (var node in Slots.ItemsOf(components))
            try { AddComponent(owner, node, top); }
            catch (ContentException error) { reader.Report(error); }
    }

    void AddComponent(SceneObject owner, ContentNode node, SceneObject top)
    {
        if (node.Kind is not (NodeKind.Record or NodeKind.Text))
            throw node.Wrong("Expected a component: a type name, or a record with a \"type\".");
        var named = node.Kind == NodeKind.Text ? node : node.Required("type");
        var type = reader.Types.Find(named.AsText(), typeof(Component), named);
        if (type.IsAbstract || type.IsGenericType && type.ContainsGenericParameters)
            throw named.Wrong($"{named.AsText()} is abstract. Name a type that derives from it.");

        // An object has one transform, so a second one of the same type only changes it.
        Component? component = owner.transform.GetType() == type ? owner.transform : null;
        if (component is null)
        {
            component = Factory.Create(type);
            owner.Attach(component);
            sources.Add(component, node, _inclusion.Extension, _inclusion.Placement);
            _fillings.Add(new(Step.Defaults, component, node, top));
        }
        if (node.Kind == NodeKind.Text) return;

        if (node.Member("before") is { } before)
        {
            var next = References.ComponentOf(owner, before.AsText())
                ?? throw before.Wrong($"\"{owner.name}\" has no component {before} to insert before.");
            owner.ComponentList.Remove(component);
            owner.ComponentList.Insert(Math.Max(1, owner.ComponentList.IndexOf(next)), component);
        }
        if (node.Member("enabled") is { } enabled) component.enabled = enabled.AsBool();
        _fillings.Add(new(Step.Fields, component, node, top));
    }

    void SetOwn(SceneObject at, string name, ContentNode value, SceneObject top)
    {
        switch (name)
        {
            case "active": at.SetActiveQuietly(value.AsBool()); break;
            case "tag": at.Tag = value.AsText(); break;
            case "layer": at.Layer = Layers.Number(value); break;
            case "rect" when at.transform is RectTransform rect: SetRect(rect, value, new(at, top)); break;
            case "position" when at.transform is RectTransform rect: reader.SetField(rect, "anchoredPosition", value, new(at, top)); break;
            case "position" or "rotation" or "scale": reader.SetField(at.transform, name, value, new(at, top)); break;
            default: throw value.Wrong($"An object has no field \"{name}\".{Spelling.Hint(name, _objectFields)}");
        }
    }

    void SetRect(RectTransform rect, ContentNode value, Whereabouts here) =>
        RectNotation.Apply(rect, value, (field, written) => reader.SetField(rect, field, written, here));

    /// <summary>Overrides inherited values: <c>"Look/SpriteRenderer.sprite": "StickyBomb"</c>.</summary>
    void Override(SceneObject at, ContentNode changes, SceneObject top)
    {
        foreach (var (path, value) in changes.MemberSpan)
            reader.Guarded(() =>
            {
                var dot = path.IndexOf('.', path.LastIndexOf('/') + 1);
                if (dot < 0) throw value.Wrong($"\"{path}\" does not name a field. Write it as \"Child/Component.field\".");
                var owner = at;
                Component? component = null;
                foreach (var step in path[..dot].Split('/'))
                {
                    if (component is not null)
                        throw value.Wrong($"{component.GetType().Name} is a component and has no children. Write a dot before its field.");
                    if (References.ChildOf(owner, step, value) is { } child) owner = child;
                    else component = References.ComponentOf(owner, step)
                        ?? throw value.Wrong($"\"{owner.name}\" has no child or component \"{step}\".");
                }
                var field = path[(dot + 1)..];
                if (component is null) SetOwn(owner, field, value, top);
                else if (field == "enabled") component.enabled = value.AsBool();
                else reader.SetPath(component, field, value, new(at, top));
            });
    }
}
