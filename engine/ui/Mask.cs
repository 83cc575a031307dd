namespace Engine;

public enum MaskKind
{
    /// <summary>Hides everything outside the rectangle and blocks presses there.</summary>
    Rectangle,
    /// <summary>Shows only what is under the sprite, depending on its alpha.</summary>
    Shape,
    /// <summary>Cuts a hole in the shape of the sprite, with soft edges if the sprite has them.</summary>
    Hole,
}

/// <summary>
/// Shows only a part of the graphics below its object. The area can be another rectangle, which can be moved and resized freely.
/// </summary>
public sealed class Mask : Component
{
    static readonly int _maskTexture = PropertyId.Of("_Mask"), _maskX = PropertyId.Of("_MaskX"), _maskY = PropertyId.Of("_MaskY"),
        _maskSize = PropertyId.Of("_MaskSize"), _maskBorder = PropertyId.Of("_MaskBorder"), _maskUvBorder = PropertyId.Of("_MaskUvBorder");

    [Authored] MaskKind _kind;
    [Authored] RectTransform? _area;
    [Authored] Sprite? _sprite;
    [Authored] bool _isOpenToPresses;

    readonly PropertySet _values = new();

    /// <summary>The mask that contains this one.</summary>
    internal Mask? Outer { get; set; }

    public MaskKind Kind { get => _kind; set => Change(ref _kind, value); }
    /// <summary>For a hole: whether presses inside its rectangle go through to what is behind it.</summary>
    public bool IsOpenToPresses { get => _isOpenToPresses; set => _isOpenToPresses = value; }
    /// <summary>The rectangle of the mask; by default, its own.</summary>
    public RectTransform Area { get => _area.IsAlive() ? _area : (RectTransform)transform; set => Change(ref _area, value); }
    /// <summary>The sprite whose alpha is the shape. By default, that of the area's image; without one, the whole area.</summary>
    public Sprite? Sprite { get => _sprite ?? (Area.graphic as Image)?.Sprite; set => Change(ref _sprite, value); }

    /// <summary>The clip rectangle in screen points; null if there is none.</summary>
    internal Rect? Clip
    {
        get
        {
            var clip = Outer?.Clip;
            if (_kind != MaskKind.Rectangle || Canvas.Above(transform) is { IsInWorld: true }) return clip;
            var own = Area.RectIn(null);
            if (clip is not { } outer) return own;
            var (min, max) = (Vector2.Max(own.Min, outer.Min), Vector2.Min(own.Max, outer.Max));
            return new(min, Vector2.Max(Vector2.Zero, max - min));
        }
    }

    /// <summary>Returns whether the masked graphics can be pressed at this point of the canvas.</summary>
    internal bool LetsThrough(Vector3 place) =>
        (_kind == MaskKind.Rectangle ? Contains(place) : !_isOpenToPresses || !Contains(place)) && (Outer?.LetsThrough(place) ?? true);

    bool Contains(Vector3 place) => Area.Rect.Contains(Area.InverseTransformPoint(place).XY());

    /// <summary>Applies the innermost shape to the material.</summary>
    internal void Apply(ref Material material, ref PropertySet? own)
    {
        if (_kind == MaskKind.Rectangle)
        {
            Outer?.Apply(ref material, ref own);
            return;
        }
        _values.CopyFrom(own);
        Write(_values, Area, Sprite, _kind == MaskKind.Hole);
        (material, own) = (material.Masked, _values);
    }

    /// <summary>
    /// Sets the position of the shape for a masked shader, as the transformation from world space to the area's lower left corner.
    /// </summary>
    internal static void Write(PropertySet to, RectTransform area, Sprite? sprite, bool isHole)
    {
        var (rect, toArea) = (area.Rect, area.WorldToLocal);
        to.SetTexture(_maskTexture, sprite?.Texture);
        to.SetVector(_maskX, new(toArea.M11, toArea.M21, toArea.M41 - rect.X, 0));
        to.SetVector(_maskY, new(toArea.M12, toArea.M22, toArea.M42 - rect.Y, 0));
        to.SetVector(_maskSize, new(rect.Width, rect.Height, isHole ? 1 : 0, 0));
        var border = sprite is null ? default : sprite.Border * (PictureFrame.ArtUnitsPerWorldUnit / sprite.PixelsPerUnit);
        to.SetVector(_maskBorder, border);
        to.SetVector(_maskUvBorder,
            sprite is null ? default
            : sprite.Border / new Vector4(sprite.Rect.Width, sprite.Rect.Height, sprite.Rect.Width, sprite.Rect.Height));
    }

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (transform is RectTransform { mask: not null } rect) Canvas.MarkOrderChanged(rect);
    }

    protected internal override void WhenEnabled()
    {
        if (transform is not RectTransform rect) return;
        rect.mask = this;
        Canvas.MarkOrderChanged(rect);
    }

    protected internal override void WhenDisabled()
    {
        if (transform is not RectTransform rect) return;
        rect.mask = null;
        Canvas.MarkOrderChanged(rect);
    }
}
