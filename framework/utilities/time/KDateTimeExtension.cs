namespace Norvane;

public static class KDateTimeExtension
{
    /// <summary>
    /// Use it for the saved date of an event. If the date is more than so many days in the future, the computer's clock was wrong, so
    /// returns the minimum date. Otherwise a waiting time based on it could last for years.
    /// </summary>
    public static DateTime UnlessAhead(this DateTime date, DateTime now, double days = 1) =>
        date > now.AddDays(days) ? DateTime.MinValue : date;
}
