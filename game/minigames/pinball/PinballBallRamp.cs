namespace Blastrix;

/// <summary>Changes the speed of a ball that rolls over it.</summary>
public class PinballBallRamp : Component, ITriggerListener
{
    /// <summary>Whether the ball leaves in the ramp's upward direction. Otherwise, it keeps its own.</summary>
    [Authored] bool _redirectToUpDirection = true;
    [Authored] float _speedMultiplier = 1;
    [Authored] bool _disableOnPass;

    void ITriggerListener.WhenTriggerEntered(Collider other)
    {
        if (other.Body is not { } ball) return;
        var direction = HVectorMath.Normalize(ball.Velocity, out var speed);
        ball.Velocity = (_redirectToUpDirection ? transform.Up.XY() : direction) * speed * _speedMultiplier;
        if (_disableOnPass) sceneObject.SetActive(false);
    }
}
