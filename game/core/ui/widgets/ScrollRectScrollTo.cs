namespace Blastrix;

/// <summary>Scrolls a list so that one of its children is at the top of the view.</summary>
public class ScrollRectScrollTo : Component
{
    [Authored] ScrollList? _scrollRect;
    [Authored] RectTransform? _content;
    [Authored] RectTransform? _viewPort;
    /// <summary>Room left above the child; when reversed, how far to scroll past its top.</summary>
    [Authored] float _offset;
    [Authored] bool _isReverse;

    public void ScrollTo(RectTransform? target, float duration)
    {
        if (!target.IsAlive() || !_scrollRect.IsAlive() || !_content.IsAlive() || !_viewPort.IsAlive()) return;
        Layouts.Rebuild(_content);
        var scrollable = _content.Rect.Height - _viewPort.Rect.Height;
        if (scrollable <= 0) return;

        var top = _content.InverseTransformPoint(target.TransformPoint(new(0, target.Rect.Max.Y, 0))).Y;
        var position = 1 - Math.Clamp((_content.Rect.Max.Y - top + (_isReverse ? _offset : -_offset)) / scrollable, 0, 1);
        ScrollTo(_scrollRect.Position with { Y = position }, duration);
    }

    public void ScrollToStart()
    {
        if (_scrollRect.IsAlive()) ScrollTo(new Vector2(0, 1), 0);
    }

    void ScrollTo(Vector2 position, float duration)
    {
        Tweens.Kill(_scrollRect!);
        _scrollRect!.Stop();
        if (duration > 0) _scrollRect.ScrollTo(position, duration).Eased(Ease.Linear);
        else _scrollRect.Position = position;
    }
}
