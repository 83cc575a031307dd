namespace Blastrix;

/// <summary>Draws a shadow on the floor below its target. The shadow fades with the target's height.</summary>
public class InterLayerDropShadow : Component
{
    [Authored] float _fadeOutDistance = 10;
    /// <summary>The alpha by height, as a share of the distance.</summary>
    [Authored] AnimationCurve _fadeOutCurve = AnimationCurve.Linear(0, 1, 1, 0);
    [Authored] Transform _targetTransform;
    [Authored] Vector3 _offset;
    SpriteRenderer _spriteRenderer = null!;
    ListDataSet<InterLayerDropShadowArea> _areas = null!;

    public Transform TargetedTransform { get => _targetTransform; set => _targetTransform = value; }

    protected override void WhenCreated() => _spriteRenderer = GetComponent<SpriteRenderer>()!;
    protected override void WhenEnabled() => _areas = InterLayerDropShadowArea.All;

    protected override void WhenLateTicked()
    {
        var target = _targetTransform.Position;
        var area = AreaAt(target.XY());
        var height = area is null ? float.PositiveInfinity : MathF.Abs(target.Y - area.FloorTransform.Position.Y);
        _spriteRenderer.enabled = height < _fadeOutDistance;
        if (!_spriteRenderer.enabled) return;

        var ground = area is { UseColliderToDropShadow: true, ShadowDropCollider: { } edge }
            ? edge.ClosestPoint(target.XY()).XYZ()
            : area!.FloorTransform.Position;
        (transform.Position, transform.Rotation) = (ground with { X = target.X } + _offset, Quaternion.Identity);
        _spriteRenderer.Color = _spriteRenderer.Color.WithAlpha(_fadeOutCurve.Evaluate(height / _fadeOutDistance));
    }

    InterLayerDropShadowArea? AreaAt(Vector2 point)
    {
        foreach (var area in _areas.List)
            if (area.Area.Contains(point)) return area;
        return null;
    }
}

/// <summary>A rectangular area with a floor on which objects cast a shadow.</summary>
public class InterLayerDropShadowArea : Component
{
    [Authored] Transform _floorTransform;
    [Authored] Vector2 _areaSize;
    [Authored] bool _useColliderToDropShadow;
    /// <summary>The shape of an uneven floor.</summary>
    [Authored] EdgeCollider? _shadowDropCollider;

    /// <summary>The enabled areas. If they overlap, the first one is used.</summary>
    public static ListDataSet<InterLayerDropShadowArea> All => GlobalDataSets.GetOrAddDataset<ListDataSet<InterLayerDropShadowArea>>();

    public Transform FloorTransform => _floorTransform;
    public bool UseColliderToDropShadow => _useColliderToDropShadow;
    public EdgeCollider? ShadowDropCollider => _shadowDropCollider;
    public Rect Area { get; set; }

    protected override void WhenEnabled()
    {
        Area = Rect.FromCenter(transform.Position.XY(), _areaSize);
        All.Add(this);
    }

    protected override void WhenDisabled() => GlobalDataSets.TryGetDataSet<ListDataSet<InterLayerDropShadowArea>>()?.Remove(this);
}
