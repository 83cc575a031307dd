namespace Blastrix;

/// <summary>
/// Blades that extend from the unit's body and retract. If the direction changes halfway, they continue from their current position.
/// </summary>
public class SawBlades : Actor
{
    [Authored] Transform _modelParent;
    /// <summary>The blade's size by progress.</summary>
    [Authored] AnimationCurve _bladeAnimationCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] float _bladesMoveInDuration = 0.3f;
    [Authored] float _minScale;
    [Authored] float _maxScale = 1;
    [Authored] SceneObject? _brokenBladeBlueprint;
    [Authored] BrokenBladePoint[] _brokenBladePositions = [];
    [Authored] SceneObject? _brokenBladeParticles;
    [Authored] AudioClip? _brokenBladeAudio;
    Routine? _routine;

    /// <summary>The position of a fragment when the blades break; the rotation is in degrees.</summary>
    public struct BrokenBladePoint
    {
        public Vector3 LocalPosition, LocalRotation;
    }

    /// <summary>True while extended or extending.</summary>
    public bool IsActive { get; private set; }
    /// <summary>How far they are extended, from 0 to 1.</summary>
    public float Percentage { get; private set; }

    // A pooled saw may be returned half extended, but must start retracted.
    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        Collapse();
    }

    public void ActivateBlades() => Move(true);
    public void DeactivateBlades() => Move(false);

    /// <summary>Hides the blades at once and throws off their fragments.</summary>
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
