namespace Blastrix;

/// <summary>
/// Makes a resting burrower fall when the rock around it is blasted away. Otherwise it would stay in the air, out of reach of bombs.
/// </summary>
public class State_SinkToGround : MonoStateComponent
{
    const float TopSpeed = 8;

    [Authored] LayerMask _ground;
    /// <summary>From its centre to its feet.</summary>
    [Authored] float _height = 0.5f;
    float _speed;

    protected override void OnEnter()
    {
        base.OnEnter();
        _speed = 0;
        RegisterUpdate(UpdateMode.Update, Sink);
        UntilExit(() => UnregisterUpdate(UpdateMode.Update, Sink));
    }

    void Sink()
    {
        if (!IsRunning) return;
        var body = Actor.MovementTransform;
        var isHeld = Physics.Raycast(body.Position.XY(), -Vector2.UnitY, _height, new QueryFilter(_ground, WithTriggers: false)).IsHit;
        _speed = isHeld ? 0 : MathF.Min(_speed - Physics.Gravity.Y * Clock.Delta, TopSpeed);
        if (_speed > 0) body.Position -= Vector3.UnitY * (_speed * Clock.Delta);
    }
}
