/*
 * Entering hides all rows and starts one routine that runs the whole panel. It derives from the
 * clock how many players count as found, shows those at once, and then runs one search after
 * another for the rest. When the search time is over, it opens the challenge panel. The players
 * and the times come from the shared search data, which has to be filled before the state is
 * entered; nothing is written back to it.
 */
namespace Blastrix;

/// <summary>
/// Shows the opponents that the search has found so far, finds the others one after another, and then opens the challenge. It depends only
/// on the time, so the panel can be closed and opened again.
/// </summary>
public class State_CollectChallengeMinePanel_Searching : MonoStateComponent
{
    const int RewardedPlaces = 3;
    const float ShowTime = 0.5f, GlassTime = 0.25f;
    /// <summary>What remains of the time for a player after the search for them.</summary>
    const float SecondsAfterSearch = 4;

    [Authored] ScrollList _scrollRect;
    [Authored] CollectChallengeLeaderboardPlayer[] _playerDisplays = [];
    /// <summary>The magnifier that moves over the next free row.</summary>
    [Authored] Animator _searchingAnimator;
    [Authored] Label _searchingTitle;
    [Authored] GenericKey _winChallengePanel;

    static DS_CollectChallengeMineGlobal Search => DS_CollectChallengeMineGlobal.GlobalSingle;

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var display in _playerDisplays) display.transform.LocalScale = default;
        _searchingAnimator.sceneObject.SetActive(false);
        StartRoutine(ShowSearch());
    }

    protected override void OnExit()
    {
        base.OnExit();
        // This also stops the wait at the end of the search, so a closed panel does not open the
        // challenge.
        StopAllRoutines();
    }

    IEnumerator ShowSearch()
    {
        yield return Wait.Frame;
        var players = Search.SearchOutput;
        var userIndex = players.IndexOf(GlobalServices.GetService<IPlayerDBService>().GetUserPlayer());
        // Players up to the user are shown from the start, so the divisor is one share more than
        // there are players to find. With 5 players, the user at index 0 and 50 seconds, a share
        // is 10. Reopened after 25 seconds, 3 are found, and the other two take until second 45.
        // The spare share absorbs the restarted one.
        var secondsPerPlayer = (Search.SearchEndTime - Search.SearchStartTime) / (players.Count - userIndex);
        // Without a running search, all players have been found.
        var found = Search.IsSearching
            ? Math.Min(userIndex + 1 + (int)((Clock.Now - Search.SearchStartTime) / secondsPerPlayer), players.Count) : players.Count;
        for (var i = 0; i < found; i++) ShowPlayer(i, (i + 1) * 0.15f);
        _scrollRect.VerticalPosition = 1;
        Tweens.To(() => _scrollRect.VerticalPosition, position => _scrollRect.VerticalPosition = position, 0f, ShowTime, _scrollRect)
            .Delayed(1);

        WriteTitle(players.Count - found);
        for (var i = found; i < players.Count; i++)
            yield return StartRoutine(FindPlayer(i, secondsPerPlayer, GlassTime * (i - found + 1)));
        _searchingTitle.Text = "WILL START SOON...";
        while (Search.IsSearching) yield return Wait.Frame;
        _searchingAnimator.sceneObject.SetActive(false);
        GlobalServices.GetService<IGameStateDependentPanelProvideService>().PreparePanel(_winChallengePanel, null, null, alsoOpen: true,
            DS_BlastrixGameState.GlobalSingle.GameState);
    }

    IEnumerator FindPlayer(int index, float seconds, float delay)
    {
        // The end is fixed at the start, so the animations below do not lengthen the share. Of 10
        // seconds, the glass searches for 6, shows its find for 0.5, and the last line waits for
        // the rest.
        var (glass, end) = (_searchingAnimator.transform, Clock.Now + seconds);
        _searchingAnimator.sceneObject.SetActive(true);
        _searchingAnimator.SetTrigger("Search");
        glass.LocalScale = default;
        glass.ScaleTo(1, GlassTime).Eased(Ease.OutBack);
        while (Clock.Now < end - SecondsAfterSearch)
        {
            // Copied in every frame, because the row moves while the list scrolls.
            glass.Position = _playerDisplays[index].transform.Position;
            yield return Wait.Frame;
        }
        _searchingAnimator.SetInt("FoundIndex", Chance.Cosmetic.Next(3));
        _searchingAnimator.SetTrigger("Found");
        yield return Wait.Seconds(0.5f);

        WriteTitle(Search.SearchOutput.Count - index - 1);
        glass.ScaleTo(0, GlassTime).Eased(Ease.InBack);
        ShowPlayer(index, delay);
        yield return Wait.Seconds(end - Clock.Now);
    }

    void ShowPlayer(int index, float delay)
    {
        // There must be a row for each player in the search output.
        var display = _playerDisplays[index];
        display.Configure(Search.SearchOutput[index], 0, 0, RewardedPlaces);
        display.transform.LocalScale = default;
        display.transform.ScaleTo(1, ShowTime).Eased(Ease.OutBack).Delayed(delay);
    }

    void WriteTitle(int remaining) => _searchingTitle.Text = remaining switch
    {
        0 => "SEARCHING COMPLETED",
        1 => "SEARCHING FOR 1 PLAYER...",
        _ => $"SEARCHING FOR {remaining} PLAYERS...",
    };
}
