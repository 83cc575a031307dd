namespace Blastrix;

/// <summary>Blades that grow out of the unit's body and shrink back into it. Turned round half way, they go on from where they are.</summary>
public class SawBlades : Actor
{
    [Authored] Transform _modelParent;
    /// <summary>From the progress to the share of the full size.</summary>
    [Authored] AnimationCurve _bladeAnimationCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] float _bladesMoveInDuration = 0.3f;
    [Authored] float _minScale;
    [Authored] float _maxScale = 1;
    [Authored] SceneObject? _brokenBladeBlueprint;
    [Authored] BrokenBladePoint[] _brokenBladePositions = [];
    [Authored] SceneObject? _brokenBladeParticles;
    [Authored] AudioClip? _brokenBladeAudio;
    Routine? _routine;

    /// <summary>Where a piece appears when the blades break; the rotation is in degrees.</summary>
    public struct BrokenBladePoint
    {
        public Vector3 LocalPosition, LocalRotation;
    }

    /// <summary>Out, or on the way out.</summary>
    public bool IsActive { get; private set; }
    /// <summary>How far out, from 0 to 1.</summary>
    public float Percentage { get; private set; }

    // A pooled saw may be put away half grown; it must start from nothing the next time.
    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        Collapse();
    }

    public void ActivateBlades() => Move(true);
    public void DeactivateBlades() => Move(false);

    /// <summary>The blades vanish at once, and their pieces fly off.</summary>
    public void BreakBlades()
    {
        var (pool, center) = (GOPool ?? DefaultPoolProvider.GetGOPool()!, transform.Position);
        foreach (var point in _brokenBladePositions)
        {
            var position = transform.TransformPoint(point.LocalPosition);
            var piece = pool.Retrieve(_brokenBladeBlueprint!, position, transform.Rotation * Rotations.FromEuler(point.LocalRotation))!;
            piece.GetComponent<BrokenSawBlade>()!.Launch((position - center).XY());
        }
        if (_brokenBladeParticles is not null) pool.Retrieve(_brokenBladeParticles, center, transform.Rotation);
        if (_brokenBladeAudio is not null) PlaySoundExtension.Play(_brokenBladeAudio, center, volume: 1);
        Collapse();
    }

    void Collapse()
    {
        StopRoutine(_routine);
        (IsActive, Percentage) = (false, 0);
        if (_modelParent.IsAlive()) _modelParent.LocalScale = Vector3.UnitZ;
    }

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
