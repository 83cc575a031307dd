/*
 * Shows the rewards of a club's daily bonus on matching cards and grants them on a click. OnBegin
 * writes the counts through ShowCounts; the click starts Collect, which grants the bonus, animates
 * the cards that have a reward, waits, and closes the panel. Each SubscriptionRewardDisplay keeps
 * its own count, which supplies both its text and the icons that fly from it.
 */
namespace Blastrix;

/// <summary>Displays a club's daily bonus, grants it when the player clicks the button, and then closes.</summary>
public class Panel_SubscriptionDailyBonus : QAToggleableActor
{
    static readonly Wait _flight = Wait.Seconds(2);

    [Authored] DSVarGetter<ItemKeyProvider> _subscriptionKey = new();
    [Authored] Button _collectButton;
    [Authored] SubscriptionRewardDisplay[] _rewardCards = [];
    IAPControlService _iapService = null!;

    protected override void OnBegin()
    {
        base.OnBegin();
        _subscriptionKey.GetDataSet(this);
        _iapService = GlobalDataSets.GetDataSet<IAPControlService>();
        ShowCounts(_iapService.GetSubscriptionRewardItems(_subscriptionKey.Value.Key));
        _collectButton.IsInteractable = true;
        _collectButton.Clicked += OnCollectButtonClicked;
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        _collectButton.Clicked -= OnCollectButtonClicked;
    }

    /// <summary>
    /// Returns the cards that have a reward. With rewards of coins and gems but cards for coins and
    /// keys, only the coin card is returned; the gems are not shown, and the key card keeps its old
    /// count. The list is filled at once, because OnBegin ignores the result and a lazy iterator
    /// would then set no counts.
    /// </summary>
    IEnumerable<SubscriptionRewardDisplay> ShowCounts(ItemKeyProviderCountPackArray rewards)
    {
        List<SubscriptionRewardDisplay> shown = [];
        foreach (var card in _rewardCards)
        {
            if (rewards.FirstOrDefault(reward => reward.ItemKey == card.ItemKeyProvider) is not { } reward) continue;
            card.Count = reward.Count;
            shown.Add(card);
        }
        return shown;
    }

    void OnCollectButtonClicked()
    {
        // The handler is removed and the button disabled before the routine starts, so one opening
        // of the panel collects only once.
        _collectButton.Clicked -= OnCollectButtonClicked;
        _collectButton.IsInteractable = false;
        StartRoutine(Collect());
    }

    IEnumerator Collect()
    {
        Guard.Run(() =>
        {
            // Read before collecting, so the animation does not depend on what the service returns
            // afterwards.
            var rewards = _iapService.GetSubscriptionRewardItems(_subscriptionKey.Value.Key);
            _iapService.CollectSubscriptionReward(_subscriptionKey.Value.Key);
            foreach (var card in ShowCounts(rewards)) card.PlayCollectAnimation();
        }, this);
        // The bonus has been collected by now, so if the panel stops during the wait, only the
        // rest of the animation time is lost.
        yield return _flight;
        ToggleableRequestProvider.CloseToggleable(ActorID);
    }
}

/// <summary>The card of one item of the bonus.</summary>
public class SubscriptionRewardDisplay : Component, ILoadableSafeItemKeyOwner
{
    const int MaxIcons = 20;

    [Authored] LoadableSafeItemKeyPicker _itemKey = new();
    [Authored] Label _countText;
    [Authored] string _prefix = "";
    [Authored] string _suffix = "";
    [Authored] ParticleSystem? _collectEffect;
    [Authored] int _formatDecimalPlaces = 2;
    [Authored] int _count;

    public ItemKeyProvider? ItemKeyProvider => _itemKey.ItemKeyProvider;

    public int Count
    {
        get => _count;
        set
        {
            _count = value;
            SetDisplay(value);
        }
    }

    /// <summary>
    /// Changes only the text, not the stored count that the animation uses. The card needs its item
    /// key by then, and the cast to long cuts off any fraction.
    /// </summary>
    public void SetDisplay(int count) =>
        _countText.Text = _prefix
            + ((long)new ItemKeyProviderCountPack(ItemKeyProvider!, count).ShownCount()).FormatNumber(_formatDecimalPlaces) + _suffix;

    public void PlayCollectAnimation()
    {
        _collectEffect?.Play();
        transform.PunchScale(new(0.2f), 0.3f);
        // Limits the icons, not the reward: 500 items fly as 20 icons and 3 items as 3, while
        // GivenItems still carries the full count. Equal bounds of the range fix the number.
        var icons = Math.Min(_count, MaxIcons);
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            ItemFlowArgs = new()
            {
                GivenItems = [new(ItemKeyProvider!, _count)],
                SpawnCountRange = new(icons, icons),
                SpawnPositionRandomnessForAxises = new(75, 57),
            },
            MovementArgs = new() { SpawnTransform = transform },
        });
    }
}
