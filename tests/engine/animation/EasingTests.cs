namespace Engine.Tests;

public class EasingTests
{
    public static TheoryData<Ease> All => [.. Enum.GetValues<Ease>()];

    [Theory]
    [MemberData(nameof(All))]
    public void Every_ease_goes_from_0_to_1_without_a_jump(Ease ease)
    {
        Assert.Equal(0, Easing.At(ease, 0), 0.001f);
        Assert.Equal(1, Easing.At(ease, 1), 0.001f);
        for (var t = 0f; t < 0.985f; t += 0.01f) Assert.InRange(MathF.Abs(Easing.At(ease, t + 0.01f) - Easing.At(ease, t)), 0, 0.16f);
    }

    [Theory]
    [InlineData(Ease.InQuad, 2, 4)]          // continues beyond the end
    [InlineData(Ease.Linear, 1.5f, 1)]       // is clamped
    [InlineData(Ease.Spring, 1.5f, 1)]
    [InlineData(Ease.InBack, 0.3f, -0.0802f)]
    [InlineData(Ease.OutBack, 0.7f, 1.0802f)]
    [InlineData(Ease.OutBounce, 0.5f, 0.7656f)]
    [InlineData(Ease.InOutCubic, 0.25f, 0.0625f)]
    [InlineData(Ease.OutElastic, 0.5f, 1.0156f)]
    [InlineData(Ease.InOutExpo, 0.75f, 0.9844f)]
    public void Each_ease_has_its_own_curve(Ease ease, float time, float share) => Assert.Equal(share, Easing.At(ease, time), 0.001f);

    [Theory]
    [InlineData(Ease.InQuint)]
    [InlineData(Ease.OutSine)]
    [InlineData(Ease.OutCirc)]
    [InlineData(Ease.InExpo)]
    [InlineData(Ease.OutBounce)]
    [InlineData(Ease.InBack)]
    [InlineData(Ease.OutBack)]
    public void The_slope_is_the_derivative_of_the_curve(Ease ease)
    {
        for (var t = 0.05f; t < 0.95f; t += 0.09f)
            Assert.Equal((Easing.At(ease, t + 0.002f) - Easing.At(ease, t - 0.002f)) / 0.004f, Easing.SlopeAt(ease, t), 0.05f);
    }
}
