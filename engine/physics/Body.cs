using Aether = nkast.Aether.Physics2D;

namespace Engine;

public enum BodyType
{
    /// <summary>Affected by gravity and forces, and pushes others.</summary>
    Dynamic,
    /// <summary>Only moves when code moves it, and pushes dynamic bodies.</summary>
    Kinematic,
    /// <summary>Never moves; ignores velocities.</summary>
    Static,
}

public enum ForceMode
{
    /// <summary>Applied over the next step.</summary>
    Force,
    /// <summary>Changes the velocity immediately.</summary>
    Impulse,
    /// <summary>Like a force, but independent of the mass.</summary>
    Acceleration,
    /// <summary>Like an impulse, but independent of the mass.</summary>
    VelocityChange,
}

/// <summary>
/// Makes an object move physically, with all colliders on it and below it that have no closer body. It controls x, y and the rotation
/// around z. Code can set the transform between steps, which moves the body. Angles are in degrees.
/// </summary>
public sealed class Body : Component
{
    /// <summary>The mass of a body whose position is frozen.</summary>
    const float FrozenMass = 1e4f;

    [Authored] BodyType _type;
    [Authored] float _mass = 1;
    [Authored] float _drag;
    [Authored] float _angularDrag = 0.05f;
    [Authored] float _gravityScale = 1;
    [Authored] bool _isBullet;
    [Authored] bool _freezePosition;
    [Authored] bool _freezeRotation;
    [Authored] bool _simulated = true;

    readonly List<Collider> _colliders = [];
    readonly DrawnShift _drawnShift = new();
    Quaternion _tilt = Quaternion.Identity;
    Vector2 _velocity, _heldAt;
    Vector2? _nextPosition;
    float? _nextAngle;
    float _angle, _radians, _angularVelocity, _drawnFromAngle;
    Vector2 _drawnFrom;
    float _safeStep;

    /// <summary>The solver's body; null while not simulated.</summary>
    internal Aether.Dynamics.Body? Solid { get; private set; }
    internal Pose Pose { get; private set; }
    internal Vector2 VelocityBefore { get; private set; }
    internal bool TakesPart => Solid is not null;
    internal List<Collider> Attached => _colliders;

    public BodyType Type
    {
        get => _type;
        set
        {
            if (_type == value) return;
            _type = value;
            if (Solid is null) return;
            ApplyType();
            if (value == BodyType.Static) Halt();
            ApplyMass();
            Solid.Awake = true;
            // The solver drops a body's contacts when its type changes.
            PhysicsWorld.ContactsAreStale = true;
        }
    }

    public bool IsStatic => _type == BodyType.Static;

    /// <summary>Independent of the colliders.</summary>
    public float Mass
    {
        get => _mass;
        set
        {
            _mass = Math.Max(value, 1e-4f);
            ApplyMass();
        }
    }

    /// <summary>Roughly the share of the speed that is lost per second.</summary>
    public float Drag
    {
        get => _drag;
        set
        {
            _drag = value;
            if (Solid is not null) Solid.LinearDamping = value;
        }
    }

    public float AngularDrag
    {
        get => _angularDrag;
        set
        {
            _angularDrag = value;
            if (Solid is not null) Solid.AngularDamping = value;
        }
    }

    public float GravityScale
    {
        get => _gravityScale;
        set
        {
            if (_gravityScale == value) return;
            _gravityScale = value;
            ApplyGravity();
            WakeUp();
        }
    }

    /// <summary>
    /// Whether collisions are always checked along the whole way of a step. Otherwise this is only done while the body itself is fast, so
    /// that a fast object could pass through it.
    /// </summary>
    public bool IsBullet { get => _isBullet; set => _isBullet = value; }

    /// <summary>Keeps the body at its position. It can still rotate.</summary>
    public bool FreezePosition
    {
        get => _freezePosition;
        set
        {
            if (_freezePosition == value) return;
            _freezePosition = value;
            if (value) Velocity = default;
            ApplyGravity();
            ApplyMass();
            WakeUp();
        }
    }

    public bool FreezeRotation
    {
        get => _freezeRotation;
        set
        {
            if (_freezeRotation == value) return;
            _freezeRotation = value;
            if (value) AngularVelocity = 0;
            ApplyMass();
            WakeUp();
        }
    }

    /// <summary>If false, the body and its colliders are ignored by steps, queries and events.</summary>
    public bool Simulated
    {
        get => _simulated;
        set
        {
            if (_simulated == value) return;
            _simulated = value;
            if (!IsRunning) return;
            if (value) Join();
            else Part();
        }
    }

    /// <summary>Units per second. Always zero for a static body.</summary>
    public Vector2 Velocity
    {
        get => Solid is null ? _velocity : Solid.LinearVelocity.ToEngine();
        set
        {
            if (IsStatic || _freezePosition && value != default) return;
            if (Solid is null) _velocity = value;
            else Solid.LinearVelocity = value.ToSolver();
        }
    }

    /// <summary>Degrees per second, counter-clockwise.</summary>
    public float AngularVelocity
    {
        get => Solid is null ? _angularVelocity : Solid.AngularVelocity * Degrees;
        set
        {
            if (IsStatic || _freezeRotation && value != 0) return;
            if (Solid is null) _angularVelocity = value;
            else Solid.AngularVelocity = value / Degrees;
        }
    }

    /// <summary>The real position. The drawn one is up to one step behind.</summary>
    public Vector2 Position
    {
        get => transform.Position.XY();
        set => transform.Position = value.XYZ(transform.Position.Z);
    }

    /// <summary>The rotation around z, which also counts full turns.</summary>
    public float Rotation
    {
        get
        {
            if (Solid is null) _angle = Planar.AngleOf(transform.Rotation, _angle);
            else PhysicsWorld.Settle();
            return _angle;
        }
        set
        {
            var (before, _) = Planar.Split(transform.Rotation, 0);
            transform.Rotation = Rotations.AboutZ(value) * (Rotations.AboutZ(-before) * transform.Rotation);
            _angle = value;
        }
    }

    /// <summary>True if the body is at rest and the solver ignores it until something touches it.</summary>
    public bool IsSleeping => Solid is { Awake: false };

    /// <summary>All colliders that move with this body.</summary>
    public Listing<Collider> Colliders
    {
        get
        {
            PhysicsWorld.Settle();
            return new(_colliders);
        }
    }

    public void WakeUp()
    {
        if (Solid is not null && !IsStatic) Solid.Awake = true;
    }

    public void Sleep()
    {
        if (Solid is not null) Solid.Awake = false;
    }

    public void AddForce(Vector2 force, ForceMode mode = ForceMode.Force)
    {
        if (Solid is null || _type != BodyType.Dynamic || _freezePosition) return;
        if (mode is ForceMode.Acceleration or ForceMode.VelocityChange) force *= _mass;
        if (mode is ForceMode.Force or ForceMode.Acceleration) Solid.ApplyForce(force.ToSolver(), Solid.WorldCenter);
        else Solid.ApplyLinearImpulse(force.ToSolver());
    }

    public void AddTorque(float torque, ForceMode mode = ForceMode.Force)
    {
        if (Solid is null || _type != BodyType.Dynamic || _freezeRotation) return;
        if (mode is ForceMode.Acceleration or ForceMode.VelocityChange) torque *= Inertia;
        if (mode is ForceMode.Force or ForceMode.Acceleration) Solid.ApplyTorque(torque);
        else Solid.ApplyAngularImpulse(torque);
    }

    /// <summary>The rotational inertia around the centre of mass, which depends on mass and colliders.</summary>
    public float Inertia
    {
        get
        {
            if (Solid is null) return 0;
            PhysicsWorld.Settle();
            return Solid.Inertia - Solid.Mass * Solid.LocalCenter.LengthSquared();
        }
    }

    /// <summary>Moves the body there in the next step.</summary>
    public void MovePosition(Vector2 position) => _nextPosition = position;

    /// <summary>Rotates the body to this angle in the next step.</summary>
    public void MoveRotation(float degrees) => _nextAngle = degrees;
    public void MoveRotation(Quaternion rotation) => _nextAngle = Planar.AngleOf(rotation, Rotation);

    protected internal override void WhenEnabled()
    {
        if (_simulated) Join();
    }

    protected internal override void WhenDisabled()
    {
        if (TakesPart) Part();
        _velocity = default;
        _angularVelocity = 0;
        _nextPosition = null;
        _nextAngle = null;
    }

    void Join()
    {
        Solid = PhysicsWorld.Add(this);
        ApplyType();
        Solid.LinearDamping = _drag;
        Solid.AngularDamping = _angularDrag;
        ApplyGravity();
        ApplyMass();
        TakePose();
        // The solver's body is new, even if the object has not moved since it was last enabled.
        PhysicsWorld.Place(Solid, Pose.Position, _radians = _angle / Degrees);
        Velocity = _velocity;
        AngularVelocity = _angularVelocity;
        transform.IsWatched = true;
        RehangColliders();
    }

    void Part()
    {
        _velocity = Velocity;
        _angularVelocity = AngularVelocity;
        while (_colliders.Count > 0) _colliders[^1].Withdraw();
        PhysicsWorld.Remove(this);
        Solid = null;
        transform.DrawnShift = null;
        RehangColliders();
    }

    /// <summary>Updates which body the colliders on and below this object belong to.</summary>
    void RehangColliders()
    {
        var below = Scratch<Collider>.Rent();
        sceneObject.GetComponentsInChildren(below, includeInactive: true);
        foreach (var collider in below) collider.Unsettle();
        Scratch<Collider>.Return(below);
    }

    internal void Attach(Collider collider)
    {
        _colliders.Add(collider);
        Weigh();
    }

    internal void Detach(Collider collider)
    {
        _colliders.Remove(collider);
        Weigh();
    }

    /// <summary>Updates the mass after the colliders have changed.</summary>
    internal void Weigh()
    {
        _safeStep = 0.1f;
        foreach (var collider in _colliders) _safeStep = Math.Min(_safeStep, collider.Thickness / 2);
        ApplyMass();
    }

    /// <summary>The solver computes the mass from the shapes, but ours is set independently.</summary>
    internal void ApplyMass()
    {
        if (Solid is null || _type != BodyType.Dynamic) return;
        Solid.FixedRotation = _freezeRotation;
        Solid.ResetMassData();
        var center = Solid.LocalCenter.LengthSquared();
        var share = (_freezePosition ? FrozenMass : _mass) / Solid.Mass;
        var inertia = (Solid.Inertia - Solid.Mass * center) * (_mass / Solid.Mass);
        Solid.Mass *= share;
        if (!_freezeRotation && inertia > 0) Solid.Inertia = inertia + Solid.Mass * center;
    }

    void ApplyGravity()
    {
        if (Solid is not null) Solid.IgnoreGravity = _gravityScale != 1 || _freezePosition;
    }

    void Halt()
    {
        _velocity = default;
        _angularVelocity = 0;
        Solid!.LinearVelocity = default;
        Solid.AngularVelocity = 0;
    }

    /// <summary>Moves the solver's body to the transform.</summary>
    internal void TakePose()
    {
        var position = transform.Position.XY();
        (_angle, _tilt) = Planar.Split(transform.Rotation, _angle);
        var pose = Pose.At(position, _angle);
        var moved = pose != Pose;
        Pose = pose;
        _drawnFrom = _heldAt = position;
        _drawnFromAngle = _angle;
        if (!moved || Solid is null) return;
        PhysicsWorld.Place(Solid, position, _radians = _angle / Degrees);
        if (!IsStatic) Solid.Awake = true;
        foreach (var collider in _colliders) collider.FollowBody();
    }

    internal void BeforeStep()
    {
        _drawnFrom = Pose.Position;
        _drawnFromAngle = _angle;
        var solid = Solid!;
        if (_nextPosition is not null || _nextAngle is not null) TakeNextPose(solid);
        VelocityBefore = solid.LinearVelocity.ToEngine();
        if (_type != BodyType.Dynamic || !solid.Awake) return;

        _heldAt = Pose.Position;
        if (solid.IgnoreGravity && !_freezePosition)
            solid.ApplyForce((PhysicsWorld.Gravity * _gravityScale * _mass).ToSolver(), solid.WorldCenter);
        // Continuous collision detection is expensive. Only use it if the body could pass through a wall within one step.
        solid.IsBullet = _isBullet || VelocityBefore.Length() * Clock.FixedStep > _safeStep;
    }

    internal void LimitSpeed(float fastest)
    {
        var speed = Velocity.Length();
        if (speed > fastest) Velocity *= fastest / speed;
    }

    void TakeNextPose(Aether.Dynamics.Body solid)
    {
        var position = _nextPosition ?? Pose.Position;
        _angle = _nextAngle ?? _angle;
        _nextPosition = null;
        _nextAngle = null;
        PhysicsWorld.Place(solid, position, _radians = _angle / Degrees);
        if (!IsStatic) solid.Awake = true;
        Follow(position);
    }

    internal void AfterStep()
    {
        var solid = Solid!;
        if (_freezePosition && solid.Awake && _type == BodyType.Dynamic)
        {
            solid.LinearVelocity = default;
            PhysicsWorld.Hold(solid, _heldAt, solid.Rotation);
        }
        var position = solid.Position.ToEngine();
        if (position == Pose.Position && solid.Rotation == _radians) return;
        if (solid.Rotation != _radians) _angle = (_radians = solid.Rotation) * Degrees;
        Follow(position);
        if (_type == BodyType.Dynamic && !_freezePosition) KeepOutOfGround(solid);
    }

    /// <summary>Moves the body out of the ground, and removes the velocity towards it.</summary>
    internal void PutBack(Vector2 step, Vector2 outwards)
    {
        var solid = Solid!;
        var inwards = Vector2.Dot(solid.LinearVelocity.ToEngine(), outwards);
        if (inwards < 0) solid.LinearVelocity = (solid.LinearVelocity.ToEngine() - outwards * inwards).ToSolver();
        var position = solid.Position.ToEngine() + step;
        PhysicsWorld.Hold(solid, position, solid.Rotation);
        PhysicsWorld.ContactsAreStale = true;
        Follow(position);
    }

    void KeepOutOfGround(Aether.Dynamics.Body solid)
    {
        foreach (var collider in _colliders)
        {
            if (collider.IsTrigger || collider.OnlyForQueries || !collider.JoinsPairs) continue;
            Ground.PushOut(this, solid.WorldCenter.ToEngine(), collider.Thickness, LayerRules.TouchedBy(collider.sceneObject.Layer));
            return;
        }
    }

    void Follow(Vector2 position)
    {
        Pose = Pose.At(position, _angle);
        WriteTransform();
        foreach (var collider in _colliders) collider.FollowBody();
    }

    /// <summary>Moves the transform to the body, without treating that as a movement by the game.</summary>
    internal void WriteTransform()
    {
        var noted = transform.IsNotedAsMoved;
        transform.IsNotedAsMoved = true;
        transform.Position = Pose.Position.XYZ(transform.Position.Z);
        if (!_freezeRotation || _type != BodyType.Dynamic)
            transform.Rotation = _tilt.IsIdentity ? Rotations.AboutZ(_angle) : Rotations.AboutZ(_angle) * _tilt;
        transform.IsNotedAsMoved = noted;
    }

    /// <summary>Draws the object between its positions at the last two steps.</summary>
    internal void ShowBetweenSteps(float share)
    {
        if (_drawnFrom == Pose.Position && _drawnFromAngle == _angle)
        {
            transform.DrawnShift = null;
            return;
        }
        var back = Vector2.Lerp(_drawnFrom, Pose.Position, share).XYZ();
        _drawnShift.Matrix = Matrix4x4.CreateTranslation(-Pose.Position.XYZ())
            * Matrix4x4.CreateRotationZ((_drawnFromAngle - _angle) * (1 - share) / Degrees)
            * Matrix4x4.CreateTranslation(back);
        transform.DrawnShift = _drawnShift;
    }

    void ApplyType()
    {
        Solid!.BodyType = _type switch
        {
            BodyType.Dynamic => Aether.Dynamics.BodyType.Dynamic,
            BodyType.Kinematic => Aether.Dynamics.BodyType.Kinematic,
            _ => Aether.Dynamics.BodyType.Static,
        };
        // Only fast bodies use continuous collision detection, whatever they collide with.
        Solid.IgnoreCCD = _type != BodyType.Dynamic;
    }

    const float Degrees = 180 / MathF.PI;
}
