/*
 * Lets authored data point to a state and turns that reference into an IActorState when State is
 * read. StateField works through its settings on every read, while NorqState performs its lookup
 * on the first read and keeps the result. Both fall back to a placeholder, so their State is never
 * null; OptionalMonoStateField can return null. Each field creates its placeholder on first use
 * and then reuses it. Key searches go through StateLookup, and the WhenLoaded hooks adjust the
 * authored settings to whatever was named.
 */
namespace Norvane;

public enum StateType { MonoState = 0, AssetState = 1 }
public enum MonoStateFindMethod { Serialized = 0, Key = 1, Transform = 2 }
public enum EmptyStateType { Stay = 0, FinishSelfImmediately = 1 }

/// <summary>
/// An authored reference to a state: a component, an asset or an inline value. An empty field gets a placeholder state. In content
/// files, the name of the component or its object is enough.
/// </summary>
public sealed class StateField : ILoaded, IChecked
{
    [Authored] StateType _stateType;
    [Authored] bool _isEmptyState;
    [Authored] bool _isImmediate;
    [Authored] string? _emptyName;
    [Authored] bool _useTransform;
    [Authored] Transform? _stateTransform;
    [Authored] bool _retrieveByStateKey;
    /// <summary>
    /// Only matters together with _retrieveByStateKey: the key search is then repeated on each read
    /// of State that reaches the component branch, so a changed key or component is picked up.
    /// </summary>
    [Authored] bool _getAtRuntime;
    [Authored] string _retrievalKey = "";
    [Authored] Transform? _retrieveTransform;
    [Authored] bool _useInterfaceSerialized;
    [Authored("state"), Brief] public MonoStateComponent? MonoState;
    [Authored("asset")] public SOActorState? SOState;
    [Authored("value")] public IActorState? InterfaceState;
    AmbrelEmptyState? _emptyState;

    /// <summary>Creates a field that content may leave empty.</summary>
    public static StateField Optional() => new() { _isEmptyState = true };

    public string? name { get; set; }
    public AmbrelEmptyState EmptyState => _emptyState ??= new(_isImmediate, _emptyName);

    /// <summary>The state that the field currently refers to.</summary>
    public IActorState State
    {
        get
        {
            // The order of these tests is the precedence: a transform overrides everything, even
            // _isEmptyState, and the component is searched for again on each read.
            if (_useTransform) return _stateTransform?.GetComponent<IActorState>() ?? EmptyState;
            if (_isEmptyState) return EmptyState;
            // This yields the asset itself, not a clone. A caller that wants to run it gets a
            // clone from GetPluggableInstance.
            if (_stateType == StateType.AssetState) return (_useInterfaceSerialized ? InterfaceState : SOState) ?? EmptyState;
            if (_retrieveByStateKey && _getAtRuntime) Retrieve();
            return MonoState.OrNull() ?? (IActorState)EmptyState;
        }
    }

    public void InitializeIfNeedsInitialize(ISOPool? soPool) => State.TryInitializeIfInitializedSubState(soPool);

    /// <summary>Chooses the component by its state key; the last match wins.</summary>
    public void Retrieve() => MonoState = StateLookup.ByKey(_retrieveTransform, _retrievalKey) ?? MonoState;

    // If content names a state, the field is not empty; infer the state type from what was named.
    void ILoaded.WhenLoaded()
    {
        // Done first, so that a component found by key counts as a named state in the checks
        // below.
        if (_retrieveByStateKey) Retrieve();
        if (MonoState is null && SOState is null && InterfaceState is null) return;
        _isEmptyState = false;
        // A component takes precedence over an asset, and the authored state type is kept.
        if (MonoState is not null) return;
        _stateType = StateType.AssetState;
        // An asset takes precedence over an inline value, which is used only when no asset is
        // named.
        _useInterfaceSerialized = SOState is null;
    }

    IEnumerable<string> IChecked.Faults()
    {
        // A field that uses a transform is exempt, because its component is looked up only when
        // State is read. Fields made by Optional pass because they start out marked as empty.
        if (!_useTransform && !_isEmptyState && MonoState is null && SOState is null && InterfaceState is null)
            yield return "A state reference is empty. Name a state, or write \"isEmptyState\": true.";
    }
}

static class StateLookup
{
    /// <summary>
    /// Returns null if there is no home or no match. It does not stop at the first match: for the
    /// keys "a", "b", "a", searching for "a" gives the third component.
    /// </summary>
    public static MonoStateComponent? ByKey(Transform? home, string key)
    {
        MonoStateComponent? found = null;
        foreach (var state in home?.GetComponents<MonoStateComponent>() ?? [])
            if (state.StateKey == key) found = state;
        return found;
    }
}

/// <summary>Refers to a state that is looked up once.</summary>
public sealed class NorqState : ILoaded
{
    [Authored] StateType _stateType;
    [Authored] MonoStateFindMethod _monoStateFindMethod;
    [Authored] EmptyStateType _emptyStateType;
    [Authored("state"), Brief] MonoStateComponent? _monoState;
    [Authored("asset")] SOActorState? _assetState;
    [Authored] string _stateKey = "";
    [Authored] Transform? _transform;
    [Authored] string? _emptyStateName;
    /// <summary>
    /// Set even when the search finds nothing, so a failed lookup is not retried by State; call
    /// SetMonoState to search again.
    /// </summary>
    bool _wasMonoStateRetrievedBefore;
    AmbrelEmptyState? _emptyState;

    public AmbrelEmptyState EmptyState => _emptyState ??= new(_emptyStateType == EmptyStateType.FinishSelfImmediately, _emptyStateName);

    public IActorState State
    {
        get
        {
            if (!_wasMonoStateRetrievedBefore) SetMonoState();
            return (_stateType == StateType.AssetState ? (IActorState?)_assetState.OrNull() : _monoState.OrNull()) ?? EmptyState;
        }
    }

    public void InitializeIfNeedsInitialize(ISOPool? soPool) => State.TryInitializeIfInitializedSubState(soPool);

    void ILoaded.WhenLoaded()
    {
        // Infers the type only when an asset is the sole reference; if both are named, the
        // authored type decides.
        if (_monoState is null && _assetState is not null) _stateType = StateType.AssetState;
    }

    public void SetMonoState()
    {
        _wasMonoStateRetrievedBefore = true;
        // The transform search replaces the authored component even with null, which leads to the
        // placeholder, while a failed key search keeps the authored component.
        if (_monoStateFindMethod == MonoStateFindMethod.Transform) _monoState = _transform?.GetComponent<MonoStateComponent>();
        else if (_monoStateFindMethod == MonoStateFindMethod.Key) _monoState = StateLookup.ByKey(_transform, _stateKey) ?? _monoState;
    }
}

/// <summary>An optional reference to a state component.</summary>
public sealed class OptionalMonoStateField
{
    [Authored] bool _isEmptyState;
    [Authored] bool _isImmediate;
    [Authored("state"), Brief] public MonoStateComponent? MonoState;
    AmbrelEmptyState? _emptyState;

    public bool IsEmptyState => _isEmptyState;
    public bool IsImmediate => _isImmediate;
    public AmbrelEmptyState EmptyState => _emptyState ??= new(_isImmediate, "EMPTY");
    /// <summary>
    /// Null when the field is not marked as empty and no component is named, so callers must check
    /// for it.
    /// </summary>
    public IActorState? State => _isEmptyState ? EmptyState : MonoState;
}
