namespace Engine;

/// <summary>
/// The part of the window that the game uses. Screen points, touches and the UI share its unit: the height is always 2688, with the origin
/// at the lower left. A window narrower than 4:3 gets bars above and below.
/// </summary>
public static class Screen
{
    public const float Height = 2688;
    /// <summary>The width at 4:3. The screen is never narrower, so a layout that fits this width fits all windows.</summary>
    public const float MinWidth = 3584;

    static Screen()
    {
        Statics.OnReset(Reset);
        Reset();
    }

    static void Reset()
    {
        Resized = null;
        NeverSleeps = false;
        // Without a window, use 16:10 at half a pixel per unit, which is 4300 units wide.
        Resize(2150, 1344);
    }

    /// <summary>Raised when the width or the pixel density has changed.</summary>
    public static event Action? Resized;

    public static float Width { get; private set; }
    public static Vector2 Size => new(Width, Height);
    public static Vector2 Center => new(Width / 2, Height / 2);

    /// <summary>Width divided by height, without the bars.</summary>
    public static float Aspect => Width / Height;

    /// <summary>The size of the window in pixels, including the bars.</summary>
    public static int PixelWidth { get; private set; }
    public static int PixelHeight { get; private set; }
    /// <summary>The game's area in the window, in pixels from the lower left.</summary>
    public static Rect Area { get; private set; }
    public static float PixelsPerUnit { get; private set; }

    /// <summary>Keeps the display on while the window has the focus.</summary>
    public static bool NeverSleeps { get; set; }

    /// <summary>Converts a window pixel to a screen point. Pixels are counted from the upper left, as for the mouse.</summary>
    public static Vector2 FromPixels(Vector2 pixel) => new Vector2(pixel.X - Area.X, PixelHeight - pixel.Y - Area.Y) / PixelsPerUnit;

    /// <summary>Converts a screen point to a window pixel, counted from the upper left.</summary>
    public static Vector2 ToPixels(Vector2 point) => new(point.X * PixelsPerUnit + Area.X, PixelHeight - point.Y * PixelsPerUnit - Area.Y);

    /// <summary>Converts a relative position from (0, 0) at the lower left to (1, 1) to a screen point.</summary>
    public static Vector2 FromViewport(Vector2 share) => share * Size;

    /// <summary>Hosts call this with the size of the window in pixels.</summary>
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
