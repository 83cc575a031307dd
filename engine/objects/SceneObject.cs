using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// A node of the scene tree, with a name, a transform and components. If it is not in a scene, it is a blueprint from which clones are
/// created.
/// </summary>
public sealed class SceneObject : EngineObject
{
    Component?[] _recalled = [];
    bool _isBlueprintRoot;
    Scene? _ownScene;

    /// <summary>Creates an active object under the parent, or in the scene that was loaded last.</summary>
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

    /// <summary>Creates an object outside every scene. Its callbacks are called when it is added to one.</summary>
    internal static SceneObject Unplaced(string name) => new(unplaced: true, name);

    public Transform transform { get { BuildIfNot(); return field; } private set; }

    /// <summary>The layer for physics and drawing, from 0 to 31; see <see cref="Layers"/>.</summary>
    public int Layer { get { BuildIfNot(); return field; } set { BuildIfNot(); field = value; } }

    /// <summary>A tag by which the engine can find the object.</summary>
    public string Tag { get { BuildIfNot(); return field; } set { BuildIfNot(); field = value; } } = "";

    /// <summary>
    /// True if the object never moves. It is then always drawn at its exact position, without checking for a moving body. Set it to false
    /// before moving the object.
    /// </summary>
    public bool IsStatic { get; set; }

    public bool ActiveSelf { get { BuildIfNot(); return field; } private set; } = true;

    /// <summary>Whether the object and all its parents are active. For a blueprint, this counts up to its root.</summary>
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
        get => Root._ownScene;
        internal set => _ownScene = value;
    }

    /// <summary>Whether the object is a blueprint or part of one.</summary>
    public bool IsBlueprint => Root._isBlueprintRoot;

    /// <summary>All components in authored order, starting with the transform.</summary>
    public Listing<Component> Components => new(components);

    internal List<Component> ComponentList => components;
    internal bool IsBuilding { get; set; }

    /// <summary>Set on a blueprint's root until its tree is built. This happens on the first access to anything but its name.</summary>
    internal Action? PendingBuild { get; set; }

    List<Component> components { get { BuildIfNot(); return field; } } = new(4);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal void BuildIfNot()
    {
        if (PendingBuild is not { } build) return;
        PendingBuild = null;
        build();
    }

    /// <summary>Whether the object is in a scene, so that callbacks are called.</summary>
    internal bool IsLive
    {
        get
        {
            var root = Root;
            return !root.IsBuilding && !root._isBlueprintRoot && !IsGone;
        }
    }

    /// <summary>Turns a tree that has not been added to a scene into a permanent blueprint.</summary>
    internal void MakeBlueprint()
    {
        _isBlueprintRoot = true;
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

    /// <summary>Adds a component to the object without calling any callbacks.</summary>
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
        Array.Clear(_recalled);
    }

    internal void Detach(Component component)
    {
        components.Remove(component);
        Array.Clear(_recalled);
    }

    /// <summary>
    /// Clears the references of a destroyed tree, because other objects may keep a reference to a part of it for a long time.
    /// </summary>
    internal void LetGo()
    {
        components.Clear();
        _recalled = [];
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
    /// Like <see cref="GetComponent{T}()"/>, but cached until the object's components change. For checks on every contact.
    /// </summary>
    public T? RecallComponent<T>() where T : class
    {
        var kind = Recalled<T>.Number;
        var known = _recalled;
        if ((uint)kind >= (uint)known.Length || known[kind] is not { } component) return Recall<T>(kind);
        return component.IsGone ? null : Unsafe.As<T>(component);
    }

    T? Recall<T>(int kind) where T : class
    {
        var found = GetComponent<T>();
        if (kind >= _recalled.Length) Array.Resize(ref _recalled, kind + 1);
        _recalled[kind] = found as Component ?? Recalled.Nobody;
        return found;
    }

    public Component? GetComponent(Type type)
    {
        foreach (var component in components)
            if (type.IsInstanceOfType(component) && !component.IsGone) return component;
        return null;
    }

    public T[] GetComponents<T>() => Gather<T>(static (here, found, _) => here.GetComponents(found), false);

    /// <summary>Adds all components of the type to the list.</summary>
    public void GetComponents<T>(List<T> found)
    {
        foreach (var component in components)
            if (component is T match && !component.IsGone) found.Add(match);
    }

    /// <summary>The names from the root of the tree to the object, as in Hud/Top/Coins.</summary>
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

    /// <summary>Returns the first component of the type on the object or its descendants, in depth-first order.</summary>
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

/// <summary>Assigns numbers to the component types that are looked up often.</summary>
static class Recalled
{
    static int _count;

    /// <summary>Cached if an object has no component of a type.</summary>
    public static readonly Component Nobody = MakeNobody();

    public static int Next() => Interlocked.Increment(ref _count) - 1;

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

/// <summary>Temporary lists for the duration of a call. Nested calls get separate lists.</summary>
static class Scratch<T>
{
    [ThreadStatic] static Stack<List<T>>? _free;

    public static List<T> Rent() => _free is { Count: > 0 } ? _free.Pop() : [];

    public static void Return(List<T> list)
    {
        list.Clear();
        (_free ??= new()).Push(list);
    }
}
