/*
 * Walks, searches and collects from a transform's hierarchy, and writes its position, rotation,
 * scale or parent. The ForEachChild overloads stay with the direct children, while the traversals,
 * searches and tag collection recurse, so their call depth grows with the depth of the hierarchy.
 * No state is kept between calls: each works on the hierarchy as it is at that moment, so a
 * callback that changes it also changes what is visited next.
 */
namespace Norvane;

/// <summary>
/// Iterates over the hierarchy of transforms, and changes single coordinates. Iterations go in the order of the children, parents before
/// their children, and searches return the first match.
/// </summary>
public static class HTransformExtension
{
    public static void ForEachChild(this Transform transform, Action<Transform> action)
    {
        // ChildCount is read again before each pass. If the action detaches the current child and
        // the later ones move up, one is skipped: with A, B and C, detaching A puts B at index 0
        // while the loop goes on to C at 1. To detach children, iterate over the list from
        // GetFirstChildren.
        for (var i = 0; i < transform.ChildCount; i++) action(transform.GetChild(i));
    }

    public static void ForEachChild(this Transform transform, Action<Transform, int> action)
    {
        for (var i = 0; i < transform.ChildCount; i++) action(transform.GetChild(i), i);
    }

    // Parameters are passed to the action, so that no closure is needed.

    public static void ForEachChild<P1>(this Transform transform, Action<Transform, P1> action, P1 p1)
    {
        for (var i = 0; i < transform.ChildCount; i++) action(transform.GetChild(i), p1);
    }

    public static void ForEachChild<P1, P2>(this Transform transform, Action<Transform, P1, P2> action, P1 p1, P2 p2)
    {
        for (var i = 0; i < transform.ChildCount; i++) action(transform.GetChild(i), p1, p2);
    }

    public static void ForEachChild<P1, P2, P3>(this Transform transform, Action<Transform, P1, P2, P3> action, P1 p1, P2 p2, P3 p3)
    {
        for (var i = 0; i < transform.ChildCount; i++) action(transform.GetChild(i), p1, p2, p3);
    }

    /// <summary>
    /// The index comes before the extra values. With one extra value, a lambda with two parameters
    /// binds to the overload without an index, and one with three parameters binds to this one.
    /// </summary>
    public static void ForEachChild<P1>(this Transform transform, Action<Transform, int, P1> action, P1 p1)
    {
        for (var i = 0; i < transform.ChildCount; i++) action(transform.GetChild(i), i, p1);
    }

    public static void ForEachChild<P1, P2>(this Transform transform, Action<Transform, int, P1, P2> action, P1 p1, P2 p2)
    {
        for (var i = 0; i < transform.ChildCount; i++) action(transform.GetChild(i), i, p1, p2);
    }

    public static void ForEachChild<P1, P2, P3>(this Transform transform, Action<Transform, int, P1, P2, P3> action, P1 p1, P2 p2, P3 p3)
    {
        for (var i = 0; i < transform.ChildCount; i++) action(transform.GetChild(i), i, p1, p2, p3);
    }

    public static void DoForeachChild(this Transform transform, Action<Transform> action) => transform.ForEachChild(action);

    /// <summary>Calls the action for the transform and all its descendants.</summary>
    public static void TraverseAndExecute(this Transform current, Action<Transform> action)
    {
        // The action runs before the children are counted, so children that it adds to this
        // transform are visited too.
        action(current);
        for (var i = 0; i < current.ChildCount; i++) current.GetChild(i).TraverseAndExecute(action);
    }

    /// <summary>Calls the function for the transform and all its descendants, even after a false. Returns whether all were true.</summary>
    public static bool TraverseExecuteAndCheck(this Transform current, Func<Transform, bool> func)
    {
        var isTrue = func(current);
        // The &= operator evaluates its right side even when isTrue is already false. With && the
        // function would no longer run for the remaining subtrees.
        for (var i = 0; i < current.ChildCount; i++) isTrue &= current.GetChild(i).TraverseExecuteAndCheck(func);
        return isTrue;
    }

    /// <summary>Returns the first transform with this name, which can be the transform itself.</summary>
    public static Transform? FindNamedTransformInChildren(this Transform trans, string name) =>
        Find(trans, name, static (at, name) => at.name == name);

    /// <summary>
    /// The ordinal comparison is case-sensitive and independent of the culture: "Arm" is found in
    /// "LeftArm", but "arm" is not.
    /// </summary>
    public static Transform? FindTransformContainsStringInChildren(this Transform trans, string containedString) =>
        Find(trans, containedString, static (at, part) => at.name.Contains(part, StringComparison.Ordinal));

    /// <summary>
    /// Searches depth first and stops at the first match. The text is handed down as an argument,
    /// which lets the callers pass static lambdas that capture nothing.
    /// </summary>
    static Transform? Find(Transform at, string text, Func<Transform, string, bool> matches)
    {
        if (matches(at, text)) return at;
        for (var i = 0; i < at.ChildCount; i++)
            if (Find(at.GetChild(i), text, matches) is { } found) return found;
        return null;
    }

    /// <summary>Returns a child with this name or path. Direct children come before deeper ones.</summary>
    public static Transform? FindDeepChild(this Transform parent, string name)
    {
        // The parent itself is not tested. If the children are A, which contains an X, and another
        // X, this returns the direct X, while FindNamedTransformInChildren returns the one in A.
        // Below that level the first branch wins even if its match is deeper: of A/B/X and C/X,
        // the result is A/B/X.
        if (parent.Find(name) is { } near) return near;
        for (var i = 0; i < parent.ChildCount; i++)
            if (parent.GetChild(i).FindDeepChild(name) is { } found) return found;
        return null;
    }

    /// <summary>
    /// The children are copied into a new list, which stays the same when they are reparented
    /// later.
    /// </summary>
    public static List<Transform> GetFirstChildren(this Transform transform) => [.. transform.Children];

    /// <summary>Returns all descendants with the tag, or all if there is none. Children come before their parents.</summary>
    public static List<Transform> GetAllChildrenWithTag(this Transform transform, string? requiredTag = null)
    {
        var found = new List<Transform>();
        transform.InsertChildrenRecursive(found, requiredTag);
        return found;
    }

    /// <summary>
    /// Appends to the given list without clearing it, and never adds the starting transform. A null
    /// or empty tag accepts every descendant. For children A, which contains B, and C, the order is
    /// B, A, C. A child without the tag is left out, but its descendants are still checked.
    /// </summary>
    public static void InsertChildrenRecursive(this Transform transform, List<Transform> childrenList, string? requiredTag)
    {
        foreach (var child in transform.Children)
        {
            child.InsertChildrenRecursive(childrenList, requiredTag);
            if (requiredTag.IsNullOrEmpty() || child.sceneObject.Tag == requiredTag) childrenList.Add(child);
        }
    }

    /// <summary>
    /// Asks only the direct children, all with the same list; neither the transform itself nor
    /// grandchildren are asked.
    /// </summary>
    public static List<T> GetComponentsInFirstChildren<T>(this Transform transform)
    {
        var found = new List<T>();
        foreach (var child in transform.Children) child.GetComponents(found);
        return found;
    }

    /// <summary>
    /// Starting the search at each child instead of at the transform leaves out the transform's own
    /// components.
    /// </summary>
    public static List<T> GetComponentsInChildrenIgnoreSelf<T>(this Transform transform)
    {
        var found = new List<T>();
        foreach (var child in transform.Children) child.GetComponentsInChildren(found);
        return found;
    }

    /// <summary>
    /// Returns the child, not the new parent, so that further calls can be chained on it.
    /// </summary>
    public static Transform AddParent(this Transform transform, Transform? parent)
    {
        transform.SetParent(parent);
        return transform;
    }

    /// <summary>Sets the world scale, whatever the scales of the parents are.</summary>
    public static void SetGlobalScale(this Transform transform, Vector3 scale)
    {
        // Without a parent the divisor is 1, so the local scale equals the requested one. Under a
        // parent with scale 2, a requested 3 becomes a local 1.5.
        var above = transform.Parent?.WorldScale ?? Vector3.One;
        transform.LocalScale = new(Share(scale.X, above.X), Share(scale.Y, above.Y), Share(scale.Z, above.Z));

        // Under a parent scale of 0 no local scale can give the requested size, and the division
        // would give infinity or NaN, so the axis gets 0.
        static float Share(float size, float above) => above == 0 ? 0 : size / above;
    }

    public static void SetAllScale(this Transform transform, float value) => transform.LocalScale = new(value);
    public static void SetAllPosition(this Transform transform, float value) => transform.Position = new(value);
    public static void SetAllLocalPosition(this Transform transform, float value) => transform.LocalPosition = new(value);
    public static void SetAllRotation(this Transform transform, float value) => transform.EulerAngles = new(value);
    public static void SetAllLocalRotation(this Transform transform, float value) => transform.LocalEulerAngles = new(value);

    public static void ResetLocalValues(this Transform transform)
    {
        transform.ResetLocalPosRot();
        transform.LocalScale = Vector3.One;
    }

    /// <summary>
    /// Leaves the scale as it is, unlike ResetLocalValues.
    /// </summary>
    public static void ResetLocalPosRot(this Transform transform)
    {
        transform.LocalPosition = Vector3.Zero;
        transform.LocalRotation = Quaternion.Identity;
    }

    public static void TeleportWorld(this Transform tr, Transform other) => tr.SetPositionAndRotation(other.Position, other.Rotation);
    public static void TeleportWorld(this Transform tr, Vector3 position, Quaternion rotation) =>
        tr.SetPositionAndRotation(position, rotation);
    public static void MoveDelta(this Transform transform, Vector3 deltaPosition) => transform.Position += deltaPosition;

    /// <summary>
    /// A call with just x and y binds to the overload below, which needs no default values, and so
    /// sets z to 0. Pass z explicitly, even as null, to reach this one.
    /// </summary>
    public static void SetPositionWith(this Transform transform, float? x = null, float? y = null, float? z = null) =>
        transform.Position = transform.Position.With(x, y, z);
    /// <summary>For 2D: sets z to 0.</summary>
    public static void SetPositionWith(this Transform transform, float? x, float? y) =>
        transform.Position = transform.Position.With(x, y, 0);

    public static void SetPositionX(this Transform transform, float x) => transform.Position = transform.Position with { X = x };
    public static void SetPositionY(this Transform transform, float y) => transform.Position = transform.Position with { Y = y };
    public static void SetPositionZ(this Transform transform, float z) => transform.Position = transform.Position with { Z = z };
    /// <summary>
    /// Uses the world height, so the local y can differ from 0 under a parent.
    /// </summary>
    public static void Flatten(this Transform transform) => transform.SetPositionY(0);
}
