namespace Blastrix;

/// <summary>Lets a thrown collectable fly freely for a moment, then pulls it to the unit, so that it cannot get lost in the rock.</summary>
public class ACM_DrawnToUnit : ActorBehaviour
{
    const float Acceleration = 30, Steering = 10, LongestPull = 2;

    [Authored] Body _body;
    [Authored] Collider _trigger;
    [Authored] float _delay = 0.6f;
    float _pullStart;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        (_pullStart, _trigger.enabled) = (Clock.Now + _delay, false);
        RegisterUpdate(UpdateMode.Update, Pull);
    }

    // Collect the item now, or it would be lost.
    protected override void WhenQuitting()
    {
        if (Actor is { IsRunning: true }) Actor.GetDataSet<ICollectableItem>().Collect(null);
    }

    void Pull()
    {
        var (item, seconds) = (Actor.GetDataSet<ICollectableItem>(), Clock.Now - _pullStart);
        if (item.IsCollected) _body.Type = BodyType.Static;
        else if (seconds > LongestPull || !BrixGameStateProvider.IsPlayerReleased) item.Collect(null);
        else if (seconds > 0)
        {
            (_trigger.enabled, _body.GravityScale) = (true, 0);
            var wanted = _body.Position.DirectionTo(BRIXPlayerHelper_Blastrix.MovementTransform.Position.XY()) * (Acceleration * seconds);
            _body.Velocity = Vector2.Lerp(_body.Velocity, wanted, (Steering * Clock.Delta).Clamp01());
        }
    }
}
