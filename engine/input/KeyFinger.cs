namespace Engine;

/// <summary>
/// Arrows and WASD as a finger on the joystick: it goes down in the middle and moves in the steering direction. Space is a
/// tap of that finger, or a second one beside whichever steers.
/// </summary>
public static class KeyFinger
{
    /// <summary>Seconds that the finger takes from the middle to the rim.</summary>
    const float TimeToRim = 0.08f;

    static Vector2 offset;
    static bool hasSteered, pressesAgain, isFireSpent;

    static KeyFinger() => Statics.OnReset(() =>
    {
        Forget();
        isFireSpent = false;
        Radius = 500;
        LettingGo = null;
    });

    /// <summary>How far the finger moves from the middle; the radius of the joystick.</summary>
    public static float Radius { get; set; } = 500;

    /// <summary>Raised just before the finger lets go after steering, so that the end of steering fires no shot.</summary>
    public static event Action? LettingGo;

    /// <summary>Whether keys hold the joystick now.</summary>
    public static bool IsSteering => Touches.IsDown(Touches.SteeringKeys);

    /// <summary>Whether the finger is down for the fire key alone.</summary>
    public static bool IsFiring => IsSteering && !hasSteered;

    /// <summary>Whether the finger, or the second one of the fire key, went down in this frame.</summary>
    public static bool WasPressed => Touches.WasPressed(Touches.SteeringKeys) || Touches.WasPressed(Touches.FireKey);

    /// <summary>Lifts the finger for a frame, so that keys that are still held count for whoever could not hear the press.</summary>
    public static void PressAgain() => pressesAgain = IsSteering;

    /// <summary>
    /// Lets a steering key count that went down before the play area could hear it. A fire key must not fire late, so it counts
    /// only from its next press on.
    /// </summary>
    internal static void PressAgainToSteer()
    {
        isFireSpent = Keyboard.IsHeld(Key.Space);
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
        isFireSpent &= Keyboard.IsHeld(Key.Space);
        var fire = Keyboard.IsHeld(Key.Space) && !isFireSpent;
        var isDown = Touches.IsDown(Touches.SteeringKeys);
        var isFirst = isDown || !Touches.IsDown(Touches.LeftButton);

        // A fire key that went down with another finger on the screen is the second finger until it is let go.
        var second = Touches.IsDown(Touches.FireKey) || fire && Keyboard.WasPressed(Key.Space) && (!isFirst || hasSteered || direction != default);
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
        // It goes down in the middle and moves from the next frame on.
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
