using Aether = nkast.Aether.Physics2D;

namespace Engine;

/// <summary>Finds colliders by their position.</summary>
sealed class ColliderTree
{
    readonly Aether.Collision.DynamicTree<Collider> tree = new();
    readonly Aether.Collision.BroadPhaseQueryCallback collect;
    readonly Aether.Collision.BroadPhaseRayCastCallback collectAlong;
    List<Collider> found = [];

    public ColliderTree()
    {
        collect = leaf =>
        {
            found.Add(tree.GetUserData(leaf));
            return true;
        };
        collectAlong = (ref Aether.Collision.RayCastInput input, int leaf) =>
        {
            found.Add(tree.GetUserData(leaf));
            return input.MaxFraction;
        };
    }

    public int Add(Collider collider, in Box box)
    {
        var bounds = Convert(box);
        var leaf = tree.AddProxy(ref bounds);
        tree.SetUserData(leaf, collider);
        return leaf;
    }

    public void Move(int leaf, in Box box)
    {
        var bounds = Convert(box);
        tree.MoveProxy(leaf, ref bounds, default);
    }

    public void Remove(int leaf)
    {
        // The tree keeps free nodes as they are. Through the user data, they would keep the collider's whole scene in memory.
        tree.SetUserData(leaf, null!);
        tree.RemoveProxy(leaf);
    }

    /// <summary>Adds all colliders near the box to the list.</summary>
    public void Find(in Box box, List<Collider> into)
    {
        found = into;
        var bounds = Convert(box);
        tree.Query(collect, ref bounds);
    }

    /// <summary>Adds all colliders near the line to the list.</summary>
    public void FindAlong(Vector2 from, Vector2 to, List<Collider> into)
    {
        found = into;
        var input = new Aether.Collision.RayCastInput { Point1 = from.ToSolver(), Point2 = to.ToSolver(), MaxFraction = 1 };
        tree.RayCast(collectAlong, ref input);
    }

    static Aether.Collision.AABB Convert(in Box box) => new(box.Min.ToSolver(), box.Max.ToSolver());
}

static class SolverVectors
{
    public static Aether.Common.Vector2 ToSolver(this Vector2 v) => new(v.X, v.Y);
    public static Vector2 ToEngine(this Aether.Common.Vector2 v) => new(v.X, v.Y);
}
