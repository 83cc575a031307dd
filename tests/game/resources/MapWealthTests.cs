using Engine;

namespace Blastrix.Tests;

public class MapWealthTests
{
    const WealthSampleType All = WealthSampleType.IgnoreCollectRate, Collected = WealthSampleType.ConsiderCollectRate;

    static readonly List<MapIntervalWealthData> layer =
    [
        new() { Interval = new(0, 30), Wealth = 100, CumulativeWealthAtEnd = 100, CumulativeWithCollectRateWealthAtEnd = 45 },
        new()
        {
            Interval = new(30, 60), Wealth = 300, CumulativeWealthAtEnd = 400,
            CumulativeWithCollectRateWealthAtStart = 45, CumulativeWithCollectRateWealthAtEnd = 195,
        },
    ];

    static MapDepthWealthData ThreeEqualLayers => new() { MainWealthData = layer, OverlayWealthData = layer, BuriedWealthData = layer };

    [Theory]
    [InlineData(10, 20, All, 33)] // truncated
    [InlineData(0, 45, All, 250)]
    [InlineData(0, 500, Collected, 195)]
    [InlineData(90, 120, All, 0)]
    public void An_interval_takes_its_share_of_each_entry(int from, int to, WealthSampleType type, int wealthOfLayer) =>
        Assert.Equal(3 * wealthOfLayer, ThreeEqualLayers.GetWealthInInterval(new(from, to), type));

    [Theory]
    [InlineData(15, Collected, 22)] // a half is rounded to the even number
    [InlineData(40, All, 200)]
    [InlineData(500, All, 400)]
    public void Wealth_adds_up_from_the_surface(int depth, WealthSampleType type, int wealthOfLayer) =>
        Assert.Equal(3 * wealthOfLayer, ThreeEqualLayers.GetCumulativeWealthInDepth(depth, type));

    [Theory]
    [InlineData(10, 0)] // on a constant part of the curve
    [InlineData(30, 150)]
    [InlineData(5, 200)]
    [InlineData(99, 200)]
    public void A_pressure_has_a_depth(float pressure, float depth) =>
        Assert.Equal(depth,
            new PressureDepthData(new(new Keyframe(0, 10), new Keyframe(100, 10), new Keyframe(200, 50))).GetDepthAtPressure(pressure));
}
