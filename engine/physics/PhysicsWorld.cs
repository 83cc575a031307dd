using Aether = nkast.Aether.Physics2D;

namespace Engine;

/// <summary>
/// Synchronises the solver with the game's objects. Changes by the game are applied before each query and step, and the objects are moved
/// after each step.
/// </summary>
static class PhysicsWorld
{
    /// <summary>The solver's own limit in units per step, which cannot be changed.</summary>
    public const float SolverTopSpeed = Aether.Settings.MaxTranslation;

    static readonly List<Body> _bodies = [];
    static readonly List<Collider> _present = [], _unsettled = [], _changed = [];
    static readonly Queue<HingeJoint> _brokenJoints = [];
    static Aether.Dynamics.World _solver = null!;
    static Aether.Dynamics.Body _pointer = null!;
    static Vector2 _gravity;

    static PhysicsWorld()
    {
        Statics.OnReset(Reset);
        Reset();
        Loop.Add(Phase.Step, Step);
        Loop.Add(Phase.StepEvents, Pairs.TellOfStep);
        Loop.Add(Phase.StepEvents, ReportBrokenJoints);
        Loop.Add(Phase.BeforeDestruction, Pairs.TellOfDestruction);
        Loop.Add(Phase.CameraRig, ShowBetweenSteps, -100);
    }

    /// <summary>The colliders that can collide, and those that are only triggers or for queries.</summary>
    public static ColliderTree Solids { get; private set; } = null!;
    public static ColliderTree Triggers { get; private set; } = null!;

    /// <summary>The enabled joints.</summary>
    public static List<HingeJoint> Joints { get; } = [];

    /// <summary>A static body at the origin, to which joints connect bodies without a partner.</summary>
    public static Aether.Dynamics.Body Origin => _pointer;

    /// <summary>The colliders that have moved or changed since the last events.</summary>
    public static List<Collider> ChangedColliders => _changed;

    /// <summary>True if something has moved or changed outside a step, so that there may be new contacts.</summary>
    public static bool ContactsAreStale { get; set; }

    public static float TopSpeed { get; set; }

    public static Aether.Dynamics.Contacts.Contact FirstContact => _solver.ContactManager.ContactList;

    public static Vector2 Gravity
    {
        get => _gravity;
        set
        {
            _gravity = value;
            _solver.Gravity = value.ToSolver();
            foreach (var body in _bodies) body.WakeUp();
        }
    }

    static void Reset()
    {
        for (var i = _present.Count - 1; i >= 0; i--) _present[i].Withdraw();
        foreach (var collider in _unsettled) collider.IsUnsettled = false;
        foreach (var collider in _changed) collider.HasChanged = false;
        _bodies.Clear();
        Joints.Clear();
        _brokenJoints.Clear();
        _present.Clear();
        _unsettled.Clear();
        _changed.Clear();
        Transform.Moved.Clear();
        Pairs.Clear();
        Ground.Clear();

        _gravity = new(0, -9.81f);
        TopSpeed = SolverTopSpeed;
        _solver = new(_gravity.ToSolver());
        _solver.ContactManager.ContactFilter = static (a, b) => a.Tag is not Collider one || b.Tag is not Collider other
            || !one.Ignores(other);
        _pointer = _solver.CreateBody();
        Solids = new();
        Triggers = new();
        ContactsAreStale = false;
    }

    public static Aether.Dynamics.Body Add(Body body)
    {
        _bodies.Add(body);
        var solid = _solver.CreateBody(default, 0, Aether.Dynamics.BodyType.Dynamic);
        solid.Tag = body;
        return solid;
    }

    public static void Remove(Body body)
    {
        _bodies.Remove(body);
        Remove(body.Solid!);
    }

    /// <summary>Creates the solver's body for a collider without a body.</summary>
    public static Aether.Dynamics.Body MakeFooting(Vector2 position)
    {
        var footing = _solver.CreateBody(position.ToSolver());
        // Continuous collision detection is expensive. Fast bodies request it themselves.
        footing.IgnoreCCD = true;
        return footing;
    }

    public static void Remove(Aether.Dynamics.Body solid)
    {
        if (solid.World == _solver) _solver.Remove(solid);
        solid.Tag = null;
    }

    public static void Enter(Collider collider)
    {
        collider.PresentIndex = _present.Count;
        _present.Add(collider);
    }

    public static void Leave(Collider collider)
    {
        var last = _present[^1];
        _present[collider.PresentIndex] = last;
        last.PresentIndex = collider.PresentIndex;
        _present.RemoveAt(_present.Count - 1);
        collider.PresentIndex = -1;
        Changed(collider);
    }

    public static void Unsettled(Collider collider) => _unsettled.Add(collider);

    public static void Changed(Collider collider)
    {
        if (collider.HasChanged) return;
        collider.HasChanged = true;
        _changed.Add(collider);
    }

    /// <summary>Moves a solver body outside a step and wakes up all bodies that touched it.</summary>
    public static void Place(Aether.Dynamics.Body solid, Vector2 position, float radians)
    {
        for (var edge = solid.ContactList; edge is not null; edge = edge.Next) edge.Other.Awake = true;
        Hold(solid, position, radians);
        ContactsAreStale = true;
    }

    /// <summary>Moves a solver body without waking up others.</summary>
    public static void Hold(Aether.Dynamics.Body solid, Vector2 position, float radians)
    {
        var at = position.ToSolver();
        solid.SetTransformIgnoreContacts(ref at, radians);
    }

    /// <summary>Applies everything that has moved or changed since the last call.</summary>
    public static void Settle()
    {
        SettleColliders();
        if (Ground.IsDue) Ground.Settle();
    }

    /// <summary>
    /// Like <see cref="Settle"/>, but without the outlines of the ground. These take longer, and it is faster to trace many of them at
    /// once.
    /// </summary>
    public static void SettleColliders()
    {
        var moved = Transform.Moved;
        if (moved.Count == 0 && _unsettled.Count == 0) return;
        for (var i = 0; i < moved.Count; i++)
        {
            var transform = moved[i];
            transform.IsNotedAsMoved = false;
            if (transform.IsGone) continue;
            foreach (var component in transform.sceneObject.ComponentList)
                if (component is Body { TakesPart: true } body) body.TakePose();
                else if (component is Collider collider) collider.Unsettle();
            // A transform only reports its next change if its pose has been read.
            _ = transform.LocalToWorld;
        }
        moved.Clear();
        for (var i = 0; i < _unsettled.Count; i++) _unsettled[i].Settle();
        _unsettled.Clear();
    }

    static void Step()
    {
        Settle();
        foreach (var collider in _present) collider.CheckLayer();
        foreach (var body in _bodies) body.BeforeStep();
        LimitSpeeds();
        foreach (var joint in Joints) joint.BeforeStep();
        if (ContactsAreStale)
        {
            // Setting the pose of any body makes the solver search for new contacts everywhere.
            _pointer.SetTransform(default, 0);
            ContactsAreStale = false;
        }
        _solver.Step(Clock.FixedStep);
        LimitSpeeds();
        foreach (var body in _bodies) body.AfterStep();
        foreach (var joint in Joints)
            if (joint.TryBreak()) _brokenJoints.Enqueue(joint);
        ReleaseDragged();
    }

    static void LimitSpeeds()
    {
        if (TopSpeed >= SolverTopSpeed || Clock.FixedStep <= 0) return;
        foreach (var body in _bodies) body.LimitSpeed(TopSpeed / Clock.FixedStep);
    }

    static void ReportBrokenJoints()
    {
        while (_brokenJoints.TryDequeue(out var joint)) joint.ReportBreak();
    }

    /// <summary>Restores the position of bodies that were moved along because a parent with a body has moved.</summary>
    static void ReleaseDragged()
    {
        var moved = Transform.Moved;
        for (var i = 0; i < moved.Count; i++)
        {
            var transform = moved[i];
            transform.IsNotedAsMoved = false;
            if (transform.TryGetComponent<Body>(out var body) && body.TakesPart) body.WriteTransform();
            _ = transform.LocalToWorld;
        }
        moved.Clear();
    }

    static void ShowBetweenSteps()
    {
        Settle();
        var share = Clock.StepShare;
        foreach (var body in _bodies) body.ShowBetweenSteps(share);
    }
}
