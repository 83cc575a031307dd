namespace Norvane;

/// <summary>
/// Gives an actor named update slots that run in an authored order. Registrations and removals are deferred to the next tick of their
/// update type, so a slot's list never changes while it runs.
/// </summary>
public class ConfiguredUpdateHandler : Component, IConfiguredUpdateBehaviour, IChecked
{
    public enum UpdateType { Update = 0, FixedUpdate = 1, LateUpdate = 2, Trigger = 3 }

    readonly record struct RemovalPair(string Tag, Action Action);

    [Authored] List<GenericKey> _fixedUpdateConfiguration = [];
    [Authored] List<GenericKey> _updateConfiguration = [];
    [Authored] List<GenericKey> _lateUpdateConfiguration = [];
    [Authored] List<GenericKey> _triggeredUpdateConfiguration = [];
    [Authored] bool _initializeAtAwake;
    bool _isInitialized;

    // One table per UpdateType; slots keep their authored order.
    readonly Dictionary<string, List<Action>>[] _slots = [[], [], [], []];
    readonly List<RemovalPair> _removalPairs = [];
    readonly List<RemovalPair> _additionPairs = [];

    protected override void WhenCreated()
    {
        if (_initializeAtAwake) InitializeIfNot();
    }

    protected override void WhenTicked() => Tick(UpdateType.Update);
    protected override void WhenFixedTicked() => Tick(UpdateType.FixedUpdate);
    protected override void WhenLateTicked() => Tick(UpdateType.LateUpdate);

    public virtual void InitializeIfNot()
    {
        if (_isInitialized) return;
        List<GenericKey>[] configurations = [_updateConfiguration, _fixedUpdateConfiguration, _lateUpdateConfiguration,
            _triggeredUpdateConfiguration];
        for (var kind = 0; kind < _slots.Length; kind++)
            foreach (var key in configurations[kind]) _slots[kind].Add(key.ID, []);
        _isInitialized = true;
    }

    public virtual void RegisterConfiguredUpdate(string updateTag, UpdateArgs args, Action callback) =>
        _additionPairs.Add(new(updateTag, callback));
    public virtual void UnregisterConfiguredUpdate(string updateTag, Action callback) => _removalPairs.Add(new(updateTag, callback));

    public virtual void TriggerUpdate(string updateKey)
    {
        Apply(UpdateType.Trigger, updateKey);
        Run(_slots[(int)UpdateType.Trigger][updateKey]);
    }

    public void ApplyFromConfig(UpdateHandlerConfig config)
    {
        _updateConfiguration = [.. config.UpdateConfiguration];
        _fixedUpdateConfiguration = [.. config.FixedUpdateConfiguration];
        _lateUpdateConfiguration = [.. config.LateUpdateConfiguration];
    }

    public void SaveToConfig(UpdateHandlerConfig config)
    {
        config.UpdateConfiguration = [.. _updateConfiguration];
        config.FixedUpdateConfiguration = [.. _fixedUpdateConfiguration];
        config.LateUpdateConfiguration = [.. _lateUpdateConfiguration];
    }

    internal IEnumerable<GenericKey> Slots =>
        _updateConfiguration.Concat(_fixedUpdateConfiguration).Concat(_lateUpdateConfiguration).Concat(_triggeredUpdateConfiguration);

    IEnumerable<string> IChecked.Faults() =>
        Slots.GroupBy(key => key.ID).Where(same => same.Count() > 1)
            .Select(same => $"Duplicate update slot \"{same.Key}\". List it only once.");

    void Tick(UpdateType kind)
    {
        Apply(kind, null);
        foreach (var slot in _slots[(int)kind].Values) Run(slot);
    }

    void Run(List<Action> callbacks)
    {
        foreach (var callback in callbacks)
            try { callback(); }
            catch (Exception error) { Log.Exception(error, this); }
    }

    void Apply(UpdateType kind, string? only)
    {
        Settle(_additionPairs, kind, only, static (slot, action) => slot.Add(action));
        Settle(_removalPairs, kind, only, static (slot, action) => slot.Remove(action));
    }

    // Applies the pending changes for this update type. Those for another type stay queued; those for an unknown slot are dropped.
    void Settle(List<RemovalPair> pairs, UpdateType kind, string? only, Action<List<Action>, Action> change)
    {
        if (pairs.Count == 0) return;
        var kept = 0;
        for (var i = 0; i < pairs.Count; i++)
        {
            var pair = pairs[i];
            var home = Array.FindIndex(_slots, table => table.ContainsKey(pair.Tag));
            if (only is not null && pair.Tag != only || home >= 0 && home != (int)kind) pairs[kept++] = pair;
            else if (home >= 0) change(_slots[home][pair.Tag], pair.Action);
        }
        pairs.RemoveRange(kept, pairs.Count - kept);
    }
}

/// <summary>Slot lists that several handlers share.</summary>
public class UpdateHandlerConfig : DataAsset
{
    [Authored] List<GenericKey> _updateConfiguration = [];
    [Authored] List<GenericKey> _fixedUpdateConfiguration = [];
    [Authored] List<GenericKey> _lateUpdateConfiguration = [];

    public List<GenericKey> UpdateConfiguration { get => _updateConfiguration; set => _updateConfiguration = value; }
    public List<GenericKey> FixedUpdateConfiguration { get => _fixedUpdateConfiguration; set => _fixedUpdateConfiguration = value; }
    public List<GenericKey> LateUpdateConfiguration { get => _lateUpdateConfiguration; set => _lateUpdateConfiguration = value; }
}

/// <summary>Names the slot in which a component ticks.</summary>
public sealed class ConfiguredUpdateField
{
    [Authored] string _name = "";
    [Authored] EngineObject? _parentObject;
    [Authored("key"), Brief] GenericKey _updateKey;
    [Authored] string _updateName = "";
    [Authored] bool _useParent;
    bool _isRegistered;

    public string Name { get => _name; set => _name = value; }
    public EngineObject? ParentObject { get => _parentObject; set => _parentObject = value; }
    public GenericKey UpdateKey => _updateKey;
    public string UpdateName => _useParent && _parentObject.IsAlive() ? _parentObject.GetType().Name + _name : _updateName;

    /// <summary>Registers the callback through an actor or a state. Does nothing if it is already registered.</summary>
    public void RegisterUpdate(IConfiguredUpdateObject stateComponent, Action callback)
    {
        if (_isRegistered) return;
        stateComponent.RegisterConfiguredUpdate(_updateKey.ID, new(UpdateName), callback);
        _isRegistered = true;
    }

    public void UnregisterUpdate(IConfiguredUpdateObject stateComponent, Action callback)
    {
        if (!_isRegistered) return;
        stateComponent.UnregisterConfiguredUpdate(_updateKey.ID, callback);
        _isRegistered = false;
    }
}
