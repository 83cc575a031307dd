namespace Engine;

/// <summary>
/// Builds the object trees of blueprints and scenes, each when it is first needed, in two passes. The first one creates all objects and
/// components, and notes a task for each of their fields. The second one sets the fields, which can then refer to any object. If a field
/// refers to a tree that is not built yet, that tree is added to the same batch.
/// </summary>
sealed class TreeBuilder(ValueReader reader, ContentSources sources)
{
    /// <summary>
    /// The part of a file that describes a tree. Its parsed nodes can be collected when no tree needs them; then the file is parsed again.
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

    /// <summary>Trees that are completed together, because they can refer to each other's components.</summary>
    internal sealed class Batch
    {
        public List<SceneObject> Trees { get; } = [];
        public List<(SceneAsset Scene, SceneObject Root)> Scenes { get; } = [];
    }

    enum Step { Defaults, Fields, OwnField, Overrides, SceneRoots }

    /// <summary>
    /// A field or fields to set in the second pass. Paths in the node begin at the target or at the root. There are some hundred thousand
    /// tasks, so this is data and not a closure.
    /// </summary>
    readonly record struct FieldTask(Step Step, EngineObject Target, ContentNode Node, SceneObject Root, string Name = "");

    const int MaxSpareTasks = 1024;

    static readonly string[] _objectFields =
        ["name", "active", "layer", "tag", "position", "rotation", "scale", "rect", "components", "children", "set"];

    readonly Dictionary<SceneObject, Source> _blueprints = [];
    readonly List<FieldTask> _fieldTasks = [];
    readonly List<SceneAsset> _scenes = [];

    /// <summary>The trees whose fields are not set yet; null if there are none. At the start, all data assets share a batch.</summary>
    Batch? _batch = new();

    /// <summary>
    /// While the contents of another blueprint are added to a tree, the nodes that name it: see <see cref="ContentSource"/>.
    /// </summary>
    (ContentNode? Extension, ContentNode? Placement) _inclusion;

    /// <summary>Creates a blueprint's empty root.</summary>
    public SceneObject Declare(Source source, string name)
    {
        var root = SceneObject.Unplaced(name);
        _blueprints[root] = source;
        root.PendingBuild = () => Build(() =>
        {
            AddContents(root, source.Node, root, "extends");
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
            var root = SceneObject.Unplaced(scene.name);
            var objects = source.Node;
            reader.Guarded(() => AddChildren(root, objects, root));
            _fieldTasks.Add(new(Step.SceneRoots, scene, objects, root));
            _batch!.Scenes.Add((scene, root));
        });
    }

    public void BuildAll()
    {
        foreach (var root in _blueprints.Keys) root.BuildIfNot();
        foreach (var scene in _scenes) scene.BuildIfNot();
    }

    void Build(Action create)
    {
        var isAlone = _batch is null;
        _batch ??= new();
        reader.Guarded(create);
        if (isAlone) Finish(Fill());
    }

    /// <summary>Sets the fields of the open batch, and closes it.</summary>
    public Batch Fill()
    {
        // A field may bring in another tree, so loop by index.
        for (var i = 0; i < _fieldTasks.Count; i++)
            try { Fill(_fieldTasks[i]); }
            catch (ContentException error) { reader.Report(error); }
        _fieldTasks.Clear();
        if (_fieldTasks.Capacity > MaxSpareTasks) _fieldTasks.Capacity = MaxSpareTasks;
        var filled = _batch!;
        _batch = null;
        return filled;
    }

    void Fill(FieldTask task)
    {
        var (step, target, node, root, name) = task;
        switch (step)
        {
            case Step.Defaults: FieldDefaults.Complete(target); break;
            case Step.Fields: reader.Fill(target, node, new(((Component)target).sceneObject, root), "type", "enabled", "before"); break;
            case Step.OwnField: SetOwn((SceneObject)target, name, node, root); break;
            case Step.Overrides: Override((SceneObject)target, node, root); break;
            case Step.SceneRoots: ((SceneAsset)target).Roots = ChildrenOf(root); break;
        }
    }

    static List<SceneObject> ChildrenOf(SceneObject parent) => [.. parent.transform.Children.Select(child => child.sceneObject)];

    /// <summary>Runs the load hooks and turns the trees into blueprints.</summary>
    public void Finish(Batch filled)
    {
        var (trees, scenes) = (filled.Trees, filled.Scenes);
        foreach (var tree in trees.Concat(scenes.Select(scene => scene.Root))) Each(tree, static component => Hooks.RunLoaded(component));

        foreach (var (scene, _) in scenes)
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

    /// <summary>
    /// Adds what a record describes to its object: first the contents of the blueprint that it names, as "extends" or "blueprint", then its
    /// own members.
    /// </summary>
    void AddContents(SceneObject at, ContentNode node, SceneObject root, string baseMember)
    {
        if (node.Kind != NodeKind.Record) throw node.Wrong($"Expected an object written as a record, found {node}.");
        if (node.Member(baseMember) is { } named)
            try { AddBlueprint(at, named, isPlaced: baseMember == "blueprint"); }
            catch (ContentException error) { reader.Report(error); }

        foreach (var (name, value) in node.MemberSpan)
            try { AddMember(at, name, value, root, baseMember); }
            catch (ContentException error) { reader.Report(error); }
    }

    void AddMember(SceneObject at, string name, ContentNode value, SceneObject root, string baseMember)
    {
        if (name == "components") AddComponents(at, value, root);
        else if (name == "children") AddChildren(at, value, root);
        else if (name == "set") _fieldTasks.Add(new(Step.Overrides, at, value, root));
        else if (name == "abstract" && baseMember == "extends")
        {
            if (value.AsBool() && _inclusion == default) sources.MarkAsBase(sources.Of(at)!.Value.Definition);
        }
        else if (name != baseMember && (name != "name" || at == root && baseMember == "extends"))
        {
            if (name == "rect" && at.transform is not RectTransform) at.Attach(new RectTransform());
            _fieldTasks.Add(new(Step.OwnField, at, value, root, name));
        }
    }

    void AddBlueprint(SceneObject at, ContentNode named, bool isPlaced)
    {
        if (Assets.Matching(typeof(SceneObject), named.AsText()) is not [SceneObject found])
            throw named.Wrong($"Unknown blueprint {named}.{Spelling.Hint(named.AsText(), _blueprints.Keys.Select(other => other.name))}");
        var source = _blueprints[found];
        if (source.IsOpen || found == at) throw named.Wrong($"Blueprint \"{found.name}\" would contain itself.");
        if (sources.Of(found) is { } origin) sources.MarkAsBase(origin.Definition);

        var outer = _inclusion;
        (source.IsOpen, _inclusion) = (true, isPlaced ? (null, named) : (outer.Extension ?? named, outer.Placement));
        try { AddContents(at, source.Node, at, "extends"); }
        finally { (source.IsOpen, _inclusion) = (false, outer); }
    }

    void AddChildren(SceneObject parent, ContentNode children, SceneObject root)
    {
        var inherited = parent.transform.Children.Count;
        foreach (var node in Slots.ItemsOf(children))
            try { AddChild(parent, inherited, node, root); }
            catch (ContentException error) { reader.Report(error); }
    }

    void AddChild(SceneObject parent, int inherited, ContentNode node, SceneObject root)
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
        AddContents(child, node, root, "blueprint");
    }

    static bool IsAmongFirstChildren(SceneObject parent, int count, string name)
    {
        for (var i = 0; i < count; i++)
            if (parent.transform.Children[i].name == name) return true;
        return false;
    }

    void AddComponents(SceneObject owner, ContentNode components, SceneObject root)
    {
        foreach (var node in Slots.ItemsOf(components))
            try { AddComponent(owner, node, root); }
            catch (ContentException error) { reader.Report(error); }
    }

    void AddComponent(SceneObject owner, ContentNode node, SceneObject root)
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
            _fieldTasks.Add(new(Step.Defaults, component, node, root));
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
        _fieldTasks.Add(new(Step.Fields, component, node, root));
    }

    void SetOwn(SceneObject at, string name, ContentNode value, SceneObject root)
    {
        switch (name)
        {
            case "active": at.SetActiveQuietly(value.AsBool()); break;
            case "tag": at.Tag = value.AsText(); break;
            case "layer": at.Layer = Layers.Number(value); break;
            case "rect" when at.transform is RectTransform rect: SetRect(rect, value, new(at, root)); break;
            case "position" when at.transform is RectTransform rect: reader.SetField(rect, "anchoredPosition", value, new(at, root)); break;
            case "position" or "rotation" or "scale": reader.SetField(at.transform, name, value, new(at, root)); break;
            default: throw value.Wrong($"An object has no field \"{name}\".{Spelling.Hint(name, _objectFields)}");
        }
    }

    void SetRect(RectTransform rect, ContentNode value, Whereabouts here) =>
        RectNotation.Apply(rect, value, (field, written) => reader.SetField(rect, field, written, here));

    /// <summary>Overrides inherited values: <c>"Look/SpriteRenderer.sprite": "StickyBomb"</c>.</summary>
    void Override(SceneObject at, ContentNode changes, SceneObject root)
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
                if (component is null) SetOwn(owner, field, value, root);
                else if (field == "enabled") component.enabled = value.AsBool();
                else reader.SetPath(component, field, value, new(at, root));
            });
    }
}
