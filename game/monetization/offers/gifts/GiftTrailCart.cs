namespace Blastrix;

/// <summary>A cart that moves to the card of the next gift.</summary>
public class GiftTrailCart : Component
{
    const float RollSeconds = 0.9f;

    [Authored] int _rewardIndex;
    /// <summary>The card of each day.</summary>
    [Authored] RectTransform[] _stops = [];
    int _stop;

    static IIAPProgressiveRewardGlobalService Service => GlobalServices.GetService<IIAPProgressiveRewardGlobalService>();
    int NextStop => Math.Min(Service.GetProgressiveRewardCollectCount(Service.IAPProgressiveRewards[_rewardIndex]), _stops.Length - 1);
    RectTransform Self => (RectTransform)transform;

    protected override void WhenEnabled() => StartRoutine(Roll());

    IEnumerator Roll()
    {
        yield return Wait.Frame; // wait for the layout of the cards
        _stop = NextStop;
        Self.AnchoredPosition = Self.AnchoredPosition with { X = _stops[_stop].AnchoredPosition.X };
        while (true)
        {
            yield return Wait.Frame;
            if (_stop == NextStop) continue;
            _stop = NextStop;
            Self.MoveAnchoredXTo(_stops[_stop].AnchoredPosition.X, RollSeconds).Eased(Ease.InOutSine);
        }
    }
}
