using Aether = nkast.Aether.Physics2D;

namespace Engine;

/// <summary>Finds colliders by their position.</summary>
sealed class ColliderTree
{
    readonly Aether.Collision.DynamicTree<Collider> _tree = new();
    readonly Aether.Collision.BroadPhaseQueryCallback _collect;
    readonly Aether.Collision.BroadPhaseRayCastCallback _collectAlong;
    List<Collider> _found = [];

    public ColliderTree()
    {
        _collect = leaf =>
        {
            _found.Add(_tree.GetUserData(leaf));
            return true;
        };
        _collectAlong = (ref Aether.Collision.RayCastInput input, int leaf) =>
        {
            _found.Add(_tree.GetUserData(leaf));
            return input.MaxFraction;
        };
    }

    public int Add(Collider collider, in Box box)
    {
        var bounds = Convert(box);
        var leaf = _tree.AddProxy(ref bounds);
        _tree.SetUserData(leaf, collider);
        return leaf;
    }

    public void Move(int leaf, in Box box)
    {
        var bounds = Convert(box);
        _tree.MoveProxy(leaf, ref bounds, default);
    }

    public void Remove(int leaf)
    {
        // The tree keeps free nodes as they are. Through the user data, they would keep the collider's whole scene in memory.
        _tree.SetUserData(leaf, null!);
        _tree.RemoveProxy(leaf);
    }

    /// <summary>Adds all colliders near the box to the list.</summary>
    public void Find(in Box box, List<Collider> into)
    {
        _found = into;
        var bounds = Convert(box);
        _tree.Query(_collect, ref bounds);
    }

    /// <summary>Adds all colliders near the line to the list.</summary>
    public void FindAlong(Vector2 from, Vector2 to, List<Collider> into)
    {
        _found = into;
        var input = new Aether.Collision.RayCastInput { Point1 = from.ToSolver(), Point2 = to.ToSolver(), MaxFraction = 1 };
        _tree.RayCast(_collectAlong, ref input);
    }

    static Aether.Collision.AABB Convert(in Box box) => new(box.Min.ToSolver(), box.Max.ToSolver());
}

static class SolverVectors
{
    public static Aether.Common.Vector2 ToSolver(this Vector2 v) => new(v.X, v.Y);
    public static Vector2 ToEngine(this Aether.Common.Vector2 v) => new(v.X, v.Y);
}
