/*
 * Builds one cell per reward when the panel opens, then plays the progress from the first level
 * with an uncollected reward up to the current one. The cells are held in the panel's data set,
 * and their index is the level minus one, which the animation relies on. Buying the premium pass
 * restarts the animation, and a claim in any cell collects through the control service and
 * refreshes all cells. Leaving the state cancels the animation and destroys the cells.
 */
namespace Blastrix;

/// <summary>Fills the panel of the season pass, scrolls to the player's current level, and collects the rewards.</summary>
public class State_BattlePassPanel : MonoStateComponent
{
    static readonly Wait _beforeDrive = Wait.Seconds(0.25f), _afterDrive = Wait.Seconds(1);

    [Authored] DSGetter<DS_BattlePassPanel> _battlePassPanel = new();
    [Authored] DSGetter<IBattlePassControlService> _battlePassData = DSGetter<IBattlePassControlService>.SingleGlobal();
    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainRequest = new();
    DS_BattlePassGlobalPersistent _battlePassGlobalPersistent = null!;
    CancellationTokenSource? _cancellationTokenSource;

    public List<IBattlePassRewardDisplay> Instances => Panel.RewardDisplayInstances;
    public IBattlePassControlService BattlePassControlService => _battlePassData.Required;
    public bool PremiumPassActive => BattlePassControlService.IsPremiumBattlePassAvailable;
    DS_BattlePassPanel Panel => _battlePassPanel.Required;

    protected override void OnGetData()
    {
        base.OnGetData();
        _battlePassPanel.GetDataSet(Actor);
        _battlePassData.GetDataSet(Actor);
        _battlePassGlobalPersistent = DS_BattlePassGlobalPersistent.GlobalSingle;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Spawn();
        ControlPremiumPassButton();
        StartDrive();
        BattlePassControlService.OnPremiumBattlePassAvailableChanged += OnPremiumPassChanged;
    }

    protected override void OnExit()
    {
        base.OnExit();
        BattlePassControlService.OnPremiumBattlePassAvailableChanged -= OnPremiumPassChanged;
        // Cancelled before the cells go, because the animation indexes into the list that is
        // emptied below.
        _cancellationTokenSource = _cancellationTokenSource.CancelAndDispose();
        foreach (var cell in Instances)
        {
            cell.OnRewardClaimed -= CollectRewards;
            Objects.Destroy(cell.SceneObject);
        }
        // The list belongs to the data set and outlives this state, so leftover entries would
        // shift the indexes of the next Spawn.
        Instances.Clear();
    }

    void Spawn()
    {
        foreach (var reward in BattlePassControlService.BattlePassRewards)
        {
            var cell = Objects.Clone(Panel.BattlePassRewardBlueprint, Panel.RewardParent).GetComponent<IBattlePassRewardDisplay>()!;
            cell.RectTransform.ResetLocalValues();
            cell.Configure(reward, BattlePassControlService);
            cell.OnRewardClaimed += CollectRewards;
            // Keeps level order, which the reversed order of the children below does not.
            Instances.Add(cell);
        }
        // The last level becomes the first child, so that each level is drawn on top of the track that leads on from it.
        foreach (var child in Panel.RewardParent.Children.ToArray()) child.SetAsFirstSibling();
    }

    void ControlPremiumPassButton()
    {
        Panel.PremiumPassActive.SetActive(PremiumPassActive);
        Panel.PremiumPassNotActive.SetActive(!PremiumPassActive);
    }

    /// <summary>
    /// Cancels the previous run first, so that two animations never compete for the scroll position
    /// and the cells.
    /// </summary>
    void StartDrive()
    {
        _cancellationTokenSource.CancelAndDispose();
        _cancellationTokenSource = new();
        DoScrollAnimation(_cancellationTokenSource.Token).Forget(this);
    }

    /// <summary>Animates the completed levels one after another, starting with the first one whose reward has not been collected.</summary>
    async Task DoScrollAnimation(CancellationToken token)
    {
        Panel.PremiumPassButton.IsInteractable = false;
        var until = BattlePassControlService.BattlePassLevel;
        // The level also counts beyond the last reward, so it is capped to the number of cells.
        var limit = Math.Min(until, Instances.Count);
        // Counts the paid levels from the beginning up to the first gap. With 20 cells, 5
        // completed levels and 3 paid, start is 3 and limit is 5: cells 0 to 2 are passed at once,
        // cells 3 and 4 are animated, and cell 5 gets the partial progress.
        var start = Math.Min(BattlePassControlService.BattlePassRewardClaimInfos.TakeWhile(IsPaid).Count(), limit);
        for (var i = 0; i < Instances.Count; i++) Instances[i].SetPassed(i < start);
        await Wait.BeforeLateTick.For(token);

        // If every level is paid, start equals the number of cells, so the last cell is used
        // instead.
        if (Instances.Count > 0) ScrollTo(Math.Min(start, Instances.Count - 1), 0);
        await _beforeDrive.For(token);

        var duration = Panel.ScrollDurationPerItem;
        var step = Wait.Seconds(duration);
        for (var i = start; i < limit; i++)
        {
            Instances[i].SetPassed(true);
            Instances[i].DoPassingAnimation(duration);
            ScrollTo(i, duration);
            await step.For(token);
        }
        // Skipped once all levels are completed, as no cell is left to fill. The cast avoids
        // integer division: 30 of 120 points give 0.25 instead of 0.
        if (until < Instances.Count)
            Instances[until].SetPassed((float)_battlePassGlobalPersistent.RemainingBattlePassPoint.Value
                / BattlePassControlService.TotalExpRequirementToNextLevel);
        await _afterDrive.For(token);
        Panel.PremiumPassButton.IsInteractable = true;
    }

    /// <summary>
    /// An unclaimed premium reward matters only while the premium pass is owned. Buying it can
    /// therefore turn paid levels into unpaid ones, which moves the start of the animation back.
    /// </summary>
    bool IsPaid(BattlePassRewardClaimInfo claim) => claim.RegularRewardClaimed && (claim.PremiumRewardClaimed || !PremiumPassActive);

    void ScrollTo(int index, float duration) => Panel.BattlePassScrollTo.ScrollTo(Instances[index].RectTransform, duration);

    void OnPremiumPassChanged(bool isPremiumPassAvailable)
    {
        if (isPremiumPassAvailable) StartDrive();
        ControlPremiumPassButton();
        foreach (var cell in Instances) cell.UpdateView();
    }

    /// <summary>Gives all available rewards, whichever level was clicked.</summary>
    void CollectRewards(BattlePassRewardClaimInfo pressed)
    {
        // The pressed level is ignored. Several levels can change at once, so all cells are
        // updated, even if nothing was collected.
        var rewards = BattlePassControlService.CollectRewards();
        if (rewards.Count > 0) _obtainRequest.Enqueue(rewards);
        foreach (var cell in Instances) cell.UpdateView();
    }
}

/// <summary>
/// The widgets and settings of the panel, together with the cells that State_BattlePassPanel
/// creates and removes.
/// </summary>
public class DS_BattlePassPanel : DataSet
{
    /// <summary>Has an <see cref="IBattlePassRewardDisplay"/>.</summary>
    public SceneObject BattlePassRewardBlueprint;
    public Transform RewardParent;
    public SceneObject PremiumPassNotActive;
    public SceneObject PremiumPassActive;
    public Button PremiumPassButton;
    public ScrollRectScrollTo BattlePassScrollTo;
    /// <summary>
    /// In seconds, used for both the passing animation and the scrolling of a level, so that they
    /// end together.
    /// </summary>
    public float ScrollDurationPerItem = 0.5f;

    /// <summary>From the first level to the last, while the panel is open.</summary>
    public List<IBattlePassRewardDisplay> RewardDisplayInstances { get; } = [];
}

public class MNF_BattlePassPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BattlePassPanel> _panel = new();

    public override void OnInstallManifestData(IActor? actor) => _panel.InstallField(actor);
}
