namespace Engine;

/// <summary>The mouse in this frame, in screen points. Its left button is also the first finger of <see cref="Touches"/>.</summary>
public static class Mouse
{
    static readonly bool[] held = new bool[3];
    static readonly int[] pressedIn = new int[3], releasedIn = new int[3];

    static Mouse() => Statics.OnReset(() =>
    {
        ReleaseAll();
        Position = default;
        Wheel = 0;
    });

    public static Vector2 Position { get; internal set; }
    /// <summary>The notches that the wheel turned in this frame; positive is up.</summary>
    public static float Wheel { get; internal set; }

    public static bool IsHeld(MouseButton button = MouseButton.Left) => held[(int)button];
    public static bool WasPressed(MouseButton button = MouseButton.Left) => Clock.Frame > 0 && pressedIn[(int)button] == Clock.Frame;
    public static bool WasReleased(MouseButton button = MouseButton.Left) => Clock.Frame > 0 && releasedIn[(int)button] == Clock.Frame;

    internal static void BeginFrame() => Wheel = 0;

    internal static void Set(MouseButton button, bool down)
    {
        held[(int)button] = down;
        (down ? pressedIn : releasedIn)[(int)button] = Clock.Frame;
    }

    internal static void ReleaseAll()
    {
        Array.Clear(held);
        Array.Clear(pressedIn);
        Array.Clear(releasedIn);
    }
}
