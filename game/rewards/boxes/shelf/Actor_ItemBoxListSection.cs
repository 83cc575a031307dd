namespace Blastrix;

/// <summary>
/// The part of the shelf for a type of box: a slot for each owned box, empty slots up to the stack limit, and the offer to remove the
/// limit.
/// </summary>
public class Actor_ItemBoxListSection : CoreActor
{
    [Authored] RefVar<ItemKeyProvider> _itemKey = new();
    /// <summary>Must be empty initially, because a slot's index is also that of its copy.</summary>
    [Authored] Transform _spawnTransform;
    [Authored] SceneObject _freeOpenBlueprint, _timeLockedBlueprint, _keyLockedBlueprint, _slotBlueprint;
    [Authored] SceneObject _unlimitedStackPurchase;
    [Authored] BlastrixSwitchButtonAnimation _foldoutAnimation;
    [Authored] Button _foldoutButton;
    [Authored] SceneObject _keyLockedIndicator;
    [Authored] Mono_ItemIcon _keyLockedIcon;
    [Authored] Label _ownedKeyCountText;
    [Authored] SceneObject _unlimitedSlotContainer, _limitedSlotContainer;
    [Authored] Label _limitedSlotCountText;

    readonly List<Actor> _spawnedItemBoxes = [];
    IInventory _inventory = null!;
    DS_ItemBox _itemBox = null!;
    ItemKeyProvider _itemKeyProvider = null!;
    Actor? _unlimitedStackPurchaseInstance;
    IAPControlService _iapControl = null!;

    public bool IsFoldout { get; set; }
    public IReadOnlyList<Actor> SpawnedItemBoxes => _spawnedItemBoxes;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(_itemKey);
        _iapControl = GlobalDataSets.GetDataSet<IAPControlService>();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        _itemKeyProvider = _itemKey.Value;
        _itemBox = _itemKeyProvider.GetDataSet<DS_ItemBox>();
        BuildRow();
        _inventory.RegisterItemChange(_itemKeyProvider.Key, OnBoxCountChanged);
        _foldoutAnimation.IsActive = IsFoldout = true;
        _foldoutButton.Clicked += ToggleFoldout;
        _iapControl.OnUniquePurchaseCompleted += OnPurchaseCompleted;

        _keyLockedIndicator.SetActive(_itemBox.RequiredKey is not null);
        if (_itemBox.RequiredKey is not { } key) return;
        _keyLockedIcon.Configure(key, "Default");
        _ownedKeyCountText.Text = $"{_inventory.GetItemCount(key)}";
        _inventory.RegisterItemChange(key.Key, OnKeyCountChanged);
    }

    protected override void OnStop()
    {
        base.OnStop();
        ClearRow();
        _inventory.UnregisterItemChange(_itemKeyProvider.Key, OnBoxCountChanged);
        _foldoutButton.Clicked -= ToggleFoldout;
        _iapControl.OnUniquePurchaseCompleted -= OnPurchaseCompleted;
        if (_itemBox.RequiredKey is { } key) _inventory.UnregisterItemChange(key.Key, OnKeyCountChanged);
    }

    public void ToggleFoldout() => _foldoutAnimation.IsActive = IsFoldout = !IsFoldout;

    void OnKeyCountChanged(string itemKey, int oldCount, int newCount) => _ownedKeyCountText.Text = $"{newCount}";
    void OnBoxCountChanged(string itemKey, int oldCount, int newCount) => RebuildRow();

    void OnPurchaseCompleted(IAPCompleteArgs purchase)
    {
        if (purchase.PurchaseCompletedItemKey == _itemBox.UnlimitedStackIAPKey) RebuildRow();
    }

    void RebuildRow()
    {
        ClearRow();
        if (IsRunning) BuildRow(); // when the last box is removed, the panel stops the section with the same event
    }

    void BuildRow()
    {
        var (owned, isLimited) = (_inventory.GetItemCount(_itemKeyProvider), !_itemBox.IsUnlimitedStack(_inventory));
        var boxBlueprint = _itemBox.LockType switch
        {
            ChestLockType.Timed => _timeLockedBlueprint,
            ChestLockType.KeyItem => _keyLockedBlueprint,
            _ => _freeOpenBlueprint,
        };
        for (var i = 0; i < Math.Max(owned, isLimited ? _itemBox.StackLimitCount : 0); i++)
        {
            var slot = ItemActors.Create(i < owned ? boxBlueprint : _slotBlueprint, _spawnTransform, this, _itemKeyProvider);
            _spawnedItemBoxes.Add(slot);
            slot.BeginIfNot();
        }

        _limitedSlotContainer.SetActive(isLimited);
        _unlimitedSlotContainer.SetActive(!isLimited);
        if (!isLimited) return;
        _limitedSlotCountText.Text = "Max Slot : " + _itemBox.StackLimitCount;
        if (_itemBox.UnlimitedStackIAPKey is { } product) SpawnPurchaseCard(product);
    }

    void SpawnPurchaseCard(ItemKeyProvider product)
    {
        var card = _unlimitedStackPurchaseInstance = ItemActors.Create(_unlimitedStackPurchase, _spawnTransform, this, product);
        card.GetDataSet<DS_BrixIAPItemDisplay>().NonConsumableKeyPicker.ItemKeyProvider = product;
        card.BeginIfNot();
    }

    void ClearRow()
    {
        foreach (var slot in _spawnedItemBoxes) Remove(slot);
        _spawnedItemBoxes.Clear();
        if (_unlimitedStackPurchaseInstance is { } card) Remove(card);
        _unlimitedStackPurchaseInstance = null;
    }

    // Destroyed objects exist until the end of the frame, so remove it from the row before the new slots get their index.
    static void Remove(Actor slot)
    {
        slot.StopIfNot();
        slot.sceneObject.SetActive(false);
        slot.transform.SetParent(slot.transform.Parent!.Parent);
        slot.sceneObject.Destroy();
    }
}
