namespace Blastrix;

/// <summary>Lets the unit pass through a boss, which could otherwise pin it to a wall.</summary>
public class State_LetPlayerPass : MonoStateComponent
{
    protected override void OnEnter()
    {
        base.OnEnter();
        var body = Actor.MovementTransform.GetComponent<Collider>()!;
        foreach (var collider in BRIXPlayerHelper_Blastrix.MovementTransform.GetComponentsInChildren<Collider>(includeInactive: true))
            if (!collider.IsTrigger) body.IgnoreContacts(collider);
        FinishIfNot();
    }
}
