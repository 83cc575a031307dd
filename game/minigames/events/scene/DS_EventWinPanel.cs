namespace Blastrix;

/// <summary>The parts of the panel for a won event, and the reward.</summary>
public class DS_EventWinPanel : DataSet
{
    [RunTime] public Action? NormalClaimBegin, NormalClaimEnd, SpecialClaimBegin, SpecialClaimEnd;
    public ItemKeyProvider RewardKey;
    public ItemKeyProvider? ChestKey;
    public TweenClipPlayer HideAnimation;
    /// <summary>The coin counter, which is visible while the reward is claimed.</summary>
    public Actor TopDisplay;
    public Button NextButton, TripleNextButton;
    public SceneObject CoinImage;
    public RectTransform BlastrixSpawnPoint;
    public Label GainedCoin;
    int _rewardCount;

    /// <summary>Arguments: old count, new count.</summary>
    public event Action<int, int>? onRewardCountChanged;

    public int RewardCount
    {
        get => _rewardCount;
        set
        {
            if (_rewardCount == value) return;
            var old = _rewardCount;
            _rewardCount = value;
            onRewardCountChanged?.Invoke(old, value);
        }
    }
}

public class MNF_EventWinPanel : TemplateSingleDataManifest<DS_EventWinPanel>;

/// <summary>The price of the player's next upgrade, on which the coins of all events depend.</summary>
public static class EventPrize
{
    /// <summary>
    /// Late upgrades cost several hauls, so more than this does not count. After the clip that triples the coins, a win is worth about one.
    /// </summary>
    const float MostHauls = 0.5f;

    public static float UpgradePrice(float mostHauls = MostHauls) => MathF.Min(
        BRIXPlayerHelper_Upgrade.MinCoinCostOfAllAttributeUpgrades,
        mostHauls * GlobalServices.GetService<IPlayerExpService>().GetPlayerLevelBasedCoinCount());
}

/// <summary>Sets the reward for a won event, which helps the player to buy the next upgrade.</summary>
public class State_EventWinPanelDefaultReward : MonoStateComponent
{
    const float ShareOfPrice = 0.9f, LowestShare = 0.5f;
    const int RoundedTo = 10;

    [Authored, Resolved] DSGetter<DS_EventWinPanel> _winPanel = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        SetCoinReward();
    }

    void SetCoinReward()
    {
        var panel = _winPanel.Required;
        panel.RewardCount = RewardFor(EventPrize.UpgradePrice(), DefaultPlayerInventory.GetItemCount(panel.RewardKey));
    }

    /// <summary>Returns what is missing for 90 % of the upgrade's price, but at least half of the price.</summary>
    public static int RewardFor(float price, int coins)
    {
        var reward = MathF.Max(ShareOfPrice * price - coins, LowestShare * price).RoundToInt();
        return reward - reward % RoundedTo;
    }
}
