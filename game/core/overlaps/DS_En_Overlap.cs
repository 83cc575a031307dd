namespace Blastrix;

/// <summary>
/// Knows who stands inside a shape around an actor without any trigger: each query compares what is there now with what was
/// there before, and tells first who left, then who came.
/// </summary>
public class DS_En_Overlap : DataSet
{
    public LayerMask OverlapLayer;
    /// <summary>The shape's middle and half its size, as seen from the transform.</summary>
    public Bounds OverlapBounds;
    /// <summary>How many colliders a query can find; it overlooks the others.</summary>
    public int ColliderCacheSize = 50;
    /// <summary>Without the filter every actor counts.</summary>
    public bool HasFilter;
    public InteractionFilter Filter = new();
    [Authored] bool _useCustomOverlapTransform;
    /// <summary>Where the shape is; the actor's own place unless content names another.</summary>
    public Transform? OverlapTransform;
    /// <summary>Makes the shape larger by this length, spread over the axes as the scale is.</summary>
    public float SizeOffset;
    // The first of these that is set is the shape.
    public bool OverlapBox, OverlapSphere, OverlapCapsule;
    readonly HashSet<IActor> _tempList = [];

    public Collider3D[]? NonAllocCache { get; set; }
    public List<IActor> InteractingActors { get; } = [];

    public event Action<IActor>? OnActorEnter;
    public event Action<IActor>? OnActorExit;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (!_useCustomOverlapTransform && Actor is { } actor) OverlapTransform = actor.MovementTransform;
        NonAllocCache ??= new Collider3D[ColliderCacheSize];
    }

    public void Overlap() => Overlap(OverlapTransform!);
    public void Overlap(Transform place) => Overlap(place.Position, place.Rotation, place.WorldScale);

    public void Overlap(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        var count = Find(position, rotation, scale);
        for (var i = 0; i < count; i++)
            if (ActorOf(NonAllocCache![i]) is { } actor) _tempList.Add(actor);
        Array.Clear(NonAllocCache!, 0, count);

        for (var i = 0; i < InteractingActors.Count;)
        {
            var actor = InteractingActors[i];
            if (_tempList.Remove(actor))
            {
                i++;
                continue;
            }
            InteractingActors.RemoveAt(i);
            OnActorExit?.Invoke(actor);
        }
        foreach (var actor in _tempList)
        {
            InteractingActors.Add(actor);
            OnActorEnter?.Invoke(actor);
        }
        _tempList.Clear();
    }

    /// <summary>Lets everyone leave, the last who came first.</summary>
    public void Clear()
    {
        while (InteractingActors.Count > 0)
        {
            var actor = InteractingActors[^1];
            InteractingActors.RemoveAt(InteractingActors.Count - 1);
            OnActorExit?.Invoke(actor);
        }
    }

    int Find(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        var half = scale * OverlapBounds.Extents + HVectorMath.Normalize(scale, out _) * SizeOffset;
        var center = position + Vector3.Transform(OverlapBounds.Center, rotation);
        var filter = new QueryFilter(OverlapLayer, WithTriggers: true);
        if (OverlapBox) return Physics3D.OverlapBox(center, half, rotation, filter, NonAllocCache!);
        if (OverlapSphere) return Physics3D.OverlapSphere(center, half.X, filter, NonAllocCache!);
        if (!OverlapCapsule) return 0;
        var toEnd = Vector3.Transform(Vector3.UnitY, rotation) * (half.Y - half.X);
        return Physics3D.OverlapCapsule(center - toEnd, center + toEnd, half.X, filter, NonAllocCache!);
    }

    IActor? ActorOf(Collider3D collider)
    {
        var touched = collider.TouchedObject();
        if (!HasFilter) return InteractionExtension.GetActorFrom(touched);
        return Filter.ApplyFilter(touched, out var actor) ? actor : null;
    }
}

public class MNF_En_Overlap : MBDataSetManifest
{
    [Authored] DSInstaller<DS_En_Overlap> _overlap = new();

    public override void OnInstallManifestData(IActor? actor) => _overlap.InstallField(actor);
}

/// <summary>Asks again and again who is inside, and lets everyone leave when it ends.</summary>
public class State_En_OverlapControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_En_Overlap> _overlap = new();
    [Authored] bool _useDatasetTransform;
    [Authored] bool _customTransform;
    [Authored] Transform? _overlapTransform;
    /// <summary>Counts frames instead of physics steps.</summary>
    [Authored] bool _overlapInUpdate;
    /// <summary>Frames or steps from one query to the next, at least one.</summary>
    [Authored] int _skippedFrameCount = 3;
    Routine? _routine;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!_customTransform || !_overlapTransform.IsAlive()) _overlapTransform = Actor.MovementTransform;
        _routine = StartRoutine(Watch(_overlapInUpdate ? Wait.Frame : Wait.Step));
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_routine);
        _overlap.Required.Clear();
    }

    IEnumerator Watch(Wait wait)
    {
        while (true)
        {
            if (_useDatasetTransform) _overlap.Required.Overlap();
            else _overlap.Required.Overlap(_overlapTransform!);
            for (var i = 0; i < Math.Max(1, _skippedFrameCount); i++) yield return wait;
        }
    }
}
