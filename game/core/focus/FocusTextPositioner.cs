namespace Blastrix;

/// <summary>Keeps a caption on the side of its parent that faces the middle of the screen.</summary>
public class FocusTextPositioner : Component
{
    static readonly Wait _interval = Wait.Seconds(0.1f);

    [Authored] float _centerOffset;
    /// <summary>How close to the screen's edge an object counts as being at it, as a share of the screen.</summary>
    [Authored] float _xSafeZoneOffset = 0.1f, _ySafeZoneOffset = 0.1f;
    Label _text = null!;

    /// <summary>If true, the hand lies at the left edge of the parent, and the caption follows it.</summary>
    public bool IsBehindHand { get; set; }

    /// <summary>
    /// The start of the caption, relative to the middle of the parent. Null places it on the side that faces the middle of the screen.
    /// </summary>
    public Vector2? Start { get; set; }

    /// <summary>The middle of the caption, relative to the middle of the parent. Takes precedence over <see cref="Start"/>.</summary>
    public Vector2? Center { get; set; }

    /// <summary>The gap between the parent and the caption.</summary>
    public float CenterOffset
    {
        get => _centerOffset;
        set
        {
            _centerOffset = value;
            if (IsActiveAndEnabled) Place();
        }
    }

    protected override void WhenCreated() => _text = GetComponent<Label>()!;
    protected override void WhenEnabled() => StartRoutine(KeepPlacing());

    IEnumerator KeepPlacing()
    {
        while (true)
        {
            Place();
            yield return _interval;
        }
    }

    void Place()
    {
        var viewport = transform.Parent!.Position.XY() / Screen.Size;
        var (isLeft, isRight) = (viewport.X < _xSafeZoneOffset, viewport.X > 1 - _xSafeZoneOffset);
        var (isBottom, isTop) = (viewport.Y < _ySafeZoneOffset, viewport.Y > 1 - _ySafeZoneOffset);
        var x = isLeft ? 0 : isRight ? 1 : 0.5f;

        if (Center is { } center) Put(new(0.5f, 0.5f), Vector2.Zero, center, Alignment.Center);
        else if (Start is { } start) Put(new(0, 0.5f), new(0.5f, 0), start, Alignment.Left);
        else if (IsBehindHand) Put(new(1, 0.5f), -Vector2.UnitX, Alignment.Right);
        else if (isBottom) Put(new(x, 0), Vector2.UnitY, isLeft ? Alignment.LowerLeft : isRight ? Alignment.LowerRight : Alignment.Lower);
        else if (isTop) Put(new(x, 1), -Vector2.UnitY, isLeft ? Alignment.UpperLeft : isRight ? Alignment.UpperRight : Alignment.Upper);
        else if (isLeft) Put(new(0, 0.5f), Vector2.UnitX, Alignment.Left);
        else if (isRight) Put(new(1, 0.5f), -Vector2.UnitX, Alignment.Right);
        else Put(new(0.5f, 1), -Vector2.UnitY, Alignment.Upper);
    }

    void Put(Vector2 pivot, Vector2 side, Alignment alignment) => Put(pivot, side, side * _centerOffset, alignment);

    void Put(Vector2 pivot, Vector2 side, Vector2 position, Alignment alignment)
    {
        var rect = (RectTransform)transform;
        rect.AnchorMin = rect.AnchorMax = pivot + side;
        rect.Pivot = pivot;
        rect.AnchoredPosition = position;
        _text.Alignment = alignment;
    }
}
