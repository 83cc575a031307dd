namespace Norvane;

/// <summary>An actor with tags that can change at run time, and global groups that it joins when created.</summary>
public abstract class TaggedActor : Actor, ITagOwner
{
    [Authored("tags")] List<GenericKey> _tagList = [];
    [Authored("groups")] List<GenericKey> _globalGroupTags = [];
    HashSet<string> _tags = null!;

    public event Action<ITagOwner, string>? onTagAdded;
    public event Action<ITagOwner, string>? onTagRemoved;
    public event Action<ITagOwner, string>? onTagsChanged;

    /// <summary>Available once the actor's data has been prepared.</summary>
    public override HashSet<string> Tags => _tags;

    /// <summary>Always false until the actor is initialized.</summary>
    public virtual bool ContainsTag(string tag) => IsInitialized && _tags.Contains(tag);

    public virtual void AddTag(string tag)
    {
        _tags.Add(tag);
        onTagAdded?.Invoke(this, tag);
        onTagsChanged?.Invoke(this, tag);
    }

    public virtual void RemoveTag(string tag)
    {
        _tags.Remove(tag);
        onTagRemoved?.Invoke(this, tag);
        onTagsChanged?.Invoke(this, tag);
    }

    public virtual void ModifyFlagTag(string t, bool flagValue)
    {
        if (flagValue == ContainsTag(t)) return;
        if (flagValue) AddTag(t);
        else RemoveTag(t);
    }

    protected override HashSet<string> OnCreateTagSet() => [.. _tagList.Select(key => key.ID)];

    protected override void OnBeforePrepareDataSets()
    {
        base.OnBeforePrepareDataSets();
        _tags = OnCreateTagSet();
    }

    protected override void TryAddToExistingGroup()
    {
        base.TryAddToExistingGroup();
        foreach (var key in _globalGroupTags) ActorUtility.GetOrCreateActorGroupList(key.ID).Add(this);
    }

    protected override void TryRemoveFromExistingGroup()
    {
        base.TryRemoveFromExistingGroup();
        foreach (var key in _globalGroupTags) ActorUtility.RemoveFromGroup(key.ID, this);
    }

    protected override void OnBeingDestroyed()
    {
        base.OnBeingDestroyed();
        if (!IsApplicationQuit) StopIfNot();
    }

    /// <summary>Begins the actor after that many frames (immediately for 0), unless it is deactivated first.</summary>
    protected Routine? BeginAfter(int frames)
    {
        if (frames > 0) return StartRoutine(BeginDelayed(frames));
        InitializeIfNot();
        BeginIfNot();
        return null;
    }

    IEnumerator BeginDelayed(int frames)
    {
        for (var i = 0; i < frames; i++) yield return null;
        InitializeIfNot();
        BeginIfNot();
    }
}

/// <summary>The standard actor: it runs one state to initialize, and another from begin to stop.</summary>
public class CoreActor : TaggedActor
{
    [Authored] bool _beginOnStart;
    [Authored] bool _beginOnEnabled;
    [Authored] int _onEnableBeginDelayedFrame = 2;
    [Authored] bool _stopOnDisabled;
    [Authored] MonoStateComponent? _initialize;
    [Authored] MonoStateComponent? _running;

#pragma warning disable CS0067
    // Only so that it can be subscribed to like any other actor: the ticks of its states come from the updater.
    public event Action? onUpdate, onFixedUpdate, onLateUpdate;
#pragma warning restore CS0067

    protected override void WhenEnabled()
    {
        if (_beginOnEnabled) BeginAfter(_onEnableBeginDelayedFrame);
    }

    protected override void WhenStarted()
    {
        if (_beginOnStart && !_beginOnEnabled) BeginAfter(1);
    }

    protected override void WhenDisabled()
    {
        if (_stopOnDisabled) StopIfNot();
    }

    protected override void OnInitialize()
    {
        base.OnInitialize();
        if (!_initialize.IsAlive()) return;
        _initialize.TryInitializeIfInitializedSubState(SOPool);
        _initialize.CheckoutInstant(this);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        if (!_running.IsAlive()) return;
        _running.TryInitializeIfInitializedSubState(SOPool);
        _running.CheckoutEnter(this);
    }

    protected override void OnStop()
    {
        base.OnStop();
        if (_running.IsAlive()) _running.CheckoutExit();
    }
}

/// <summary>An actor without states, initialized as soon as it is created.</summary>
public class StatelessActor : TaggedActor
{
    [Authored] bool _initializeOnAwake = true;
    [Authored] bool _beginOnEnabled = true;
    [Authored] int _beginFrameDelay = 2;
    Routine? _delayedStartRoutine;

    // These forward the global ticks, whether or not the actor is running.
    public event Action onUpdate { add => StaticUpdater.onUpdate += value; remove => StaticUpdater.onUpdate -= value; }
    public event Action onFixedUpdate { add => StaticUpdater.onFixedUpdate += value; remove => StaticUpdater.onFixedUpdate -= value; }
    public event Action onLateUpdate { add => StaticUpdater.onLateUpdate += value; remove => StaticUpdater.onLateUpdate -= value; }

    protected override void OnAwake()
    {
        base.OnAwake();
        if (_initializeOnAwake) InitializeIfNot();
    }

    protected override void WhenEnabled()
    {
        if (_beginOnEnabled) _delayedStartRoutine = BeginAfter(_beginFrameDelay);
    }

    protected override void WhenDisabled()
    {
        StopRoutine(_delayedStartRoutine);
        StopIfNot();
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopRoutine(_delayedStartRoutine);
    }
}
