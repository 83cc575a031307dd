/*
 * Entering the state works out the reward of each place, spawns a row for each leading player and
 * looks up the user's place; the collect button then pays the reward at that place, marks the
 * challenge as collected and saves. Places are counted from 0 and serve as the index into the
 * rewards. The rewards have to be evaluated before the rows are spawned, because a row is told how
 * many places win. The failing variant follows the same path and also fills a row for the user,
 * while the prize component reads the rules directly.
 */
namespace Blastrix;

/// <summary>Shows the winners and the user's place, and pays the reward.</summary>
public class State_CollectChallengeMinePanel_Complete : MonoStateComponent
{
    /// <summary>The money is a multiple of this.</summary>
    const int MoneyStep = 50;

    [Authored] AsyncEventField<ItemObtainShowRequest> _collectRewards = new();
    [Authored] Label _playerPlaceText;
    [Authored] SceneObject _userDisplayBlueprint;
    [Authored] Transform _usersSpawnPoint;
    [Authored] Button _collectButton;
    [Authored] int _userSpawnCount = 3;
    /// <summary>One for each place that wins.</summary>
    [Authored] Label[] _winnerMoneyTexts = [];
    readonly List<CollectChallengeLeaderboardPlayer> _playerDisplays = [];
    /// <summary>One for each place that wins.</summary>
    readonly List<ItemKeyProviderCountPackArray> _rewards = [];
    protected int _playerPlace;

    protected static DS_CollectChallengeGlobal Ranking => DS_CollectChallengeGlobal.GlobalSingle;
    protected static BlastrixPlayerInformation User => GlobalServices.GetService<IPlayerDBService>().GetUserPlayer();
    static DS_CollectChallengeGlobalPersistent Saved => DS_CollectChallengeGlobalPersistent.GlobalSingle;

    protected override void OnEnter()
    {
        base.OnEnter();
        EvaluateRewards();
        // At least one row is requested, even if the authored count is 0. With fewer players than
        // that, the loop simply ends earlier.
        foreach (var (place, (player, _)) in Ranking.ChallengePlayerScores.Take(Math.Max(1, _userSpawnCount)).Index())
            SpawnPlayerDisplay(player, place, _userDisplayBlueprint, _usersSpawnPoint);
        // This is -1 if the user's ID is not in the list; the range check on collecting then pays
        // nothing.
        _playerPlace = Saved.CurrentChallenge!.OnChallengeCompletedPlayerSortedIDList.IndexOf(User.ID);
        _playerPlaceText.Text = _playerPlace switch { 0 => "1ST", 1 => "2ND", 2 => "3RD", _ => $"{_playerPlace + 1}TH" };
        _collectButton.Clicked += OnCollectButtonClicked;
    }

    protected override void OnExit()
    {
        base.OnExit();
        _collectButton.Clicked -= OnCollectButtonClicked;
        foreach (var display in _playerDisplays) Objects.Destroy(display.sceneObject);
        _playerDisplays.Clear();
    }

    /// <summary>Calculates the reward of each place: its items, and its share of the prize pot.</summary>
    public void EvaluateRewards()
    {
        // Without this, entering again would append a second set, and the number of winning places
        // would double.
        _rewards.Clear();
        var (rules, pot) = (DS_CollectChallengeMineGlobal.GlobalSingle, DS_CollectChallengeMineGlobalPersistent.GlobalSingle);
        foreach (var (place, (items, percentage)) in rules.PlaceRewards.Index())
        {
            // A pot of 1234 at 30 percent gives 370.2, rounded to 370; the next line takes off 370
            // % 50 = 20, which leaves 350. A share below 50 becomes 0 and adds no money to the
            // reward.
            var money = ((double)pot.MoneyStackSinceChallengeStart * percentage / 100).RoundToInt();
            money -= money % MoneyStep;
            // There must be a label for each entry of the place rewards, or this index is out of
            // range.
            _winnerMoneyTexts[place].Text = money.FormatNumber(isShort: true, 1);
            var reward = new ItemKeyProviderCountPackArray(items.Select(item => new ItemKeyProviderCountPack(item.ItemKey!, item.Count)));
            if (money > 0) reward.Add(new(rules.MoneyKey, money));
            _rewards.Add(reward);
        }
    }

    public void SpawnPlayerDisplay(BlastrixPlayerInformation playerInfo, int place, SceneObject blueprint, Transform spawnPoint)
    {
        var display = GOPool!.Retrieve(blueprint, spawnPoint)!.GetComponent<CollectChallengeLeaderboardPlayer>()!;
        display.transform.ResetLocalValues();
        display.Configure(playerInfo, Ranking.ChallengePlayerScores[playerInfo], place, _rewards.Count);
        _playerDisplays.Add(display);
    }

    // Everything happens in one frame: changes of one frame are saved together, so the reward can neither be lost nor paid twice.
    protected virtual void OnCollectButtonClicked()
    {
        // Removed first, so that a second click cannot pay again. Removing it once more on exit
        // does no harm.
        _collectButton.Clicked -= OnCollectButtonClicked;
        ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
        Log.Info($"player place: {_playerPlace} rewards count: {_rewards.Count}");
        if (_playerPlace >= 0 && _playerPlace < _rewards.Count) OnPlayerCollectedRewards(_rewards[_playerPlace]);
        // Also set when the place wins nothing, so a losing user finishes the challenge in the
        // same way.
        Saved.ChallengeRewardsCollected = true;
        Saved.SaveData(null);
    }

    protected virtual void OnPlayerCollectedRewards(ItemKeyProviderCountPackArray rewards)
    {
        foreach (var (item, count) in rewards.Counts) item.AddToDefaultInventory(count);
        _collectRewards.Enqueue(new(rewards, Actor, _collectButton, ItemObtainShowRequest.RewardHeader));
    }
}

/// <summary>Also shows the user, who is not among the winners.</summary>
public class State_CollectChallengeMinePanelFail : State_CollectChallengeMinePanel_Complete
{
    [Authored] CollectChallengeLeaderboardPlayer _playerDisplay;

    protected override void OnEnter()
    {
        base.OnEnter();
        // A user without a score gets the default one here, whereas the indexer used for the
        // winners' rows requires an entry.
        _playerDisplay.Configure(User, Ranking.ChallengePlayerScores.GetValueOrDefault(User), _playerPlace,
            DS_CollectChallengeMineGlobal.GlobalSingle.PlaceRewards.Length);
    }
}

/// <summary>The prize of a place, for the ranking and the podium.</summary>
public class ChallengePlacePrize : Component
{
    /// <summary>Counted from 0.</summary>
    [Authored] int _place;
    [Authored] Mono_ItemIcon _icon;

    protected override void WhenEnabled()
    {
        var items = DS_CollectChallengeMineGlobal.GlobalSingle.PlaceRewards[_place].Items;
        // A place without items hides its icon. Of several items, the first one is shown.
        _icon.sceneObject.SetActive(items.Count > 0);
        if (items.Count > 0) _icon.Configure(items[0].ItemKey!, "Default");
    }
}
