namespace Blastrix;

/// <summary>Displays the time until the announced opening of the next world.</summary>
public class UpComingMarsRemainingTimeText : Component
{
    [Authored] Label[] _remainingTimeTexts = [];

    protected override void WhenEnabled() => StartRoutine(UpdateRemainingTime());

    IEnumerator UpdateRemainingTime()
    {
        while (true)
        {
            _remainingTimeTexts.Write(FormatRemainingTime(DS_UpComingMarsGlobal.RemainingTime));
            yield return Wait.RealSeconds(1);
        }
    }

    public static string FormatRemainingTime(TimeSpan span) => $"{span.Days}d {span.Hours}h {span.Minutes}m";
}

/// <summary>
/// Displays a comment of the robot about the opening date. It changes every week, and there is a special one for the day itself.
/// </summary>
public class UpComingMarsRemark : Component
{
    [Authored] Label _text;
    [Authored] string[] _remarks = [];
    [Authored] string _remarkOnTheDay = "";

    protected override void WhenEnabled() =>
        _text.Text = RemarkFor(DS_UpComingMarsGlobal.MarsReleaseDate, DS_UpComingMarsGlobal.RemainingTime);

    string RemarkFor(DateTime date, TimeSpan remaining) =>
        remaining == TimeSpan.Zero ? _remarkOnTheDay : _remarks[(int)(date.Ticks / TimeSpan.TicksPerDay / 7 % _remarks.Length)];
}
