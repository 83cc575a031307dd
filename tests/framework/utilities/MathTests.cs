/*
 * Pins the results of number, time, vector and transform helpers with small worked cases. The
 * first tests cover rounding, mapping and text formats, the later ones angles, limits, points and
 * searches in a tree of transforms. Tests that build scene objects or set the clock create a
 * HeadlessHost first and dispose of it at their end; the others need none.
 */
namespace Norvane.Tests;

public class MathTests
{
    [Theory]
    [InlineData(2.5f, 2)]
    [InlineData(-3.5f, -4)]
    [InlineData(0.5f, 0)]
    [InlineData(float.PositiveInfinity, int.MaxValue)]  // an infinite price becomes the maximum
    public void Halves_round_to_the_even_neighbour(float value, int rounded) => Assert.Equal(rounded, value.RoundToInt());

    [Fact]
    public void Numbers_are_rounded_mapped_to_ranges_and_converted_to_percentages()
    {
        // Halves are judged in steps of ten: 1.5 and 2.5 both go to 2, and 3.5 goes to 4.
        Assert.Equal((20, 20, 40), (15f.RoundToInt(10), 25f.RoundToInt(10), 35f.RoundToInt(10)));
        // Five lies halfway, 20 is held at the upper end, and a source range without width gives
        // the lower target.
        Assert.Equal((150, 200, 7), (5f.Map(0, 10, 100, 200), 20f.Map(0, 10, 100, 200), 5f.Map(3, 3, 7, 9)));
        // The double version does not clamp: 20 lies at twice the range and gives 300.
        Assert.Equal(300, 20.0.Map(0, 10, 100, 200));
        // A range without width counts as complete; otherwise 5 lies at (5 - 2) / (4 - 2) = 1.5,
        // beyond the end.
        Assert.Equal((1, 1.5f), (HMath.GetPercentage(0, 0, 7), HMath.GetPercentage(2, 4, 5)));
        // The larger root comes first; a negative discriminant, as 4 - 20 below, is answered by -1
        // twice.
        Assert.Equal(new Vector2(2, 1), HMath.Quadratic(1, -3, 2));
        Assert.Equal(new Vector2(-1, -1), HMath.Quadratic(1, 2, 5));
        Assert.True(HMath.RollPercentageChance(1) && !HMath.RollPercentageChance(-0.1f));
    }

    /// <summary>
    /// The unit is chosen before rounding, so 999.999K becomes 1000K and not 1M. Values under 1000,
    /// negative ones included, stay as they are, and Q, for 10 to the 15th, is the last unit in
    /// use.
    /// </summary>
    [Theory]
    [InlineData(999, 2, "999")]
    [InlineData(1000, 2, "1K")]
    [InlineData(1234, 2, "1.23K")]
    [InlineData(1500000, 2, "1.5M")]
    [InlineData(2500000, 0, "2M")]
    [InlineData(999999, 2, "1000K")]
    [InlineData(-5000, 2, "-5000")]
    [InlineData(2000000000000000000, 2, "2000Q")]
    public void Large_numbers_are_abbreviated(long number, int decimals, string text) => Assert.Equal(text, number.FormatNumber(decimals));

    [Theory]
    [InlineData(1234567, "1.234.567")]
    [InlineData(-3, "0")]
    [InlineData(2.5f, "2")]
    [InlineData(3.5f, "4")]
    public void Scores_are_grouped_by_dots(float score, string text) => Assert.Equal(text, score.FormatWithDotSeparator());

    /// <summary>
    /// Units below the two shown are dropped, and a negative span counts as zero.
    /// </summary>
    [Theory]
    [InlineData("3.04:05:06", "3d 4h")]
    [InlineData("05:00:00", "5h 0m")]
    [InlineData("00:12:05", "12m 5s")]
    [InlineData("00:00:45", "45s")]
    [InlineData("-00:00:45", "0s")]
    public void A_length_of_time_shows_its_two_largest_units(string span, string text) =>
        Assert.Equal(text, TimeSpan.Parse(span).FormatDuration());

    [Theory]
    [InlineData("1.02:03:04", "26:03:04")]
    [InlineData("00:05:07", "00:05:07")]
    public void A_clock_counts_the_hours_of_all_days(string span, string text) => Assert.Equal(text, TimeSpan.Parse(span).FormatClock());

    /// <summary>
    /// Distance counts, not the calendar year: a day 11 days back has no year although it lies in
    /// the previous one, while a day 333 days back shows it.
    /// </summary>
    [Theory]
    [InlineData("2027-01-20", "20 Jan")]
    [InlineData("2026-12-30", "30 Dec")]
    [InlineData("2026-02-11", "11 Feb '26")]
    public void Only_a_distant_date_has_a_year(string date, string text)
    {
        using var game = new HeadlessHost();
        Clock.WallClock = () => new(new DateTime(2027, 1, 10));
        Assert.Equal(text, DateTime.Parse(date).FormatDate());
    }

    /// <summary>
    /// Days start above 24 hours, as exactly 24 still reads as hours; 29 hours are about 1.2 days
    /// and round to 1.
    /// </summary>
    [Theory]
    [InlineData(60, "2 days")] // halves go to the even number
    [InlineData(29, "1 days")]
    [InlineData(24, "24 hours")]
    [InlineData(0.4, "24 minutes")]
    public void An_offer_ends_in_days_hours_or_minutes(double hours, string text) =>
        Assert.Equal(text, TimeSpan.FromHours(hours).GetTimeText());

    [Theory]
    [InlineData(0, 1, 1, 0, 90)]
    [InlineData(1, 0, 0, 1, 270)]
    [InlineData(1, 0, 1, 0, 0)]
    public void Angles_run_round_to_the_other_direction(float fromX, float fromY, float toX, float toY, float clockwise)
    {
        Vector2 from = new(fromX, fromY), to = new(toX, toY);
        Assert.Equal(clockwise, Degrees(from.ClockwiseRadians2D(to)), 0.01f);
        // The modulo turns 360 back into 0 for equal directions.
        Assert.Equal((360 - clockwise) % 360, Degrees(from.CounterClockwiseRadians2D(to)), 0.01f);
        // Seen in the opposite direction, the angle is the same.
        Assert.Equal(clockwise, Degrees(from.XYZ().ClockwiseRadians3D(to.XYZ(), -Vector3.UnitZ)), 0.01f);

        static float Degrees(float radians) => radians * 180 / MathF.PI;
    }

    /// <summary>
    /// Each limit lies 90 degrees from up, and the turn stops just short of it on either side.
    /// </summary>
    [Theory]
    [InlineData(30, 30)]
    [InlineData(120, 89.99f)]
    [InlineData(-30, -30)]
    [InlineData(-120, -89.99f)]
    public void A_turn_stays_between_its_limits(float wanted, float turned)
    {
        // A semicircle from left over up to right, with the direction in its middle.
        var angle = Vector3.UnitY.GetClampedRotationAngle(wanted, -Vector3.UnitX, Vector3.UnitX, -Vector3.UnitZ);
        Assert.Equal(turned, angle, 0.01f);
        Assert.Equal(Vector3.UnitX, Vector3.UnitX.RotateClamped(30, -Vector3.UnitX, Vector3.UnitX, -Vector3.UnitZ));
    }

    [Fact]
    public void Steps_and_directions_between_points()
    {
        // The step is a distance and may pass the target, which is only one unit away here. Equal
        // points give no direction, so the start comes back.
        Assert.Equal(new Vector2(3, 0), Vector2.Zero.TowardsTarget(Vector2.UnitX, 3));
        Assert.Equal(Vector3.One, Vector3.One.TowardsTarget(Vector3.One, 3));
        Assert.Equal(new Vector3(4, 2, 6), new Vector3(1, 2, 3).Set(new(4, 5, 6), V3AxisCombination.XZ));
        Assert.Equal(new Vector3(-4, 1, 0), new Vector3(-2, 1, 0).GetSignedPower(2));
        // The limit works both ways, so -9 becomes -2, and axes that are not named stay untouched.
        Assert.Equal(new Vector3(1, -2, 5), new Vector3(1, -9, 5).GetClamped(y: 2));
        // Passing false sets x to 0, while y and z get a random amount from 0 to 0, which keeps
        // the result predictable.
        Assert.Equal(new Vector3(0, 2, 3), new Vector3(1, 2, 3).WithRandom(0, 0, x: false));
        Assert.Equal(2, HVectorMath.NearestPointOnLine(Vector3.Zero, new(5, 0, 0), new(2, 7, 0)).X);
    }

    [Fact]
    public void The_middle_counts_only_what_is_there()
    {
        using var game = new HeadlessHost();
        var there = new SceneObject("there").transform;
        there.Position = new(2, 4, 0);
        // Null is left out of the divisor too, or the result would be (1, 2, 0).
        Assert.Equal(there.Position, HVectorMath.GetMidPoint([there, null]));
        Assert.Equal(90, HVectorMath.CalculateSignedAngleTowards(there, Vector3.UnitX), 0.01f);

        there.LocalScale = new(1, 2, 3);
        there.Rotation = Rotations.AboutZ(30);
        var matrix = there.GetTransformMatrix().SetPositionGet(Vector3.One);
        Assert.Equal(Vector3.One, matrix.ExtractPosition());
        Assert.True(Vector3.Distance(new(1, 2, 3), matrix.ExtractScale()) < 1e-5f);
        Assert.True(Quaternion.Dot(there.Rotation, matrix.ExtractRotation()) > 0.9999f);
    }

    [Fact]
    public void Names_are_found_in_their_order()
    {
        using var game = new HeadlessHost();
        var root = new SceneObject("root").transform;
        Transform Child(string name, Transform parent) => new SceneObject(name, parent) { Tag = name[..1] }.transform;
        var a = Child("a", root);
        var deep = Child("hook", a);
        var near = Child("hook", root);

        Assert.Same(root, root.FindNamedTransformInChildren("root"));
        Assert.Null(root.FindDeepChild("root"));
        // This search follows a branch to its end before the next, while FindDeepChild prefers the
        // nearer level, so one name gives two transforms.
        Assert.Same(deep, root.FindNamedTransformInChildren("hook"));
        Assert.Same(near, root.FindDeepChild("hook"));
        // Children come before their parent in the result.
        Assert.Equal([deep, a, near], root.GetAllChildrenWithTag());
        Assert.Equal([deep, near], root.GetAllChildrenWithTag("h"));

        var visits = 0;
        // The first visit answers false, yet all four are made: a failure does not stop the walk.
        Assert.False(root.TraverseExecuteAndCheck(_ => visits++ > 0));
        Assert.Equal(4, visits);

        root.LocalScale = new(2);
        near.SetGlobalScale(new(3));
        Assert.Equal(new(3), near.WorldScale);
        near.Position = new(1, 2, 5);
        // Null keeps y, while the omitted z falls to 0.
        near.SetPositionWith(x: 3, y: null);
        Assert.Equal(new(3, 2, 0), near.Position);
    }
}
