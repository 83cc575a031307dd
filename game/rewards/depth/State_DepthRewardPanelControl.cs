/*
 * Fills the reward panel on entry and pays out when the claim button is clicked. OnEnter compares
 * the deepest reward of the run with the last claimed one and keeps the result in _rewardIndex and
 * _coinCount, which OnClaimButton then uses without calculating again. The claim adds the coins,
 * saves the new index, plays the effects and removes the badge of Actor_DepthRewardControl.
 */
namespace Blastrix;

/// <summary>Shows the depth reward of this run, and gives all rewards down to it that have not been claimed.</summary>
public class State_DepthRewardPanelControl : MonoStateComponent
{
    const int CoinStep = 100;

    [Authored, Resolved] DSGetter<DS_DepthRewardPanel> _depthRewardPanel = new();
    [Authored, Resolved] DSGetter<DS_DepthRewardGlobal> _depthRewardGlobal = DSGetter<DS_DepthRewardGlobal>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_DepthRewardPersistent> _depthRewardPersistent = DSGetter<DS_DepthRewardPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_PointNotifications> _pointNotifications = new();
    int _coinCount, _rewardIndex;

    DS_DepthRewardPanel Panel => _depthRewardPanel.Required;
    DS_DepthRewardPersistent Claims => _depthRewardPersistent.Required;
    static AnimationCurve SharesOfPlayers => GlobalDataSets.GetDataSet<DS_BlastrixUpgradeLogic>().PowerUpgradeReachedPlayerPercantageCurve;
    static ItemKeyProvider Map => DS_MapLoad.GlobalSingle.ActiveMap!;

    protected override void OnEnter()
    {
        base.OnEnter();
        // On a map without rewards, the panel is not filled and the button gets no handler.
        if (!_depthRewardGlobal.Required.TryGetMapReward(Map, out var marks)) return;
        var depth = DS_PlayerLogic.GlobalSingle.MaxDepthInLastRun;
        // If no reward was reached, _rewardIndex is -1 and the panel shows the first depth as a
        // goal.
        var mark = marks.GetReward(depth, out _rewardIndex) ?? marks.Rewards.FirstOrDefault();
        // Reaching index 3 with index 1 claimed pays for 2 rewards. A shorter run that reaches
        // only index 0 would give -1, which is raised to 0.
        _coinCount = CoinsFor(Math.Max(0, _rewardIndex - Claims.GetCurrentRewardIndex(Map)));

        if (mark is not null) Panel.RewardDepthText.Text = $"{mark.Depth * Metres.PerUnit}<size=70%>M";
        // Only a server knows the depths of other players.
        Panel.ReachedPlayerPercentageText.sceneObject.SetActive(SharesOfPlayers.Length > 0);
        Panel.ReachedPlayerPercentageText.Text = Panel.ReachedPlayerPercentageFormat.Replace("{percentage}",
            $"{PercentageOfPlayersAt(depth)}");
        Panel.GivenRewardCountText.Text = $"{_coinCount}";
        Panel.ClaimButton.Clicked += OnClaimButton;
        // Covers leaving the state without a claim; otherwise the handler would stay on the button
        // and be added again on the next entry.
        UntilExit(() => Panel.ClaimButton.Clicked -= OnClaimButton);
    }

    /// <summary>
    /// Multiplies the average haul at the player's level by the number of rewards and the share for
    /// that level: a haul of 1000, 2 rewards and a share of 0.25 give 500 coins. The result is
    /// rounded to a multiple of CoinStep.
    /// </summary>
    int CoinsFor(int markCount)
    {
        var level = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel;
        var haul = DS_PlayerExpGlobal.GlobalSingle.PlayerLevelBaseCurrencyCurve.Evaluate(level);
        var coins = (haul * markCount * _depthRewardGlobal.Required.PlayerLevelCurrencyMultiplier.Evaluate(level)).RoundToInt();
        return FloatValueRounder.RoundToValue(coins, CoinStep);
    }

    /// <summary>Uses the first level of Power that matches the pressure at this depth, or the last one if none does.</summary>
    static int PercentageOfPlayersAt(float depth)
    {
        var pressure = Map.GetDataSet<DS_MapItem>().PressureCurve.Evaluate(depth);
        var power = DS_BlastrixAttributes.GlobalSingle.GetAttribute(BlastrixAttributeType.Power)!;
        var steps = power.GetDataSet<UpgradeAbleItemDataset>().MaxUpgradeLevel;
        // Tries the levels from 0 to steps - 1 and falls back to steps itself. Power is rounded
        // before it is compared, so 11.6 is enough for a pressure of 12.
        var step = Enumerable.Range(0, steps)
            .FirstOrDefault(level => power.GetDataSet<DS_NumericAttributeItem>().GetAttributeValue(level).RoundToInt() >= pressure, steps);
        return (SharesOfPlayers.Evaluate(step) * 100).RoundToInt();
    }

    void OnClaimButton()
    {
        // Removed first, so that a second click cannot pay the same coins again.
        Panel.ClaimButton.Clicked -= OnClaimButton;
        var coins = new ItemKeyProviderCountPack(DS_BlastrixCurrencyProvider.CoinKey, _coinCount);
        DefaultPlayerInventory.AddItem(coins.ItemKey, _coinCount, saveImmediately: true);
        // A short run must not lower the index, or the deeper rewards could be claimed again.
        Claims.SetCurrentRewardIndex(Map, Math.Max(_rewardIndex, Claims.GetCurrentRewardIndex(Map)));
        Claims.SaveData(null);

        Panel.CoinBlastParticle.Play();
        // Only for show, as the coins were added above: 25 to 30 icons fly, whatever the amount.
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            ItemFlowArgs = new() { GivenItems = [coins], SpawnCountRange = new(25, 30), SpawnPositionRandomnessForAxises = new(100, 100) },
            MovementArgs = new() { SpawnTransform = BRIXPlayerHelper_Blastrix.BlastrixActor!.MovementTransform, InitialDelay = 0.5f },
        });
        _pointNotifications.Required.TryRemoveNotification(Actor_DepthRewardControl.RequestName);
    }
}

public class DS_DepthRewardPanel : DataSet
{
    public Label ReachedPlayerPercentageText;
    /// <summary>The text of that label, with the variable {percentage}.</summary>
    public string ReachedPlayerPercentageFormat = "";
    public Label GivenRewardCountText;
    public Label RewardDepthText;
    public Button ClaimButton;
    public ParticleSystem CoinBlastParticle;
}

public class MNF_DepthRewardPanel : TemplateSingleDataManifest<DS_DepthRewardPanel>;
