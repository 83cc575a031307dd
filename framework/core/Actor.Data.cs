/*
 * Installs an actor's data sets and routes lookups to the registries that hold them.
 * PrepareDataIfNot, which InitializeIfNot calls, runs InstallData and then raises onDataReady, the
 * signal on which waiting ActorBehaviour components bind. Reads go through Source, which sends a
 * blueprint's lookups to its pooled default instance, while writes are keyed by the actor itself.
 * UserContext links the actor to its user, and its setter refuses links that would close a loop
 * back to this actor.
 */
namespace Norvane;

/// <summary>The actor's data sets and events, and its chain of users, which getter and event addresses follow.</summary>
public abstract partial class Actor
{
    /// <summary>
    /// The UserContext setter writes both fields together: _userActor is the same object as
    /// _parentContext, or null when that context is not an actor.
    /// </summary>
    IDataSetContext? _parentContext;
    IActor? _userActor;

    public event Action<IDataSetContext, IDataSetContext?, IDataSetContext?>? onUserContextChanged;
    /// <summary>Accepts listeners, but is never raised. Use <see cref="onUserContextChanged"/>.</summary>
    public event Action<IActor>? onUserChanged { add { } remove { } }
    public event Action<IDataSetContext>? onBeforePrepareData;
    public event Action<IDataSetContext>? onAllowAdditionalDataOnInitialize;
    public event Action<IDataSetContext>? onDataReady;
    public event Action<IDataSetContext>? onRequestSaveData;
    public event Action<IDataSetContext>? requestRemoveData;
    public event Action<IEventContext>? requestRemoveEvents;

    public bool IsDataPrepared => _isDataPrepared;
    public bool IsInstance => !sceneObject.IsBlueprint;
    public bool IsDefaultBlueprintInstance => _poolMember.IsAlive() && _poolMember.IsDefaultBlueprintInstance;
    public EngineObject? DataSetManifestObject => _dataSetManifestGO;
    /// <summary>
    /// Defaults to ActorID in both directions, so setting it here changes the ID held by the
    /// actor's ID definer.
    /// </summary>
    public virtual string PersistenceID { get => ActorID; set => ActorID = value; }

    public virtual string CategoryID
    {
        get => _hasCustomCategoryID ? _customCategoryID : _categoryID;
        set
        {
            if (_hasCustomCategoryID) _customCategoryID = value;
            else _categoryID = value;
        }
    }

    public IActor? UserActor { get => _userActor; set => UserContext = value; }

    public IActor FinalUser => HMainExtension.GetFinalUser(this) as IActor ?? this;

    public IDataSetContext? UserContext
    {
        get => _parentContext;
        set
        {
            // A loop would make walks along UserContext endless. If B's user is already A,
            // assigning B as A's user walks from B to A, meets this actor and is refused, which
            // leaves the old user in place.
            if (value is not null && LeadsHere(value))
            {
                Log.Error("You cannot assign actor's self as user " + name, this);
                return;
            }
            var old = _parentContext;
            _parentContext = value;
            _userActor = value as IActor;
            // Null points movement back at the actor's own transform, and a context that is not an
            // actor leaves it unchanged. This precedes the event, so listeners see the new
            // transform.
            if (_useUsersLookAndMoveTransform)
            {
                if (value is null) MovementTransform = transform;
                else if (_userActor is not null) MovementTransform = _userActor.MovementTransform;
            }
            if (!ReferenceEquals(old, value)) onUserContextChanged?.Invoke(this, old, value);
        }
    }

    public virtual void PrepareDataIfNot()
    {
        if (_isDataPrepared) return;
        InstallData();
        // Set before onDataReady is raised, so a listener that checks IsDataPrepared reads true.
        _isDataPrepared = true;
        // An object that is never active gets no destroyed callback, but its data must still go with it.
        if (IsInstance && !sceneObject.IsActive) DestroyToken.Register(RemoveDataAndEvents);
        onDataReady?.Invoke(this);
    }

    /// <summary>Prepares the data sets of a blueprint, so that they can be read without cloning it.</summary>
    public virtual void PrepareBlueprintData()
    {
        // The preparing flag stops re-entry when something called from InstallData asks for this
        // blueprint's data again. Unlike PrepareDataIfNot, this path does not raise onDataReady.
        if (_isDataPrepared || _isBlueprintPrepared || _isBlueprintPreparing) return;
        Log.Info("Creating blueprint data", this);
        _isBlueprintPreparing = true;
        InstallData();
        _isBlueprintPrepared = true;
        _isBlueprintPreparing = false;
    }

    public void SaveContextData() => onRequestSaveData?.Invoke(this);

    /// <summary>
    /// The order matters to listeners: onBeforePrepareData and the subclass hook run before the
    /// manifests install, and onAllowAdditionalDataOnInitialize runs when the manifests' data is
    /// already there.
    /// </summary>
    void InstallData()
    {
        onBeforePrepareData?.Invoke(this);
        OnBeforePrepareDataSets();
        foreach (var manifest in (_dataSetManifestGO.OrNull() ?? sceneObject).GetComponents<MBDataSetManifest>())
            manifest.InstallManifestData(this);
        onAllowAdditionalDataOnInitialize?.Invoke(this);
    }

    void RemoveDataAndEvents()
    {
        // WhenDestroyed sets the same flag and raises both requests itself, so if it has already
        // run, nothing is left to do here.
        if (_isBeingDestroyed) return;
        _isBeingDestroyed = true;
        requestRemoveData.InvokeSafe(this);
        requestRemoveEvents.InvokeSafe(this);
    }

    bool LeadsHere(IDataSetContext? context)
    {
        // Starts with the context itself, so assigning the actor as its own user is caught too.
        for (; context is not null; context = context.UserContext)
            if (ReferenceEquals(context, this)) return true;
        return false;
    }

    /// <summary>
    /// The context that lookups go to: this actor or, for a blueprint, its default instance in the pool (null without one).
    /// </summary>
    IDataSetContext? Source => IsInstance ? this : DataSetRegistry<IGOPool>.GetGlobalData().GetDefaultInstanceActor(sceneObject);

    /// <summary>
    /// Returns null, despite the non-null return type, for a blueprint without a default instance.
    /// Use TryGetDataSet where that can happen.
    /// </summary>
    public T GetDataSet<T>() where T : class => Source is { } source ? DataSetRegistry<T>.GetData(source) : null!;
    public T GetDataSet<T>(string dataID) where T : class => Source is { } source ? DataSetRegistry<T>.GetData(source, dataID) : null!;
    public T GetDataSet<T>(int dataIndex) where T : class => Source is { } source ? DataSetArrayRegistry<T>.Get(source, dataIndex) : null!;

    public T? TryGetDataSet<T>() where T : class => TryGetDataSet<T>(out var data) ? data : null;
    public T? TryGetDataSet<T>(string dataID) where T : class => TryGetDataSet<T>(dataID, out var data) ? data : null;

    public bool TryGetDataSet<T>([NotNullWhen(true)] out T? data) where T : class
    {
        // Needed because the && below skips the registry call, and with it the assignment of data,
        // when Source is null.
        data = null;
        return Source is { } source && DataSetRegistry<T>.TryGetData(source, out data);
    }

    public bool TryGetDataSet<T>(string dataID, [NotNullWhen(true)] out T? data) where T : class
    {
        data = null;
        return Source is { } source && DataSetRegistry<T>.TryGetData(source, dataID, out data);
    }

    public bool TryGetDataSet<T>(int dataIndex, [NotNullWhen(true)] out T? data) where T : class
    {
        data = null;
        if (Source is not { } source) return false;
        // Tells an actor with no array of this type, which is logged as an error, from a failed
        // lookup by index, which is left to the registry's result.
        if (DataSetArrayRegistry<T>.ContainsData(source)) return DataSetArrayRegistry<T>.TryGet(source, dataIndex, out data);
        Log.Error(typeof(T).FullName + " not contained in " + name, sceneObject);
        return false;
    }

    /// <summary>
    /// Writes bypass Source: on a blueprint they are keyed by the blueprint itself, whereas
    /// GetDataSet reads from the default instance.
    /// </summary>
    public void SetDataSet<T>(T? dataSet) where T : class => DataSetRegistry<T>.SetData(this, dataSet);
    public void SetDataSet<T>(T? dataSet, string key) where T : class => DataSetRegistry<T>.SetData(this, dataSet, key);
    public void ShareDataSet<T>(T dataSet) where T : class => DataSetRegistry<T>.ShareData(this, dataSet);
    public void ShareDataSet<T>(T dataSet, string key) where T : class => DataSetRegistry<T>.ShareData(this, dataSet, key);
    public void UnShareDataSet<T>(T dataSet) where T : class => DataSetRegistry<T>.UnShareData(this, dataSet);
    public void UnShareDataSet<T>(T dataSet, string key) where T : class => DataSetRegistry<T>.UnShareData(this, dataSet, key);

    // Services are data sets installed under their interface.
    public T GetService<T>() where T : class => GetDataSet<T>();
    public bool TryGetService<T>([NotNullWhen(true)] out T? service) where T : class => TryGetDataSet(out service);

    public void ExecuteDataSetAction<T>(Action<T>? action) where T : class => Act(GetDataSet<T>(), action);
    public void ExecuteDataSetAction<T>(int index, Action<T>? action) where T : class => Act(GetDataSet<T>(index), action);
    public void ExecuteDataSetAction<T>(string dataID, Action<T>? action) where T : class => Act(GetDataSet<T>(dataID), action);

    /// <summary>
    /// A null action is skipped, but the lookup has been made by then. The data is passed on
    /// unchecked, so an action can receive null.
    /// </summary>
    static void Act<T>(T data, Action<T>? action) => action?.Invoke(data);
}
