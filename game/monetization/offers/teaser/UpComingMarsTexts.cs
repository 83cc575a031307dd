namespace Blastrix;

/// <summary>Displays the time until the next world is supposed to open.</summary>
public class UpComingMarsRemainingTimeText : Component
{
    [Authored] Label[] _remainingTimeTexts = [];
    /// <summary>Whether to display only the two largest units.</summary>
    [Authored] bool _isShort;

    protected override void WhenEnabled() => StartRoutine(UpdateRemainingTime());

    IEnumerator UpdateRemainingTime()
    {
        while (true)
        {
            var remaining = DS_UpComingMarsGlobal.RemainingTime;
            _remainingTimeTexts.Write(_isShort ? ACM_TimedOfferNotificationTime.FormatTimeSpan(remaining) : FormatRemainingTime(remaining));
            yield return Wait.RealSeconds(1);
        }
    }

    public static string FormatRemainingTime(TimeSpan span) => $"{span.Days}d {span.Hours}h {span.Minutes}m";
}

/// <summary>The robot's comment on the date. It changes each week, and there is a special one for the day itself.</summary>
public class UpComingMarsRemark : Component
{
    [Authored] Label _text;
    [Authored] string[] _remarks = [];
    [Authored] string _remarkOnTheDay = "";

    protected override void WhenEnabled() => _text.Text = RemarkFor(DS_UpComingMarsGlobal.MarsReleaseDate, DS_UpComingMarsGlobal.RemainingTime);

    string RemarkFor(DateTime date, TimeSpan remaining) =>
        remaining == TimeSpan.Zero ? _remarkOnTheDay : _remarks[(int)(date.Ticks / TimeSpan.TicksPerDay / 7 % _remarks.Length)];
}
