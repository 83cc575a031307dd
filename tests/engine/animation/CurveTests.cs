namespace Engine.Tests;

public class CurveTests
{
    static AnimationCurve Curve(string kind) => kind switch
    {
        "none" => new(),
        "one key" => new(new Keyframe(3, 7)),
        "soft" => AnimationCurve.EaseInOut(0, 0, 1, 1),
        "steep" => new(new Keyframe(0, 0, 0, 4), new Keyframe(1, 1)),
        "step" => new(new Keyframe(0, 2, 0, float.PositiveInfinity), new Keyframe(1, 5)),
        // Tangents without weight make a straight line.
        "weightless" => new(
            new Keyframe(0, 0, 0, 9) { OutWeight = 0, Weighted = WeightedSides.Out },
            new Keyframe(1, 1, 9, 0) { InWeight = 0, Weighted = WeightedSides.In }),
        "loop" => new(AnimationCurve.Linear(0, 0, 2, 4).Keys) { Before = WrapMode.Loop, After = WrapMode.Loop },
        "there and back" => new(AnimationCurve.Linear(0, 0, 2, 4).Keys) { Before = WrapMode.PingPong, After = WrapMode.PingPong },
        _ => AnimationCurve.Linear(0, 0, 2, 4),
    };

    [Theory]
    [InlineData("none", 5, 0)]
    [InlineData("one key", -9, 7)]
    [InlineData("soft", 0.25f, 0.15625f)]
    [InlineData("steep", 0.5f, 1)]
    [InlineData("step", 0.999f, 2)]
    [InlineData("step", 1, 5)]
    [InlineData("weightless", 0.3f, 0.3f)]
    [InlineData("line", -1, 0)]             // outside the keys, the end value is used
    [InlineData("line", 9, 4)]
    [InlineData("loop", 2.5f, 1)]
    [InlineData("loop", -0.5f, 3)]
    [InlineData("there and back", 2.5f, 3)]
    [InlineData("there and back", -0.5f, 1)]
    public void A_curve_runs_through_its_keys_as_their_slopes_say(string kind, float time, float value) =>
        Assert.Equal(value, Curve(kind).Evaluate(time), 0.001f);

    [Fact]
    public void Keys_can_be_added_replaced_and_smoothed()
    {
        var curve = new AnimationCurve(new Keyframe(0, 0), new Keyframe(2, 6));
        Assert.Equal((1, -1), (curve.AddKey(1, 1), curve.AddKey(1, 9)));
        Assert.Equal(3, curve[1].InTangent);    // between a slope of 1 and one of 5
        curve.SmoothTangents(0, 0);
        curve.SmoothTangents(2, 0);
        Assert.Equal((1, 5), (curve[0].OutTangent, curve[2].InTangent));
        Assert.Equal(2, curve.MoveKey(1, new(3, 1)));
        Assert.Equal([0, 2, 3], curve.Keys.Select(key => key.Time));
    }
}
