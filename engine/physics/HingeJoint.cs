using Aether = nkast.Aether.Physics2D;

namespace Engine;

/// <summary>For components that need to know when a joint on their object breaks.</summary>
public interface IJointListener
{
    void WhenJointBroke(HingeJoint joint);
}

/// <summary>
/// Connects the body on its object to another body or the world at a pivot, around which it can rotate. Angles are in degrees,
/// counter-clockwise from the pose at which the two were connected. Changes are applied in the next step.
/// </summary>
public sealed class HingeJoint : Component
{
    [Authored] Body? _connectedBody;
    [Authored] Vector2 _anchor;
    [Authored] bool _findsConnectedAnchor = true;
    [Authored] Vector2 _connectedAnchor;
    [Authored] bool _hasLimits;
    [Authored] float _minAngle, _maxAngle;
    [Authored] float _breakForce = float.PositiveInfinity;

    Body? _body;
    /// <summary>The solver's joint; null while it is not connected.</summary>
    Aether.Dynamics.Joints.RevoluteJoint? _solid;

    /// <summary>If null, the body is connected to the world. Setting this also repairs a broken joint.</summary>
    public Body? ConnectedBody
    {
        get => _connectedBody;
        set
        {
            if (_connectedBody != value) Withdraw();
            (_connectedBody, IsBroken) = (value, false);
        }
    }

    /// <summary>The pivot in this object's space.</summary>
    public Vector2 Anchor { get => _anchor; set => Change(ref _anchor, value); }
    /// <summary>The pivot in the space of the connected body, or in world space.</summary>
    public Vector2 ConnectedAnchor { get => _connectedAnchor; set => Change(ref _connectedAnchor, value); }
    /// <summary>If true, the connected anchor is set to the anchor's position when the two are connected.</summary>
    public bool FindsConnectedAnchor { get => _findsConnectedAnchor; set => _findsConnectedAnchor = value; }
    public bool HasLimits { get => _hasLimits; set => _hasLimits = value; }
    public float MinAngle { get => _minAngle; set => _minAngle = value; }
    public float MaxAngle { get => _maxAngle; set => _maxAngle = value; }
    /// <summary>The joint breaks if the force is greater than this.</summary>
    public float BreakForce { get => _breakForce; set => _breakForce = value; }
    /// <summary>A broken joint has no effect until it is connected or enabled again.</summary>
    public bool IsBroken { get; private set; }
    public float Angle => _solid is null ? 0 : float.RadiansToDegrees(_solid.JointAngle);

    protected internal override void WhenEnabled()
    {
        IsBroken = false;
        PhysicsWorld.Joints.Add(this);
    }

    protected internal override void WhenDisabled()
    {
        Withdraw();
        PhysicsWorld.Joints.Remove(this);
    }

    /// <summary>Connects or disconnects the joint when one of the bodies has changed.</summary>
    internal void BeforeStep()
    {
        if (!_body.IsAlive()) _body = GetComponent<Body>();
        var (own, other) = (_body?.Solid, _connectedBody is null ? PhysicsWorld.Origin : _connectedBody.Solid);
        if (_solid is not null && (_solid.BodyA != other || _solid.BodyB != own)) Withdraw();
        if (IsBroken || own is null || other is null || own == other) return;
        _solid ??= Join(own, other);
        _solid.LimitEnabled = _hasLimits;
        _solid.SetLimits(float.DegreesToRadians(_minAngle), float.DegreesToRadians(_maxAngle));
    }

    /// <summary>Returns true if the joint broke in the last step.</summary>
    internal bool TryBreak()
    {
        if (_solid is null || _solid.GetReactionForce(1 / Clock.FixedStep).Length() <= _breakForce) return false;
        Withdraw();
        return IsBroken = true;
    }

    internal void ReportBreak()
    {
        if (!this.IsAlive()) return;
        foreach (var listener in GetComponents<IJointListener>()) Guard.Run(listener.WhenJointBroke, this, this);
    }

    Aether.Dynamics.Joints.RevoluteJoint Join(Aether.Dynamics.Body own, Aether.Dynamics.Body other)
    {
        var space = _connectedBody?.transform;
        var pin = transform.TransformPoint(_anchor.XYZ());
        if (_findsConnectedAnchor) _connectedAnchor = (space?.InverseTransformPoint(pin) ?? pin).XY();
        var otherPin = space?.TransformPoint(_connectedAnchor.XYZ()).XY() ?? _connectedAnchor;
        var joint = new Aether.Dynamics.Joints.RevoluteJoint(other, own, otherPin.ToSolver(), pin.XY().ToSolver(),
            useWorldCoordinates: true);
        own.World.Add(joint);
        _body!.WakeUp();
        return joint;
    }

    void Withdraw()
    {
        // The solver removes a joint when one of its bodies is removed.
        if (_solid is { BodyA.World: { } world, BodyB.World: not null }) world.Remove(_solid);
        _solid = null;
    }

    void Change(ref Vector2 anchor, Vector2 value)
    {
        if (anchor != value) Withdraw();
        anchor = value;
    }
}
