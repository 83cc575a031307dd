namespace Engine;

/// <summary>
/// The part of the window that the game fills, in the one unit that screen points, touches and the UI share: 2688 make
/// its height, the origin lies at the lower left. A window narrower than 4:3 gets bars above and below.
/// </summary>
public static class Screen
{
    public const float Height = 2688;
    /// <summary>The width at 4:3. The screen is never narrower, so a layout that fits this width fits every window.</summary>
    public const float MinWidth = 3584;

    static Screen()
    {
        Statics.OnReset(Reset);
        Reset();
    }

    static void Reset()
    {
        Resized = null;
        // Without a window, 16:10 at half a pixel per unit: 4300 units wide.
        Resize(2150, 1344);
    }

    /// <summary>Raised when width or pixel density have changed.</summary>
    public static event Action? Resized;

    public static float Width { get; private set; }
    public static Vector2 Size => new(Width, Height);
    public static Vector2 Center => new(Width / 2, Height / 2);

    /// <summary>Width by height, without the bars.</summary>
    public static float Aspect => Width / Height;

    /// <summary>The window's own pixels, bars included.</summary>
    public static int PixelWidth { get; private set; }
    public static int PixelHeight { get; private set; }
    /// <summary>Where the game lies in the window, in pixels from the lower left.</summary>
    public static Rect Area { get; private set; }
    public static float PixelsPerUnit { get; private set; }

    /// <summary>The screen point under a pixel of the window that is counted from the upper left, as the mouse is.</summary>
    public static Vector2 FromPixels(Vector2 pixel) => new Vector2(pixel.X - Area.X, PixelHeight - pixel.Y - Area.Y) / PixelsPerUnit;

    /// <summary>The pixel of the window, counted from the upper left, at a screen point.</summary>
    public static Vector2 ToPixels(Vector2 point) => new(point.X * PixelsPerUnit + Area.X, PixelHeight - point.Y * PixelsPerUnit - Area.Y);

    /// <summary>From a share of the screen, (0, 0) at the lower left to (1, 1), to a screen point.</summary>
    public static Vector2 FromViewport(Vector2 share) => share * Size;

    /// <summary>Hosts tell here how many pixels the window has.</summary>
    internal static void Resize(int width, int height)
    {
        if (width <= 0 || height <= 0 || (width, height) == (PixelWidth, PixelHeight)) return;
        (PixelWidth, PixelHeight) = (width, height);
        Width = Math.Max(MinWidth, Height * width / height);
        PixelsPerUnit = width / Width;
        var high = Height * PixelsPerUnit;
        Area = new(0, (height - high) / 2, width, high);
        if (Resized is { } listeners)
            foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener);
    }
}
