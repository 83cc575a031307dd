namespace Blastrix;

/// <summary>A ledge that shakes while something is on it, breaks after a while, and rebuilds itself.</summary>
public class DestructablePlatform : Component
{
    const float RebuildSeconds = 0.25f;

    /// <summary>It shakes between the triggers "Fall" and "Reset".</summary>
    [Authored] Animator _animator;
    [Authored] TriggerArea2D _triggerArea;
    /// <summary>Seconds under load until it is certain to collapse. It collapses after the same time again.</summary>
    [Authored] float _fallDelay;
    /// <summary>How fast it recovers when nothing is on it.</summary>
    [Authored] float _fallDelayResetTimeMultiplier = 0.5f;
    [Authored] float _resetTime, _fallSpeed = 5, _fallDistance = 15;
    [Authored] Ease _fallEase = Ease.InSine;
    [Authored] float _perPartFallDelay = 0.1f, _partScaleDownDelay = 0.5f, _partScaleDownDuration = 0.5f;
    /// <summary>In the order in which they fall.</summary>
    [Authored] Transform[] _fallingParts = [];
    [Authored] SimplePlaySoundSettings _fallSound = new();

    RestPose[] _initPartPositions = [];
    bool _isShaking;

    protected override void WhenCreated() => _initPartPositions = [.. _fallingParts.Select(part => new RestPose(part))];

    // Its place may have been deactivated during a fall.
    protected override void WhenEnabled()
    {
        _isShaking = false;
        foreach (var part in _initPartPositions) part.Restore();
        StartRoutine(Run());
    }

    IEnumerator Run()
    {
        var fallSeconds = _fallDistance / _fallSpeed;
        while (true)
        {
            for (var countdown = _fallDelay; countdown > 0;)
            {
                yield return Wait.Frame;
                Shake(_triggerArea.TriggeredActors.Count > 0);
                countdown = _isShaking ? countdown - Clock.Delta
                    : MathF.Min(_fallDelay, countdown + Clock.Delta * _fallDelayResetTimeMultiplier);
            }
            yield return Wait.Seconds(_fallDelay);
            Collapse(fallSeconds);
            yield return Wait.Seconds(fallSeconds + _resetTime + _perPartFallDelay * _fallingParts.Length);
            Rebuild();
        }
    }

    void Shake(bool isShaking)
    {
        if (isShaking != _isShaking) _animator.SetTrigger(isShaking ? "Fall" : "Reset");
        _isShaking = isShaking;
    }

    void Collapse(float fallSeconds)
    {
        Shake(false);
        _fallSound.PlaySound(transform.Position.XY());
        foreach (var (index, part) in _fallingParts.Index())
        {
            var delay = _perPartFallDelay * index;
            part.MoveYTo(part.Position.Y - _fallDistance, fallSeconds).Eased(_fallEase).Delayed(delay);
            part.ScaleTo(0, _partScaleDownDuration).Delayed(delay + _partScaleDownDelay);
        }
    }

    void Rebuild()
    {
        foreach (var part in _initPartPositions)
        {
            part.Restore();
            part.Transform.LocalScale = Vector3.Zero;
            part.Transform.ScaleTo(1, RebuildSeconds).Eased(Ease.OutBack);
        }
    }
}
