namespace Blastrix;

/// <summary>
/// Lets a clip turn its enemy towards the target at the start of the wind-up. The attack then keeps that direction, so it can be dodged.
/// </summary>
public class ClipFacing : Component
{
    public void FaceTarget()
    {
        if (GetComponentInParent<IActor>() is { } enemy && enemy.TryGetDataSet<DS_ActorTargeting>()?.ClosestTarget is { } target)
            enemy.MovementTransform.TurnTowards(target.MovementTransform.Position.X, 180);
    }
}
