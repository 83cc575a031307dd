namespace Engine;

/// <summary>The mouse in this frame, in screen points. Its left button is also the first finger of <see cref="Touches"/>.</summary>
public static class Mouse
{
    static readonly bool[] _held = new bool[3];
    static readonly int[] _pressedIn = new int[3], _releasedIn = new int[3];

    static Mouse() => Statics.OnReset(() =>
    {
        ReleaseAll();
        Position = PressPosition = default;
        Wheel = 0;
    });

    public static Vector2 Position { get; internal set; }
    /// <summary>Where the left button was last pressed.</summary>
    public static Vector2 PressPosition { get; private set; }
    /// <summary>The notches that the wheel turned in this frame; positive is up.</summary>
    public static float Wheel { get; internal set; }

    public static bool IsHeld(MouseButton button = MouseButton.Left) => _held[(int)button];
    public static bool WasPressed(MouseButton button = MouseButton.Left) => Clock.Frame > 0 && _pressedIn[(int)button] == Clock.Frame;
    public static bool WasReleased(MouseButton button = MouseButton.Left) => Clock.Frame > 0 && _releasedIn[(int)button] == Clock.Frame;

    internal static void BeginFrame() => Wheel = 0;

    internal static void Set(MouseButton button, bool down)
    {
        _held[(int)button] = down;
        if (down && button == MouseButton.Left) PressPosition = Position;
        (down ? _pressedIn : _releasedIn)[(int)button] = Clock.Frame;
    }

    internal static void ReleaseAll()
    {
        Array.Clear(_held);
        Array.Clear(_pressedIn);
        Array.Clear(_releasedIn);
    }
}
