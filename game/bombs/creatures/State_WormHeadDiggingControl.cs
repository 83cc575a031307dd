namespace Blastrix;

/// <summary>Digs with small explosions at the creature's head, and with a last one when it dies.</summary>
[ListedAfter(typeof(CreatureTimerControlState))]
public class State_WormHeadDiggingControl : State_BombExplosionControlBase
{
    [Authored, Resolved] DSGetter<DS_BlastrixCreature> _wormDataSet = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        UntilExit(_wormDataSet.Required.RunWhileAlive(this, Dig(_wormDataSet.Required), FinishIfNot));
    }

    IEnumerator Dig(DS_BlastrixCreature worm)
    {
        var digTimer = new Timer(worm.DigDelay);
        do
        {
            while (!digTimer.IsFinished && !worm.WormActiveTimer.IsFinished)
            {
                digTimer.Tick();
                yield return Wait.Frame;
            }
            Explode(finishAfterExplosion: false, customPosition: worm.Head.Position + worm.Head.Right * worm.PositionOffset,
                shakeScreen: false, isUrgent: worm.IsUrgent);
            digTimer.Reset();
            yield return Wait.Frame;
        } while (!worm.WormActiveTimer.IsFinished);
        FinishIfNot();
    }
}
