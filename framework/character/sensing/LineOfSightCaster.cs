namespace Norvane;

/// <summary>Finds the colliders in a horizontal fan in front of its object, and shows the visible area as a mesh.</summary>
public class LineOfSightCaster : Component
{
    [Authored] float _viewRadius = 5;
    /// <summary>The width of the fan in degrees.</summary>
    [Authored] float _viewAngle = 120;
    [Authored] LayerMask _layerMask;
    /// <summary>Rays per degree.</summary>
    [Authored] float _meshResolution = 0.5f;
    [Authored] bool _updateEveryFrame = true;
    /// <summary>The seconds between two updates, unless every frame is one.</summary>
    [Authored] float _updateInterval = 0.1f;
    [Authored] bool _debugLogHit;
    Vector3[] _raycastDirections = [];
    CastHit3D[] _raycastHits = [];
    Mesh? _mesh;
    bool _viewAngleChanged;

    public float ViewRadius { get => _viewRadius; set => _viewRadius = value; }
    public float ViewAngle => _viewAngle;
    public bool IsHitting { get; private set; }
    /// <summary>Each collider once. The list is reused, so copy it to keep it.</summary>
    public List<Collider3D> HittingColliders { get; } = [];
    /// <summary>Called after each update that has hit something.</summary>
    public Action<List<Collider3D>>? OnRaycastHitColliders { get; set; }

    protected override void WhenStarted()
    {
        _mesh = new() { name = "LineOfSight-" + name };
        if (GetComponent<MeshRenderer>() is { } shown) shown.Mesh = _mesh;
        SetViewAngle(_viewAngle);
        StartRoutine(Look());
    }

    // A disabled component loses its routine.
    protected override void WhenEnabled()
    {
        if (_mesh is not null) StartRoutine(Look());
    }

    protected override void WhenDestroyed()
    {
        if (_mesh is not null) Objects.Destroy(_mesh);
    }

    public void SetViewAngle(float viewAngle)
    {
        _viewAngle = viewAngle;
        var stepCount = Math.Max(0, (int)MathF.Round(_meshResolution * viewAngle));
        _raycastDirections = new Vector3[stepCount];
        _raycastHits = new CastHit3D[stepCount];
        // The results of the last rays belong to the old fan.
        _viewAngleChanged = true;
        if (_mesh is null) return;
        _mesh.Clear();
        _mesh.Vertices.AddRange(new Vector3[stepCount + 1]);
        for (var i = 2; i <= stepCount; i++) _mesh.Triangles.AddRange([i, 0, i - 1]);
    }

    /// <summary>Returns a horizontal direction. 0 degrees is forward, in the world or relative to the object.</summary>
    public Vector3 DirFromAngle(float angleInDegrees, bool angleIsGlobal)
    {
        if (!angleIsGlobal) angleInDegrees += transform.EulerAngles.Y;
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(angleInDegrees));
        return new(sin, 0, cos);
    }

    IEnumerator Look()
    {
        var interval = _updateEveryFrame ? null : Wait.Seconds(_updateInterval);
        while (true)
        {
            Cast();
            yield return interval ?? Wait.EndOfFrame;
            Process();
            if (interval is null) yield return null;
        }
    }

    void Cast()
    {
        _viewAngleChanged = false;
        var step = _viewAngle / _raycastDirections.Length;
        var first = transform.EulerAngles.Y - _viewAngle / 2;
        for (var i = 0; i < _raycastDirections.Length; i++) _raycastDirections[i] = DirFromAngle(first + step * i, angleIsGlobal: true);
        Physics3D.Raycast(transform.Position, _raycastDirections, _viewRadius, new(_layerMask.Bits, WithTriggers: true), _raycastHits);
    }

    void Process()
    {
        if (_viewAngleChanged) return;
        HittingColliders.Clear();
        var hasMeshChanged = false;
        for (var i = 0; i < _raycastHits.Length; i++)
        {
            var hit = _raycastHits[i];
            if (hit.IsHit && !HittingColliders.Contains(hit.Collider)) HittingColliders.Add(hit.Collider);
            if (hit.IsHit && _debugLogHit) Log.Info($"Hits to : {hit.Collider} point : {hit.Point}", this);
            var end = transform.InverseTransformPoint(hit.IsHit ? hit.Point : transform.Position + _raycastDirections[i] * _viewRadius);
            if (Vector3.DistanceSquared(_mesh!.Vertices[i + 1], end) < 1e-10f) continue;
            _mesh.Vertices[i + 1] = end;
            hasMeshChanged = true;
        }
        IsHitting = HittingColliders.Count > 0;
        if (IsHitting) OnRaycastHitColliders?.Invoke(HittingColliders);
        if (hasMeshChanged) _mesh!.MarkChanged();
    }
}
