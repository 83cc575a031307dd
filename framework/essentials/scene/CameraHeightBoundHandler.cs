namespace Norvane;

/// <summary>Places four 3D walls around the area of a horizontal plane that a camera sees, so that nothing can leave the picture.</summary>
[Toolkit]
public class CameraHeightBoundHandler : Component
{
    const float WallHeight = 5;
    // A very high mass, so that nothing can push the walls.
    const float Immovable = 9999;

    [Authored] float _height;
    [Authored] string _layer = "";
    [Authored] float _colliderFactor = 1.2f;
    /// <summary>The distance of the walls from the edge of the picture.</summary>
    [Authored] float _extraSize;
    [Authored] Camera _camera;
    /// <summary>If true, the walls move with a target.</summary>
    [Authored] bool _parentedSelfMovement;
    [Authored] Transform? _followTarget;

    BoxCollider3D? _rightCollider, _leftCollider, _topCollider, _bottomCollider;
    Transform? _colliderParent;
    Body3D? _parentRigidbody;

    public Transform? FollowTarget { get => _followTarget; set => _followTarget = value; }

    protected override void WhenCreated()
    {
        CreateColliders();
        if (_parentedSelfMovement) CreateColliderParent();
        enabled = _parentedSelfMovement;
    }

    protected override void WhenTicked() => UpdateParentFollow();
    protected override void WhenDestroyed() => RemoveColliderParent();

    public void CreateColliders()
    {
        _rightCollider = CreateWall("RightCollider");
        _leftCollider = CreateWall("LeftCollider");
        _topCollider = CreateWall("TopCollider");
        _bottomCollider = CreateWall("BottomCollider");
    }

    BoxCollider3D CreateWall(string name)
    {
        var wall = new SceneObject(name);
        if (Layers.Number(_layer) is >= 0 and var layer) wall.Layer = layer;
        return wall.AddComponent<BoxCollider3D>();
    }

    /// <summary>Creates the walls on one body, which moves them.</summary>
    public void CreateColliderParent()
    {
        UpdateBounds();
        var parent = new SceneObject("CameraBoundParent");
        _colliderParent = parent.transform;
        _parentRigidbody = parent.AddComponent<Body3D>();
        _parentRigidbody.Drag = _parentRigidbody.AngularDrag = Immovable;
        foreach (var wall in new[] { _bottomCollider, _topCollider, _rightCollider, _leftCollider })
            wall!.transform.SetParent(_colliderParent);
    }

    void RemoveColliderParent()
    {
        if (_colliderParent.IsAlive()) Objects.Destroy(_colliderParent.sceneObject);
    }

    void UpdateParentFollow()
    {
        if (!_followTarget.IsAlive() || !_parentRigidbody.IsAlive()) return;
        _parentRigidbody.Position = _followTarget.Position;
        _parentRigidbody.Rotation = Rotations.Look(_camera.transform.Forward with { Y = 0 });
    }

    /// <summary>Places each wall at its edge of the picture.</summary>
    public void UpdateBounds()
    {
        if (!_rightCollider.IsAlive()) CreateColliders();
        Vector3 bottomLeft = Corner(0, 0), topLeft = Corner(0, 1), topRight = Corner(1, 1), bottomRight = Corner(1, 0);
        var (right, forward) = (_camera.transform.Right, Vector3.UnitZ);
        Place(_rightCollider!, topRight, bottomRight, right, (topRight - bottomRight).Z);
        Place(_leftCollider!, topLeft, bottomLeft, -right, (topLeft - bottomLeft).Z);
        Place(_topCollider!, topLeft, topRight, forward, (topRight - topLeft).X);
        Place(_bottomCollider!, bottomLeft, bottomRight, -forward, (bottomRight - bottomLeft).X);
    }

    Vector3 Corner(float x, float y) => GetPointAtHeight(_camera.ViewportPointToRay(new(x, y)), _height);

    void Place(BoxCollider3D wall, Vector3 from, Vector3 to, Vector3 outwards, float length)
    {
        wall.transform.SetPositionAndRotation((from + to) / 2 + outwards * (_colliderFactor * 0.5f + _extraSize),
            Rotations.Look(to - from));
        wall.Size = new Vector3(1, WallHeight, length) * _colliderFactor;
    }

    /// <summary>Returns the point where the ray crosses the horizontal plane.</summary>
    public Vector3 GetPointAtHeight(Ray ray, float height) => ray.At((ray.Origin.Y - height) / -ray.Direction.Y);
}
