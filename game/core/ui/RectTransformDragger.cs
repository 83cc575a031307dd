namespace Blastrix;

/// <summary>Lets the player drag a rectangle around the screen. It needs a centred pivot and a parent that fills the canvas.</summary>
public class RectTransformDragger : Component, IPointerDown, IPointerDrag
{
    [Authored] RectTransform _target;
    Vector2 _offset;

    public void OnPointerDown(PointerEvent pointer) => _offset = _target.InverseTransformPoint(pointer.PressPosition.XYZ()).XY();

    // A button inside the rectangle handles the press, but not the drag, so the drag starts here.
    public void OnDragBegan(PointerEvent pointer) => OnPointerDown(pointer);

    public void OnDrag(PointerEvent pointer)
    {
        if (_target.ParentRect is not { } parent) return;
        _target.LocalPosition = ClampToScreen(_target, parent.InverseTransformPoint(pointer.Position.XYZ()).XY() - _offset).XYZ();
    }

    public static Vector2 ClampToScreen(RectTransform target, Vector2 targetPosition)
    {
        if (Canvas.Above(target)?.Top is not { IsInWorld: false } canvas)
        {
            Log.Warning("ClampToScreen method currently supports only ScreenSpaceOverlay canvas render mode.");
            return targetPosition;
        }
        var reach = (canvas.Rect.Size - target.Size) / 2;
        return Vector2.Clamp(targetPosition, -reach, reach);
    }
}
