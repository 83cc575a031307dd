namespace Blastrix;

/// <summary>
/// Tracks the actors inside a shape around an actor, without a trigger. Each query compares the actors inside with the last result, and
/// reports first who left, then who entered.
/// </summary>
[Toolkit]
public class DS_En_Overlap : DataSet
{
    public LayerMask OverlapLayer;
    /// <summary>Centre and half size of the shape, relative to the transform.</summary>
    public Bounds OverlapBounds;
    /// <summary>The maximum number of colliders per query. Further ones are ignored.</summary>
    public int ColliderCacheSize = 50;
    /// <summary>If false, every actor counts.</summary>
    public bool HasFilter;
    public InteractionFilter Filter = new();
    [Authored] bool _useCustomOverlapTransform;
    /// <summary>The position of the shape. Defaults to the actor's own transform.</summary>
    public Transform? OverlapTransform;
    /// <summary>Enlarges the shape by this length, in the proportions of the scale.</summary>
    public float SizeOffset;
    // The shape is the first of these that is true.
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

    /// <summary>Reports all actors as left, in reverse order of entry.</summary>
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

[Toolkit]
public class MNF_En_Overlap : MBDataSetManifest
{
    [Authored] DSInstaller<DS_En_Overlap> _overlap = new();

    public override void OnInstallManifestData(IActor? actor) => _overlap.InstallField(actor);
}

/// <summary>Repeats the query while it runs, and reports all actors as left when it ends.</summary>
[Toolkit]
public class State_En_OverlapControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_En_Overlap> _overlap = new();
    [Authored] bool _useDatasetTransform;
    [Authored] bool _customTransform;
    [Authored] Transform? _overlapTransform;
    /// <summary>If true, counts frames instead of physics steps.</summary>
    [Authored] bool _overlapInUpdate;
    /// <summary>Frames or steps between two queries, at least 1.</summary>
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
