namespace Blastrix;

/// <summary>The card of one day's gift, which is collected, collectable, or not yet available.</summary>
public class IAPProgressiveRewardDisplay : Actor
{
    static readonly Color _taken = Color.White with { A = 0.6f };

    [Authored] Button _collectButton;
    // The objects that are visible in each of the three cases.
    [Authored] SceneObject[] _collectable = [];
    [Authored] SceneObject[] _collected = [];
    [Authored] SceneObject[] _notCollected = [];
    /// <summary>A picture in the place of the remaining days, which only run after the purchase.</summary>
    [Authored] SceneObject _notPurchased;
    [Authored] Label[] _remainingDayTexts = [];
    [Authored] Label[] _dayTexts = [];
    /// <summary>For each item of the gift, the labels with its count.</summary>
    [Authored] RewardTextList[] _rewardCountTexts = [];
    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainShowRequest = new();
    IIAPProgressiveRewardGlobalService _service = null!;

    public IAPProgressiveRewardData RewardData { get; set; } = null!;
    public int RewardIndex { get; set; }

    protected override void OnBegin()
    {
        base.OnBegin();
        _service = GlobalServices.GetService<IIAPProgressiveRewardGlobalService>();
        _collectButton.Clicked += OnCollectButton;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _collectButton.Clicked -= OnCollectButton;
    }

    public void Configure(IAPProgressiveRewardData pack, int index)
    {
        (RewardData, RewardIndex) = (pack, index);
        UpdateDisplay();
    }

    public void UpdateDisplay()
    {
        var isPurchased = _service.IsProgressiveRewardPurchased(RewardData);
        var collected = isPurchased ? _service.GetProgressiveRewardCollectCount(RewardData) : 0;
        var isTaken = RewardIndex < collected;
        var isReady = isPurchased && RewardIndex == collected && _service.IsProgressiveRewardCollectable(RewardData);

        Show(isTaken ? _collected : isReady ? _collectable : _notCollected);
        _notPurchased.SetActive(!isPurchased);
        _collectButton.IsInteractable = isReady;
        foreach (var text in _dayTexts) text.Color = isTaken ? _taken : Color.White;
        if (!isTaken && !isReady)
            foreach (var text in _remainingDayTexts)
            {
                text.sceneObject.SetActive(isPurchased);
                text.Text = TextFor(RewardData.RewardAvailableDates[RewardIndex] - Clock.LocalTime);
            }
        foreach (var (texts, reward) in _rewardCountTexts.Zip(RewardData.Rewards[RewardIndex]))
            texts.Texts.Write($"{reward.ShownCount()}");
    }

    static string TextFor(TimeSpan wait) => Math.Round(wait.TotalDays) switch
    {
        >= 2 and var days => $"Available In {days} Days",
        _ when wait.TotalHours >= 17 => "Available Tomorrow",
        _ when wait.TotalHours >= 2 => $"Available In {(int)wait.TotalHours} Hours",
        _ => $"Available In {Math.Max(2, (int)wait.TotalMinutes)} Minutes",
    };

    void Show(SceneObject[] shown)
    {
        foreach (var part in (SceneObject[])[.. _collectable, .. _collected, .. _notCollected]) part.SetActive(false);
        foreach (var part in shown) part.SetActive(true);
    }

    void OnCollectButton()
    {
        var items = _service.CollectProgressiveReward(RewardData);
        UpdateDisplay();
        if (items.Count > 0) _obtainShowRequest.Enqueue(new(items, this, _collectButton, ItemObtainShowRequest.RewardHeader));
    }
}

public class RewardTextList
{
    public Label[] Texts = [];
}
