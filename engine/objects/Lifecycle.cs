/*
 * Takes components through creation, enabling, starting, disabling and destruction, and records
 * each step in flags on the component, so that callbacks which activate or destroy things
 * themselves don't make a step run twice. Enter and Refresh gather a tree's components into a list
 * before the first callback runs, then work through that list. Enable queues a component for
 * StartAwaiting, and Condemn queues an object for DestroyCondemned. An exception in a lifecycle
 * callback is logged, and the step still counts as done.
 */
namespace Engine;

/// <summary>
/// Calls the lifecycle callbacks in order. On activation, all <em>created</em> callbacks come first, with parents before children and in
/// authored order, and then all <em>enabled</em> callbacks. On destruction, all <em>disabled</em> callbacks come before all
/// <em>destroyed</em> ones.
/// </summary>
static class Lifecycle
{
    static readonly List<Component> _awaitingStart = [];
    /// <summary>
    /// May hold an object more than once, or one that has been destroyed since; DestroyCondemned
    /// skips those.
    /// </summary>
    static readonly List<EngineObject> _condemned = [];

    static Lifecycle() => Statics.OnReset(() =>
    {
        _awaitingStart.Clear();
        _condemned.Clear();
    });

    /// <summary>Activates trees that have just been added to a scene.</summary>
    public static void Enter(IReadOnlyList<SceneObject> roots)
    {
        // All trees are placed before any callback runs, because IsLive is false while a root is
        // still building, and components added by a callback would then miss their own callbacks.
        foreach (var root in roots) Place(root);
        var all = Scratch<Component>.Rent();
        foreach (var root in roots)
            if (root.IsActive) Collect(root, all);
        Awaken(all);
        Scratch<Component>.Return(all);
    }

    /// <summary>Calls the pending callbacks of a tree after its active state may have changed.</summary>
    public static void Refresh(SceneObject root)
    {
        var all = Scratch<Component>.Rent();
        if (root.IsActive)
        {
            Collect(root, all);
            Awaken(all);
        }
        else
        {
            // Collect would skip the inactive branches, which are the ones that hold the
            // components to disable. The active state is read again for each component, since a
            // callback may have switched its object back on.
            CollectAll(root, all);
            foreach (var component in all)
                if (component.IsCreated && !component.sceneObject.IsActive) Disable(component);
        }
        Scratch<Component>.Return(all);
    }

    /// <summary>
    /// On an inactive object nothing happens until it is activated. On an active one, a component
    /// that is not enabled still gets its created callback.
    /// </summary>
    public static void Refresh(Component component)
    {
        if (!component.sceneObject.IsActive) return;
        Create(component);
        if (CanRun(component)) Enable(component);
    }

    static void Awaken(List<Component> all)
    {
        // Each component is checked just before its turn, because an earlier callback may have
        // destroyed or deactivated it.
        foreach (var component in all)
            if (IsPresentAndActive(component)) Create(component);
        foreach (var component in all)
            if (CanRun(component)) Enable(component);
    }

    static bool IsPresentAndActive(Component component) =>
        !component.IsGone && !component.IsDying && component.sceneObject is { IsDying: false, IsActive: true };

    static bool CanRun(Component component) => component.enabled && component.IsCreated && IsPresentAndActive(component);

    static void Create(Component component)
    {
        if (component.IsCreated) return;
        // Set before the callback, so that a nested activation from inside it doesn't create the
        // component again.
        component.IsCreated = true;
        if ((component.callbacks & Callbacks.Created) == 0) return;
        try { component.WhenCreated(); }
        catch (Exception error) { Log.Exception(error, component); }
    }

    public static void Enable(Component component)
    {
        if (component.IsRunning || !component.sceneObject.IsActive) return;
        if (!component.IsCreated) Create(component);
        // The created callback may have destroyed, enabled or switched off this very component, so
        // these conditions are checked after it.
        if (component.IsGone || component.IsRunning || !component.enabled) return;

        component.IsRunning = true;
        Ticks.Add(component);
        // AwaitsStart keeps a component that is disabled and enabled again before its start from
        // being queued twice.
        if (!component.IsStarted && !component.AwaitsStart)
        {
            component.AwaitsStart = true;
            _awaitingStart.Add(component);
        }
        if ((component.callbacks & Callbacks.Enabled) == 0) return;
        try { component.WhenEnabled(); }
        catch (Exception error) { Log.Exception(error, component); }
    }

    public static void Disable(Component component)
    {
        // Comes before the running check, so routines also end on a component that isn't running.
        Routines.StopAll(component);
        if (!component.IsRunning) return;
        component.IsRunning = false;
        Ticks.Remove(component);
        if ((component.callbacks & Callbacks.Disabled) == 0) return;
        try { component.WhenDisabled(); }
        catch (Exception error) { Log.Exception(error, component); }
    }

    /// <summary>Calls the started callbacks of everything that was activated since the last frame.</summary>
    public static void StartAwaiting()
    {
        // Only those waiting at the beginning get their turn. If 3 wait and a callback enables a
        // fourth, 3 are started and removed, and the fourth stays for the next call. The second
        // bound covers a reset that empties the list during a callback.
        var count = _awaitingStart.Count;
        for (var i = 0; i < count && i < _awaitingStart.Count; i++)
        {
            var component = _awaitingStart[i];
            // Cleared even if the component is skipped, so that enabling it later queues it again.
            component.AwaitsStart = false;
            if (!component.IsRunning || component.IsStarted) continue;
            component.IsStarted = true;
            if ((component.callbacks & Callbacks.Started) == 0) continue;
            try { component.WhenStarted(); }
            catch (Exception error) { Log.Exception(error, component); }
        }
        _awaitingStart.RemoveRange(0, Math.Min(count, _awaitingStart.Count));
    }

    /// <summary>The objects that are destroyed at the end of this frame.</summary>
    public static IReadOnlyList<EngineObject> Condemned => _condemned;

    /// <summary>
    /// Doesn't mark the object as dying, so it keeps running normally until DestroyCondemned
    /// reaches it.
    /// </summary>
    public static void Condemn(EngineObject thing) => _condemned.Add(thing);

    public static void DestroyCondemned()
    {
        // The count is read on each round, so objects condemned by these callbacks are destroyed
        // in the same pass.
        for (var i = 0; i < _condemned.Count; i++)
            if (!_condemned[i].IsGone) DestroyNow(_condemned[i]);
        _condemned.Clear();
    }

    public static void DestroyNow(EngineObject thing)
    {
        switch (thing)
        {
            case SceneObject sceneObject: DestroyNow([sceneObject]); break;
            case Transform transform:
                Log.Error($"The transform of {transform.name} can only be destroyed with its object.", transform);
                break;
            case Component component: DestroyNow(component); break;
            case DataAsset asset: asset.End(); break;
            default: thing.MarkGone(); break;
        }
    }

    /// <summary>Destroys several trees together. Everything in them exists until the last of their callbacks has run.</summary>
    public static void DestroyNow(List<SceneObject> roots)
    {
        var going = Scratch<SceneObject>.Rent();
        var all = Scratch<Component>.Rent();
        foreach (var root in roots)
        {
            // A tree that is already being destroyed is left to the call that began it.
            if (root.IsGone || root.IsDying) continue;
            going.Add(root);
            CollectAll(root, all);
        }

        // The whole tree is marked before the first callback, so nothing in it can be awakened or
        // destroyed a second time from there. Every object is reached, as its transform is among
        // its components.
        foreach (var component in all) component.sceneObject.IsDying = component.IsDying = true;
        foreach (var component in all) Disable(component);
        foreach (var component in all) Destroyed(component);
        foreach (var root in going) DestroyLatecomers(root);
        foreach (var component in all)
        {
            component.EndLifetimeAndMarkGone();
            // Each object has one transform, so it is marked gone exactly once.
            if (component is Transform) component.sceneObject.MarkGone();
        }
        foreach (var root in going) root.transform.Leave();
        // Comes last because it empties the component and child lists that the steps above still
        // read.
        foreach (var component in all)
            if (component is Transform) component.sceneObject.LetGo();
        Scratch<Component>.Return(all);
        Scratch<SceneObject>.Return(going);
    }

    /// <summary>Also destroys objects that callbacks have added to the tree in the meantime.</summary>
    static void DestroyLatecomers(SceneObject here)
    {
        // Counting down keeps the remaining indexes valid if a child drops out of the list. A
        // dying child belongs to the tree already collected and is only searched; any other is
        // destroyed as a tree of its own.
        for (var i = here.transform.ChildCount - 1; i >= 0; i--)
            if (here.transform.GetChild(i).sceneObject is var child && child.IsDying) DestroyLatecomers(child);
            else DestroyNow([child]);
    }

    static void DestroyNow(Component component)
    {
        if (component.IsGone || component.IsDying) return;
        component.IsDying = true;
        Disable(component);
        Destroyed(component);
        component.EndLifetimeAndMarkGone();
        // The object lives on, so the component is taken out of its list, which also clears the
        // cached lookups.
        component.sceneObject.Detach(component);
    }

    static void Destroyed(Component component)
    {
        // A component that was never created gets no destroyed callback.
        if (!component.IsCreated || (component.callbacks & Callbacks.Destroyed) == 0) return;
        try { component.WhenDestroyed(); }
        catch (Exception error) { Log.Exception(error, component); }
    }

    /// <summary>Marks a tree as part of a scene.</summary>
    public static void Place(SceneObject sceneObject)
    {
        // IsLive reads only the root's flag, but clearing it on every object keeps a child live if
        // it later becomes a root.
        sceneObject.IsBuilding = false;
        foreach (var child in sceneObject.transform.Children) Place(child.sceneObject);
    }

    /// <summary>
    /// Expects an active object and checks only each child's own state, which is enough because the
    /// parents were checked on the way down.
    /// </summary>
    static void Collect(SceneObject here, List<Component> all)
    {
        all.AddRange(here.ComponentList);
        foreach (var child in here.transform.Children)
            if (child.sceneObject.ActiveSelf) Collect(child.sceneObject, all);
    }

    static void CollectAll(SceneObject here, List<Component> all)
    {
        all.AddRange(here.ComponentList);
        foreach (var child in here.transform.Children) CollectAll(child.sceneObject, all);
    }
}
