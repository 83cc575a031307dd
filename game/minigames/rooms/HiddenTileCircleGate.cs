namespace Blastrix;

/// <summary>The gate in a ring's gap. It closes behind the unit and stops the ring.</summary>
public class HiddenTileCircleGate : Component, ITriggerListener
{
    [Authored] SceneObject _gatePassageAllowed, _gatePassageNotAllowed;
    [Authored] HiddenTileCircleRotate? _hiddenCircleRotate;
    [Authored] InteractionFilter _filter = new();

    public bool IsGateClosed
    {
        get;
        set
        {
            field = value;
            _gatePassageAllowed.SetActive(!value);
            _gatePassageNotAllowed.SetActive(value);
        }
    }

    protected override void WhenEnabled() => IsGateClosed = false;

    void ITriggerListener.WhenTriggerEntered(Collider other)
    {
        if (IsGateClosed || !_filter.ApplyFilter(other.sceneObject, out _)) return;
        IsGateClosed = true;
        _hiddenCircleRotate?.DisableRotation();
    }
}

/// <summary>Rotates a ring back and forth between two angles, or leaves that to the object's quick animation.</summary>
public class HiddenTileCircleRotate : Component
{
    [Authored] bool _useQuickAnim;
    /// <summary>Degrees per second.</summary>
    [Authored] float _rotateSpeed = 30;
    [Authored] Vector2 _rotateZMinMax;
    [Authored] Ease _ease = Ease.InOutSine;

    protected override void WhenEnabled()
    {
        if (_useQuickAnim) GetComponent<QuickAnimComponent>()!.enabled = true;
        else StartRoutine(Swing());
    }

    protected override void WhenDisabled() => Tweens.Kill(transform);

    /// <summary>The ring keeps its angle.</summary>
    public void DisableRotation()
    {
        StopAllRoutines();
        Tweens.Kill(transform);
        if (_useQuickAnim) GetComponent<QuickAnimComponent>()!.enabled = false;
    }

    // Rotate by the difference, because rotating to an angle would take the shorter way.
    IEnumerator Swing()
    {
        var (next, after) = (_rotateZMinMax.X, _rotateZMinMax.Y);
        var seconds = MathF.Abs(next - after) / _rotateSpeed;
        for (var angle = MathF.IEEERemainder(transform.LocalEulerAngles.Z, 360); ; (angle, next, after) = (next, after, next))
        {
            transform.TurnBy(next - angle, seconds).Eased(_ease);
            yield return Wait.Seconds(seconds);
            Tweens.Kill(transform);
            transform.LocalRotation = Rotations.AboutZ(next);
        }
    }
}
