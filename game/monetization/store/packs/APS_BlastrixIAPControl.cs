namespace Blastrix;

public interface IBlastrixIAPControl;

/// <summary>Adapts the coins in the store's packs to the costs of the next Power upgrades.</summary>
public class APS_BlastrixIAPControl : ApplicationMonoService<IBlastrixIAPControl>, IBlastrixIAPControl
{
    [Authored] DSVarGetter<bool> _isNewIAPCoinSystem = DSVarGetter<bool>.SingleGlobal();
    DS_BlastrixIAPGlobal _iapGlobal = null!;
    ItemKeyProvider _powerKey = null!;
    IInventory _inventory = null!;
    string _watchedKey = "";

    protected override IBlastrixIAPControl Service => this;

    public override void OnServiceBegin()
    {
        _iapGlobal = DS_BlastrixIAPGlobal.GlobalSingle;
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        _powerKey = DS_BlastrixAttributes.GlobalSingle.GetAttribute(BlastrixAttributeType.Power)!;
        _isNewIAPCoinSystem.GetDataSet(null);
        UpdatePacks();
        _watchedKey = _powerKey.Key;
        _inventory.RegisterItemChange(_watchedKey, OnUpgradeLevelChanged);
    }

    public override void OnServiceStop() => _inventory.UnregisterItemChange(_watchedKey, OnUpgradeLevelChanged);

    public void UpdatePacks()
    {
        if (_isNewIAPCoinSystem.Value) UpdatePacksNewSystem();
        else UpdatePacksOldSystem();
    }

    public int GetBaseIAPCoin(int upgradeCount, AnimationCurve curve) =>
        GetBaseIAPCoin(_powerKey.GetDataSet<UpgradeAbleItemDataset>().GetUpgradeLevel(_inventory), upgradeCount, curve);

    /// <summary>Returns the cost of this many Power upgrades, times the curve's value at the level.</summary>
    public int GetBaseIAPCoin(int upgradeLevel, int upgradeCount, AnimationCurve curve)
    {
        var interval = _iapGlobal.DynamicCoinUpgradeLevelUpdateInterval;
        var costLevel = interval == 0 ? 0 : upgradeLevel / interval * interval;
        var cost = _powerKey.GetDataSet<UpgradeAbleItemDataset>().GetUpgradeCostPacksOfGivenAlternative(0)
            .Where(pack => pack.RequiredItemKey == DS_BlastrixCurrencyProvider.CoinKey)
            .Sum(pack => (long)pack.UpgradeCost(costLevel, upgradeCount));
        return (curve.Evaluate(upgradeLevel) * cost).RoundToInt();
    }

    /// <summary>Larger amounts are rounded more.</summary>
    public static int RoundCoins(float amount) => FloatValueRounder.RoundToValue(amount, amount switch
    {
        <= 1_000 => 50,
        <= 10_000 => 100,
        <= 100_000 => 1_000,
        <= 1_000_000 => 10_000,
        _ => 100_000,
    });

    void OnUpgradeLevelChanged(string itemKey, int oldCount, int newCount) => UpdatePacks();

    void UpdatePacksNewSystem()
    {
        foreach (var pack in _iapGlobal.DynamicCoinGivenPacks)
            SetCoins(pack, GetBaseIAPCoin(pack.GivenUpgradeCount, _iapGlobal.UpgradeLevelCoinMultiplierCurveNew));
    }

    void UpdatePacksOldSystem()
    {
        var coins = GetBaseIAPCoin(_iapGlobal.DynamicCoinUpgradeLevelCount, _iapGlobal.UpgradeLevelCoinMultiplierCurve);
        foreach (var pack in _iapGlobal.DynamicCoinGivenPacks) SetCoins(pack, pack.CoinGivenRate * coins);
    }

    static void SetCoins(DynamicCoinGivenPack pack, float amount)
    {
        foreach (var given in pack.PackKey.GetDataSet<DS_IAPGivenItems>().ConsumableItems)
            if (given.ItemKey == DS_BlastrixCurrencyProvider.CoinKey) given.Count = RoundCoins(amount);
    }
}
