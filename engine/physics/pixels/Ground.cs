namespace Engine;

/// <summary>Connects adjacent pieces of ground, and moves bodies out of them.</summary>
static class Ground
{
    /// <summary>Pieces with at most this distance count as connected.</summary>
    const float Gap = 0.02f;

    static readonly List<GroundCollider> due = [], ringed = [];
    static readonly List<Collider> near = [];
    static readonly List<GroundCollider.Chain> fresh = [];
    static readonly List<(GroundCollider, GroundCollider.Chain)> unlinked = [];

    public static bool IsDue => due.Count > 0;

    public static void Clear()
    {
        foreach (var piece in due) piece.IsDue = false;
        due.Clear();
    }

    /// <summary>Marks the piece, so that its outline is updated before the next query or step.</summary>
    public static void Due(GroundCollider piece)
    {
        if (piece.IsDue) return;
        piece.IsDue = true;
        due.Add(piece);
    }

    /// <summary>Called when something has changed in this box; adjacent pieces then check their borders again.</summary>
    public static void Disturb(in Box box, GroundCollider except)
    {
        FindBeside(box, except, ringed);
        foreach (var piece in ringed) piece.LookAgain(box);
        ringed.Clear();
    }

    public static void FindBeside(in Box box, GroundCollider except, List<GroundCollider> found)
    {
        if (box.IsEmpty) return;
        near.Clear();
        var around = box.Grown(Gap);
        PhysicsWorld.Solids.Find(around, near);
        if (near.Count > 1) near.Sort(Collider.ByOrder);
        foreach (var collider in near)
            if (collider is GroundCollider { IsStanding: true } piece && piece != except && piece.Box.Overlaps(around)) found.Add(piece);
    }

    public static void Settle()
    {
        foreach (var piece in due)
        {
            fresh.Clear();
            piece.Trace(fresh);
            foreach (var chain in fresh) unlinked.Add((piece, chain));
        }
        Clear();
        foreach (var (piece, chain) in unlinked) Link(piece, chain);
        unlinked.Clear();
    }

    /// <summary>
    /// Tells the solver how the line continues before and after a chain. Otherwise, bodies would bump into the corner between two chains.
    /// </summary>
    static void Link(GroundCollider piece, GroundCollider.Chain chain)
    {
        var pose = piece.Pose;
        ringed.Clear();
        ringed.Add(piece);
        if (piece.IsStanding) FindBeside(piece.Box, piece, ringed);
        var end = pose.Apply(chain.Points[^1]);
        var start = pose.Apply(chain.Points[0]);
        GroundCollider.Chain? after = null, before = null;
        GroundCollider? afterPiece = null, beforePiece = null;
        foreach (var other in ringed)
        {
            if (after is null && (after = other.FindEnd(end, first: true, chain)) is not null) afterPiece = other;
            if (before is null && (before = other.FindEnd(start, first: false, chain)) is not null) beforePiece = other;
        }
        ringed.Clear();
        if (after is not null)
        {
            chain.Solid!.NextVertex = pose.Undo(afterPiece!.Pose.Apply(after.Points[1])).ToSolver();
            after.Solid!.PrevVertex = afterPiece.Pose.Undo(pose.Apply(chain.Points[^2])).ToSolver();
        }
        if (before is not null)
        {
            chain.Solid!.PrevVertex = pose.Undo(beforePiece!.Pose.Apply(before.Points[^2])).ToSolver();
            before.Solid!.NextVertex = beforePiece.Pose.Undo(pose.Apply(chain.Points[1])).ToSolver();
        }
    }

    /// <summary>Moves a body whose centre is inside the ground to the nearest free surface.</summary>
    public static void PushOut(Body body, Vector2 middle, float radius, int layers)
    {
        if (FindAt(middle, layers) is null) return;
        var surface = middle;
        for (var reach = 1f; reach <= 64; reach *= 2)
        {
            near.Clear();
            PhysicsWorld.Solids.Find(new Box(middle, middle).Grown(reach), near);
            var distance = reach;
            foreach (var collider in near)
                if (collider is GroundCollider ground && (layers & 1 << ground.sceneObject.Layer) != 0) distance = ground.NearestOnOutline(middle, distance, ref surface);
            if (distance >= reach) continue;

            var outwards = distance > 1e-4f ? (surface - middle) / distance : Vector2.UnitY;
            body.PutBack(surface + outwards * (radius + 0.005f) - middle, outwards);
            return;
        }
    }

    static GroundCollider? FindAt(Vector2 point, int layers)
    {
        near.Clear();
        PhysicsWorld.Solids.Find(new Box(point, point), near);
        foreach (var collider in near)
            if (collider is GroundCollider ground && (layers & 1 << ground.sceneObject.Layer) != 0 && ground.Holds(point)) return ground;
        return null;
    }
}
