namespace Blastrix;

/// <summary>Sets the colour of texts, depending on whether the player can afford the next level of the actor's item.</summary>
public class ACM_SetUpgradeDisplayTextColor : ActorBehaviour
{
    [Authored] Label[] _texts = [];
    [Authored] Color _upgradableColor = Color.White;
    [Authored] Color _notUpgradableColor = Color.White;
    readonly List<string> _registeredItemKeys = [];
    UpgradeAbleItemDataset? _upgradeAbleItem;
    IInventory _inventory = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        if (!Actor.TryGetVariable<ItemKeyProvider>(out var itemKey) || !itemKey.Value.IsAlive()) return;
        if (!itemKey.Value.TryGetDataSet(out _upgradeAbleItem)) return;

        _inventory = DefaultPlayerInventory.Data;
        var costKeys = _upgradeAbleItem.GetUpgradeCostPacksOfGivenAlternative(0).Select(pack => pack.RequiredItemKey.Key);
        _registeredItemKeys.AddRange(costKeys.Append(_upgradeAbleItem.UpgradeKey).Distinct());
        foreach (var key in _registeredItemKeys) _inventory.RegisterItemChange(key, OnCountChanged);
        SetColors();
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        foreach (var key in _registeredItemKeys) _inventory.UnregisterItemChange(key, OnCountChanged);
        _registeredItemKeys.Clear();
    }

    void OnCountChanged(string key, int oldCount, int newCount) => SetColors();

    void SetColors()
    {
        var canUpgrade = !_upgradeAbleItem!.IsMaxLevel(_inventory) && _upgradeAbleItem.IsAffordAble(_inventory, 0, 1);
        foreach (var text in _texts) text.Color = canUpgrade ? _upgradableColor : _notUpgradableColor;
    }
}
