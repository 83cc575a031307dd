/*
 * Shows how much of a chapter is discovered and places its reward points along the bar at equal
 * distances. On entry it sets the progress, spawns and configures the points, and after a short
 * wait for the layout moves the highlight to the last collectable point. Each collected point
 * triggers the positioning again. The last reward uses a fixed display, so the spawned list is one
 * shorter than the list of rewards.
 */
namespace Blastrix;

/// <summary>Shows a chapter's progress bar with its reward points, and highlights the last one that can be collected.</summary>
public class State_ItemDiscoveryPanel_Rewards : DiscoveryChapterState
{
    const float FadeSeconds = 0.5f, FadeDelay = 0.25f;
    static readonly Wait _layoutDelay = Wait.Seconds(0.1f);

    [Authored] Progressor _progressor;
    [Authored] Label[] _progressTexts = [];
    /// <summary>The bar on which the points are placed.</summary>
    [Authored] RectTransform _rewardsSpawnPoint;
    [Authored] CanvasGroup _collectableSpot;
    [Authored] CanvasGroup _nonCollectableOverlay;
    [Authored] IndexedRewardPoint _finalReward;
    [Authored] SceneObject _rewardBlueprint;
    readonly List<IndexedRewardPoint> _rewardDisplays = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        // A chapter without items shows 0 instead of dividing by zero. The cast comes before the
        // division, since integers would cut 3/4 down to 0.
        _progressor.SetValue(Chapter.ItemCount == 0 ? 0 : (float)Chapter.DiscoveredCount / Chapter.ItemCount, true);
        _progressTexts.Write($"{Chapter.DiscoveredCount}/{Chapter.ItemCount}");
        HideHighlight();
        PlacePoints();
        StartRoutine(HighlightAfterLayout());
        Collected.OnRewardPointCollected += OnPointCollected;
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        Collected.OnRewardPointCollected -= OnPointCollected;
        foreach (var point in _rewardDisplays) Objects.Destroy(point.sceneObject);
        _rewardDisplays.Clear();
    }

    void PlacePoints()
    {
        var (rewards, reached) = (Chapter.RewardPoints, Chapter.ReachedPointIndex);
        _finalReward.sceneObject.SetActive(rewards.Count > 0);
        // With four rewards, points are spawned at 0.25, 0.5 and 0.75 of the bar, and the fourth
        // uses _finalReward.
        for (var i = 0; i < rewards.Count; i++)
            (i == rewards.Count - 1 ? _finalReward : SpawnPoint((i + 1f) / rewards.Count))
                .Configure(i, Collected, i <= reached, rewards[i]);
    }

    IndexedRewardPoint SpawnPoint(float share)
    {
        var point = Objects.Clone(_rewardBlueprint, _rewardsSpawnPoint).GetComponent<IndexedRewardPoint>()!;
        var rect = (RectTransform)point.transform;
        (rect.AnchorMin, rect.AnchorMax) = (rect.AnchorMin with { X = share }, rect.AnchorMax with { X = share });
        // Anchored at the share with no offset, the point keeps its relative place whatever the
        // width of the bar.
        rect.AnchoredPosition = Vector2.Zero;
        _rewardDisplays.Add(point);
        return point;
    }

    IEnumerator HighlightAfterLayout()
    {
        // The highlight copies a point's world position, which the layout has to settle first.
        yield return _layoutDelay;
        PositionHighlight();
    }

    void OnPointCollected(int index) => PositionHighlight();

    void PositionHighlight()
    {
        // Resets first, so that with nothing left to collect the highlight stays off and the
        // overlay stays visible.
        HideHighlight();
        if (Chapter.GetCollectableItems().Points is not [.., var last]) return;
        // Spawned points have the same index as their reward. With four rewards the list holds
        // indexes 0 to 2, so index 3 falls through to the final one.
        var target = last < _rewardDisplays.Count ? _rewardDisplays[last] : _finalReward;
        _nonCollectableOverlay.FadeTo(0, FadeSeconds).Delayed(FadeDelay).Then(() => _nonCollectableOverlay.sceneObject.SetActive(false));
        _collectableSpot.sceneObject.SetActive(true);
        _collectableSpot.FadeTo(1, FadeSeconds).Delayed(FadeDelay);
        _collectableSpot.transform.Position = _collectableSpot.transform.Position with { X = target.transform.Position.X };
    }

    /// <summary>
    /// Ends running fades before setting the values, because a fade still in progress would
    /// overwrite them.
    /// </summary>
    void HideHighlight()
    {
        Tweens.Kill(_nonCollectableOverlay);
        Tweens.Kill(_collectableSpot);
        (_nonCollectableOverlay.Alpha, _collectableSpot.Alpha) = (1, 0);
        _nonCollectableOverlay.sceneObject.SetActive(true);
        _collectableSpot.sceneObject.SetActive(false);
    }
}
