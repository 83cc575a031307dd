namespace Blastrix;

/// <summary>Raises an event for the hit that takes an enemy's last health.</summary>
public class State_SendEnemyKilledOnDie : AttributeHandleOwnerState
{
    [Authored] EventField<EnemyKilledArgs> _enemyKilledEvent = new();

    protected override bool RegisterModificationApplied => true;
    protected override bool RegisterValueChange => false;

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        base.OnModificationApplied(args, change);
        if (change.IsLethal) _enemyKilledEvent.Raise(Actor, new(Actor, args.Applier, args.RequesterFinalUser));
    }
}

/// <param name="KillingActor">The actor that applied the lethal change.</param>
/// <param name="KillerFinalUser">The end of that actor's chain of users, such as the player's unit.</param>
public readonly record struct EnemyKilledArgs(IActor KilledActor, IActor? KillingActor, IActor? KillerFinalUser)
{
    public string KilledEnemyID => KilledActor.ActorID;
}
