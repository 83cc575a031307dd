namespace Norvane;

/// <summary>
/// Makes an item upgradable. The level is a count in an inventory, by default that of the item itself, so it is saved and raises events
/// like every count. Callers must check for the top level themselves.
/// </summary>
public class UpgradeAbleItemDataset : DataSet, IInitializedNorvaneObject<string>, ILoaded
{
    [Authored] ItemKeyProvider? _upgradeKey;
    [Authored] int _maxUpgradeLevel;
    [Authored] bool _hasMultipleAlternativesToUpgrade;
    [Authored] UpgradeCostPack[]? _upgradeCosts = [];
    [Authored] UpgradeCostPackArray[] _packArrays = [];
    string _upgradeKeyString = "";
    UpgradeCostPackArray? _singleUpgradeCostPackArray;

    public bool IsInitialized { get; set; }
    public int MaxUpgradeLevel { get => _maxUpgradeLevel; set => _maxUpgradeLevel = value; }
    public ItemKeyProvider? UpgradeKeyProvider { get => _upgradeKey; set => _upgradeKey = value; }

    public string UpgradeKey
    {
        get => _upgradeKey.IsAlive() ? _upgradeKey.Key : _upgradeKeyString;
        set => (_upgradeKey, _upgradeKeyString) = (null, value);
    }

    /// <summary>The costs if there is only one alternative.</summary>
    public UpgradeCostPackArray SingleUpgradeCostPackArray
    {
        get
        {
            if (_hasMultipleAlternativesToUpgrade) return _packArrays[0];
            return _singleUpgradeCostPackArray is { } known && known.Count == (_upgradeCosts?.Length ?? 0) ? known
                : _singleUpgradeCostPackArray = new(_upgradeCosts ?? []);
        }
        set => SetAllUpgradeCostPacks([value]);
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        _singleUpgradeCostPackArray = null;
        base.OnInitializeData(context);
    }

    public void Initialize(string initializeParameter)
    {
        _upgradeKeyString = initializeParameter;
        IsInitialized = true;
        foreach (var costs in GetAllUpgradeCostPacks())
            foreach (var pack in costs)
                if (pack.UseCostHandler) (pack.UpgradeCostHandler as IInitializedNorvaneObject<string>)?.Initialize(initializeParameter);
    }

    public int GetUpgradeLevel(IInventory inventoryData) => inventoryData.GetItemCount(UpgradeKey);
    public bool IsMaxLevel(IInventory inventoryData) => GetUpgradeLevel(inventoryData) >= _maxUpgradeLevel;

    public void SetUpgradeLevel(IInventory inventoryData, int upgradeLevel, bool saveInventory)
    {
        inventoryData.SetItemCount(UpgradeKey, upgradeLevel, false);
        if (saveInventory) inventoryData.SaveData(null);
    }

    public bool IsCostIndexValid(int index) => index < (_hasMultipleAlternativesToUpgrade ? _packArrays.Length : 1);

    public UpgradeCostPackArray GetUpgradeCostPacksOfGivenAlternative(int index) =>
        _hasMultipleAlternativesToUpgrade ? _packArrays[index] : SingleUpgradeCostPackArray;

    public IEnumerable<UpgradeCostPackArray> GetAllUpgradeCostPacks()
    {
        for (var i = 0; IsCostIndexValid(i); i++) yield return GetUpgradeCostPacksOfGivenAlternative(i);
    }

    public void SetAllUpgradeCostPacks(UpgradeCostPackArray[] packs)
    {
        _singleUpgradeCostPackArray = null;
        _hasMultipleAlternativesToUpgrade = packs.Length != 1;
        if (_hasMultipleAlternativesToUpgrade) _packArrays = packs;
        else _upgradeCosts = [.. packs[0]];
    }

    public bool IsAffordAble(IInventory inventoryData, int alternativeIndex, int upgradeCount) =>
        CostOf(alternativeIndex, GetUpgradeLevel(inventoryData), upgradeCount).IsCoveredBy(inventoryData);

    /// <summary>Finds the first alternative that the inventory can afford; -1 if there is none.</summary>
    public bool IsAffordAble(IInventory inventoryData, out int affordableIndex, int upgradeCount)
    {
        for (affordableIndex = 0; IsCostIndexValid(affordableIndex); affordableIndex++)
            if (IsAffordAble(inventoryData, affordableIndex, upgradeCount)) return true;
        affordableIndex = -1;
        return false;
    }

    /// <summary>Pays for a number of levels and adds them, all or none. Returns the cost, for displaying it.</summary>
    public bool TryUpgrade(IInventory inventoryData, [NotNullWhen(true)] out ItemKeyProviderCountPackArray? upgradeCost,
        int alternativeIndex, int upgradeCount, bool saveInventory)
    {
        upgradeCost = null;
        var level = GetUpgradeLevel(inventoryData);
        var cost = CostOf(alternativeIndex, level, upgradeCount);
        if (!cost.IsCoveredBy(inventoryData)) return false;

        upgradeCost = new();
        foreach (var pack in GetUpgradeCostPacksOfGivenAlternative(alternativeIndex))
            upgradeCost.Add(new(pack.RequiredItemKey, pack.UpgradeCost(level, upgradeCount)));
        cost.TakeFrom(inventoryData);
        inventoryData.AddItem(UpgradeKey, upgradeCount, false);
        if (saveInventory) inventoryData.SaveData(null);
        return true;
    }

    public bool TryUpgrade(IInventory inventoryData, out int upgradedIndex,
        [NotNullWhen(true)] out ItemKeyProviderCountPackArray? upgradeCost, int upgradeCount, bool saveInventory)
    {
        upgradeCost = null;
        return IsAffordAble(inventoryData, out upgradedIndex, upgradeCount)
            && TryUpgrade(inventoryData, out upgradeCost, upgradedIndex, upgradeCount, saveInventory);
    }

    Bill CostOf(int alternativeIndex, int level, int upgradeCount)
    {
        var cost = new Bill();
        foreach (var pack in GetUpgradeCostPacksOfGivenAlternative(alternativeIndex))
            cost.Add(pack.RequiredItemKey, pack.UpgradeCost(level, upgradeCount));
        return cost;
    }

    void ILoaded.WhenLoaded() => _hasMultipleAlternativesToUpgrade |= _packArrays.Length > 0;
}
