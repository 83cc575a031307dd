using System.Globalization;

namespace Blastrix;

/// <summary>Describes a time relative to now, as in "yesterday".</summary>
static class PastTime
{
    /// <param name="time">In local time.</param>
    public static string Describe(DateTime time)
    {
        var now = Clock.LocalTime;
        var clock = time.ToString("HH:mm", CultureInfo.InvariantCulture);
        return (now.Date - time.Date).Days switch
        {
            0 => $"Today, {clock}",
            1 => $"Yesterday, {clock}",
            _ => $"{time.FormatDate()}, {clock}",
        };
    }

    public static string DescribeShortly(DateTime time) => (Clock.LocalTime - time).TotalMinutes switch
    {
        < 1 => "Just now",
        < 2 => "A minute ago",
        < 60 and var minutes => $"{(int)minutes} minutes ago",
        _ => Describe(time),
    };
}
