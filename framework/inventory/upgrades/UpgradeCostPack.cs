namespace Norvane;

/// <summary>Calculates the cost of an upgrade from a level to the next one.</summary>
public interface IUpgradeCostHandler
{
    int GetCost(int upgradeLevel);
}

/// <summary>The level raised to a power: cheap at first, then quickly more expensive.</summary>
[Toolkit]
public class ExponentialUpgradeCostHandler : IUpgradeCostHandler
{
    public float Expo = 2;

    public int GetCost(int upgradeLevel) => (int)MathF.Pow(upgradeLevel, Expo);
}

/// <summary>Rounds prices from a curve to whole numbers, or to a multiple if one is close enough.</summary>
public struct FloatValueRounder(int roundTo) : ILoaded
{
    public bool UseRoundTo = true;
    public int RoundTo = roundTo;
    public bool UseThreshold;
    /// <summary>The maximum difference to a multiple.</summary>
    public int RoundThreshold;

    public readonly int RoundValue(float value)
    {
        if (!UseRoundTo) return value.RoundToInt();
        var multiple = RoundToValue(value, RoundTo);
        return !UseThreshold || MathF.Abs(value - multiple) <= RoundThreshold ? multiple : value.RoundToInt();
    }

    public static int RoundToValue(float value, int roundTo) => value.RoundToInt(roundTo);

    // If a multiple or a threshold is set, always use it.
    void ILoaded.WhenLoaded() => (UseRoundTo, UseThreshold) = (UseRoundTo || RoundTo > 0, UseThreshold || RoundThreshold > 0);
}

/// <summary>The cost of levels in one item, from a curve, a handler, or a table whose last entry is also used for higher levels.</summary>
public class UpgradeCostPack : ILoaded
{
    [Authored] ItemKeyProvider _requiredItemKey;
    [Authored] bool _useCostCurve;
    [Authored] bool _useCostArray = true;
    [Authored] bool _useCostHandler;
    [Authored] AnimationCurve? _upgradeCostCurve;
    [Authored] FloatValueRounder _valueRounder;
    [Authored] int[] _costArray = [];
    [Authored] IUpgradeCostHandler? _costHandler;

    public ItemKeyProvider RequiredItemKey { get => _requiredItemKey; set => _requiredItemKey = value; }
    public bool UseCostCurve => _useCostCurve;
    public bool UseCostArray => _useCostArray;
    public bool UseCostHandler => _useCostHandler;
    public AnimationCurve? UpgradeCostCurve => _upgradeCostCurve;
    public FloatValueRounder ValueRounder => _valueRounder;
    public int[] CostArray => _costArray;
    public IUpgradeCostHandler? UpgradeCostHandler => _costHandler;

    /// <summary>Returns the cost of a number of upgrades from a level.</summary>
    public int UpgradeCost(int upgradeLevel, int upgradeCount)
    {
        long sum = 0;
        for (var i = 0; i < upgradeCount; i++) sum += CostOfStep(upgradeLevel + i);
        return sum.ToInt();
    }

    public bool IsAffordable(IInventory inventoryData, int upgradeLevel, int upgradeCount) =>
        inventoryData.GetItemCount(_requiredItemKey.Key) >= UpgradeCost(upgradeLevel, upgradeCount);

    /// <summary>Pays if the inventory contains enough. Does not change the level.</summary>
    public bool TryUpgrade(IInventory inventoryData, int upgradeLevel, int upgradeCount)
    {
        if (!IsAffordable(inventoryData, upgradeLevel, upgradeCount)) return false;
        inventoryData.RemoveItem(_requiredItemKey.Key, UpgradeCost(upgradeLevel, upgradeCount), false);
        return true;
    }

    public static UpgradeCostPack GenerateArrayCostPack(ItemKeyProvider requiredKey, int[] costArray) =>
        new() { _requiredItemKey = requiredKey, _costArray = costArray };

    public static UpgradeCostPack GenerateCostHandlerCostPack(ItemKeyProvider requiredKey, IUpgradeCostHandler costHandler) =>
        new() { _requiredItemKey = requiredKey, _useCostArray = false, _useCostHandler = true, _costHandler = costHandler };

    public static UpgradeCostPack GenerateCurveCostPack(ItemKeyProvider requiredKey, AnimationCurve curve) =>
        GenerateCurveAndArrayCostPack(requiredKey, curve, []);

    public static UpgradeCostPack GenerateCurveAndArrayCostPack(ItemKeyProvider requiredKey, AnimationCurve curve, int[] costArray) =>
        new()
        {
            _requiredItemKey = requiredKey, _useCostArray = false, _useCostCurve = true, _upgradeCostCurve = curve, _costArray = costArray
        };

    /// <summary>Creates a smooth curve through the values of the table.</summary>
    public static UpgradeCostPack GenerateCurveAndArrayCostPack(ItemKeyProvider requiredKey, int[] costArray)
    {
        var curve = new AnimationCurve();
        for (var level = 0; level < costArray.Length; level++) curve.SmoothTangents(curve.AddKey(level, costArray[level]), 0);
        return GenerateCurveAndArrayCostPack(requiredKey, curve, costArray);
    }

    int CostOfStep(int level)
    {
        if (_useCostCurve) return _valueRounder.RoundValue(_upgradeCostCurve!.Evaluate(level));
        if (_useCostHandler) return _costHandler!.GetCost(level);
        return _costArray.Length == 0 ? 0 : _costArray[Math.Min(level, _costArray.Length - 1)];
    }

    // If a curve or a handler is set, always use it.
    void ILoaded.WhenLoaded() => (_useCostCurve, _useCostHandler) =
        (_useCostCurve || _upgradeCostCurve is not null, _useCostHandler || _costHandler is not null);
}

/// <summary>The total cost of one upgrade.</summary>
public class UpgradeCostPackArray : PackList<UpgradeCostPack>
{
    public UpgradeCostPackArray() : base([]) { }
    /// <summary>Uses the given list itself, not a copy.</summary>
    public UpgradeCostPackArray(List<UpgradeCostPack> list) : base(list) { }
    public UpgradeCostPackArray(UpgradeCostPack[] packs) : base([.. packs]) { }
}
