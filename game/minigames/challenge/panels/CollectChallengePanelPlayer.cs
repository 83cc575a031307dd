/*
 * Shows a player's score as a bar that is measured against the leader's. ChallengeScoreBar works
 * out the share from the ranking and hands it to CollectChallengePanelPlayer in two steps:
 * Configure places the bar at its start without animation, and StartMovement then moves it to the
 * stored end. The end is remembered as the next start, so an update continues where the last one
 * stopped.
 */
namespace Blastrix;

/// <summary>A player with a bar that moves from one value to another.</summary>
public class CollectChallengePanelPlayer : Component
{
    [Authored] Label[] _playerNameTexts = [];
    [Authored] Label[] _playerScoreTexts = [];
    [Authored] Label[] _playerPlaceTexts = [];
    [Authored] Image[] _playerIcons = [];
    [Authored] Progressor _progressor;
    [Authored] SceneObject? _userIsBot;
    [Authored] SceneObject? _userIsNotBot;
    BlastrixPlayerInformation? _playerInformation;
    float _movementEnd;

    protected override void WhenDisabled()
    {
        if (_playerInformation is null) return;
        _playerInformation = null;
        foreach (var icon in _playerIcons) icon.Sprite = null;
    }

    public void Configure(string playerID, int playerPlace, float movementStart, float movementEnd, float playerScore)
    {
        // The ID has to be in the dictionary, because the lookup has no fallback.
        _playerInformation = DS_PlayerDB.GlobalSingle.PlayerIDDictionary[playerID];
        _movementEnd = movementEnd;
        var isUser = _playerInformation == GlobalServices.GetService<IPlayerDBService>().GetUserPlayer();
        _userIsBot?.SetActive(!isUser);
        _userIsNotBot?.SetActive(isUser);
        _playerNameTexts.Write(_playerInformation.ShownName);
        _playerScoreTexts.Write($"{playerScore.RoundToInt()}");
        _playerPlaceTexts.Write($"{playerPlace}");
        _progressor.SetValue(movementStart, animated: false);
    }

    public void StartMovement() => _progressor.SetValue(_movementEnd, animated: true);
}

/// <summary>Shows how close a player is to the leader.</summary>
public class ChallengeScoreBar : PlayerInfoDisplayBase
{
    [Authored] CollectChallengePanelPlayer _bar;
    float _shown;

    /// <summary>
    /// After being disabled, the bar grows from zero again.
    /// </summary>
    protected override void WhenDisabled() => _shown = 0;

    protected override void UpdateDisplay()
    {
        var ranking = DS_CollectChallengeGlobal.GlobalSingle.ChallengePlayerScores;
        // A player who isn't in the ranking leaves the display as it was.
        if (!ranking.TryGetValue(_playerInformation!, out var score, out var place)) return;
        // Relies on the leader being first in the ranking: 30 points against 120 give 0.25. The
        // minimum of 1 avoids a division by zero while nobody has points.
        var share = score / Math.Max(1, ranking.GetAt(0).Value);
        _bar.Configure(_playerInformation!.ID, place + 1, _shown, share, score);
        _bar.StartMovement();
        _shown = share;
    }
}
