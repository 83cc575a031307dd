namespace Blastrix;

/// <summary>Blades that grow out of the unit's body and shrink back into it. Turned round half way, they go on from where they are.</summary>
public class SawBlades : Actor
{
    [Authored] Transform _modelParent = null!;
    /// <summary>From the progress to the share of the full size.</summary>
    [Authored] AnimationCurve _bladeAnimationCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] float _bladesMoveInDuration = 0.3f;
    [Authored] float _minScale;
    [Authored] float _maxScale = 1;
    Routine? _routine;

    /// <summary>Out, or on the way out.</summary>
    public bool IsActive { get; private set; }
    /// <summary>How far out, from 0 to 1.</summary>
    public float Percentage { get; private set; }

    public void ActivateBlades() => Move(true);
    public void DeactivateBlades() => Move(false);

    void Move(bool isOut)
    {
        if (IsActive == isOut) return;
        IsActive = isOut;
        StopRoutine(_routine);
        _routine = StartRoutine(MoveTo(isOut ? 1 : 0));
    }

    IEnumerator MoveTo(float goal)
    {
        while (true)
        {
            var size = float.Lerp(_minScale, _maxScale, _bladeAnimationCurve.Evaluate(Percentage).Clamp01());
            _modelParent.LocalScale = new(size, size, 1);
            if (Percentage == goal) yield break;
            yield return null;
            Percentage = (Percentage + MathF.Sign(goal - Percentage) * Clock.Delta / _bladesMoveInDuration).Clamp01();
        }
    }
}
