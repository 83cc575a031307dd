/*
 * Listens to changes of the unit's attributes while the state is active, and sends one event for a
 * lethal change that can be traced to an attacker.
 */
namespace Blastrix;

/// <summary>Reports what has destroyed the player's unit. Accidents without an attacker are not reported.</summary>
public class State_PlayerDamageAnalytic : HandleAnalyticEventsBaseState
{
    [Authored, Resolved] DSGetter<IAttributeModificationHandler> _playerDamagable = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        // Kept in a local, so that the exit callback detaches from the same object it was attached
        // to.
        var health = _playerDamagable.Required;
        health.onModificationApplied += OnModificationApplied;
        UntilExit(() => health.onModificationApplied -= OnModificationApplied);
    }

    void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        if (change.IsLethal && args.RequesterFinalUser is { } killer) Send("Died", killer.ActorID, "PlayTime", GetPlayTimeTextRaw());
    }
}
