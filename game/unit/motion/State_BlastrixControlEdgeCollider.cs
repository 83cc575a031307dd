namespace Blastrix;

/// <summary>
/// Keeps the unit inside the world: two walls move up and down beside it, and high above the ground its upward speed is reduced.
/// </summary>
public class State_BlastrixControlEdgeCollider : MonoStateComponent
{
    const float HalfWallWidth = 0.5f;
    /// <summary>At this height above the maximum, the upward speed is 0.</summary>
    const float DampingHeight = 15;

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _dataSet = new();
    /// <summary>A level without bounds gets no walls.</summary>
    [Authored, Resolved(Optional = true)] DSVarGetter<Bounds> _worldBounds = DSVarGetter<Bounds>.SingleGlobal();
    /// <summary>Its first two children are the left and the right wall.</summary>
    [Authored] Transform _horizontalEdgeColliders;
    [Authored] float _maxHeight = 10;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.FixedUpdate, Limit);
        if (_worldBounds.HasData) PlaceWalls();
    }

    void PlaceWalls()
    {
        // As children of the unit, the walls would be part of its body and rotate with it.
        var (walls, home) = (_horizontalEdgeColliders, _horizontalEdgeColliders.Parent);
        walls.SetParent(null);
        (walls.Rotation, walls.LocalScale) = (Quaternion.Identity, Vector3.One);
        var bounds = _worldBounds.Value;
        var reach = bounds.Extents.X + HalfWallWidth;
        MoveWall(walls.GetChild(0), bounds.Center.X - reach);
        MoveWall(walls.GetChild(1), bounds.Center.X + reach);
        Limit();
        walls.sceneObject.SetActive(true);
        UntilExit(() =>
        {
            if (!walls.IsAlive()) return;
            walls.sceneObject.SetActive(false);
            if (IsDying) Objects.Destroy(walls.sceneObject);
            else walls.SetParent(home);
        });
    }

    static void MoveWall(Transform wall, float x) => wall.LocalPosition = wall.LocalPosition with { X = x };

    void Limit()
    {
        var body = _dataSet.Required.Rigidbody!;
        _horizontalEdgeColliders.Position = new(0, body.Position.Y, 0);
        var excess = body.Position.Y - _maxHeight;
        if (excess > 0 && body.Velocity.Y > 0) body.SetVelocity(body.Velocity.X, body.Velocity.Y * (1 - excess / DampingHeight).Clamp01());
    }
}
