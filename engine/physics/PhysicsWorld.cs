using Aether = nkast.Aether.Physics2D;

namespace Engine;

/// <summary>
/// Keeps the solver's world and the game's objects in step: before each query and each step it takes up what the game moved
/// and changed, and after a step it moves the objects.
/// </summary>
static class PhysicsWorld
{
    static readonly List<Body> bodies = [];
    static readonly List<Collider> present = [], unsettled = [], changed = [];
    static readonly Queue<HingeJoint> brokenJoints = [];
    static Aether.Dynamics.World solver = null!;
    static Aether.Dynamics.Body pointer = null!;
    static Vector2 gravity;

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

    /// <summary>Solid colliders, and those that are only noticed or found.</summary>
    public static ColliderTree Solids { get; private set; } = null!;
    public static ColliderTree Triggers { get; private set; } = null!;

    /// <summary>The enabled joints.</summary>
    public static List<HingeJoint> Joints { get; } = [];

    /// <summary>A static body at the origin, for joints that are pinned to the world.</summary>
    public static Aether.Dynamics.Body Origin => pointer;

    /// <summary>The colliders that moved or changed since the last events.</summary>
    public static List<Collider> ChangedColliders => changed;

    /// <summary>Something was moved or changed by other means than a step, so that new contacts may be due.</summary>
    public static bool ContactsAreStale { get; set; }

    public static Aether.Dynamics.Contacts.Contact FirstContact => solver.ContactManager.ContactList;

    public static Vector2 Gravity
    {
        get => gravity;
        set
        {
            gravity = value;
            solver.Gravity = value.ToSolver();
            foreach (var body in bodies) body.WakeUp();
        }
    }

    static void Reset()
    {
        for (var i = present.Count - 1; i >= 0; i--) present[i].Withdraw();
        foreach (var collider in unsettled) collider.IsUnsettled = false;
        foreach (var collider in changed) collider.HasChanged = false;
        bodies.Clear();
        Joints.Clear();
        brokenJoints.Clear();
        present.Clear();
        unsettled.Clear();
        changed.Clear();
        Transform.Moved.Clear();
        Pairs.Clear();
        Ground.Clear();

        gravity = new(0, -9.81f);
        solver = new(gravity.ToSolver());
        solver.ContactManager.ContactFilter = static (a, b) => a.Tag is not Collider one || b.Tag is not Collider other || !one.Ignores(other);
        pointer = solver.CreateBody();
        Solids = new();
        Triggers = new();
        ContactsAreStale = false;
    }

    public static Aether.Dynamics.Body Add(Body body)
    {
        bodies.Add(body);
        var solid = solver.CreateBody(default, 0, Aether.Dynamics.BodyType.Dynamic);
        solid.Tag = body;
        return solid;
    }

    public static void Remove(Body body)
    {
        bodies.Remove(body);
        Remove(body.Solid!);
    }

    /// <summary>What a collider without a body hangs on.</summary>
    public static Aether.Dynamics.Body MakeFooting(Vector2 position)
    {
        var footing = solver.CreateBody(position.ToSolver());
        // The costly search for the moment of impact is for fast bodies, and those ask for it themselves.
        footing.IgnoreCCD = true;
        return footing;
    }

    public static void Remove(Aether.Dynamics.Body solid)
    {
        if (solid.World == solver) solver.Remove(solid);
        solid.Tag = null;
    }

    public static void Enter(Collider collider)
    {
        collider.PresentIndex = present.Count;
        present.Add(collider);
    }

    public static void Leave(Collider collider)
    {
        var last = present[^1];
        present[collider.PresentIndex] = last;
        last.PresentIndex = collider.PresentIndex;
        present.RemoveAt(present.Count - 1);
        collider.PresentIndex = -1;
        Changed(collider);
    }

    public static void Unsettled(Collider collider) => unsettled.Add(collider);

    public static void Changed(Collider collider)
    {
        if (collider.HasChanged) return;
        collider.HasChanged = true;
        changed.Add(collider);
    }

    /// <summary>Moves a solver body outside a step; whatever leaned on it wakes up.</summary>
    public static void Place(Aether.Dynamics.Body solid, Vector2 position, float radians)
    {
        for (var edge = solid.ContactList; edge is not null; edge = edge.Next) edge.Other.Awake = true;
        Hold(solid, position, radians);
        ContactsAreStale = true;
    }

    /// <summary>Moves a solver body and disturbs nobody.</summary>
    public static void Hold(Aether.Dynamics.Body solid, Vector2 position, float radians)
    {
        var at = position.ToSolver();
        solid.SetTransformIgnoreContacts(ref at, radians);
    }

    /// <summary>Takes up everything that moved or changed since the last call.</summary>
    public static void Settle()
    {
        SettleColliders();
        if (Ground.IsDue) Ground.Settle();
    }

    /// <summary>The same but for the outlines of the ground, which take longer and are traced best for many pieces at once.</summary>
    public static void SettleColliders()
    {
        var moved = Transform.Moved;
        if (moved.Count == 0 && unsettled.Count == 0) return;
        for (var i = 0; i < moved.Count; i++)
        {
            var transform = moved[i];
            transform.IsNotedAsMoved = false;
            if (transform.IsGone) continue;
            foreach (var component in transform.sceneObject.ComponentList)
                if (component is Body { TakesPart: true } body) body.TakePose();
                else if (component is Collider collider) collider.Unsettle();
            // Only a pose that was read is noted when it changes again.
            _ = transform.LocalToWorld;
        }
        moved.Clear();
        for (var i = 0; i < unsettled.Count; i++) unsettled[i].Settle();
        unsettled.Clear();
    }

    static void Step()
    {
        Settle();
        foreach (var collider in present) collider.CheckLayer();
        foreach (var body in bodies) body.BeforeStep();
        foreach (var joint in Joints) joint.BeforeStep();
        if (ContactsAreStale)
        {
            // Setting the pose of any body has the solver look for new contacts everywhere.
            pointer.SetTransform(default, 0);
            ContactsAreStale = false;
        }
        solver.Step(Clock.FixedStep);
        foreach (var body in bodies) body.AfterStep();
        foreach (var joint in Joints)
            if (joint.TryBreak()) brokenJoints.Enqueue(joint);
        ReleaseDragged();
    }

    static void ReportBrokenJoints()
    {
        while (brokenJoints.TryDequeue(out var joint)) joint.ReportBreak();
    }

    /// <summary>A body below another one was dragged along when that was written; it goes its own way.</summary>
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
        foreach (var body in bodies) body.ShowBetweenSteps(share);
    }
}
