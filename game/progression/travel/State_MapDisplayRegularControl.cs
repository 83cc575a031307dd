using static Blastrix.MapDisplayRewardPoint;

namespace Blastrix;

/// <summary>Shows a map's discovery progress and stars on its card, and pays the rewards of claimed stars.</summary>
public class State_MapDisplayRegularControl : State_MapDisplayBase
{
    static readonly Wait _claimDelay = Wait.Seconds(0.2f);

    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainedItemShow = new();
    /// <summary>The stars that are reached and not yet collected.</summary>
    readonly List<int> _rewardPoints = [];
    DS_MapItemsDiscovery _mapItemsDiscovery = null!;
    IRewardIndexCollectProvider _mapCollectProvider = null!;
    DS_IToggleable? _panel;

    protected override void OnGetData()
    {
        base.OnGetData();
        _mapItemsDiscovery = Map.GetDataSet<DS_MapItemsDiscovery>();
        _mapCollectProvider = GlobalDataSets.GetDataSet<DS_MapDiscoveryRewardsPersistent>().GetOrCreateMapSave(Map.MinimizedKey);
        _panel = Actor.TryGetDataSet<DS_IToggleable>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        MapDisplay.BadgeImage.Color = MapItem.MapDisplayBadgeColor;
        GlobalDataSets.GetDataSet<DS_MapStatPersistent>().TryGetMapStat(Map, out var stats);
        ActivateProgressDisplays(MapDiscoveryProgress.Of(_mapItemsDiscovery, stats));
        ShowStars();
        ShowClaimable();
        if (IsSelected) Expand();

        MapDisplay.Button_Toggle?.Clicked += Expand;
        MapDisplay.Button_Claim.Clicked += OnClaimClicked;
        _mapCollectProvider.OnRewardPointCollected += OnStarCollected;
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        MapDisplay.Button_Toggle?.Clicked -= Expand;
        MapDisplay.Button_Claim.Clicked -= OnClaimClicked;
        _mapCollectProvider.OnRewardPointCollected -= OnStarCollected;
    }

    void ActivateProgressDisplays(MapDiscoveryProgress progress)
    {
        MapDisplay.MapProgress = progress.Share;
        var shown = progress.Share.Clamp01();
        MapDisplay.DiscoveryProgressor.SetValue(0, false);
        MapDisplay.DiscoveryProgressor.SetValue(shown, true);
        MapDisplay.ProgressTexts.Write($"{(int)(shown * 100)}%");
        foreach (var (display, tally) in MapDisplay.GetProgressors()
            .Zip([progress.Mines, progress.HiddenTiles, progress.Skins, progress.Chests]))
        {
            display.sceneObject.SetActive(tally.Total > 0);
            display.SetStatistic(tally.Total, tally.Found);
        }
    }

    void ShowStars()
    {
        _rewardPoints.Clear();
        var unreached = StarState.InProgress;
        foreach (var (index, star) in MapDisplay.Stars.Index())
        {
            var isReached = star.StarProgress <= MapDisplay.MapProgress;
            star.SetStarState(isReached ? StarState.Achieved : unreached, _mapCollectProvider, _mapItemsDiscovery.RewardPoints[index]);
            if (!isReached) unreached = StarState.NotAchieved;
            else if (!_mapCollectProvider.CollectedRewardPointIndexes.Contains(index)) _rewardPoints.Add(index);
        }
    }

    void ShowClaimable()
    {
        MapDisplay.HasAnyClaimableReward = _rewardPoints.Count > 0;
        ActivateButtons(MapDisplay.HasAnyClaimableReward);
    }

    void Expand() => _panel?.OpenIfNot(default);

    // Also needed when a star is collected by its own button: otherwise the claim button would keep hiding the travel button.
    void OnStarCollected(int index)
    {
        _rewardPoints.Remove(index);
        ShowClaimable();
    }

    void OnClaimClicked()
    {
        if (_obtainedItemShow.GetOperation(Actor) is { IsOperating: true }) return;
        MapDisplay.Button_Claim.Clicked -= OnClaimClicked;
        MapDisplay.HasAnyClaimableReward = false;
        StartRoutine(Claim());
    }

    IEnumerator Claim()
    {
        yield return _claimDelay;
        ItemKeyProviderCountPackArray paid = [];
        foreach (var index in _rewardPoints.ToArray())
        {
            foreach (var reward in _mapItemsDiscovery.RewardPoints[index]) paid.AddUnique(reward.ItemKey, reward.Count);
            _mapCollectProvider.AddCollectedRewardPointIndex(index); // saves the mark
        }
        if (paid.Count == 0) yield break;
        DefaultPlayerInventory.AddItem(paid.Counts, saveImmediately: true);
        _obtainedItemShow.Enqueue(new(paid, Actor, MapDisplay.Button_Claim, ItemObtainShowRequest.RewardHeader));
    }
}
