namespace Blastrix;

/// <summary>Helpers for the states of enemies.</summary>
public static class EnemyStateExtensions
{
    /// <summary>Returns the enemy: the user of the state's actor, such as an ability's, or else the actor itself.</summary>
    public static IActor Owner(this MonoStateComponent state) => state.UserOfMain ?? state.Actor;

    public static AIMovement OwnerMovement(this MonoStateComponent state) => state.Owner().MovementTransform.GetComponent<AIMovement>()!;

    /// <summary>Returns false for a null key.</summary>
    public static bool HasTag(this IActor actor, GenericKey? key) => key is not null && actor.ContainsTag(key.ID);

    public static bool HasAnyTag(this IActor actor, List<GenericKey> keys)
    {
        foreach (var key in keys)
            if (actor.ContainsTag(key.ID)) return true;
        return false;
    }

    public static bool HasAllTags(this IActor actor, List<GenericKey> keys)
    {
        foreach (var key in keys)
            if (!actor.ContainsTag(key.ID)) return false;
        return true;
    }

    /// <summary>Turns about the vertical axis towards a point. Yaw 0 faces right, 180 left.</summary>
    public static void TurnTowards(this Transform body, float targetX, float maxDegrees)
    {
        var wanted = targetX > body.Position.X ? 0f : 180f;
        var right = body.Right;
        var yaw = float.RadiansToDegrees(MathF.Atan2(MathF.Abs(right.Z), right.X));
        var turned = yaw + Math.Clamp(wanted - yaw, -maxDegrees, maxDegrees);
        if (MathF.Abs(turned - yaw) > 1e-3f) body.Rotation = Rotations.FromEuler(new(0, turned, 0));
    }
}
