namespace Blastrix;

/// <summary>A reward on a progress track. Shows its contents, and can be collected once when the progress has reached it.</summary>
public class IndexedRewardPoint : Component
{
    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainedItemShow = new();
    [Authored] RewardBoxDetailsContainer _rewardDetailsContainer;
    [Authored] SceneObject _notCollectable;
    [Authored] SceneObject _collectable;
    [Authored] SceneObject _collected;
    [Authored] Button _collectButton;
    [Authored] Button[] _showInsideButtons = [];
    IRewardIndexCollectProvider? _rewardIndexCollectProvider;
    ItemKeyProviderCountPackArray _rewards = [];

    static IndexedRewardPoint() => Statics.OnReset(() => OnHideRewardDetailsBoxRequested = null);

    /// <summary>Closes the details boxes of all points.</summary>
    public static event Action? OnHideRewardDetailsBoxRequested;

    public int RewardIndex { get; private set; }

    protected override void WhenEnabled()
    {
        _collectButton.Clicked += OnCollectButtonClicked;
        foreach (var button in _showInsideButtons) button.Clicked += OnShowInsideButtonClicked;
        OnHideRewardDetailsBoxRequested += _rewardDetailsContainer.Hide;
    }

    protected override void WhenDisabled()
    {
        _rewardDetailsContainer.Hide();
        _collectButton.Clicked -= OnCollectButtonClicked;
        foreach (var button in _showInsideButtons) button.Clicked -= OnShowInsideButtonClicked;
        OnHideRewardDetailsBoxRequested -= _rewardDetailsContainer.Hide;
        ForgetProvider();
    }

    public static void HideAllDetails() => OnHideRewardDetailsBoxRequested?.Invoke();

    public void Configure(int index, IRewardIndexCollectProvider provider, bool isUnlocked, ItemKeyProviderCountPackArray rewards)
    {
        ForgetProvider();
        (RewardIndex, _rewardIndexCollectProvider, _rewards) = (index, provider, rewards);
        if (isUnlocked) provider.OnRewardPointCollected += OnPointCollected;
        Show(!isUnlocked ? _notCollectable : provider.CollectedRewardPointIndexes.Contains(index) ? _collected : _collectable);
    }

    void ForgetProvider()
    {
        _rewardIndexCollectProvider?.OnRewardPointCollected -= OnPointCollected;
        _rewardIndexCollectProvider = null;
    }

    void Show(SceneObject look)
    {
        foreach (var candidate in new[] { _notCollectable, _collectable, _collected }) candidate.SetActive(candidate == look);
    }

    void OnPointCollected(int index)
    {
        if (!this.IsAlive() || !IsActiveAndEnabled) ForgetProvider();
        else if (index == RewardIndex) Show(_collected);
    }

    void OnCollectButtonClicked()
    {
        if (_rewardIndexCollectProvider is not { } provider || provider.CollectedRewardPointIndexes.Contains(RewardIndex)) return;
        OnHideRewardDetailsBoxRequested?.Invoke();
        var inventory = GlobalDataSets.GetDataSet<IInventory>();
        foreach (var reward in _rewards) inventory.AddItem(reward.ItemKey.Key, reward.Count, false);
        provider.AddCollectedRewardPointIndex(RewardIndex);
        (provider as IDataSet)?.SaveData(null);
        _obtainedItemShow.Enqueue(new(_rewards, null, _collectButton, ItemObtainShowRequest.RewardHeader)); // this saves the inventory
    }

    void OnShowInsideButtonClicked()
    {
        var wasVisible = _rewardDetailsContainer.IsVisible;
        OnHideRewardDetailsBoxRequested?.Invoke();
        if (!wasVisible) _rewardDetailsContainer.Show(_rewards);
    }
}
