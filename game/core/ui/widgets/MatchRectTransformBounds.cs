namespace Blastrix;

/// <summary>Gives its rectangle the position and size of another one, anywhere in the UI, when enabled or called.</summary>
[Toolkit]
public class MatchRectTransformBounds : Component
{
    [Authored] RectTransform? _targetRect;
    [Authored] bool _preserveAnchors = true;
    [Authored] bool _matchPosition = true;
    [Authored] Vector2 _positionOffset;
    [Authored] RectTransform? _selfRect;

    protected override void WhenEnabled() => MatchBounds();

    public void SetTarget(RectTransform? newTarget)
    {
        _targetRect = newTarget;
        MatchBounds();
    }

    public void MatchBounds()
    {
        _selfRect ??= transform as RectTransform;
        if (!_targetRect.IsAlive()) Log.Warning("Target RectTransform is not assigned.", this);
        else if (_selfRect?.Parent is null) Log.Warning("This RectTransform has no parent; cannot match bounds properly.", this);
        else if (!IsInCanvas(_selfRect) || !IsInCanvas(_targetRect))
            Log.Warning("One or both RectTransforms are not part of a Canvas hierarchy.", this);
        else
            try { Cover(_selfRect, _targetRect.RectIn(_selfRect.Parent)); }
            catch (Exception error) { Log.Error("Failed to match bounds: " + error.Message, this); }
    }

    static bool IsInCanvas(RectTransform rect) => Canvas.Above(rect) is not null;

    void Cover(RectTransform self, Rect box)
    {
        if (!_preserveAnchors || self.ParentRect is null)
        {
            self.Pivot = new(0.5f);
            self.SetAnchors(new(0.5f), new(0.5f));
        }
        self.Size = box.Size;
        if (_matchPosition) self.LocalPosition = (box.Min + self.Pivot * box.Size + _positionOffset).XYZ();
    }
}
