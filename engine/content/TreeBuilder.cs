namespace Engine;

/// <summary>
/// Builds the object trees of blueprints and scenes. First all trees get their objects and components; then, when every
/// name can be found, the fields are filled in the order in which the files say them.
/// </summary>
sealed class TreeBuilder(ValueReader reader)
{
    sealed class Source(ContentNode node, SceneObject root)
    {
        public ContentNode Node { get; } = node;
        public SceneObject Root { get; } = root;
        public bool IsOpen { get; set; }
    }

    readonly Dictionary<SceneObject, Source> blueprints = [];
    readonly List<Action> fillings = [];
    readonly List<SceneObject> trees = [];

    /// <summary>Makes the blueprint known; its tree follows once all of them are.</summary>
    public SceneObject Declare(ContentNode node, string name)
    {
        var root = SceneObject.Unplaced(name);
        blueprints[root] = new(node, root);
        return root;
    }

    public void BuildBlueprints()
    {
        foreach (var source in blueprints.Values)
            Guarded(() =>
            {
                Grow(source.Root, source.Node, source.Root, "extends");
                trees.Add(source.Root);
            });
    }

    /// <summary>Builds a scene's objects under one passing root, so that they can refer to each other.</summary>
    public void BuildScene(SceneAsset scene, ContentNode objects)
    {
        var ground = SceneObject.Unplaced(scene.name);
        Guarded(() => AddChildren(ground, objects, ground));
        fillings.Add(() => scene.Roots = ground.transform.Children.Select(child => child.sceneObject).ToList());
        scenes.Add((scene, ground));
    }

    readonly List<(SceneAsset Scene, SceneObject Ground)> scenes = [];

    public void Fill()
    {
        foreach (var filling in fillings) Guarded(filling);
    }

    /// <summary>Runs the hooks, and lets the trees stand as blueprints of their own.</summary>
    public void Finish()
    {
        foreach (var tree in trees.Concat(scenes.Select(scene => scene.Ground))) Each(tree, static component => Hooks.RunLoaded(component));

        foreach (var (scene, ground) in scenes)
            foreach (var root in scene.Roots)
            {
                root.transform.SetParent(null, keepWorldPose: false);
                trees.Add(root);
            }
        foreach (var tree in trees) tree.MakeBlueprint();
        foreach (var tree in trees) Each(tree, static component => (component as IConfigured)?.WhenConfigured());
    }

    void Each(SceneObject at, Action<Component> action)
    {
        foreach (var component in at.ComponentList.ToArray()) reader.Try(() => action(component), component);
        foreach (var child in at.transform.Children.ToArray()) Each(child.sceneObject, action);
    }

    void Guarded(Action work)
    {
        try { work(); }
        catch (ContentException error) { reader.Report(error); }
    }

    /// <summary>Lets an object become what the record says: its blueprint first, then what is added and changed.</summary>
    void Grow(SceneObject at, ContentNode node, SceneObject top, string origin)
    {
        if (node.Kind != NodeKind.Record) throw node.Wrong($"An object belongs here, written as a record, not {node}.");
        if (node.Member(origin) is { } named) Guarded(() => GrowFrom(at, named));

        foreach (var (name, value) in node.Members)
            Guarded(() =>
            {
                if (name == "components")
                    foreach (var item in value.AsList()) Guarded(() => AddComponent(at, item, top));
                else if (name == "children") AddChildren(at, value, top);
                else if (name == "set") fillings.Add(() => Override(at, value, top));
                else if (name == "rect")
                {
                    if (at.transform is not RectTransform) at.Attach(new RectTransform());
                    fillings.Add(() => SetOwn(at, name, value, top));
                }
                else if (name != origin && (name != "name" || at == top && origin == "extends")) fillings.Add(() => SetOwn(at, name, value, top));
            });
    }

    void GrowFrom(SceneObject at, ContentNode named)
    {
        if (Assets.Matching(typeof(SceneObject), named.AsText()) is not [SceneObject found]) throw named.Wrong($"There is no blueprint {named.AsText()}.");
        var source = blueprints[found];
        if (source.IsOpen || found == at) throw named.Wrong($"The blueprint {found.name} would contain itself.");
        source.IsOpen = true;
        try { Grow(at, source.Node, at, "extends"); }
        finally { source.IsOpen = false; }
    }

    void AddChildren(SceneObject parent, ContentNode children, SceneObject top)
    {
        var inherited = parent.transform.Children.Select(child => child.name).ToHashSet();
        foreach (var node in children.AsList())
            Guarded(() =>
            {
                var name = node.Member("name")?.AsText() ?? node.Member("blueprint")?.AsText() ?? throw node.Wrong("An object needs a \"name\" or a \"blueprint\".");
                name = name[(name.LastIndexOf('/') + 1)..];
                // Under an inherited name stands what is to be added to the inherited child.
                var child = node.Member("blueprint") is null && inherited.Contains(name) ? References.ChildOf(parent, name, node) : null;
                if (child is null)
                {
                    child = SceneObject.Unplaced(name);
                    child.transform.SetParent(parent.transform, keepWorldPose: false);
                }
                Grow(child, node, top, "blueprint");
            });
    }

    void AddComponent(SceneObject owner, ContentNode node, SceneObject top)
    {
        if (node.Kind is not (NodeKind.Record or NodeKind.Text)) throw node.Wrong("A component is written as its type's name or as a record with a \"type\".");
        var named = node.Kind == NodeKind.Text ? node : node.Required("type");
        var type = reader.Types.Find(named.AsText(), typeof(Component), named);
        if (type.IsAbstract || type.ContainsGenericParameters) throw named.Wrong($"{named.AsText()} can only be derived from.");

        // An object has one transform, so a second one of the same type only changes it.
        Component? component = owner.transform.GetType() == type ? owner.transform : null;
        if (component is null)
        {
            component = Factory.Create(type);
            owner.Attach(component);
            fillings.Add(() => FieldDefaults.Complete(component));
        }
        if (node.Kind == NodeKind.Text) return;

        if (node.Member("before") is { } before)
        {
            var next = References.ComponentOf(owner, before.AsText()) ?? throw before.Wrong($"{owner.name} has no {before.AsText()}.");
            owner.ComponentList.Remove(component);
            owner.ComponentList.Insert(Math.Max(1, owner.ComponentList.IndexOf(next)), component);
        }
        if (node.Member("enabled") is { } enabled) component.enabled = enabled.AsBool();
        fillings.Add(() => reader.Fill(component, node, new(owner, top), "type", "enabled", "before"));
    }

    void SetOwn(SceneObject at, string name, ContentNode value, SceneObject top)
    {
        switch (name)
        {
            case "active": at.SetActiveQuietly(value.AsBool()); break;
            case "tag": at.Tag = value.AsText(); break;
            case "layer": at.Layer = Layers.Number(value); break;
            case "rect" when at.transform is RectTransform rect:
                RectNotation.Apply(rect, value, (field, written) => reader.SetField(rect, field, written, new(at, top)));
                break;
            case "position" when at.transform is RectTransform rect: reader.SetField(rect, "anchoredPosition", value, new(at, top)); break;
            case "position" or "rotation" or "scale": reader.SetField(at.transform, name, value, new(at, top)); break;
            default: throw value.Wrong($"An object has no {name}, only name, active, layer, tag, position, rotation, scale, rect, components, children and set.");
        }
    }

    /// <summary>Changes what a blueprint brought along: <c>"Look/SpriteRenderer.sprite": "StickyBomb"</c>.</summary>
    void Override(SceneObject at, ContentNode changes, SceneObject top)
    {
        foreach (var (path, value) in changes.Members)
            Guarded(() =>
            {
                var dot = path.IndexOf('.', path.LastIndexOf('/') + 1);
                if (dot < 0) throw value.Wrong($"{path} names no field; write it as Child/Component.field.");
                var owner = at;
                Component? component = null;
                foreach (var step in path[..dot].Split('/'))
                {
                    if (component is not null) throw value.Wrong($"{component.GetType().Name} has no children.");
                    if (References.ChildOf(owner, step, value) is { } child) owner = child;
                    else component = References.ComponentOf(owner, step) ?? throw value.Wrong($"{owner.name} has neither a child nor a component {step}.");
                }
                var field = path[(dot + 1)..];
                if (component is null) SetOwn(owner, field, value, top);
                else if (field == "enabled") component.enabled = value.AsBool();
                else reader.SetPath(component, field, value, new(at, top));
            });
    }
}
