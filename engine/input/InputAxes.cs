namespace Engine;

/// <summary>
/// Axes and buttons by name. The axes are "Horizontal", "Vertical", "Mouse X", "Mouse Y" and "Mouse ScrollWheel"; the buttons are
/// "Jump", "Fire1" to "Fire3", "Submit" and "Cancel". An unknown name throws.
/// </summary>
public static class InputAxes
{
    /// <summary>How quickly a key axis follows its keys, per second.</summary>
    const float KeyRate = 3;
    /// <summary>The value of one screen point of mouse movement, and of one notch of the wheel.</summary>
    const float MouseSensitivity = 0.1f;

    readonly record struct Binding(Key Key, MouseButton? Button = null);

    static Vector2 _smoothed, _mouseMove;
    static Vector2? _lastMouse;
    static int _framesToIgnore;

    static InputAxes() => Statics.OnReset(() => (_smoothed, _mouseMove, _lastMouse, _framesToIgnore) = (default, default, null, 0));

    /// <summary>The axis' value. A key axis eases between -1 and 1.</summary>
    public static float Get(string axis) => axis switch
    {
        "Horizontal" => _smoothed.X,
        "Vertical" => _smoothed.Y,
        _ => GetRaw(axis),
    };

    /// <summary>The axis' value without easing: a key axis is -1, 0 or 1.</summary>
    public static float GetRaw(string axis) => axis switch
    {
        "Horizontal" => Either(Key.D, Key.Right) - Either(Key.A, Key.Left),
        "Vertical" => Either(Key.W, Key.Up) - Either(Key.S, Key.Down),
        "Mouse X" => _mouseMove.X * MouseSensitivity,
        "Mouse Y" => _mouseMove.Y * MouseSensitivity,
        "Mouse ScrollWheel" => Mouse.Wheel * MouseSensitivity,
        _ => throw new ArgumentException($"There is no input axis \"{axis}\".", nameof(axis)),
    };

    public static bool IsHeld(string button) => Ask(button, Keyboard.IsHeld, Mouse.IsHeld);
    public static bool WasPressed(string button) => Ask(button, Keyboard.WasPressed, Mouse.WasPressed);
    public static bool WasReleased(string button) => Ask(button, Keyboard.WasReleased, Mouse.WasReleased);

    internal static void BeginFrame()
    {
        _mouseMove = _framesToIgnore > 0 ? default : Mouse.Position - (_lastMouse ?? Mouse.Position);
        if (_framesToIgnore > 0) _framesToIgnore--;
        _lastMouse = Mouse.Position;
        _smoothed = new(Ease(_smoothed.X, GetRaw("Horizontal")), Ease(_smoothed.Y, GetRaw("Vertical")));
    }

    /// <summary>
    /// When a cursor is locked or released, the window moves it within the next frames, which is no movement of the mouse.
    /// </summary>
    internal static void IgnoreMouse() => _framesToIgnore = 3;

    // If the direction changes, start from 0, so that turning around is as quick as starting.
    static float Ease(float value, float goal)
    {
        if (value * goal < 0) value = 0;
        var step = KeyRate * Clock.RealDelta;
        return value + Math.Clamp(goal - value, -step, step);
    }

    static float Either(Key first, Key second) => Keyboard.IsHeld(first) || Keyboard.IsHeld(second) ? 1 : 0;

    static bool Ask(string button, Func<Key, bool> ofKey, Func<MouseButton, bool> ofMouse)
    {
        Binding binding = button switch
        {
            "Jump" => new(Key.Space),
            "Fire1" => new(Key.LeftControl, MouseButton.Left),
            "Fire2" => new(Key.LeftAlt, MouseButton.Right),
            "Fire3" => new(Key.LeftShift, MouseButton.Middle),
            "Submit" => new(Key.Enter),
            "Cancel" => new(Key.Escape),
            _ => throw new ArgumentException($"There is no input button \"{button}\".", nameof(button)),
        };
        return ofKey(binding.Key) || binding.Button is { } mouse && ofMouse(mouse);
    }
}

/// <summary>The mouse cursor.</summary>
public static class Cursor
{
    static Cursor() => Statics.OnReset(() => IsLocked = false);

    /// <summary>A locked cursor is hidden and cannot leave the window; "Mouse X" and "Mouse Y" still report its movement.</summary>
    public static bool IsLocked
    {
        get;
        set
        {
            if (field != value) InputAxes.IgnoreMouse();
            field = value;
        }
    }
}
