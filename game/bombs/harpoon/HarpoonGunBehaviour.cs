using static Blastrix.BrixLayersHelper;

namespace Blastrix;

/// <summary>
/// Aims a harpoon: finds the rock in front of the muzzle, marks the point, places the hook there and moves the camera ahead.
/// </summary>
public class HarpoonGunBehaviour : ActorBehaviour
{
    /// <summary>The side rays catch ledges that the centre ray just misses.</summary>
    const float SideRayOffset = 0.1f;
    const float Sharpness = 5;

    static readonly QueryFilter _filter2D = GetLayer(KnownLayers.Environment, KnownLayers.ForeGround);

    [Authored] EventField<CameraChangeArgs> _changeCamera = new();
    [Authored] EventField<FollowTargetChangeArgs> _followTargetChange = new();
    [Authored] EventField<Transform> _endAim = new();
    [Authored] EventField _endCamera = new();
    DS_HarpoonGun? _harpoonGunData;
    float _lastDistance, _screenRatio;
    bool _hasCamera;

    /// <summary>Whether the last aim update found rock within reach.</summary>
    public bool DoesHit { get; private set; }

    DS_HarpoonGun Gun => _harpoonGunData!;

    protected override void OnRegisterActor() => _harpoonGunData = Actor.GetDataSet<DS_HarpoonGun>();

    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        _screenRatio = (float)Screen.Width / Screen.Height;
        if (_harpoonGunData is not null) ShowAimLine(true);
    }

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        // Only end the camera request if this gun has made one, not another object's.
        if (_hasCamera) EndAim();
        else if (_harpoonGunData is not null) ShowAimLine(false);
    }

    public void BeginAim()
    {
        ResetAim();
        var hook = Gun.Hook.transform;
        hook.SetParent(Gun.HarpoonEndPoint.transform);
        (hook.LocalPosition, hook.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        _hasCamera = true;
        _changeCamera.Raise(Actor, new(Gun.HookCamera, 0, 0));
        _followTargetChange.Raise(Actor, new(Gun.FollowTransform, 0, 0));
    }

    /// <summary>Shows the aim line, which grows from the muzzle again.</summary>
    public void ResetAim()
    {
        _lastDistance = 0;
        ShowAimLine(true);
        Gun.AimLine.SetPoints(Vector3.Zero, Vector3.Zero);
    }

    /// <summary>Aims without letting the line grow first, for a player who has already steered there and only taps the fire key.</summary>
    public void AimAtOnce()
    {
        _lastDistance = Gun.MaxShootDistance;
        UpdateAim();
    }

    public void UpdateAim()
    {
        var origin = Gun.HarpoonEndPoint.transform.Position.WithZ(0);
        var direction = Actor.transform.Position.XY().DirectionTo(origin.XY());
        var reach = Gun.MaxShootDistance;
        _lastDistance += (reach - _lastDistance) * (Clock.Delta * Sharpness).Clamp01();

        var end = origin + direction.XYZ() * _lastDistance;
        var side = new Vector2(direction.Y, -direction.X) * SideRayOffset;
        DoesHit = false;
        foreach (var start in (ReadOnlySpan<Vector2>)[origin.XY(), origin.XY() + side, origin.XY() - side])
        {
            var hit = GetRay(start, direction);
            DoesHit |= hit.IsHit;
            end = CheckForHitPoint(hit, end, origin);
        }
        if (DoesHit) _lastDistance = Vector3.Distance(origin, end);

        var limit = new Vector2(reach * _screenRatio * 1.5f, reach);
        var offset = Vector2.Clamp(direction * _lastDistance, -limit, limit);
        MarkTarget(origin + offset.XYZ(), offset.XYZ());
        Gun.LookAhead(Actor.transform.Position, offset, Gun.LookDistance, Sharpness);
    }

    public void EndAim()
    {
        _hasCamera = false;
        ShowAimLine(false);
        _endAim.Raise(Actor, Gun.FollowTransform);
        _endCamera.Raise(Actor);
    }

    /// <summary>Shows or hides the aim line. The hit marker is hidden until the next aim update.</summary>
    public void ShowAimLine(bool isShown)
    {
        if (Gun.AimLine.IsAlive()) Gun.AimLine.sceneObject.SetActive(isShown);
        if (Gun.HittingIndicator.IsAlive()) Gun.HittingIndicator.SetActive(false);
    }

    public CastHit GetRay(Vector2 origin, Vector2 direction) => Physics.Raycast(origin, direction, Gun.MaxShootDistance, _filter2D);

    /// <summary>Returns the hit's point if it is nearer to the origin than the old one.</summary>
    public static Vector3 CheckForHitPoint(CastHit hit, Vector3 oldHitPoint, Vector3 origin) =>
        hit.IsHit && Vector3.DistanceSquared(hit.Point.XYZ(), origin) < Vector3.DistanceSquared(oldHitPoint, origin) ? hit.Point.XYZ()
            : oldHitPoint;

    void MarkTarget(Vector3 target, Vector3 direction)
    {
        Gun.HittingIndicator.transform.Position = target;
        Gun.HittingIndicator.SetActive(DoesHit);
        (Gun.Hook.transform.Position, Gun.Hook.transform.Up) = (target, direction);
        Gun.AimLine.transform.Up = direction;
        Gun.AimLine[1] = Gun.AimLine.transform.InverseTransformPoint(target);
    }
}
