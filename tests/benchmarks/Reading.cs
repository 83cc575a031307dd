namespace Benchmarks;

/// <summary>Marks a method with a single measurement. It returns a double in seconds, bytes or as a count, depending on the unit.</summary>
/// <param name="limit">In the given unit.</param>
[AttributeUsage(AttributeTargets.Method)]
sealed class RowAttribute(string work, double limit, Unit unit) : Attribute
{
    public Reading With(double value) => new(work, value, limit, unit);
}

/// <summary>Marks a method that returns several <see cref="Reading"/>s of a scene, or one with a remark.</summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class RowsAttribute : Attribute;

enum Unit { Count, Nanoseconds, Microseconds, Milliseconds, Seconds, Bytes, Kilobytes, Megabytes }

/// <summary>A line of the table.</summary>
/// <param name="Value">In seconds, bytes or as a count.</param>
/// <param name="Limit">In the given unit; <see cref="NoLimit"/> for lines without a limit.</param>
readonly record struct Reading(string Work, double Value, double Limit, Unit Unit, string Remark = "")
{
    public const double NoLimit = double.PositiveInfinity;

    public static string Header => Line("work", "takes", "at most", "", "yardsticks", "");

    (double Size, string Symbol) Scale => Unit switch
    {
        Unit.Nanoseconds => (1e-9, "ns"),
        Unit.Microseconds => (1e-6, "µs"),
        Unit.Milliseconds => (1e-3, "ms"),
        Unit.Seconds => (1, "s"),
        Unit.Bytes => (1, "B"),
        Unit.Kilobytes => (1e3, "KB"),
        Unit.Megabytes => (1e6, "MB"),
        _ => (1, ""),
    };

    /// <param name="yardstick">The seconds that the reference calculation took.</param>
    public string ToLine(double yardstick)
    {
        var (value, hasLimit) = (Value / Scale.Size, Limit is not NoLimit);
        var isTime = Unit is >= Unit.Nanoseconds and <= Unit.Seconds;
        return Line(Work, Written(value), hasLimit ? Written(Limit) : "", !hasLimit ? "" : value <= Limit ? "holds" : "FAILS",
            isTime ? Rounded(Value / yardstick) : "", Remark);
    }

    string Written(double value) => $"{Rounded(value)} {Scale.Symbol,-2}";

    static string Rounded(double value) =>
        value.ToString(Math.Abs(value) switch { >= 100 => "0", >= 10 => "0.#", >= 0.1 => "0.##", _ => "0.###" });

    static string Line(string work, string value, string limit, string verdict, string yardsticks, string remark) =>
        $"{work,-68} {value,9} {limit,9}  {verdict,-5} {yardsticks,10}  {remark}".TrimEnd();
}
