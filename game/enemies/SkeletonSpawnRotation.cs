namespace Blastrix;

/// <summary>Turns a figure into view from edge-on whenever it is enabled.</summary>
public class SkeletonSpawnRotation : Component
{
    [Authored] float _rotateBackDelay, _rotateDuration;
    Tween? _turn;

    protected override void WhenEnabled()
    {
        transform.EulerAngles = new(0, 90, 0);
        _turn = transform.TurnLocalTo(Quaternion.Identity, _rotateDuration).Delayed(_rotateBackDelay).Eased(Ease.InSine);
    }

    protected override void WhenDisabled() => _turn?.Kill();
}
