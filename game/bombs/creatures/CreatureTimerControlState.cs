namespace Blastrix;

/// <summary>Ends a creature's life when its time is up.</summary>
public class CreatureTimerControlState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BlastrixCreature> _creatureDataset = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        UntilExit(StopAllRoutines);
        StartRoutine(CountLife(_creatureDataset.Required));
    }

    IEnumerator CountLife(DS_BlastrixCreature creature)
    {
        var life = creature.WormActiveTimer = new(creature.WormActiveTime);
        while (!life.IsFinished)
        {
            life.Tick();
            yield return Wait.Frame;
        }
        creature.OnCreatureLifeEnded?.Invoke(Actor);
        FinishIfNot();
    }
}
