using Raylib_cs;

namespace Engine;

/// <summary>
/// Hands on what the window hears of mouse and keys. The window only tells states, so the host reads it more often than
/// it draws: whatever begins and ends between two readings is lost.
/// </summary>
static class WindowInput
{
    static readonly (KeyboardKey Theirs, Key Ours)[] keys = [.. Enum.GetValues<KeyboardKey>().Distinct()
        .Select(theirs => (theirs, Ours: Translate(theirs))).Where(pair => pair.Ours != Key.None)];

    static readonly (Raylib_cs.MouseButton Theirs, MouseButton Ours)[] buttons =
        [(Raylib_cs.MouseButton.Left, MouseButton.Left), (Raylib_cs.MouseButton.Right, MouseButton.Right), (Raylib_cs.MouseButton.Middle, MouseButton.Middle)];

    static Vector2 lastPlace;

    /// <summary>Call it after each polling of the window's events.</summary>
    public static void Read()
    {
        var perPoint = new Vector2(Raylib.GetRenderWidth(), Raylib.GetRenderHeight()) / Vector2.Max(Vector2.One, new(Raylib.GetScreenWidth(), Raylib.GetScreenHeight()));
        var place = Raylib.GetMousePosition() * perPoint;
        if (place != lastPlace) Devices.Move(Screen.FromPixels(lastPlace = place));

        foreach (var (theirs, ours) in buttons)
        {
            if (Raylib.IsMouseButtonPressed(theirs)) Devices.Set(ours, true);
            if (Raylib.IsMouseButtonReleased(theirs)) Devices.Set(ours, false);
        }
        foreach (var (theirs, ours) in keys)
        {
            if (Raylib.IsKeyPressed(theirs)) Devices.Set(ours, true);
            if (Raylib.IsKeyReleased(theirs)) Devices.Set(ours, false);
        }
        while (Raylib.GetCharPressed() is > 0 and var character) Devices.Type(character);
        if (Raylib.GetMouseWheelMove() is not 0 and var notches) Devices.Turn(notches);
    }

    static Key Translate(KeyboardKey key) => key switch
    {
        >= KeyboardKey.A and <= KeyboardKey.Z => Key.A + (key - KeyboardKey.A),
        >= KeyboardKey.Kp0 and <= KeyboardKey.Kp9 => Key.Keypad0 + (key - KeyboardKey.Kp0),
        >= KeyboardKey.F1 and <= KeyboardKey.F12 => Key.F1 + (key - KeyboardKey.F1),
        >= KeyboardKey.Zero and <= KeyboardKey.Nine => Key.Digit0 + (key - KeyboardKey.Zero),
        KeyboardKey.Backspace => Key.Backspace,
        KeyboardKey.Tab => Key.Tab,
        KeyboardKey.Enter => Key.Enter,
        KeyboardKey.Escape => Key.Escape,
        KeyboardKey.Space => Key.Space,
        KeyboardKey.Apostrophe => Key.Quote,
        KeyboardKey.Comma => Key.Comma,
        KeyboardKey.Minus => Key.Minus,
        KeyboardKey.Period => Key.Period,
        KeyboardKey.Slash => Key.Slash,
        KeyboardKey.Semicolon => Key.Semicolon,
        KeyboardKey.Equal => Key.Equal,
        KeyboardKey.LeftBracket => Key.LeftBracket,
        KeyboardKey.Backslash => Key.Backslash,
        KeyboardKey.RightBracket => Key.RightBracket,
        KeyboardKey.Grave => Key.Backquote,
        KeyboardKey.Delete => Key.Delete,
        KeyboardKey.KpDecimal => Key.KeypadPeriod,
        KeyboardKey.KpDivide => Key.KeypadDivide,
        KeyboardKey.KpMultiply => Key.KeypadMultiply,
        KeyboardKey.KpSubtract => Key.KeypadMinus,
        KeyboardKey.KpAdd => Key.KeypadPlus,
        KeyboardKey.KpEnter => Key.KeypadEnter,
        KeyboardKey.Up => Key.Up,
        KeyboardKey.Down => Key.Down,
        KeyboardKey.Left => Key.Left,
        KeyboardKey.Right => Key.Right,
        KeyboardKey.Home => Key.Home,
        KeyboardKey.End => Key.End,
        KeyboardKey.PageUp => Key.PageUp,
        KeyboardKey.PageDown => Key.PageDown,
        KeyboardKey.Insert => Key.Insert,
        KeyboardKey.LeftShift => Key.LeftShift,
        KeyboardKey.RightShift => Key.RightShift,
        KeyboardKey.LeftControl => Key.LeftControl,
        KeyboardKey.RightControl => Key.RightControl,
        KeyboardKey.LeftAlt => Key.LeftAlt,
        KeyboardKey.RightAlt => Key.RightAlt,
        _ => Key.None,
    };
}
