namespace Engine;

/// <summary>
/// Converts the arrow keys and WASD to a finger on the joystick, which is pressed in the centre and moves in the steering direction, and
/// the fire key to a finger that stays where it was pressed.
/// </summary>
public static class KeyFinger
{
    /// <summary>The seconds that the finger takes from the centre to the edge.</summary>
    const float TimeToRim = 0.08f;

    static Vector2 _offset;
    static bool _steersAgain, _firesAgain;

    static KeyFinger() => Statics.OnReset(() =>
    {
        Forget();
        Radius = 500;
        FireKey = Key.Space;
    });

    /// <summary>How far the finger moves from the centre; the radius of the joystick.</summary>
    public static float Radius { get; set; } = 500;

    /// <summary>The key that fires.</summary>
    public static Key FireKey { get; set; } = Key.Space;

    /// <summary>Whether keys currently hold the joystick.</summary>
    public static bool IsSteering => Touches.IsDown(Touches.SteeringKeys);

    /// <summary>Whether one of the two fingers was pressed in this frame.</summary>
    public static bool WasPressed => Touches.WasPressed(Touches.SteeringKeys) || Touches.WasPressed(Touches.FireKey);

    /// <summary>
    /// Releases the fingers for one frame, so that code that missed the press receives it for keys that are still held. A fire key must not
    /// fire late, so it only counts if it was pressed in this frame.
    /// </summary>
    public static void PressAgain() => (_steersAgain, _firesAgain) = (IsSteering, Touches.WasPressed(Touches.FireKey));

    internal static void Forget() => (_offset, _steersAgain, _firesAgain) = (default, false, false);

    internal static void Update()
    {
        Fire();
        Steer();
    }

    static void Fire()
    {
        var isDown = Touches.IsDown(Touches.FireKey);
        var fires = Keyboard.IsHeld(FireKey) && (isDown ? !_firesAgain : _firesAgain || Keyboard.WasPressed(FireKey));
        _firesAgain &= isDown;
        Touches.Follow(Touches.FireKey, fires, isDown ? Touches.PlaceOf(Touches.FireKey) : Touches.SecondPlace);
    }

    static void Steer()
    {
        var isDown = IsSteering;
        if (!isDown && Touches.IsDown(Touches.LeftButton)) return;
        var direction = Direction();
        var steers = direction != default && !_steersAgain;
        _steersAgain = false;
        // The finger is pressed in the centre and moves from the next frame on.
        if (isDown && steers) _offset = Approach(_offset, direction * Radius, Radius / TimeToRim * Clock.RealDelta);
        Touches.Follow(Touches.SteeringKeys, steers, PlayArea.Middle + _offset);
        if (!steers) _offset = default;
    }

    static Vector2 Direction()
    {
        var x = Held(Key.Right, Key.D) - Held(Key.Left, Key.A);
        var y = Held(Key.Up, Key.W) - Held(Key.Down, Key.S);
        return x == 0 && y == 0 ? default : Vector2.Normalize(new(x, y));
    }

    static int Held(Key arrow, Key letter) => Keyboard.IsHeld(arrow) || Keyboard.IsHeld(letter) ? 1 : 0;

    static Vector2 Approach(Vector2 from, Vector2 to, float step)
    {
        var way = to - from;
        return way.Length() <= step ? to : from + Vector2.Normalize(way) * step;
    }
}
