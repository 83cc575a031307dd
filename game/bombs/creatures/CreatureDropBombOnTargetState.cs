namespace Blastrix;

/// <summary>Places a bomb on each of the creature's targets when its head is near, at most one per check.</summary>
public class CreatureDropBombOnTargetState : CreatureState
{
    static readonly Vector3 _inFrontOfTarget = new(0, 0, -0.3f);

    [Authored, Resolved] DSGetter<ISubBombSpawnerService> _subBombSpawnerService = new();
    [Authored] float _checkDelay = 0.25f;
    [Authored] float _bombDropDistance = 1;

    protected override IEnumerator Live()
    {
        List<Vector3> remaining = [.. Creature.MovementTargets];
        var checkTimer = new Timer(_checkDelay);
        while (remaining.Count > 0)
        {
            if (checkTimer.IsFinished || Creature.WormActiveTimer.IsFinished)
            {
                BombFirstInReach(remaining);
                checkTimer.Reset();
            }
            else checkTimer.Tick();
            yield return Wait.Frame;
        }
        FinishIfNot();
    }

    void BombFirstInReach(List<Vector3> targets)
    {
        for (var i = 0; i < targets.Count; i++)
        {
            if (Vector3.Distance(targets[i], Head.Position) >= _bombDropDistance) continue;
            var bomb = _subBombSpawnerService.Required.SpawnSubBomb(targets[i] + _inFrontOfTarget, Quaternion.Identity,
                useStackedAttributes: true);
            bomb.UserActor = Actor.UserActor;
            bomb.sceneObject.SetActive(true);
            bomb.BeginIfNot();
            targets.RemoveAt(i);
            return;
        }
    }
}
