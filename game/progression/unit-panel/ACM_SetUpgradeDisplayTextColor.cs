namespace Blastrix;

/// <summary>Sets the colour of each price of the next level of the actor's item, depending on whether the player can afford it.</summary>
public class ACM_SetUpgradeDisplayTextColor : ActorBehaviour
{
    /// <summary>In the order of the costs.</summary>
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
        var costs = _upgradeAbleItem!.GetUpgradeCostPacksOfGivenAlternative(0);
        var level = _upgradeAbleItem.GetUpgradeLevel(_inventory);
        foreach (var (text, cost) in _texts.Zip(costs))
            text.Color = cost.IsAffordable(_inventory, level, 1) ? _upgradableColor : _notUpgradableColor;
    }
}
