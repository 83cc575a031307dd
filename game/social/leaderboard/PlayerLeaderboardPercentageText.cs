/*
 * Each enabling starts one query, which turns the player's total experience into the season's
 * score and asks for its percentile. Disabling cancels the token, so an answer that arrives later
 * leaves the texts alone.
 */
namespace Blastrix;

/// <summary>
/// Displays the player's position in a leaderboard as a percentage, such as "Top 9.5%". Updated when the component is enabled.
/// </summary>
public class PlayerLeaderboardPercentageText : Component
{
    [Authored] LeaderboardSeasonType _seasonType;
    [Authored] Label?[] _texts = [];
    [Authored] string _prefix = "Top ";
    [Authored] string _suffix = "%";
    CancellationTokenSource? _cts;

    protected override void WhenEnabled()
    {
        _cts = new();
        FetchAndDisplayAsync(_cts.Token).Forget(this);
    }

    protected override void WhenDisabled() => _cts = _cts.CancelAndDispose();

    async Task FetchAndDisplayAsync(CancellationToken cancellationToken)
    {
        if (!GlobalServices.TryGetService<ILeaderboardService>(out var leaderboards)
            || !GlobalDataSets.TryGetDataSet<DS_PlayerExpGlobalPersistent>(out var experience)) return;
        var percentile = await leaderboards.GetPlayerPercentile(_seasonType,
            leaderboards.GetPlayerScoreForSeasonType(_seasonType, experience.TotalScore()));
        // A negative percentile means that there is no data; the texts then keep their content.
        if (percentile < 0 || cancellationToken.IsCancellationRequested) return;
        // Below 10 one decimal is shown, so 9.46 becomes "9.5", while 42.6 becomes "43".
        var number = percentile < 10 ? percentile.ToString("F1", Device.Facts.Culture) : $"{(int)MathF.Round(percentile)}";
        foreach (var text in _texts) text?.Text = _prefix + number + _suffix;
    }
}
