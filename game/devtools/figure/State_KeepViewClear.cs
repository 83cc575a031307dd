namespace Blastrix;

/// <summary>Moves the camera closer while a wall stands between it and the actor. It must follow the state that moves the camera.</summary>
public class State_KeepViewClear : MonoStateComponent
{
    const float Distance = 0.25f, Shortest = 0.8f;

    [Authored] ConfiguredUpdateField _cameraUpdate = new();
    [Authored, Resolved] DSVarGetter<Transform> _camera = new();
    [Authored] LayerMask _obstacles = Layers.Everything;
    /// <summary>The height of the point that must stay in view.</summary>
    [Authored] float _height = 1.6f;
    /// <summary>How fast the camera returns to its place.</summary>
    [Authored] float _returnSpeed = 5;

    readonly CastHit3D[] _hits = new CastHit3D[16];
    readonly Collider3D[] _near = new Collider3D[16];
    float _reach = float.PositiveInfinity;

    protected override void OnEnter()
    {
        base.OnEnter();
        _cameraUpdate.RegisterUpdate(this, Move);
        UntilExit(() => _cameraUpdate.UnregisterUpdate(this, Move));
    }

    void Move()
    {
        var body = Actor.GetFinalMoveTransform();
        var (eye, camera) = (body.Position + new Vector3(0, _height, 0), _camera.Value);
        var way = camera.Position - eye;
        var length = way.Length();
        _reach = Math.Min(_reach + _returnSpeed * Clock.Delta, length);
        var count = Physics3D.Raycast(eye, way, length + Distance, new(_obstacles, WithTriggers: false), _hits);
        for (var i = 0; i < count; i++)
        {
            if (_hits[i].Collider!.transform.IsChildOf(body)) continue;
            _reach = Math.Min(_reach, _hits[i].Distance - Distance);
            break;
        }
        // The picture would also cut through a wall beside the camera.
        while (_reach > Shortest && IsTooClose(eye + way * (_reach / length), body)) _reach -= Distance / 2;
        if (_reach < length) camera.Position = eye + way * (Math.Max(_reach, Shortest) / length);
    }

    bool IsTooClose(Vector3 place, Transform body)
    {
        var count = Physics3D.OverlapSphere(place, Distance, new(_obstacles, WithTriggers: false), _near);
        for (var i = 0; i < count; i++)
            if (!_near[i].transform.IsChildOf(body)) return true;
        return false;
    }
}
