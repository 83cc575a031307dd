namespace Blastrix;

/// <summary>The base of states that work for as long as their creature lives, and finish when it dies.</summary>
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
