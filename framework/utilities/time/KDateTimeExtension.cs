namespace Norvane;

public static class KDateTimeExtension
{
    /// <summary>
    /// Use it for the saved date of an event. One that lies more than a day ahead was set while the computer's clock was wrong, and counts
    /// as never; otherwise a wait that follows the event could last for years.
    /// </summary>
    public static DateTime UnlessAhead(this DateTime date, DateTime now) => date > now.AddDays(1) ? DateTime.MinValue : date;
}
