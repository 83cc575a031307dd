namespace Engine;

/// <summary>
/// The part of the window that the game fills, in the one unit that screen points, touches and the UI share: 2688 make
/// its height, the origin lies at the lower left. A window narrower than the portrait frame gets bars above and below.
/// </summary>
public static class Screen
{
    public const float Height = 2688;
    /// <summary>The width of the portrait frame in the middle that holds HUD and panels; the screen is never narrower.</summary>
    public const float FrameWidth = 1242;

    static Screen()
    {
        Statics.OnReset(Reset);
        Reset();
    }

    static void Reset()
    {
        Resized = null;
        SetWindow((int)FrameWidth, (int)Height);
    }

    /// <summary>Raised when width or pixel density have changed.</summary>
    public static event Action? Resized;

    public static float Width { get; private set; }
    public static Vector2 Size => new(Width, Height);
    public static Vector2 Center => new(Width / 2, Height / 2);

    /// <summary>The window's pixels, bars included.</summary>
    public static Vector2Int Window { get; private set; }
    /// <summary>Where the game lies in the window, in pixels from the lower left.</summary>
    public static Rect Area { get; private set; }
    public static float PixelsPerUnit { get; private set; }

    /// <summary>The screen point under a pixel of the window that is counted from the upper left, as the mouse is.</summary>
    public static Vector2 FromWindow(Vector2 pixel) => new Vector2(pixel.X - Area.X, Window.Y - pixel.Y - Area.Y) / PixelsPerUnit;

    /// <summary>The pixel of the window, counted from the upper left, at a screen point.</summary>
    public static Vector2 ToWindow(Vector2 point) => new(point.X * PixelsPerUnit + Area.X, Window.Y - point.Y * PixelsPerUnit - Area.Y);

    /// <summary>From a share of the screen, (0, 0) at the lower left to (1, 1), to a screen point.</summary>
    public static Vector2 FromViewport(Vector2 share) => share * Size;
    public static Vector2 ToViewport(Vector2 point) => point / Size;

    /// <summary>Hosts tell here how many pixels the window has.</summary>
    public static void SetWindow(int width, int height)
    {
        if (width <= 0 || height <= 0 || Window == new Vector2Int(width, height)) return;
        Window = new(width, height);
        Width = Math.Max(FrameWidth, Height * width / height);
        PixelsPerUnit = width / Width;
        var high = Height * PixelsPerUnit;
        Area = new(0, (height - high) / 2, width, high);
        if (Resized is { } listeners)
            foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener);
    }
}
