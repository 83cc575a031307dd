/*
 * Records how much scale the object has per unit of the rectangle's width and height, then
 * multiplies the rectangle's present size by these ratios in the late tick. Nothing is scaled
 * until SetTargetRect has been given a rectangle, which WhenStarted does with the authored one.
 */
namespace Blastrix;

/// <summary>Scales its object in proportion to the size of a rectangle, relative to their initial scale and size.</summary>
public class RectScaleBinder : Component
{
    public enum BindMode { Width = 0, Height = 1, Min = 2, Max = 3 }

    [Authored] RectTransform? _targetRect;
    [Authored] BindMode _bindMode;
    [Authored] bool _preserveAspectRatio = true;
    [Authored] bool _updateEveryFrame = true;
    Vector3 _initialScale;
    float _scaleToWidthRatio, _scaleToHeightRatio;
    bool _initialized;

    protected override void WhenStarted() => SetTargetRect(_targetRect);

    protected override void WhenLateTicked()
    {
        if (!_updateEveryFrame || !_initialized || !_targetRect.IsAlive()) return;
        // For example, a scale of 1 at a width of 200 gives a ratio of 0.005, so a width of 300
        // gives a scale of 1.5.
        var scale = _targetRect.Size * new Vector2(_scaleToWidthRatio, _scaleToHeightRatio);
        if (_preserveAspectRatio) scale = new(GetUniformScale(scale.X, scale.Y));
        transform.LocalScale = new(scale, _initialScale.Z);
    }

    public void SetTargetRect(RectTransform? target)
    {
        (_targetRect, _initialized) = (target, target is not null);
        if (target is null)
        {
            Log.Warning("[RectScaleBinder] Target RectTransform is not assigned on " + name);
            return;
        }
        // Measured anew on each call, so a second target starts from the scale that the first one
        // left.
        _initialScale = transform.LocalScale;
        // A width of 0 gives a ratio of 0 instead of a division by zero.
        _scaleToWidthRatio = target.Size.X > 0 ? _initialScale.X / target.Size.X : 0;
        _scaleToHeightRatio = target.Size.Y > 0 ? _initialScale.Y / target.Size.Y : 0;
    }

    public float GetUniformScale(float scaleX, float scaleY) => _bindMode switch
    {
        BindMode.Width => scaleX,
        BindMode.Height => scaleY,
        BindMode.Min => Math.Min(scaleX, scaleY),
        _ => Math.Max(scaleX, scaleY),
    };
}
