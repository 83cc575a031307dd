namespace Engine;

/// <summary>The track of a vertical scroll bar. Pressing or dragging it scrolls its list.</summary>
public sealed class ScrollBar : Component, IPointerDown, IPointerDrag
{
    [Authored] ScrollList _list = null!;

    /// <summary>The distance between the thumb's centre and the point where it was grabbed.</summary>
    float grip;

    public ScrollList List { get => _list; set => _list = value; }

    RectTransform Track => (RectTransform)transform;

    void IPointerDown.OnPointerDown(PointerEvent pointer)
    {
        pointer.DragsAtOnce = true;
        var (thumb, height) = (_list.Thumb!.RectIn(Track), HeightOf(pointer));
        grip = height >= thumb.Y && height <= thumb.Max.Y ? height - thumb.Center.Y : 0;
        Follow(pointer);
    }

    void IPointerDrag.OnDrag(PointerEvent pointer) => Follow(pointer);

    void Follow(PointerEvent pointer)
    {
        var (track, thumb) = (Track.Rect, _list.Thumb!.Rect.Height);
        if (track.Height > thumb) _list.ScrollTo((HeightOf(pointer) - grip - track.Y - thumb / 2) / (track.Height - thumb));
    }

    float HeightOf(PointerEvent pointer)
    {
        ScreenPoints.TryToLocal(Track, pointer.Position, pointer.Camera, out var place);
        return place.Y;
    }
}
