namespace Norvane;

/// <summary>
/// Detects what is visible in the horizontal plane, and shows it as a mesh. It casts a fan of rays. If an obstacle starts or ends between
/// two rays, the edge is searched for, so that a few rays are enough for sharp edges.
/// </summary>
[Toolkit]
public class VisualFieldOfView : Component
{
    /// <summary>The result of one ray. Without a hit, the distance is the full length.</summary>
    public readonly record struct ViewCastInfo(bool Hit, Vector3 Point, float Dst, float Angle, CastHit3D RaycastHit);

    /// <summary>The ends of two rays close to an edge; zero if none was found.</summary>
    public readonly record struct EdgeInfo(Vector3 PointA, Vector3 PointB);

    const int MaxHitsOfRay = 500;

    [Authored] bool _beginAtStart = true;
    /// <summary>If true, a ray collects all hits and then uses the nearest.</summary>
    [Authored] bool _useNonAllocatedRaycast;
    [Authored] bool _fullDetectionEnabled = true;
    [Authored] bool _keepHashSetOfObstacles;
    [Authored] float _viewRadius = 10;
    [Authored] float _viewAngle = 60;
    [Authored] LayerMask _obstacleMask;
    /// <summary>Rays per degree.</summary>
    [Authored] float _meshResolution = 0.4f;
    [Authored] int _edgeResolveIterations = 3;
    /// <summary>If the distances of two neighbouring rays differ by more, there is an edge between them.</summary>
    [Authored] float _edgeDstThreshold = 0.1f;
    /// <summary>How far the mesh extends over obstacles.</summary>
    [Authored] float _maskCutawayDst = 0.1f;
    [Authored] MeshRenderer _viewMeshFilter;

    bool _isRunning;
    Mesh _viewMesh = null!;
    List<Vector3> _viewPoints = null!;
    CastHit3D[] _perHitResults = null!;
    HashSet<Collider3D>? _detectedObstacleColliders;

    /// <summary>Raised after each update.</summary>
    public event Action? onDetectionUpdate;

    /// <summary>If false, rays ignore all obstacles.</summary>
    public bool FullDetectionEnabled { get => _fullDetectionEnabled; set => _fullDetectionEnabled = value; }
    public float ViewRadius { get => _viewRadius; set => _viewRadius = value; }
    public float ViewAngle { get => _viewAngle; set => _viewAngle = value; }
    public LayerMask ObstacleMask { get => _obstacleMask; set => _obstacleMask = value; }

    /// <summary>If true, it stores the colliders that its rays have hit.</summary>
    public bool KeepHashSetOfObstacles
    {
        get => _keepHashSetOfObstacles;
        set
        {
            _keepHashSetOfObstacles = value;
            if (_isRunning) PrepareObstacles(value);
        }
    }

    /// <summary>The colliders hit in the last update; null if they are not stored.</summary>
    public HashSet<Collider3D>? DetectedObstacleColliders => _detectedObstacleColliders;

    protected override void WhenStarted()
    {
        if (_beginAtStart) BeginIfNot();
    }

    protected override void WhenDestroyed() => StopIfNot();

    public void BeginIfNot()
    {
        if (_isRunning) return;
        _isRunning = true;
        _perHitResults = HArrayPool<CastHit3D>.Get(MaxHitsOfRay);
        _viewPoints = HListPool<Vector3>.Get();
        _viewMeshFilter.Mesh = _viewMesh = new Mesh { name = "View Mesh" };
        PrepareObstacles(_keepHashSetOfObstacles);
        StaticUpdater.onLateUpdate += DrawFieldOfView;
    }

    public void StopIfNot()
    {
        if (!_isRunning) return;
        _isRunning = false;
        StaticUpdater.onLateUpdate -= DrawFieldOfView;
        HArrayPool<CastHit3D>.Return(_perHitResults);
        HListPool<Vector3>.Return(_viewPoints);
        PrepareObstacles(false);
        if (_viewMeshFilter.IsAlive()) _viewMeshFilter.Mesh = null;
        Objects.Destroy(_viewMesh);
    }

    void PrepareObstacles(bool areKept)
    {
        if (areKept) _detectedObstacleColliders ??= HHashSetPool<Collider3D>.Get();
        else if (_detectedObstacleColliders is not null)
        {
            HHashSetPool<Collider3D>.Return(_detectedObstacleColliders);
            _detectedObstacleColliders = null;
        }
    }

    /// <summary>Returns a horizontal direction. 0 degrees is forward, in the world or relative to the object.</summary>
    public Vector3 DirFromAngle(float angleInDegrees, bool angleIsGlobal)
    {
        if (!angleIsGlobal) angleInDegrees += transform.EulerAngles.Y;
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(angleInDegrees));
        return new(sin, 0, cos);
    }

    void DrawFieldOfView()
    {
        _viewPoints.Clear();
        _detectedObstacleColliders?.Clear();
        CastFan(Math.Max(1, (int)MathF.Round(_viewAngle * _meshResolution)));
        BuildMesh();
        onDetectionUpdate?.Invoke();
    }

    void CastFan(int stepCount)
    {
        var first = transform.EulerAngles.Y - _viewAngle / 2;
        var last = default(ViewCastInfo);
        for (var i = 0; i <= stepCount; i++)
        {
            var cast = Cast(first + _viewAngle / stepCount * i);
            if (i > 0 && (last.Hit != cast.Hit || last.Hit && MathF.Abs(last.Dst - cast.Dst) > _edgeDstThreshold))
            {
                var edge = FindEdge(last, cast);
                AddFound(edge.PointA);
                AddFound(edge.PointB);
            }
            _viewPoints.Add(cast.Point);
            last = cast;
        }
    }

    void AddFound(Vector3 point)
    {
        if (point.LengthSquared() >= 1e-10f) _viewPoints.Add(point);
    }

    EdgeInfo FindEdge(in ViewCastInfo min, in ViewCastInfo max)
    {
        var (low, high) = (min.Angle, max.Angle);
        var edge = default(EdgeInfo);
        for (var i = 0; i < _edgeResolveIterations; i++)
        {
            var middle = Cast((low + high) / 2);
            if (middle.Hit == min.Hit && MathF.Abs(middle.Dst - min.Dst) <= _edgeDstThreshold) (low, edge) =
                (middle.Angle, edge with { PointA = middle.Point });
            else (high, edge) = (middle.Angle, edge with { PointB = middle.Point });
        }
        return edge;
    }

    ViewCastInfo Cast(float angle)
    {
        var (from, direction) = (transform.Position, DirFromAngle(angle, true));
        var hit = _fullDetectionEnabled ? Cast(from, direction) : default;
        if (!hit.IsHit) return new(false, from + direction * _viewRadius, _viewRadius, angle, hit);
        _detectedObstacleColliders?.Add(hit.Collider);
        return new(true, hit.Point, hit.Distance, angle, hit);
    }

    CastHit3D Cast(Vector3 from, Vector3 direction)
    {
        var filter = new QueryFilter(_obstacleMask, WithTriggers: true);
        if (!_useNonAllocatedRaycast) return Physics3D.Raycast(from, direction, _viewRadius, filter);
        return Physics3D.Raycast(from, direction, _viewRadius, filter, _perHitResults) > 0 ? _perHitResults[0] : default;
    }

    /// <summary>Creates triangles from the object to each pair of neighbouring points.</summary>
    void BuildMesh()
    {
        _viewMesh.Clear();
        _viewMesh.Vertices.Add(default);
        foreach (var point in _viewPoints)
            _viewMesh.Vertices.Add(transform.InverseTransformPoint(point) + new Vector3(0, 0, _maskCutawayDst));
        for (var i = 1; i < _viewPoints.Count; i++)
        {
            _viewMesh.Triangles.Add(0);
            _viewMesh.Triangles.Add(i);
            _viewMesh.Triangles.Add(i + 1);
        }
    }
}

/// <summary>Detects the colliders that a field of view has hit in the previous frame.</summary>
[Toolkit]
public class VisualFieldOfViewDetection : DetectionComponent
{
    [Authored] VisualFieldOfView _visualFieldOfView;
    /// <summary>If true, starts and stops the field of view together with the detection.</summary>
    [Authored] bool _controlVisualFieldOfViewStartAndStops = true;

    protected override void OnBegin()
    {
        base.OnBegin();
        _visualFieldOfView.KeepHashSetOfObstacles = true;
        if (_controlVisualFieldOfViewStartAndStops) _visualFieldOfView.BeginIfNot();
    }

    protected override void OnStop()
    {
        base.OnStop();
        if (_controlVisualFieldOfViewStartAndStops) _visualFieldOfView.StopIfNot();
    }

    protected override void OnRequirePotentialDetected()
    {
        if (_visualFieldOfView.DetectedObstacleColliders is { } seen) Compare(seen);
    }
}
