/*
 * Turns a seeded stream of dice rolls into key, mouse and window events for a running game.
 * Fumble, Roam and LookAround are the ways in: each stores the host first, because the frames and
 * window changes further down need it. They choose between blind input (Mash), clicking through
 * buttons (Browse), digging and riding a pipe, which all end in calls to Devices and in Frames.
 * Keys and mouse buttons may stay down between actions, so the purposeful modes begin with LetGo.
 * An added or removed roll changes all input after it for the same seed.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Simulates a player with random key, mouse and window input. The same seed gives the same input.</summary>
sealed class RandomInput(int seed)
{
    /// <summary>The probability of accepting a key or click that starts or ends a run. With more of them, it would never get far.</summary>
    const float Restlessness = 0.25f;
    const float StickRadius = 400;

    static readonly Key[] steering = [Key.W, Key.A, Key.S, Key.D];
    /// <summary>
    /// Repeated keys are picked more often: Space has 3 of the 44 places. LetGo releases only the
    /// keys listed here, so any key that is held elsewhere must be included. The list spreads
    /// steering, which must therefore be declared above it.
    /// </summary>
    static readonly Key[] keys =
    [
        .. steering, Key.Up, Key.Down, Key.Left, Key.Right, Key.Space, Key.Space, Key.Space, Key.Enter, Key.Enter, Key.Escape,
        Key.Escape, Key.Tab,
        Key.B, Key.C, Key.E, Key.F, Key.G, Key.H, Key.I, Key.J, Key.K, Key.M, Key.N, Key.O, Key.P, Key.Q, Key.R, Key.T, Key.U, Key.V,
        Key.X, Key.Z,
        Key.Digit1, Key.Digit2, Key.Digit3, Key.Digit4, Key.Digit5, Key.Digit6, Key.Digit7, Key.Digit8,
    ];
    static readonly (int Width, int Height)[] windows = [(1280, 720), (2560, 1080), (1024, 768), (600, 900), (3840, 600), (2150, 1344)];

    readonly Random dice = new(seed);
    readonly Dictionary<string, int> clicks = [];
    readonly Hands hands = new();
    HeadlessHost game = null!;

    /// <summary>Raised with a short description of each action.</summary>
    public event Action<string>? Acted;

    /// <summary>Runs a frame instead of the host, for tests that check each frame.</summary>
    public Action? Frame { get; init; }
    /// <summary>The paths of the buttons that it has clicked.</summary>
    public IEnumerable<string> Clicked => clicks.Keys;

    Vector2 Anywhere => new Vector2(dice.NextSingle(), dice.NextSingle()) * Screen.Size;
    /// <summary>
    /// Null if no owned platform, apart from the first of all, is within 6 units of the player.
    /// </summary>
    static Vector2? NearPipe => KnownPlatform.All.Skip(1)
        .FirstOrDefault(platform => platform.IsOwned && Vector2.Distance(platform.Position, PlayerStatus.Position) < 6)?.PipePosition;

    /// <summary>
    /// Random input of all kinds. Finally, all keys are released and Escape is pressed twice, as a confused player would do.
    /// </summary>
    public void Fumble(HeadlessHost game, int times)
    {
        this.game = game;
        Mash(times);
        LetGo();
        for (var i = 0; i < 2; i++)
        {
            Tap(Key.Escape);
            Wait(0.5f);
        }
    }

    /// <summary>A few seconds of one kind of input. Over time, this covers the whole game.</summary>
    public void Roam(HeadlessHost game)
    {
        this.game = game;
        var roll = dice.Next(100);
        // In a run, each mode gets a quarter of the rolls, and Dig also takes the share of Ride if
        // no pipe is near. Outside a run, or while the clock stands still, Browse takes the 75%
        // that Mash leaves.
        if (roll < 25) Mash(dice.Next(5, 30));
        else if (roll < 50 || !PlayerStatus.IsInRun || Clock.Scale == 0) Browse();
        else if (roll < 75 && NearPipe is { } pipe) Ride(pipe);
        else Dig();
    }

    /// <summary>Clicks whatever can be clicked, above all what is new.</summary>
    public void LookAround(HeadlessHost game, float seconds)
    {
        this.game = game;
        // The time is only checked between rounds of Browse, so the last round may run over the
        // end.
        for (var end = Clock.RealNow + seconds; Clock.RealNow < end;) Browse();
    }

    public static void LetGo()
    {
        foreach (var key in keys) Devices.Set(key, false);
        foreach (var button in Enum.GetValues<MouseButton>()) Devices.Set(button, false);
    }

    void Mash(int times)
    {
        for (var i = 0; i < times; i++)
        {
            // Another action follows with a chance of 20%, which makes 1.25 actions on average
            // before the game moves on by 1 to 11 frames.
            do DoAnything();
            while (Maybe(0.2f)); // in the same frame
            Frames(dice.Next(1, 12));
        }
    }

    void DoAnything()
    {
        // The bounds add up: "< 45" after "< 25" means a share of 20%. Hold presses or releases
        // with equal chance, so several keys can be down at once.
        switch (dice.Next(100))
        {
            case < 25: Tap(Pick(keys)); break;
            case < 45: Hold(Pick(keys), Maybe(0.5f)); break;
            case < 65: ClickAnyButton(); break;
            case < 73: Click(Anywhere, "nothing"); break;
            case < 80:
                Drag(Maybe(0.5f) && Button.Enabled.Count > 0 ? OnScreen.CenterOf(Pick(Button.Enabled).transform) : Anywhere, Anywhere);
                break;
            case < 86: Hold(Pick(Enum.GetValues<MouseButton>()), Maybe(0.5f)); break;
            case < 92: TurnWheel(); break;
            case < 96: LetGo(); break;
            case < 98: LookAway(); break;
            default: Resize(); break;
        }
    }

    void Browse()
    {
        LetGo();
        for (var left = dice.Next(2, 8); left > 0; left--)
        {
            if (Maybe(0.15f)) TurnWheel();
            ClickNewButton();
            Wait(Maybe(0.3f) ? 0.05f : 0.6f);
        }
    }

    /// <summary>Mostly digs downwards, with bombs, abilities and any button that appears.</summary>
    void Dig()
    {
        LetGo();
        var usesMouse = Maybe(0.3f);
        for (var left = dice.Next(4, 16); left > 0 && PlayerStatus.IsInRun; left--)
        {
            // Usually -1 to 1 sideways and 0 to -2 downwards, where (0, 0) means standing still.
            // The other 15% go straight up.
            var way = Maybe(0.85f) ? new Vector2(dice.Next(-1, 2), -dice.Next(0, 3)) : Vector2.UnitY;
            if (usesMouse) Drag(Screen.Center, Screen.Center + way * StickRadius);
            else Steer(way);
            Wait(0.2f + 0.5f * dice.NextSingle());
            // Drag leaves the button down, so it must be released here before the next one can
            // press it anew.
            if (usesMouse) Devices.Set(MouseButton.Left, false);
            else Tap(Key.Space);
            if (Maybe(0.15f)) Tap(Pick([Key.Digit1, Key.Digit2, Key.Digit3, Key.E, Key.Enter]));
            else if (Maybe(0.1f)) Open(Maybe(0.5f) ? Key.Q : Key.Tab);
        }

        void Open(Key list)
        {
            Tap(list);
            Wait(0.4f);
            // Picks Digit1 to Digit8, which relies on the digits following each other in the enum.
            Tap(Key.Digit1 + dice.Next(8));
        }
    }

    void Ride(Vector2 pipe)
    {
        LetGo();
        // Steers anew every 0.2 seconds, for 3 seconds at most, because the direction to the pipe
        // changes on the way.
        for (var left = 15; left > 0 && PlayerStatus.IsInRun && !hands.CanPush("RideUp"); left--)
        {
            Steer(pipe - PlayerStatus.Position);
            Wait(0.2f);
        }
        Wait(0.3f);
        Tap(Key.E);
    }

    /// <summary>Even if it is covered or disabled.</summary>
    void ClickAnyButton()
    {
        if (Button.Enabled.Count > 0) Click(Pick(Button.Enabled));
    }

    /// <summary>Prefers buttons that it has rarely clicked.</summary>
    void ClickNewButton()
    {
        // The lowest product wins. A new button draws from 0 to 1 and one with nine clicks from 0
        // to 10, so the old one wins only about one time in 20 between the two.
        var button = Button.Enabled.Where(button => OnScreen.ObstacleToPressing(button.transform) is null)
            .MinBy(button => (1 + clicks.GetValueOrDefault(button.sceneObject.Path)) * dice.NextSingle());
        if (button is null) return;
        clicks[button.sceneObject.Path] = clicks.GetValueOrDefault(button.sceneObject.Path) + 1;
        Click(button);
    }

    void Click(Button button)
    {
        // The "or" belongs to the pattern, so the roll applies to both names, and three of four
        // such clicks are dropped.
        if (button.name is "Dig" or "GoHome" && !Maybe(Restlessness)) return;
        Click(OnScreen.CenterOf(button.transform), button.sceneObject.Path);
    }

    void Click(Vector2 point, string target)
    {
        Acted?.Invoke($"clicks {target}");
        Devices.Move(point);
        // One click in ten is a double click. No frame runs between press and release, so the game
        // gets them all at once.
        for (var left = Maybe(0.1f) ? 2 : 1; left > 0; left--)
        {
            Devices.Set(MouseButton.Left, true);
            Devices.Set(MouseButton.Left, false);
        }
    }

    /// <summary>The button stays pressed.</summary>
    void Drag(Vector2 from, Vector2 to)
    {
        Acted?.Invoke($"drags from {from:0} to {to:0}");
        Devices.Move(from);
        Devices.Set(MouseButton.Left, true);
        // A frame runs before each move, so the game sees the press at the start point. With 4
        // steps, the pointer stops at 25, 50, 75 and 100% of the way.
        for (int step = 1, steps = dice.Next(1, 6); step <= steps; step++)
        {
            Frames(1);
            Devices.Move(Vector2.Lerp(from, to, (float)step / steps));
        }
    }

    void Steer(Vector2 way)
    {
        // The order must match the one in steering. For example, (1, -2) holds S and D and
        // releases W and A. Parts of up to 0.3 are ignored, so being slightly off doesn't press a
        // key.
        bool[] isHeld = [way.Y > 0.3f, way.X < -0.3f, way.Y < -0.3f, way.X > 0.3f];
        for (var i = 0; i < steering.Length; i++) Devices.Set(steering[i], isHeld[i]);
    }

    void Tap(Key key)
    {
        Hold(key, true);
        Devices.Set(key, false);
    }

    void Hold(Key key, bool isDown)
    {
        if (key == Key.H && PlayerStatus.IsInRun && !Maybe(Restlessness)) return;
        if (isDown) Acted?.Invoke($"presses {key}");
        Devices.Set(key, isDown);
    }

    void Hold(MouseButton button, bool isDown)
    {
        Acted?.Invoke($"{(isDown ? "holds" : "releases")} the {button} button");
        Devices.Set(button, isDown);
    }

    void TurnWheel()
    {
        Acted?.Invoke("turns the wheel");
        // Stays within the middle 60% of the screen in both directions.
        Devices.Move(Vector2.Lerp(Screen.Center, Anywhere, 0.6f));
        Devices.Turn(dice.Next(-8, 6));
    }

    void LookAway()
    {
        var minimises = Maybe(0.3f);
        Acted?.Invoke(minimises ? "minimises the window" : "leaves the window");
        // The window regains its state in reverse order, so that input after this reaches a
        // visible, focused game.
        game.SetFocus(false);
        game.SetMinimised(minimises);
        Frames(dice.Next(20));
        game.SetMinimised(false);
        game.SetFocus(true);
    }

    void Resize()
    {
        var (width, height) = Pick(windows);
        Acted?.Invoke($"resizes the window to {width} x {height}");
        game.ResizeWindow(width, height);
    }

    void Wait(float seconds)
    {
        // Each frame must advance this clock, also when Frame replaces the host, or the loop never
        // ends.
        for (var end = Clock.RealNowExact + seconds; Clock.RealNowExact < end;) Frames(1);
    }

    void Frames(int count)
    {
        if (Frame is null) game.Frames(count);
        else for (; count > 0; count--) Frame();
    }

    bool Maybe(float chance) => dice.NextSingle() < chance;
    /// <summary>
    /// Throws on an empty list, so callers check the number of enabled buttons first.
    /// </summary>
    T Pick<T>(IReadOnlyList<T> choices) => choices[dice.Next(choices.Count)];
}
