/*
 * Fills one entry of a ranking or podium with a player's name, score and place, and switches the
 * decorations for the user and for winning places. Configure stores its arguments first, because
 * ShowForPlace reads the places from the properties. It can be called repeatedly on one instance,
 * so each call sets the state of the decorations anew instead of relying on the last one.
 * Disabling the object drops the player again.
 */
namespace Blastrix;

public interface ICollectChallengePlayerDisplay
{
    /// <param name="playerPlaceIndex">Counted from 0.</param>
    /// <param name="rewardPlaceIndex">The number of places that win.</param>
    void Configure(BlastrixPlayerInformation representedPlayer, float challengeScore, int playerPlaceIndex, int rewardPlaceIndex);
}

/// <summary>A player in a panel of the challenge: a row, or a place on the podium.</summary>
public class CollectChallengeLeaderboardPlayer : Component, ICollectChallengePlayerDisplay
{
    [Authored] Label[] _nameTexts = [];
    [Authored] Label[] _challengePointTexts = [];
    [Authored] Label[] _placeTexts = [];
    /// <summary>The avatar, and anything else that depends on the player.</summary>
    [Authored] PlayerInfoDisplayBase[] _playerInfoDisplays = [];
    // Visible only for the user, or only for places that win.
    [Authored] SceneObject[] _userIsPlayerSceneObjects = [];
    [Authored] SceneObject? _userIsPlayerBackground;
    [Authored] SceneObject[] _userIsRewardedSceneObjects = [];
    // One for each place that wins, and one for all others.
    [Authored] bool _useBackgrounds;
    [Authored] SceneObject[] _rewardedPlaceBackgrounds = [];
    [Authored] SceneObject? _notRewardedBackground;
    [Authored] bool _usePlaceLabels;
    [Authored] SceneObject[] _rewardedPlaceLabels = [];
    [Authored] SceneObject? _notRewardedPlaceLabel;
    /// <summary>
    /// The font size before any shrinking, read from the first name label on first use and then
    /// shared by all of them.
    /// </summary>
    float? _nameSize;

    public BlastrixPlayerInformation? RepresentedPlayer { get; private set; }
    public bool IsUserPlayer { get; private set; }
    public int PlayerPlaceIndex { get; private set; }
    public int RewardPlaceIndex { get; private set; }
    public float PlayerScore { get; private set; }

    protected override void WhenDisabled()
    {
        if (RepresentedPlayer is null) return;
        RepresentedPlayer = null;
        // The displays have to accept null as "no player".
        foreach (var display in _playerInfoDisplays) display.SetPlayerInformation(null);
    }

    public void Configure(BlastrixPlayerInformation representedPlayer, float challengeScore, int playerPlaceIndex, int rewardPlaceIndex)
    {
        (RepresentedPlayer, PlayerScore, PlayerPlaceIndex, RewardPlaceIndex) =
            (representedPlayer, challengeScore, playerPlaceIndex, rewardPlaceIndex);
        var players = GlobalServices.GetService<IPlayerDBService>();
        // Comes before the displays and labels read the player, so that they can show what this
        // call fills in.
        players.RequestFillFakePlayerInfo(representedPlayer);
        IsUserPlayer = representedPlayer == players.GetUserPlayer();
        foreach (var display in _playerInfoDisplays) display.SetPlayerInformation(representedPlayer);

        foreach (var label in _nameTexts) ShowName(label, representedPlayer.ShownName);
        // Only the text is rounded; PlayerScore keeps the fraction.
        _challengePointTexts.Write(challengeScore.RoundToInt().FormatNumber(isShort: false, 0));
        _placeTexts.Write($"{playerPlaceIndex + 1}");
        _userIsPlayerSceneObjects.SetActiveAll(IsUserPlayer);
        // With three winning places, the indexes 0 to 2 are rewarded, and 3 is the first that
        // isn't.
        _userIsRewardedSceneObjects.SetActiveAll(playerPlaceIndex < rewardPlaceIndex);
        if (_usePlaceLabels) ShowForPlace(_rewardedPlaceLabels, _notRewardedPlaceLabel);
        if (_useBackgrounds) ShowForPlace(_rewardedPlaceBackgrounds, _notRewardedBackground);
        // The user's background is hidden for other players, and also for the user on a winning
        // place if places have their own backgrounds.
        if (!IsUserPlayer || _useBackgrounds && playerPlaceIndex < rewardPlaceIndex) _userIsPlayerBackground?.SetActive(false);
        else if (_userIsPlayerBackground is not null)
        {
            _userIsPlayerBackground.SetActive(true);
            // ShowForPlace may have just switched this one on, so it has to be hidden after that
            // call for the user's background to replace it.
            _notRewardedBackground?.SetActive(false);
        }
    }

    /// <summary>Names that are wider than their label get a smaller font.</summary>
    void ShowName(Label label, string name)
    {
        // Measuring starts from the full size. Otherwise, a reused row would keep the small font
        // of an earlier long name, and shrink further with each call.
        label.FontSize = _nameSize ??= label.FontSize;
        label.Text = name;
        // A name that needs 300 units in a label of 200 gives an excess of 1.5, so a font size of
        // 36 becomes 24.
        if (label.PreferredWidth / ((RectTransform)label.transform).Size.X is > 1 and var excess) label.FontSize /= excess;
    }

    void ShowForPlace(SceneObject[] rewarded, SceneObject? notRewarded)
    {
        // At most one object is active: index 1 of three winning places shows the second one. The
        // check against RewardPlaceIndex keeps surplus objects hidden if fewer places win than
        // were authored.
        foreach (var (place, shown) in rewarded.Index()) shown.SetActive(place == PlayerPlaceIndex && place < RewardPlaceIndex);
        notRewarded?.SetActive(PlayerPlaceIndex >= RewardPlaceIndex);
    }
}
