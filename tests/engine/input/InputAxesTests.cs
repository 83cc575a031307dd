namespace Engine.Tests;

public class InputAxesTests
{
    [Fact]
    public void A_key_axis_eases_while_its_raw_value_jumps()
    {
        using var game = new HeadlessHost();
        Devices.Set(Key.Left, true);
        game.Frames(10);
        Assert.Equal(-1, InputAxes.GetRaw("Horizontal"));
        Assert.Equal(-0.5f, InputAxes.Get("Horizontal"), 0.06f);

        Devices.Set(Key.D, true);
        game.Seconds(0.5f);
        Assert.Equal(0, InputAxes.Get("Horizontal"));
        Assert.Throws<ArgumentException>(() => InputAxes.Get("Sideways"));
    }

    [Fact]
    public void Mouse_movement_and_presses_last_one_frame()
    {
        using var game = new HeadlessHost();
        game.Frames();
        Devices.Move(new(30, 0));
        Devices.Set(Key.Space, true);
        game.Frames();
        Assert.Equal(3, InputAxes.Get("Mouse X"), 0.001f);
        Assert.True(InputAxes.WasPressed("Jump"));

        game.Frames();
        Assert.Equal(0, InputAxes.Get("Mouse X"));
        Assert.False(InputAxes.WasPressed("Jump"));
        Assert.True(InputAxes.IsHeld("Jump"));
    }
}
