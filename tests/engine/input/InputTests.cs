namespace Engine.Tests;

public class InputTests
{
    [Theory]
    [InlineData(1024, 768, 3584, 0.28571f)]
    [InlineData(2560, 1080, 6371.556f, 0.40179f)]
    [InlineData(1600, 900, 4778.667f, 0.33482f)]
    [InlineData(896, 1344, 3584, 0.25f)]  // narrower than 4:3: bars above and below
    public void The_screen_is_2688_high_and_never_narrower_than_4_to_3(int width, int height, float units, float density)
    {
        using var game = new HeadlessHost();
        Screen.Resize(width, height);
        Assert.Equal(units, Screen.Width, 0.01f);
        Assert.Equal(density, Screen.PixelsPerUnit, 0.0001f);
        Assert.Equal(Screen.Center, Screen.FromPixels(new(width / 2f, height / 2f)), (a, b) => (a - b).Length() < 0.01f);
        var point = new Vector2(100, 2000);
        Assert.Equal(point, Screen.FromPixels(Screen.ToPixels(point)), (a, b) => (a - b).Length() < 0.01f);
    }

    static string Fingers() =>
        string.Join(", ", Touches.All.Select(touch => $"{touch.Identity} {touch.Phase} {touch.Position.X:0},{touch.Position.Y:0}"));

    [Fact]
    public void The_mouse_is_the_first_finger_and_a_quick_click_is_not_lost()
    {
        using var game = new HeadlessHost();
        Devices.Move(new(100, 200));
        Devices.Set(MouseButton.Left, true);
        Devices.Set(MouseButton.Left, false);
        Devices.Move(new(900, 900));

        game.Frames();
        Assert.Equal("0 Began 100,200", Fingers());
        Assert.True(Mouse.WasPressed() && Mouse.IsHeld());
        game.Frames();
        Assert.Equal("0 Ended 100,200", Fingers());
        Assert.True(Mouse.WasReleased() && !Mouse.IsHeld());
        game.Frames();
        Assert.Equal("", Fingers());
        Assert.Equal(new(900, 900), Touches.PointerPosition);
    }

    [Fact]
    public void The_right_button_is_a_second_finger_beside_the_first()
    {
        using var game = new HeadlessHost();
        Devices.Set(MouseButton.Right, true);
        game.Frames();
        Assert.Equal("1 Began 2150,1344", Fingers());
        Devices.Set(MouseButton.Right, false);
        game.Frames(2);

        Devices.Move(new(100, 200));
        Devices.Set(MouseButton.Left, true);
        Devices.Set(MouseButton.Right, true);
        game.Frames();
        Assert.Equal("0 Began 100,200, 1 Began 100,200", Fingers());
    }

    [Fact]
    public void Steering_keys_are_a_finger_and_the_fire_key_is_another()
    {
        using var game = new HeadlessHost();

        Devices.Set(Key.D, true);
        game.Frames();
        Assert.Equal("2 Began 2150,1344", Fingers());
        game.Frames(10);
        Assert.Equal("2 Still 2650,1344", Fingers());

        Devices.Set(Key.Space, true);
        game.Frames();
        Assert.Equal("2 Still 2650,1344, 3 Began 2650,1344", Fingers());
        Devices.Set(Key.Space, false);
        game.Frames(2);

        Devices.Set(Key.D, false);
        game.Frames();
        Assert.Equal("2 Ended 2650,1344", Fingers());

        game.Frames();
        Devices.Set(Key.Space, true);
        Devices.Set(Key.Space, false);
        game.Frames();
        Assert.Equal("3 Began 2150,1344", Fingers());
        game.Frames();
        Assert.Equal("3 Ended 2150,1344", Fingers());
    }

    [Fact]
    public void Bound_keys_are_fingers_at_their_places()
    {
        using var game = new HeadlessHost();
        Touches.Bind(Key.Q, new(0.25f, 0.5f));
        Touches.Bind(Key.E, new(0.75f, 0.5f));
        Devices.Set(Key.Q, true);
        Devices.Set(Key.E, true);
        game.Frames();
        Assert.Equal("4 Began 1075,1344, 5 Began 3225,1344", Fingers());
    }

    [Fact]
    public void Lost_focus_cancels_touches_and_releases_keys()
    {
        using var game = new HeadlessHost();
        Devices.Set(MouseButton.Left, true);
        Devices.Set(Key.W, true);
        game.Frames();
        game.SetFocus(false);
        Assert.False(Keyboard.IsHeld(Key.W) || Mouse.IsHeld());
        game.Frames();
        Assert.All(Touches.All, touch => Assert.Equal(TouchPhase.Cancelled, touch.Phase));
        Assert.NotEmpty(Touches.All);
        game.Frames();
        Assert.Empty(Touches.All);
    }

    class Reader : Component
    {
        public int Frames, Steps;
        protected internal override void WhenTicked() => Frames += Keyboard.WasPressed(Key.B) ? 1 : 0;
        protected internal override void WhenFixedTicked() => Steps += Keyboard.WasPressed(Key.B) ? 1 : 0;
    }

    [Theory]
    [InlineData(0.005f)]
    [InlineData(0.05f)]
    public void A_pressed_key_is_seen_in_one_frame_and_one_step(float frame)
    {
        using var game = new HeadlessHost();
        var reader = new SceneObject().AddComponent<Reader>();
        game.Frames(3, frame);
        Devices.Set(Key.B, true);
        game.Frames(20, frame);
        Assert.Equal((1, 1), (reader.Frames, reader.Steps));
    }

    [Fact]
    public void A_script_plays_in_its_own_time()
    {
        ExpectError("nonsense");
        using var game = new HeadlessHost();
        var script = PlayScript.Parse("""
            wait 2 frames
            press 100 100     # then drag
            move 300 100 0.1
            release
            tap B
            nonsense
            """);
        script.Start();
        var errors = new List<string>();
        Log.Written += entry => errors.Add(entry.Message);
        var seen = new List<string>();
        for (var i = 0; i < 20 && !script.IsOver; i++)
        {
            game.Frames();
            if (Fingers() is { Length: > 0 } fingers) seen.Add(fingers);
        }
        Assert.Equal("0 Began 100,100", seen[0]);
        Assert.Equal("0 Ended 300,100", seen[^1]);
        Assert.Contains("Line 6", Assert.Single(errors));
    }
}
