namespace Blastrix;

/// <summary>Keeps its object above its actor, whose rotation it ignores.</summary>
public class EventMap_PlayerIndicator : ActorBehaviour
{
    [Authored] Vector3 _offset;

    protected override void OnActorBegin()
    {
        base.OnActorBegin();
        RegisterUpdate(UpdateMode.LateUpdate, Follow);
    }

    void Follow() => transform.SetPositionAndRotation(Actor.MovementTransform.Position + _offset, Quaternion.Identity);
}
