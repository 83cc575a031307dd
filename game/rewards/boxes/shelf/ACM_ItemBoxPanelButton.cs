namespace Blastrix;

/// <summary>
/// Shows the shelf's button while the player owns a box or a key. It has a mark if a box can be opened, and otherwise the number of boxes.
/// </summary>
public class ACM_ItemBoxPanelButton : ActorBehaviour
{
    /// <summary>The visible part. New boxes fly to it.</summary>
    [Authored] SceneObject _container;
    [Authored] SceneObject _countDisplay;
    [Authored] Label _countText;
    [Authored] SceneObject[] _notificationIndicators = [];
    IInventory _inventory = null!;
    DS_ItemBoxGlobal _itemBoxGlobal = null!;
    DS_ItemFlyTransforms _itemFlyTransforms = null!;

    IEnumerable<string> UnlockKeys => _itemBoxGlobal.ItemBoxList.KeyDictionary.Values
        .Select(box => box.GetDataSet<DS_ItemBox>().RequiredKey?.Key).OfType<string>().Distinct();

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        _itemBoxGlobal = DS_ItemBoxGlobal.GlobalSingle;
        _itemFlyTransforms = GlobalDataSets.GetDataSet<DS_ItemFlyTransforms>();
        foreach (var key in _itemBoxGlobal.ItemBoxList.KeyDictionary.Keys)
        {
            _inventory.RegisterItemChange(key, OnCountChanged);
            _itemFlyTransforms.RegisterFlyTargetAsTransform(key, _container.transform);
        }
        foreach (var key in UnlockKeys) _inventory.RegisterItemChange(key, OnCountChanged);
        UpdateDisplay();
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        foreach (var key in _itemBoxGlobal.ItemBoxList.KeyDictionary.Keys)
        {
            _inventory.UnregisterItemChange(key, OnCountChanged);
            _itemFlyTransforms.RemoveFlyTargetAsTransform(key, _container.transform);
        }
        foreach (var key in UnlockKeys) _inventory.UnregisterItemChange(key, OnCountChanged);
    }

    public void UpdateDisplay()
    {
        var boxes = _inventory.GetOwnedItemBoxes();
        _container.SetActive(boxes.Count > 0 || _inventory.GetOwnedItemBoxUnlockKeys().Count > 0);

        var isAnyReady = CheckIfAnyOpenReady(boxes);
        foreach (var indicator in _notificationIndicators) indicator.SetActive(isAnyReady);
        _countDisplay.SetActive(!isAnyReady);
        _countText.Text = $"{boxes.Sum(_inventory.GetItemCount)}";
    }

    public bool CheckIfAnyOpenReady(List<ItemKeyProvider> keys) => keys.CheckIfAnyOpenReady(_inventory);

    void OnCountChanged(string itemKey, int oldCount, int newCount) => UpdateDisplay();
}
