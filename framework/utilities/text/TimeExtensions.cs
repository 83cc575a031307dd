using System.Globalization;

namespace Norvane;

/// <summary>Formats lengths of time and dates for players: 3d 4h, 76:05:09, 2 days, 14 Mar.</summary>
public static class TimeExtensions
{
    /// <summary>Returns the two largest units, such as 3d 4h, 5h 12m or 4m 30s, and 0s if no time is left.</summary>
    public static string FormatDuration(this TimeSpan span) => span switch
    {
        { Ticks: <= 0 } => "0s",
        { Days: > 0 } => $"{span.Days}d {span.Hours}h",
        { Hours: > 0 } => $"{span.Hours}h {span.Minutes}m",
        { Minutes: > 0 } => $"{span.Minutes}m {span.Seconds}s",
        _ => $"{span.Seconds}s",
    };

    /// <summary>
    /// Formats the whole hours and the minutes of the rest, as in "{0}h {1:D2}m". An end that has passed is 0 hours away.
    /// </summary>
    public static string FormatHours(this TimeSpan span, string format) =>
        span < TimeSpan.Zero ? TimeSpan.Zero.FormatHours(format)
            : string.Format(CultureInfo.InvariantCulture, format, (int)span.TotalHours, span.Minutes);

    /// <summary>Returns hours, minutes and seconds, such as 26:03:04. There can be more than 24 hours.</summary>
    public static string FormatClock(this TimeSpan span) => $"{(int)span.TotalHours:D2}:{span:mm\\:ss}";

    /// <summary>Returns the largest unit, such as 2 days, 24 hours or 30 minutes.</summary>
    public static string GetTimeText(this TimeSpan remaining) =>
        remaining.TotalDays > 1 ? $"{Math.Round(remaining.TotalDays)} days"
        : Math.Round(remaining.TotalHours) is >= 1 and var hours ? $"{hours} hours"
        : $"{Math.Max(0, Math.Round(remaining.TotalMinutes))} minutes";

    /// <summary>
    /// Returns a date such as 14 Mar, or 14 Mar '27 if it is more than half a year away. A label would draw 2027 as 2 027.
    /// </summary>
    public static string FormatDate(this DateTime date) =>
        date.ToString((date - Clock.LocalTime).Duration().TotalDays < 183 ? "d MMM" : "d MMM \\'yy", CultureInfo.InvariantCulture);
}
