/*
 * Keeps a table of loadable panels by ID and moves each one through loading, creation in its
 * group, and unloading. A request adds its requester and then either calls back at once or queues
 * the callback and starts a load. When the load completes, OnLoaded clones the blueprint into the
 * group and calls the queue. The last release, a failure or an outside destruction leads to
 * Unload, which ends by loading again if someone asked meanwhile. The loading and unloading flags
 * in each panel's configuration keep these steps from overlapping.
 */
namespace Norvane;

/// <summary>
/// Creates panels in their groups on demand and counts their requesters. A failed load is logged and reported as not prepared.
/// </summary>
public class ToggleableProvideService : ApplicationMonoService<IToggleableProvideService>, IToggleableProvideService
{
    /// <summary>In addition to the panels that a <see cref="LoadablePanelKey"/> declares.</summary>
    [Authored] List<ToggleableGroupConfiguration> _groups = [];
    /// <summary>Groups whose panels are part of a scene: they are found, but never loaded or released.</summary>
    [Authored] List<DSGetter<ToggleableGroupDataSet>> _preExistingGroups = [];

    /// <summary>
    /// Filled when the service begins. An ID that is missing here can still be found in the
    /// existing groups, but never loaded.
    /// </summary>
    readonly Dictionary<string, LoadableToggleableConfiguration> _map = [];

    public Action<string, bool>? OnToggleablePreparedStatusChanged { get; set; }

    protected override IToggleableProvideService Service => this;

    public override void OnServiceBegin()
    {
        _map.Clear();
        // The service's own list comes first, and TryAdd keeps the first entry, so it wins over a
        // key that declares the same panel.
        foreach (var group in _groups.Concat(Assets.FindAll<LoadablePanelKey>().Select(key => key.ToConfiguration())))
            foreach (var panel in group.Toggleables)
            {
                panel.ContainedDataset = group.GroupDataSet;
                Content.Expect(Assets.Find<SceneObject>(panel.Blueprint.RuntimeKey));
                if (!_map.TryAdd(panel.ID, panel)) Log.Error($"The panel {panel.ID} is configured twice. Keep it in one group.", this);
            }
    }

    public override void OnServiceStop() { }

    public bool IsToggleablePrepared(string toggleableID) => GetToggleableIfPrepared(toggleableID, out _);

    public bool GetToggleableIfPrepared(string toggleableID, [NotNullWhen(true)] out IActor? toggleable)
    {
        toggleable = null;
        // A configured panel is looked up only in its own group. While it unloads it may still be
        // in that group, but it counts as not prepared, so nobody receives a panel that is about
        // to be destroyed.
        if (_map.TryGetValue(toggleableID, out var panel))
            return !panel.IsUnloading && TryFind(panel.ContainedDataset, toggleableID, out toggleable);
        foreach (var group in _preExistingGroups)
            if (TryFind(group, toggleableID, out toggleable)) return true;
        return false;
    }

    public void PrepareToggleable(string toggleableID, EngineObject requesting, Action<IActor>? onPrepared)
    {
        // The requester is added before any callback, so a callback can already release the panel.
        // The list is a set: a requester that asks twice counts once, and one release removes it.
        if (_map.TryGetValue(toggleableID, out var panel)) panel.RequestingList.Add(requesting);
        if (GetToggleableIfPrepared(toggleableID, out var toggleable)) onPrepared?.Invoke(toggleable);
        else if (panel is not null)
        {
            // Reached while the panel is absent, loading or unloading. For an ID that is neither
            // configured nor in an existing group, nothing happens and the callback is not called.
            panel.OnPrepared += onPrepared;
            LoadIfWanted(panel);
        }
    }

    public void ReleaseToggleable(string toggleableID, EngineObject requesting, Action<IActor>? onPrepared)
    {
        if (!_map.TryGetValue(toggleableID, out var panel)) return;
        var wasHeld = panel.RequestingList.Remove(requesting);
        panel.OnPrepared -= onPrepared;
        // With requesters A and B, the release by A leaves one and the panel stays, and the
        // release by B unloads it. A release by someone who held nothing has no effect here.
        // During a load nothing is unloaded, because OnLoaded checks the requesters itself.
        if (wasHeld && panel.RequestingList.Count == 0 && !panel.IsLoading) Unload(panel);
    }

    public void OverrideBlueprint(string toggleableID, AssetReference<SceneObject>? newBlueprint)
    {
        if (newBlueprint is null) Log.Error("Can't override blueprint with null", this);
        else if (!_map.TryGetValue(toggleableID, out var panel)) return;
        else if (panel.Instance is not null) Log.Error("Can't override blueprint while instance is active", this);
        else panel.OverridenBlueprint = newBlueprint;
    }

    public void RemoveOverride(string toggleableID)
    {
        if (!_map.TryGetValue(toggleableID, out var panel)) return;
        // An existing panel keeps its override until its blueprint is released. Without an
        // instance the override ends at once.
        panel.OverrideRemoveTriggered = panel.Instance is not null;
        if (panel.Instance is null) panel.OverridenBlueprint = null;
    }

    static bool TryFind(DSGetter<ToggleableGroupDataSet> getter, string toggleableID, [NotNullWhen(true)] out IActor? toggleable)
    {
        toggleable = null;
        return GroupOf(getter) is { } group && group.ToggleableMap.TryGetValue(toggleableID, out toggleable);
    }

    static ToggleableGroupDataSet? GroupOf(DSGetter<ToggleableGroupDataSet> getter)
    {
        getter.TryGetDataSet(null, out var group);
        getter.Forget(); // the service outlives the group's scene
        return group;
    }

    void LoadIfWanted(LoadableToggleableConfiguration panel)
    {
        // Allows one load and one instance per panel. A second requester during a load only adds
        // its callback and shares the result.
        if (panel.IsLoading || panel.IsUnloading || panel.Instance is not null || panel.RequestingList.Count == 0) return;
        panel.IsLoading = true;
        var load = panel.LoadOperation = Assets.Load<SceneObject>(panel.Blueprint.RuntimeKey);
        load.Completed += () => OnLoaded(panel, load);
    }

    void OnLoaded(LoadableToggleableConfiguration panel, AssetLoad<SceneObject> load)
    {
        panel.IsLoading = false;
        // Everyone released the panel while it was loading, so no clone is made.
        if (panel.RequestingList.Count == 0)
        {
            panel.ReleaseBlueprint();
            return;
        }
        try { Create(panel, load.Result ?? throw load.Error!); }
        catch (Exception error)
        {
            Log.Error($"The panel {panel.ID} failed to load and is skipped: {error}", this);
            // Also cleans up a clone that failed halfway, since Create stores the instance before
            // it starts it. The requesters are cleared, so a broken panel is not loaded again for
            // them.
            Drop(panel);
            return;
        }

        // Any callback may release the panel, or remove a callback that has not been called yet.
        var instance = panel.Instance;
        // Takes one callback at a time and checks the instance each time, because a callback may
        // unload the panel. The instance is already null here if the panel was released or
        // destroyed while it was starting.
        while (instance is not null && panel.Instance == instance && panel.TakeCallback() is { } onPrepared)
            Guard.Run(onPrepared, instance, this);
        if (instance is not null && panel.Instance == instance) OnToggleablePreparedStatusChanged.InvokeSafe(panel.ID, true);
    }

    void Create(LoadableToggleableConfiguration panel, SceneObject blueprint)
    {
        var group = GroupOf(panel.ContainedDataset) ?? throw new InvalidOperationException("Its group is not installed.");
        // The group finds its panels by actor ID, so a blueprint with another ID could never be
        // found under the requested one.
        if (blueprint.GetComponent<IActor>() is null || blueprint.GetComponent<IIDDefiner>()?.ID != panel.ID)
            throw new InvalidOperationException($"{blueprint.name} is not an actor with that ID.");

        var clone = Objects.Clone(blueprint, group.SpawnTransform);
        clone.name = blueprint.name;
        clone.transform.ResetLocalPosRot();
        clone.transform.LocalScale = Vector3.One;
        (clone.transform as RectTransform)?.SetOffsets(default, default);

        // Stored before the actor runs any code, so a release or an error from here on finds the
        // clone and can destroy it.
        var actor = panel.Instance = clone.GetComponent<IActor>()!;
        actor.InitializeIfNot();
        actor.onDestroyActor += OnInstanceDestroyed;
        group.AddToggleable(clone);
        actor.BeginIfNot();
    }

    void OnInstanceDestroyed(IActor actor)
    {
        // Only for destruction from outside, because Unload unsubscribes before it destroys the
        // panel.
        if (_map.Values.FirstOrDefault(panel => panel.Instance == actor) is { } destroyed) Drop(destroyed);
    }

    void Drop(LoadableToggleableConfiguration panel)
    {
        panel.RequestingList.Clear();
        panel.OnPrepared = null;
        Unload(panel);
    }

    // Stopping a panel calls its listeners. If one requests the same panel again, it gets a new clone.
    void Unload(LoadableToggleableConfiguration panel)
    {
        // The status listeners and the stopping panel can release the panel again, and that call
        // must not start a second unload.
        if (panel.IsUnloading) return;
        panel.IsUnloading = true;
        var instance = panel.Instance;
        instance?.onDestroyActor -= OnInstanceDestroyed;
        // Cleared before the listeners are told, so they no longer see the panel as present.
        panel.Instance = null;
        panel.ReleaseBlueprint();
        OnToggleablePreparedStatusChanged.InvokeSafe(panel.ID, false);

        // Uses TryFind directly, because GetToggleableIfPrepared hides a panel that is unloading.
        // The panel stops while it is still in its group, and is removed afterwards.
        if (TryFind(panel.ContainedDataset, panel.ID, out var member))
        {
            var group = GroupOf(panel.ContainedDataset)!;
            Guard.Run(member.StopIfNot, this);
            group.RemoveToggleable(member.sceneObject);
        }
        Objects.Destroy(instance?.sceneObject);
        panel.IsUnloading = false;
        // A request made during the unload was only queued, as LoadIfWanted refuses to run then.
        // It is served now that the flag is cleared.
        LoadIfWanted(panel);
    }
}

/// <summary>The loadable panels of one group.</summary>
public class ToggleableGroupConfiguration
{
    /// <summary>
    /// Copied into each panel's configuration when the service begins, so later changes have no
    /// effect until the next begin.
    /// </summary>
    public DSGetter<ToggleableGroupDataSet> GroupDataSet = DSGetter<ToggleableGroupDataSet>.SingleGlobal();
    public List<LoadableToggleableConfiguration> Toggleables = [];
}

/// <summary>One loadable panel: its blueprint, its requesters, and its loading status.</summary>
public class LoadableToggleableConfiguration
{
    /// <summary>Its ID equals the actor ID of the blueprint.</summary>
    public GenericKey ToggleableKey;
    public AssetReference<SceneObject> ToggleableReference = new();

    public string ID => ToggleableKey.ID;
    /// <summary>
    /// The override comes first. It is read when a load starts, so a change does not affect a load
    /// that is already running.
    /// </summary>
    public AssetReference<SceneObject> Blueprint => OverridenBlueprint ?? ToggleableReference;

    internal DSGetter<ToggleableGroupDataSet> ContainedDataset { get; set; } = null!;
    internal AssetReference<SceneObject>? OverridenBlueprint { get; set; }
    /// <summary>If true, the override is removed with the next release of the blueprint.</summary>
    internal bool OverrideRemoveTriggered { get; set; }
    internal AssetLoad<SceneObject>? LoadOperation { get; set; }
    internal HashSet<EngineObject> RequestingList { get; } = [];
    /// <summary>
    /// Serves as the queue of waiting callbacks. Adding or removing null leaves it unchanged, so
    /// requests without a callback need no special case.
    /// </summary>
    internal Action<IActor>? OnPrepared { get; set; }
    internal bool IsLoading { get; set; }
    internal bool IsUnloading { get; set; }
    internal IActor? Instance { get; set; }

    internal void ReleaseBlueprint()
    {
        // Also runs when a load ended without a clone. A pending removal of the override takes
        // effect here, before Unload can start the next load.
        LoadOperation?.Release();
        LoadOperation = null;
        if (OverrideRemoveTriggered) OverridenBlueprint = null;
        OverrideRemoveTriggered = false;
    }

    /// <summary>Removes and returns the oldest waiting callback.</summary>
    internal Action<IActor>? TakeCallback()
    {
        // With the callbacks A, B and C it returns A and keeps B and C. With A alone the rest is
        // empty, Combine returns null, and the next call finds nothing.
        if (OnPrepared?.GetInvocationList() is not [var oldest, .. var rest]) return null;
        OnPrepared = (Action<IActor>?)Delegate.Combine(rest);
        return (Action<IActor>)oldest;
    }
}
