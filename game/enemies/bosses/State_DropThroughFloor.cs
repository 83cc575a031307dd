namespace Blastrix;

/// <summary>On a dead boss: makes it drop out of sight when the floor opens. Otherwise it would stay in the air over the hole.</summary>
public class State_DropThroughFloor : MonoStateComponent
{
    const float Probe = 0.5f, Drop = 16, DropSeconds = 1.4f;
    static readonly Wait _pollInterval = Wait.Seconds(0.1f);
    static readonly QueryFilter _floors = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Environment);

    [Authored] SceneObject _look;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Watch(Actor.MovementTransform));
        UntilExit(StopAllRoutines);
    }

    IEnumerator Watch(Transform boss)
    {
        while (Physics.OverlapPoint(boss.Position.XY() - new Vector2(0, Probe), _floors) is not null) yield return _pollInterval;
        yield return boss.MoveYTo(boss.Position.Y - Drop, DropSeconds).Eased(Ease.InQuad);
        _look.SetActive(false);
    }
}
