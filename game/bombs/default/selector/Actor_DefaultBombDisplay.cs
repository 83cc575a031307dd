namespace Blastrix;

public interface IDefaultBombDisplay : IBindableData
{
    SceneObject SelectedSceneObject { get; }
    SceneObject NotSelectedSceneObject { get; }
}

/// <summary>
/// The card of a default bomb: shows its remaining free runs, and has a button to select it or, if there are none left, to buy it.
/// </summary>
public class Actor_DefaultBombDisplay : Actor, IDefaultBombDisplay
{
    const float SelectDelay = 0.1f; // leaves the button's animation visible before the panel closes

    [Authored] DSVarGetter<ItemKeyProvider> _itemKey = new();
    [Authored] DSVarGetter<ItemKeyProvider> _iapKey = new();
    /// <summary>Runs while the card shows a bomb that can be bought.</summary>
    [Authored] StateField _iapPurchaseAvailable = StateField.Optional();
    [Authored] EventField<IAPRequestArgs> _iapPurchaseRequest = new();
    [Authored] SceneObject _selectedSceneObject;
    [Authored] SceneObject _notSelectedSceneObject;
    [Authored] SceneObject _usableSceneObject;
    [Authored] SceneObject _inCooldownSceneObject;
    [Authored] SceneObject _infiniteUsageSceneObject;
    [Authored] SceneObject _notification;
    [Authored] Button _selectButton;
    [Authored] Button _selectedButton;
    [Authored] Button _iapPurchaseButton;
    [Authored] Label _remainingUsageText;
    [Authored] Label _remainingCooldownText;
    [Authored] Mono_ItemIcon _icon;

    IPlayerDefaultBombService _playerDefaultBombService = null!;
    DefaultBombUsageData _usageData = null!;
    DS_DefaultBombProvider _defaultBombData = null!;

    public SceneObject SelectedSceneObject => _selectedSceneObject;
    public SceneObject NotSelectedSceneObject => _notSelectedSceneObject;

    bool WasEverUsed => GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>().ReleaseWithDefaultBombCount
        .GetValueOrDefault(_itemKey.Value.MinimizedKey) > 0;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet<IDefaultBombDisplay>(this);
        _itemKey.GetDataSet(this);
        _iapKey.GetDataSet(this);
        _iapPurchaseAvailable.InitializeIfNeedsInitialize(SOPool);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        var provider = _itemKey.Value;
        _playerDefaultBombService = GlobalServices.GetService<IPlayerDefaultBombService>();
        _usageData = GlobalDataSets.GetDataSet<DS_PlayerDefaultBombGlobalPersistent>().UsageData[provider.MinimizedKey];
        _defaultBombData = provider.GetDataSet<DS_DefaultBombProvider>();
        _icon.Configure(provider, "Default");

        _selectButton.Clicked += OnSelectButton;
        _iapPurchaseButton.Clicked += OnPurchaseButton;
        _playerDefaultBombService.OnSelectedDefaultBombProviderChanged += Refresh;
        // Restoring purchases can unlock the bomb while its card is visible.
        DefaultPlayerInventory.onItemChanged += OnItemChanged;
        Refresh(null, _playerDefaultBombService.SelectedDefaultBombProvider);

        _iapKey.Value = _defaultBombData.IAPKey!;
        if (_defaultBombData.IAPKey is not null) _iapPurchaseAvailable.State.CheckoutEnter(this);
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        _selectButton.Clicked -= OnSelectButton;
        _iapPurchaseButton.Clicked -= OnPurchaseButton;
        _playerDefaultBombService.OnSelectedDefaultBombProviderChanged -= Refresh;
        DefaultPlayerInventory.onItemChanged -= OnItemChanged;
        if (_iapPurchaseAvailable.State.IsRunning) _iapPurchaseAvailable.State.CheckoutExit();
    }

    void OnItemChanged(string itemKey, int count)
    {
        if (itemKey == _itemKey.Value.Key) Refresh(null, _playerDefaultBombService.SelectedDefaultBombProvider);
    }

    void Refresh(ItemKeyProvider? old, ItemKeyProvider? selected)
    {
        var isSelected = selected == _itemKey.Value;
        var isUsedUp = !_usageData.IsInfiniteUsage && _usageData.RemainingUsage <= 0;
        var isBuyable = isUsedUp && _defaultBombData.IAPKey is not null;

        _selectedSceneObject.SetActive(isSelected);
        _notSelectedSceneObject.SetActive(!isSelected);
        _selectedButton.sceneObject.SetActive(isSelected && !isBuyable);
        _selectButton.sceneObject.SetActive(!isSelected && !isBuyable);
        _iapPurchaseButton.sceneObject.SetActive(isBuyable);
        _notification.SetActive(!isSelected && !WasEverUsed);

        _infiniteUsageSceneObject.SetActive(_usageData.IsInfiniteUsage);
        _inCooldownSceneObject.SetActive(isUsedUp);
        _usableSceneObject.SetActive(!_usageData.IsInfiniteUsage && !isUsedUp);
        var leftOfToday = new TimeSpan(23, 59, 59) - Clock.LocalTime.TimeOfDay;
        _remainingCooldownText.Text = leftOfToday.FormatHours("{0}h {1}m ");
        _remainingUsageText.Text = $"{_usageData.RemainingUsage}/{_defaultBombData.FreeMaxUsage}";
    }

    void OnSelectButton() => StartRoutine(SelectSoon());

    IEnumerator SelectSoon()
    {
        yield return Wait.Seconds(SelectDelay);
        Select();
    }

    void OnPurchaseButton() =>
        _iapPurchaseRequest.Raise(this, new() { IAPItemKey = _defaultBombData.IAPKey!, OnPurchaseCompleted = OnPurchaseCompleted });

    void OnPurchaseCompleted(IAPCompleteArgs args)
    {
        if (!IsRunning) return;
        _usageData.IsInfiniteUsage = true;
        Refresh(null, _itemKey.Value);
        Select();
    }

    void Select()
    {
        _playerDefaultBombService.SelectedDefaultBombProvider = _itemKey.Value;
        GlobalDataSets.GetDataSet<DS_PlayerDefaultBombGlobalPersistent>().SaveData(null);
    }
}
