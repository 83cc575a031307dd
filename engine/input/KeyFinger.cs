namespace Engine;

/// <summary>
/// Converts the arrow keys and WASD to a finger on the joystick, which is pressed in the centre and moves in the steering direction. Space
/// is a tap by that finger, or a second finger if another one is already steering.
/// </summary>
public static class KeyFinger
{
    /// <summary>The seconds that the finger takes from the centre to the edge.</summary>
    const float TimeToRim = 0.08f;

    static Vector2 offset;
    static bool hasSteered, pressesAgain, isFireSpent;

    static KeyFinger() => Statics.OnReset(() =>
    {
        Forget();
        isFireSpent = false;
        Radius = 500;
        FireKey = Key.Space;
        LettingGo = null;
    });

    /// <summary>How far the finger moves from the centre; the radius of the joystick.</summary>
    public static float Radius { get; set; } = 500;

    /// <summary>The key that fires.</summary>
    public static Key FireKey { get; set; } = Key.Space;

    /// <summary>Raised just before the finger is released after steering, so that the release does not fire a shot.</summary>
    public static event Action? LettingGo;

    /// <summary>Whether keys currently hold the joystick.</summary>
    public static bool IsSteering => Touches.IsDown(Touches.SteeringKeys);

    /// <summary>Whether the finger is pressed only because of the fire key.</summary>
    public static bool IsFiring => IsSteering && !hasSteered;

    /// <summary>Whether the finger, or the second one for the fire key, was pressed in this frame.</summary>
    public static bool WasPressed => Touches.WasPressed(Touches.SteeringKeys) || Touches.WasPressed(Touches.FireKey);

    /// <summary>Releases the finger for one frame, so that code that missed the press receives it for keys that are still held.</summary>
    public static void PressAgain() => pressesAgain = IsSteering;

    /// <summary>
    /// Also presses for steering keys that went down before the play area was open. A fire key must not fire late, so it only counts from
    /// its next press.
    /// </summary>
    internal static void PressAgainToSteer()
    {
        isFireSpent = Keyboard.IsHeld(FireKey);
        PressAgain();
    }

    internal static void Forget()
    {
        offset = default;
        hasSteered = pressesAgain = false;
    }

    internal static void Update()
    {
        var direction = Direction();
        isFireSpent &= Keyboard.IsHeld(FireKey);
        var fire = Keyboard.IsHeld(FireKey) && !isFireSpent;
        var isDown = Touches.IsDown(Touches.SteeringKeys);
        var isFirst = isDown || !Touches.IsDown(Touches.LeftButton);

        // If the fire key was pressed while another finger was on the screen, it stays the second finger until it is released.
        var second = Touches.IsDown(Touches.FireKey) || fire && Keyboard.WasPressed(FireKey) && (!isFirst || hasSteered || direction != default);
        if (second) Touches.Follow(Touches.FireKey, fire, Touches.IsDown(Touches.FireKey) ? Touches.PlaceOf(Touches.FireKey) : Touches.SecondPlace);

        if (!isFirst) return;
        if (direction != default) hasSteered = true;
        var holds = !pressesAgain && (direction != default || fire && !second && !hasSteered);
        if (!holds)
        {
            if (isDown && hasSteered && !pressesAgain && LettingGo is { } listeners) Guard.Run(listeners);
            if (isDown) Touches.Follow(Touches.SteeringKeys, false, PlayArea.Middle + offset);
            Forget();
            return;
        }
        // The finger is pressed in the centre and moves from the next frame on.
        if (isDown) offset = Approach(offset, direction * Radius, Radius / TimeToRim * Clock.RealDelta);
        Touches.Follow(Touches.SteeringKeys, true, PlayArea.Middle + offset);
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
