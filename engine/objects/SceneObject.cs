using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// A node of the scene: a name, a place in the tree, a transform and components. Outside every scene it is a blueprint,
/// from which clones are made.
/// </summary>
public sealed class SceneObject : EngineObject
{
    Component?[] recalled = [];
    bool isBlueprintRoot;
    Scene? ownScene;

    /// <summary>Makes an active object in the scene last loaded, or below the parent.</summary>
    public SceneObject(string name = "SceneObject", Transform? parent = null) : this(unplaced: true, name)
    {
        if (parent is not null) transform.SetParent(parent, keepWorldPose: false);
        else Scenes.Active.Add(this);
        IsBuilding = false;
        if (IsLive) Lifecycle.Refresh(this);
    }

    SceneObject(bool unplaced, string name)
    {
        this.name = name;
        IsBuilding = unplaced;
        transform = new Transform { sceneObject = this };
        components.Add(transform);
    }

    /// <summary>An object outside every scene whose callbacks wait until it enters one.</summary>
    internal static SceneObject Unplaced(string name) => new(unplaced: true, name);

    public Transform transform { get { BuildIfNot(); return field; } private set; }

    /// <summary>The physics and drawing layer, 0 to 31; see <see cref="Layers"/>.</summary>
    public int Layer { get { BuildIfNot(); return field; } set { BuildIfNot(); field = value; } }

    /// <summary>The engine's one tag an object can be found by.</summary>
    public string Tag { get { BuildIfNot(); return field; } set { BuildIfNot(); field = value; } } = "";

    /// <summary>
    /// Stands still, and so is drawn exactly where it is: nobody asks whether a body carries it. Whoever moves it takes the mark
    /// off first.
    /// </summary>
    public bool IsStatic { get; set; }

    public bool ActiveSelf { get { BuildIfNot(); return field; } private set; } = true;

    /// <summary>Active itself and through all its parents; for a blueprint, up to its root.</summary>
    public bool IsActive
    {
        get
        {
            for (var at = transform; at is not null; at = at.Parent)
                if (!at.sceneObject.ActiveSelf) return false;
            return true;
        }
    }

    public SceneObject Root => transform.Root.sceneObject;

    public Scene? Scene
    {
        get => Root.ownScene;
        internal set => ownScene = value;
    }

    /// <summary>Whether this is a template outside every scene, or part of one.</summary>
    public bool IsBlueprint => Root.isBlueprintRoot;

    /// <summary>All components in authored order, the transform first.</summary>
    public Listing<Component> Components => new(components);

    internal List<Component> ComponentList => components;
    internal bool IsBuilding { get; set; }

    /// <summary>Set on a blueprint's root until its tree is built, which happens as soon as anything but its name is asked for.</summary>
    internal Action? PendingBuild { get; set; }

    List<Component> components { get { BuildIfNot(); return field; } } = new(4);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal void BuildIfNot()
    {
        if (PendingBuild is not { } build) return;
        PendingBuild = null;
        build();
    }

    /// <summary>In a scene and thus open to callbacks.</summary>
    internal bool IsLive
    {
        get
        {
            var root = Root;
            return !root.IsBuilding && !root.isBlueprintRoot && !IsGone;
        }
    }

    /// <summary>Lets a tree that has not entered a scene stand as a template for good.</summary>
    internal void MakeBlueprint()
    {
        isBlueprintRoot = true;
        Lifecycle.Place(this);
    }

    public void SetActive(bool active)
    {
        if (ActiveSelf == active) return;
        ActiveSelf = active;
        if (IsLive && !IsDying) Lifecycle.Refresh(this);
    }

    internal void SetActiveQuietly(bool active) => ActiveSelf = active;

    public T AddComponent<T>() where T : Component => (T)AddComponent(typeof(T));

    public Component AddComponent(Type type)
    {
        var component = (Component)FieldDefaults.Complete(Factory.Create(type));
        Attach(component);
        if (IsLive && !IsDying) Lifecycle.Refresh(component);
        return component;
    }

    /// <summary>Puts a component on the object without any callback.</summary>
    internal void Attach(Component component)
    {
        component.sceneObject = this;
        if (component is Transform special)
        {
            special.TakePlaceOf(transform);
            transform = special;
            components[0] = special;
            return;
        }
        components.Add(component);
        Array.Clear(recalled);
    }

    internal void Detach(Component component)
    {
        components.Remove(component);
        Array.Clear(recalled);
    }

    /// <summary>Frees the rest of a destroyed tree, of which somebody may hold on to a part for long.</summary>
    internal void LetGo()
    {
        components.Clear();
        recalled = [];
        transform.ForgetChildren();
    }

    public T? GetComponent<T>()
    {
        foreach (var component in components)
            if (component is T found && !component.IsGone) return found;
        return default;
    }

    public bool TryGetComponent<T>([NotNullWhen(true)] out T? found)
    {
        foreach (var component in components)
            if (component is T match && !component.IsGone)
            {
                found = match;
                return true;
            }
        found = default;
        return false;
    }

    /// <summary>
    /// The same as <see cref="GetComponent{T}()"/>, remembered until the object's components change: for questions that come
    /// with every contact.
    /// </summary>
    public T? RecallComponent<T>() where T : class
    {
        var kind = Recalled<T>.Number;
        var known = recalled;
        if ((uint)kind >= (uint)known.Length || known[kind] is not { } component) return Recall<T>(kind);
        return component.IsGone ? null : Unsafe.As<T>(component);
    }

    T? Recall<T>(int kind) where T : class
    {
        var found = GetComponent<T>();
        if (kind >= recalled.Length) Array.Resize(ref recalled, kind + 1);
        recalled[kind] = found as Component ?? Recalled.Nobody;
        return found;
    }

    public Component? GetComponent(Type type)
    {
        foreach (var component in components)
            if (type.IsInstanceOfType(component) && !component.IsGone) return component;
        return null;
    }

    public T[] GetComponents<T>() => Gather<T>(static (here, found, _) => here.GetComponents(found), false);

    /// <summary>Adds every component of the type to the list.</summary>
    public void GetComponents<T>(List<T> found)
    {
        foreach (var component in components)
            if (component is T match && !component.IsGone) found.Add(match);
    }

    /// <summary>The nearest component of the type, on the object itself first.</summary>
    /// <summary>The names from the root of its tree down to the object, such as Hud/Top/Coins.</summary>
    public string Path => transform.Parent is { } parent ? $"{parent.sceneObject.Path}/{name}" : name;

    public T? GetComponentInParent<T>()
    {
        for (var at = transform; at is not null; at = at.Parent)
            if (at.sceneObject.TryGetComponent<T>(out var found)) return found;
        return default;
    }

    public T[] GetComponentsInParent<T>() => Gather<T>(static (here, found, _) => here.GetComponentsInParent(found), false);

    public void GetComponentsInParent<T>(List<T> found)
    {
        for (var at = transform; at is not null; at = at.Parent) at.sceneObject.GetComponents(found);
    }

    /// <summary>The first component of the type, on the object itself, then depth first below it.</summary>
    public T? GetComponentInChildren<T>(bool includeInactive = false)
    {
        if (!includeInactive && !IsActive) return default;
        return FirstBelow<T>(this, includeInactive);
    }

    public T[] GetComponentsInChildren<T>(bool includeInactive = false) =>
        Gather<T>(static (here, found, all) => here.GetComponentsInChildren(found, all), includeInactive);

    public void GetComponentsInChildren<T>(List<T> found, bool includeInactive = false)
    {
        if (includeInactive || IsActive) AllBelow(this, found, includeInactive);
    }

    static T? FirstBelow<T>(SceneObject here, bool includeInactive)
    {
        if (here.TryGetComponent<T>(out var own)) return own;
        var children = here.transform.Children;
        for (var i = 0; i < children.Count; i++)
        {
            var child = children[i].sceneObject;
            if (!includeInactive && !child.ActiveSelf) continue;
            if (FirstBelow<T>(child, includeInactive) is { } found) return found;
        }
        return default;
    }

    static void AllBelow<T>(SceneObject here, List<T> found, bool includeInactive)
    {
        here.GetComponents(found);
        var children = here.transform.Children;
        for (var i = 0; i < children.Count; i++)
        {
            var child = children[i].sceneObject;
            if (includeInactive || child.ActiveSelf) AllBelow(child, found, includeInactive);
        }
    }

    T[] Gather<T>(Action<SceneObject, List<T>, bool> search, bool includeInactive)
    {
        var found = Scratch<T>.Rent();
        search(this, found, includeInactive);
        var all = found.Count == 0 ? [] : found.ToArray();
        Scratch<T>.Return(found);
        return all;
    }
}

/// <summary>Numbers the kinds of component that are asked for again and again.</summary>
static class Recalled
{
    static int count;

    /// <summary>Stands for a kind that an object has no component of.</summary>
    public static readonly Component Nobody = MakeNobody();

    public static int Next() => Interlocked.Increment(ref count) - 1;

    static Component MakeNobody()
    {
        var nobody = new Transform();
        nobody.MarkGone();
        return nobody;
    }
}

static class Recalled<T>
{
    public static readonly int Number = Recalled.Next();
}

/// <summary>Lists for the length of one call; nested calls get lists of their own.</summary>
static class Scratch<T>
{
    [ThreadStatic] static Stack<List<T>>? free;

    public static List<T> Rent() => free is { Count: > 0 } ? free.Pop() : [];

    public static void Return(List<T> list)
    {
        list.Clear();
        (free ??= new()).Push(list);
    }
}
