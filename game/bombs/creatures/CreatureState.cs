namespace Blastrix;

/// <summary>Base class for states that run during their creature's life, and finish when it dies.</summary>
[ListedAfter(typeof(CreatureTimerControlState))]
public abstract class CreatureState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BlastrixCreature> _creatureDataset = new();

    protected DS_BlastrixCreature Creature => _creatureDataset.Required;
    protected Transform Head => Creature.Head;

    protected override void OnEnter()
    {
        base.OnEnter();
        UntilExit(Creature.RunWhileAlive(this, Live(), FinishIfNot));
    }

    protected abstract IEnumerator Live();
}
