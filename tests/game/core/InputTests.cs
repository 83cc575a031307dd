/*
 * Checks how mouse, touch and keys become the input of a unit, by way of the play area, the
 * joystick and the provider service. Each test calls Start, which loads a small hud and a unit,
 * registers the service and fills the fields. Press, Drag and Release then change the device state
 * and run one frame each, since changes are noticed only when a frame runs. Results are read from
 * the unit's input dataset, the joystick's transforms or the provider's events.
 */
using System.Numerics;
using System.Text.RegularExpressions;
using Engine;

namespace Blastrix.Tests;

/// <summary>A play area on a screen of 4300 × 2688 units, with a joystick that steers a unit.</summary>
public class InputTests : Yard
{
    /// <summary>
    /// These fields are set by Start and not by a constructor, because tests choose the control
    /// state and may need a camera in place first.
    /// </summary>
    DS_InputDataset input = null!;
    DS_UIJoystick joystick = null!;
    IInGameInputProvider provider = null!;
    CoreActor unit = null!;
    SceneObject hud = null!;

    /// <summary>
    /// Names the child of the unit that serves as its running state: "Stick" steers by joystick,
    /// "Tap" by a point in the world.
    /// </summary>
    void Start(string control = "Stick")
    {
        Content.Load(
            [ContentFile.FromText("Hud.json", """
                { "blueprint": {
                    "components": [
                      "Canvas", { "type": "AwakeDataSetInstaller", "installGlobal": true }, { "type": "MNF_Canvas", "Canvas": "." },
                      { "type": "MNF_InGamePanel", "InputPointer": { "DataSet": { "value": "PlayArea" } } },
                      { "type": "MNF_UIJoystick", "JoystickHandleContainer": "Base", "JoystickMovementHandle": "Base/Knob" } ],
                    "children": [
                      { "name": "PlayArea", "rect": "Fill", "components": [{ "type": "Image", "color": "#00000000" }, "PlayArea", "PointerDownUpBehaviour"] },
                      { "name": "Sign", "active": false, "rect": "Fill",
                        "components": [{ "type": "Image", "takesPresses": true }, "WorldSign"] },
                      { "name": "Base", "rect": [0, 0, 300, 300], "children": [{ "name": "Knob", "rect": [0, 0, 100, 100] }] },
                      { "name": "Panel", "active": false, "rect": "Fill", "components": [{ "type": "Image", "takesPresses": true }] } ] } }
                """),
             ContentFile.FromText("Unit.json", $$"""
                { "blueprint": {
                    "components": [{ "type": "CoreActor", "running": "{{control}}" }, "MNF_Input"],
                    "children": [
                      { "name": "Stick", "components": ["MultiStateComponent", "EmptyState",
                        { "type": "EnJoystickInputControlState", "joystickDataset": { "address": "Global" }, "canvasDataset": { "address": "Global" } }] },
                      { "name": "Tap", "components": [
                        { "type": "En2DTapInputControlState", "isXYPlane": true, "canvasDataset": { "address": "Global" } }] } ] } }
                """)],
            typeof(Actor).Assembly, typeof(DS_Canvas).Assembly);
        var service = new SceneObject("Input").AddComponent<APS_PointerDownUpBehaviourInputProvider>();
        // Registered before the hud and the unit are created, so that both can find the service
        // when they start.
        service.RegisterService();
        provider = service;
        hud = Objects.Clone(Assets.Find<SceneObject>("Hud")!);
        unit = Place();
        input = unit.GetDataSet<DS_InputDataset>();
        // Available only after the hud has been cloned, because its installer puts the joystick
        // dataset among the global ones.
        joystick = GlobalDataSets.GetDataSet<DS_UIJoystick>();
        game.Frames();
    }

    void Press(float x, float y)
    {
        // The pointer moves before the button goes down, so the press happens at the new place
        // within the same frame.
        Devices.Move(new(x, y));
        Devices.Set(MouseButton.Left, true);
        game.Frames();
    }

    void Drag(float x, float y)
    {
        Devices.Move(new(x, y));
        game.Frames();
    }

    void Release()
    {
        Devices.Set(MouseButton.Left, false);
        game.Frames();
    }

    static void Near(Vector2 expected, Vector2 actual) => Assert.True((expected - actual).Length() < 1e-3f, $"{actual} is not {expected}");

    /// <summary>
    /// The stick reaches 500 units: a drag of 300 gives 0.6, one of 800 is cut to 1, and (-30, -40)
    /// with length 50 gives 0.1. The direction has length 1 whatever the strength.
    /// </summary>
    [Theory]
    [InlineData(300, 0, 0.6f, 0.6f, 0, 1, 0)]
    [InlineData(0, 800, 1, 0, 1, 0, 1)]          // beyond the edge
    [InlineData(-30, -40, 0.1f, -0.06f, -0.08f, -0.6f, -0.8f)]
    public void The_stick_follows_the_finger(float x, float y, float strength, float stickX, float stickY, float directionX,
        float directionY)
    {
        Start();
        Assert.False(joystick.JoystickHandleContainer.sceneObject.ActiveSelf);
        Press(600, 1000);
        // Pressing alone shows the stick and counts as input, but has no direction until the
        // finger moves.
        Assert.True(joystick.JoystickHandleContainer.sceneObject.ActiveSelf && input.HasInput && !input.HasDirectionalInput);
        Near(new(600, 1000), joystick.JoystickHandleContainer.Position.XY());

        Drag(600 + x, 1000 + y);
        Assert.True(input.HasDirectionalInput);
        Assert.Equal(strength, input.Input, 1e-5f);
        Near(new(stickX, stickY), input.TwoDimensionalInput);
        Near(new(directionX, directionY), input.InputDirection);
        Near(new Vector2(stickX, stickY) * 500, joystick.JoystickMovementHandle.AnchoredPosition);

        // Half a unit from the press is too little to steer, although the finger still counts as
        // input.
        Drag(600, 1000.5f); // back into the dead zone
        Assert.True(input.HasInput && !input.HasDirectionalInput);
        Assert.Equal(Vector2.Zero, input.TwoDimensionalInput);
    }

    [Theory]
    [InlineData("after a panel")]
    [InlineData("when the unit begins")]
    [InlineData("on a sign")]
    [InlineData("on a new sign")]
    public void A_drag_that_steers_late_does_so_from_where_it_was_pressed(string when)
    {
        Start();
        if (when == "after a panel") provider.InputBlockers.Add(input);
        if (when == "when the unit begins") unit.StopIfNot();
        // The sign fills the screen and takes presses, so the finger goes down on it and not
        // directly on the play area.
        if (when.EndsWith("sign")) hud.transform.Find("Sign")!.sceneObject.SetActive(true);
        // A sign that has been up for 200 frames and one that has just appeared have to behave
        // alike.
        game.Frames(when == "on a new sign" ? 1 : 200);
        Press(600, 1000);
        Drag(600, 700);
        if (when == "after a panel")
        {
            provider.InputBlockers.Clear();
            Touches.SteerAgain();
        }
        // Makes a difference only in the case that stopped the unit before the press.
        unit.BeginIfNot();
        game.Frames(5);
        // The stick stands where the finger went down, not where steering began, so the drag of
        // 300 counts in full: -300 / 500 = -0.6.
        Near(new(600, 1000), joystick.JoystickHandleContainer.Position.XY());
        Near(new(0, -0.6f), input.TwoDimensionalInput);
    }

    [Fact]
    public void A_released_stick_glides_back_and_the_next_press_takes_it_over()
    {
        Start();
        Press(100, 1000);
        Drag(500, 1000);
        Release();
        // The flags and the strength drop at once on release, while the two-dimensional value
        // glides back from 400 / 500 by a quarter of a unit per frame.
        Assert.Equal((false, false, 0), (input.HasInput, input.HasDirectionalInput, input.Input));
        Near(new(399.75f / 500, 0), input.TwoDimensionalInput);
        game.Frames();
        Near(new(399.5f / 500, 0), input.TwoDimensionalInput);

        // Speeds up the return so that one frame carries the stick from 399.5 to somewhere between
        // 300 and 350, clearly between full and zero.
        joystick.DeActiveDecrement = 30000;
        game.Frames();
        var rest = joystick.CurrentDeActiveInput;
        Assert.InRange(rest.X, 300, 350);
        Press(800, 500);
        // The new press starts from the remaining deflection instead of jumping to the centre.
        Near(rest, joystick.JoystickMovementHandle.AnchoredPosition);
        Near(rest / 500, input.TwoDimensionalInput);

        Release();
        game.Frames(10);
        Assert.Equal((Vector2.Zero, Vector2.Zero), (input.TwoDimensionalInput, joystick.CurrentDeActiveInput));
        Press(300, 300);
        Near(new(300, 300), joystick.JoystickHandleContainer.Position.XY());
        // Stopping the unit in the middle of a press must clear the input and hide the stick.
        unit.StopIfNot();
        Assert.False(input.HasInput || joystick.JoystickHandleContainer.sceneObject.ActiveSelf);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Keys_steer_true_right_after_another_touch(int framesBetween)
    {
        Start();
        Press(600, 1000);
        Drag(1100, 1000);
        Devices.Set(MouseButton.Left, false);
        // With 0 no frame runs in between, so the release and the key arrive in the same frame;
        // with 1 the stick has already begun to glide back.
        game.Frames(framesBetween);
        Devices.Set(Key.Left, true);
        game.Frames(10);
        // The drag had pushed the stick fully to the right. Any remainder of it would shorten or
        // bend this value.
        Near(-Vector2.UnitX, input.TwoDimensionalInput);
    }

    /// <summary>
    /// A plus presses and a minus releases. The keys that steer decide the result: A held at the
    /// end gives -1, and with only Space or the right button left the direction is 0 while input
    /// goes on.
    /// </summary>
    [Theory]
    [InlineData("D+ D- A+", -1)]
    [InlineData("D+ Space+ D- A+", -1)]
    [InlineData("Space+ D+ D- A+", -1)]
    [InlineData("Space+D+ D-A+", -1)]       // pressed in the same frame
    [InlineData("D+ Space+ D-", 0)]
    [InlineData("Right+ Left+ Left-", 0)]   // the right mouse button, and a drag beside it
    public void Steering_continues_while_another_key_or_button_fires(string steps, float expected)
    {
        Start();
        foreach (var step in steps.Split(' '))
        {
            // One step can hold several changes, such as "Space+D+"; they are all set before the
            // frames run and so fall into the same frame.
            foreach (var change in Regex.Matches(step, @"(\w+)([+-])")
                .Select(match => (Name: match.Groups[1].Value, IsDown: match.Groups[2].Value == "+")))
            {
                // "Left" names a mouse button as well as a key. The mouse button is tried first
                // and wins.
                if (Enum.TryParse<MouseButton>(change.Name, out var button)) Devices.Set(button, change.IsDown);
                else Devices.Set(Enum.Parse<Key>(change.Name), change.IsDown);
            }
            game.Frames(10);
        }
        Assert.True(input.HasInput);
        Near(new(expected, 0), input.TwoDimensionalInput);
    }

    [Theory]
    [InlineData("hidden", true, Key.Down)]
    [InlineData("hidden", false, Key.Space)]
    [InlineData("covered", true, Key.Down)]
    [InlineData("covered", false, Key.Space)]
    [InlineData("covered", true, Key.Down, Key.Space)]
    public void Keys_held_since_the_play_area_was_not_free_steer_but_do_not_fire(string playAreaWas, bool expected, params Key[] keys)
    {
        // Start comes first and the play area is hidden or covered afterwards, so the keys go down
        // on a finished setup that is not free.
        Start();
        var panel = hud.transform.Find("Panel")!.sceneObject;
        panel.SetActive(playAreaWas == "covered");
        hud.SetActive(playAreaWas != "hidden");
        foreach (var key in keys)
        {
            Devices.Set(key, true);
            game.Frames(5);
        }
        // While the area is hidden or covered, even the steering key has no effect.
        Assert.False(input.HasInput);
        panel.SetActive(false);
        hud.SetActive(true);
        game.Frames(10);
        Assert.Equal((expected, expected), (input.HasInput, input.HasDirectionalInput));

        // The fire key does not fire either if another key has steered in the meantime.
        Devices.Set(Key.Left, true);
        game.Frames(10);
        Assert.True(input.HasDirectionalInput);
        // Releasing the other key brings back the earlier state: Down goes on steering, whereas a
        // Space held since before stays without effect.
        Devices.Set(Key.Left, false);
        game.Frames(10);
        Assert.Equal(expected, input.HasInput);
    }

    /// <summary>
    /// The number is how many fingers remain after the event; "on" comes with the first and "off"
    /// with the last. A finger pressed during a block is ignored up to its release, while one that
    /// was counted before still reports it. Losing focus ends the input without an "up", hiding the
    /// area with one, and afterwards counting starts at 1 again.
    /// </summary>
    [Theory]
    [InlineData("L+ R+ L- R-", "down1 on down2 up1 up0 off")]
    [InlineData("block L+ free L-", "")]
    // A finger that was ignored does not replace another one.
    [InlineData("L+ block R+ R- free R+ L- R-", "down1 on down2 up1 up0 off")]
    [InlineData("L+ block L- free", "down1 on up0 off")]
    [InlineData("L+ blur focus L- L+", "down1 on off down1 on")]
    [InlineData("L+ hide L- show L+", "down1 on up0 off down1 on")]
    public void Fingers_on_the_play_area_count_from_their_press_to_their_release(string steps, string expected)
    {
        Start();
        var told = new List<string>();
        // Subscribed after Start, so the list holds only what the steps cause.
        provider.OnPointerDown += (_, count) => told.Add("down" + count);
        provider.OnPointerUp += (_, count) => told.Add("up" + count);
        provider.OnInputChanged += on => told.Add(on ? "on" : "off");
        foreach (var step in steps.Split(' '))
        {
            switch (step)
            {
                case "L+" or "L-": Devices.Set(MouseButton.Left, step == "L+"); break;
                case "R+" or "R-": Devices.Set(MouseButton.Right, step == "R+"); break;
                case "block": provider.InputBlockers.Add(input); break;
                case "free": provider.InputBlockers.Clear(); break;
                case "blur" or "focus": game.SetFocus(step == "focus"); break;
                case "hide" or "show": hud.SetActive(step == "show"); break;
            }
            // One frame per step keeps the order of the events equal to the order of the steps.
            game.Frames();
        }
        Assert.Equal(expected, string.Join(' ', told));
    }

    [Fact]
    public void A_tap_steers_to_the_point_of_the_world_under_the_finger()
    {
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.transform.Position = new(3, -20, -15);
        Start("Tap");
        var place = new Vector3(4, -22, 0);
        // The expected point is projected to the screen and pressed there, so the control has to
        // find the way back to the plane z = 0 from a camera that is off the origin.
        var point = camera.WorldToScreenPoint(place).XY();
        Press(point.X, point.Y);
        Assert.True(Vector3.Distance(place, input.InputWorldPosition) < 1e-3f);
        // The unit stands at the origin, so the direction is simply the normalised place.
        Near(Vector2.Normalize(place.XY()), input.InputDirection);
        Assert.Equal((true, true, 1), (input.HasInput, input.HasDirectionalInput, input.Input));
        Release();
        // After the release only the flags are cleared; the strength keeps its value of 1, unlike
        // with the stick.
        Assert.Equal((false, false, 1), (input.HasInput, input.HasDirectionalInput, input.Input));
    }
}
