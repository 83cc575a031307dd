namespace Blastrix;

/// <summary>Releases a ring of worms that dig on their own, and ends when the last one dies.</summary>
public class State_Bomb_ChaosWorms : State_CreatureBomb
{
    const string CheckoutReason = "RandomMovingWorms";

    [Authored] GenericKey _cameraKey;
    /// <summary>Seconds between two worms.</summary>
    [Authored] float _wormDelay;
    IActor? _latest;

    public int WormCount => BombAttributes.SpawnCount;

    protected override void OnEnter()
    {
        base.OnEnter();
        _latest = null;
        if (WormCount > 0) StartRoutine(ReleaseWorms());
        else Finish(CheckoutReason);
    }

    protected override void CreatureLifeEnded(IActor worm)
    {
        if (worm == _latest) Finish(CheckoutReason);
    }

    IEnumerator ReleaseWorms()
    {
        Lease.ChangeCamera(_cameraKey);
        for (var i = 0; i < WormCount; i++)
        {
            var worm = ReleaseOutwards(360f / WormCount * i);
            if (i == WormCount - 1) _latest = worm;
            yield return Wait.Seconds(_wormDelay);
        }
    }
}
