namespace Engine;

/// <summary>The track of a scroll bar. Pressing or dragging it scrolls its list.</summary>
public sealed class ScrollBar : Component, IPointerDown, IPointerDrag
{
    [Authored] ScrollList _list = null!;

    /// <summary>The distance between the thumb's centre and the point where it was grabbed.</summary>
    float _grip;

    public ScrollList List { get => _list; set => _list = value; }

    RectTransform Track => (RectTransform)transform;

    void IPointerDown.OnPointerDown(PointerEvent pointer)
    {
        pointer.DragsAtOnce = true;
        var (axis, thumb, place) = (_list.BarAxis, _list.Thumb!.RectIn(Track), PlaceOf(pointer));
        _grip = place >= thumb.Min[axis] && place <= thumb.Max[axis] ? place - thumb.Center[axis] : 0;
        Follow(pointer);
    }

    void IPointerDrag.OnDrag(PointerEvent pointer) => Follow(pointer);

    void Follow(PointerEvent pointer)
    {
        var (axis, track) = (_list.BarAxis, Track.Rect);
        var (length, thumb) = (track.Size[axis], _list.Thumb!.Rect.Size[axis]);
        if (length > thumb) _list.ScrollTo((PlaceOf(pointer) - _grip - track.Min[axis] - thumb / 2) / (length - thumb));
    }

    float PlaceOf(PointerEvent pointer)
    {
        ScreenPoints.TryToLocal(Track, pointer.Position, pointer.Camera, out var place);
        return place[_list.BarAxis];
    }
}
