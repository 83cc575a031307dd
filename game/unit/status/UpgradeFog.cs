/*
 * Clears fog from the screen by animating the mask of one material. WhenCreated gives the
 * container's sprites a shared clone, DisappearFog shows the container and starts Dissolve, and
 * Dissolve moves the mask values along the curves and hides the container at the end. _dissolve is
 * set while this runs.
 */
namespace Blastrix;

/// <summary>Fog over a part of the screen that opens from one point.</summary>
[Toolkit]
public class UpgradeFog : Component
{
    [Authored] SceneObject _container;
    [Authored] Material _orgMaterial;
    [Authored] float _duration = 1;
    [Authored] AnimationCurve _maskSizeCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] AnimationCurve _maskPositionCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] AnimationCurve _maskEdgeCurve = AnimationCurve.Linear(0, 0, 1, 1);
    /// <summary>The point from which it opens.</summary>
    [Authored] Transform _testPoint;
    Material _instanceMaterial = null!;
    Routine? _dissolve;

    protected override void WhenCreated()
    {
        _instanceMaterial = Objects.Clone(_orgMaterial);
        foreach (var sprite in _container.GetComponentsInChildren<SpriteRenderer>()) sprite.SharedMaterial = _instanceMaterial;
    }

    protected override void WhenDisabled()
    {
        // An interrupted dissolve counts as finished, so no half-open fog is left when the object
        // is enabled again.
        if (_dissolve is not null) _container.SetActive(false);
        _dissolve = null;
    }

    public void DisappearFog()
    {
        _container.SetActive(true);
        StopRoutine(_dissolve);
        _dissolve = StartRoutine(Dissolve(_testPoint.Position.XY()));
    }

    IEnumerator Dissolve(Vector2 start)
    {
        for (var timer = new Timer(_duration); timer.Tick();)
        {
            var share = timer.Percentage;
            _instanceMaterial.SetFloat("_MaskSize", _maskSizeCurve.Evaluate(share));
            // The curve lowers the mask: a start y of 10 and a curve value of 0.5 give 9.5.
            _instanceMaterial.SetVector("_MaskPosition", new(start.X, start.Y - _maskPositionCurve.Evaluate(share), 0, 0));
            _instanceMaterial.SetFloat("_MaskEdge", _maskEdgeCurve.Evaluate(share));
            yield return null;
        }
        _container.SetActive(false);
        _dissolve = null;
    }
}
