namespace Norvane;

/// <summary>A detected collider, with the data at the time of detection.</summary>
public record struct DetectionArgs(SceneObject OtherSceneObject, Vector3 DetectionPoint, Collider3D OtherCollider,
    IColliderOwnerPointer? ColliderOwnerPointer, IActor? OtherMain, bool HasMain)
{
    public readonly bool HasCollider => OtherCollider is not null;
    public readonly bool HasColliderOwnerPointer => ColliderOwnerPointer is not null;

    /// <summary>The object that stands for all colliders of one owner.</summary>
    public readonly SceneObject Master => ColliderOwnerPointer?.OwnerSceneObject ?? OtherSceneObject;

    public static DetectionArgs Of(Collider3D collider)
    {
        var pointer = collider.sceneObject.RecallComponent<IColliderOwnerPointer>();
        return new(collider.sceneObject, collider.transform.Position, collider, pointer, pointer?.Owner,
            pointer is { OwnerIsMainBehaviour: true });
    }
}

/// <summary>All currently detected colliders of one owner.</summary>
public class MultipleDetection(Collider3D collider, DetectionArgs args)
{
    public Dictionary<Collider3D, DetectionArgs> DetectionArgMap { get; } = new() { [collider] = args };
}

/// <summary>
/// Base class for detecting colliders that enter and leave an area. Derived classes find the current colliders. Either every object is
/// reported separately, or the colliders of one owner are grouped. Then the owner enters with the first collider and leaves with the last.
/// </summary>
public abstract class DetectionComponent : Component
{
    [Authored] bool _beginOnStart;
    [Authored] bool _useMultiple;
    // If both are true, only colliders that belong to an actor are detected.
    [Authored] bool _detectMain;
    [Authored] bool _detectOnlyMain;
    /// <summary>Seconds between two checks; 0 for every frame.</summary>
    [Authored] float _waitPerUpdate;
    [Authored] bool _resetSetOnStop = true;
    [Authored] bool _resetByExitingEachItem = true;
    [Authored] bool _debugLogEnterExit;
    public HashSet<SceneObject> IgnoredSceneObjects = [];

    readonly Dictionary<SceneObject, DetectionArgs> _potentialDetectedDictionary = [];
    readonly Dictionary<SceneObject, DetectionArgs> _confirmedSingularDetected = [];
    readonly Dictionary<SceneObject, MultipleDetection> _confirmedMultipleDetected = [];
    float _lastUpdateTime;

    public event Action<DetectionArgs>? onSingleEnter;
    public event Action<DetectionArgs>? onSingleExit;
    public event Action<DetectionArgs>? onMasterEnter;
    public event Action<DetectionArgs>? onMasterExit;

    public bool IsRunning { get; private set; }
    public IReadOnlyDictionary<SceneObject, DetectionArgs> ConfirmedSingularDetected => _confirmedSingularDetected;
    protected IReadOnlyCollection<DetectionArgs> PotentialDetected => _potentialDetectedDictionary.Values;

    /// <summary>Report the current colliders here, with <see cref="TryLocalEnter"/> and <see cref="TryLocalExit"/>.</summary>
    protected virtual void OnRequirePotentialDetected() { }
    protected virtual void OnBegin() { }
    protected virtual void OnStop() { }

    protected override void WhenStarted()
    {
        if (_beginOnStart) BeginIfNot();
    }

    protected override void WhenDestroyed() => StopIfNot();

    public void BeginIfNot()
    {
        if (IsRunning) return;
        _lastUpdateTime = Clock.Now;
        OnBegin();
        StaticUpdater.onUpdate += Look;
        IsRunning = true;
    }

    public void StopIfNot()
    {
        if (!IsRunning) return;
        StaticUpdater.onUpdate -= Look;
        IsRunning = false;
        OnStop();
        if (!_resetSetOnStop) return;
        var seen = _potentialDetectedDictionary.Keys.ToArray();
        _potentialDetectedDictionary.Clear();
        if (_resetByExitingEachItem)
            foreach (var sceneObject in seen) Leave(sceneObject);
        _confirmedSingularDetected.Clear();
        _confirmedMultipleDetected.Clear();
    }

    /// <summary>
    /// Reports the colliders that have entered or left, given all current ones. Afterwards, the set only contains the new ones.
    /// </summary>
    protected void Compare(HashSet<Collider3D> seen)
    {
        var gone = HListPool<DetectionArgs>.Get();
        foreach (var known in PotentialDetected)
            if (!seen.Remove(known.OtherCollider)) gone.Add(known);
        foreach (var args in gone) TryLocalExit(args);
        HListPool<DetectionArgs>.Return(gone);
        if (!IsRunning) return;
        foreach (var collider in seen) TryLocalEnter(DetectionArgs.Of(collider));
    }

    protected void TryLocalEnter(DetectionArgs args) => _potentialDetectedDictionary.TryAdd(args.OtherSceneObject, args);

    protected void TryLocalExit(DetectionArgs args)
    {
        if (_potentialDetectedDictionary.Remove(args.OtherSceneObject)) Leave(args.OtherSceneObject);
    }

    void Look()
    {
        if (_waitPerUpdate > 0 && Clock.Now - _lastUpdateTime < _waitPerUpdate) return;
        _lastUpdateTime = Clock.Now;
        OnRequirePotentialDetected();

        // Listeners may stop the detection.
        var seen = HListPool<DetectionArgs>.Get();
        seen.AddRange(_potentialDetectedDictionary.Values);
        foreach (var args in seen)
        {
            if (!IsRunning) break;
            if (IgnoredSceneObjects.Contains(args.OtherSceneObject)) Leave(args.OtherSceneObject);
            else if (_useMultiple) EnterMultiple(args);
            else if (_confirmedSingularDetected.TryAdd(args.OtherSceneObject, args)) Tell(args, isEnter: true, isMaster: true);
        }
        HListPool<DetectionArgs>.Return(seen);
    }

    void EnterMultiple(DetectionArgs args)
    {
        if (_detectMain && _detectOnlyMain && !args.HasMain) return;
        var isNew = !_confirmedMultipleDetected.TryGetValue(args.Master, out var master);
        if (isNew) _confirmedMultipleDetected[args.Master] = new(args.OtherCollider, args);
        else if (!master!.DetectionArgMap.TryAdd(args.OtherCollider, args)) return;
        Tell(args, isEnter: true, isMaster: isNew);
    }

    /// <summary>Reports that all detected colliders of an object have left.</summary>
    void Leave(SceneObject sceneObject)
    {
        if (_confirmedSingularDetected.Remove(sceneObject, out var single)) Tell(single, isEnter: false, isMaster: true);
        // The owner may have changed in the meantime, so search for the old one.
        while (FindMaster(sceneObject) is { Key: { } key, Value: { } master })
        {
            var args = master.DetectionArgMap.Values.First(one => one.OtherSceneObject == sceneObject);
            master.DetectionArgMap.Remove(args.OtherCollider);
            var isLast = master.DetectionArgMap.Count == 0;
            if (isLast) _confirmedMultipleDetected.Remove(key);
            Tell(args, isEnter: false, isMaster: isLast);
        }
    }

    KeyValuePair<SceneObject, MultipleDetection> FindMaster(SceneObject sceneObject)
    {
        foreach (var entry in _confirmedMultipleDetected)
            foreach (var args in entry.Value.DetectionArgMap.Values)
                if (args.OtherSceneObject == sceneObject) return entry;
        return default;
    }

    void Tell(DetectionArgs args, bool isEnter, bool isMaster)
    {
        Raise(isEnter ? onSingleEnter : onSingleExit, args, isEnter ? "ON SINGLE ENTER" : "ON SINGLE EXIT");
        if (isMaster) Raise(isEnter ? onMasterEnter : onMasterExit, args, isEnter ? "ON MASTER ENTER" : "ON MASTER EXIT");
    }

    void Raise(Action<DetectionArgs>? listeners, DetectionArgs args, string moment)
    {
        if (_debugLogEnterExit) Log.Info($"{moment} DETECTION - {name} - {GetType().Name} - {args.OtherSceneObject}", this);
        listeners?.Invoke(args);
    }
}

/// <summary>Detects colliders within a sphere.</summary>
[Toolkit]
public class OverlapSphereDetection : DetectionComponent
{
    [Authored] LayerMask _layer;
    [Authored] float _radius = 1;
    /// <summary>The maximum number of colliders. Further ones are ignored.</summary>
    [Authored] int _bufferSize = 500;
    readonly HashSet<Collider3D> _currentDetectedSet = [];
    Collider3D[] _overlapColliders = [];

    protected override void OnBegin()
    {
        base.OnBegin();
        _overlapColliders = new Collider3D[_bufferSize];
    }

    protected override void OnRequirePotentialDetected()
    {
        var count = Physics3D.OverlapSphere(transform.Position, _radius, new QueryFilter(_layer, WithTriggers: true), _overlapColliders);
        _currentDetectedSet.Clear();
        for (var i = 0; i < count; i++) _currentDetectedSet.Add(_overlapColliders[i]);
        Array.Clear(_overlapColliders, 0, count);

        Compare(_currentDetectedSet);
    }
}
