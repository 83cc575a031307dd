namespace Blastrix;

/// <summary>Keeps its object above its actor, whose rotation it ignores.</summary>
public class EventMap_PlayerIndicator : ActorBehaviour
{
    [Authored] Vector3 _offset;

    protected override void OnActorBegin()
    {
        base.OnActorBegin();
        // It doesn't turn with the unit.
        transform.SetParent(null);
        RegisterUpdate(UpdateMode.LateUpdate, Follow);
    }

    void Follow() => transform.SetPositionAndRotation(Actor.MovementTransform.Position + _offset, Quaternion.Identity);
}
