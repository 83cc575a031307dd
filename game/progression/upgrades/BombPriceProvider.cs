namespace Blastrix;

/// <summary>A bomb's price. It increases with the number that the player holds, and with the player's level.</summary>
public class BombPriceProvider : HeldItemCountProvider
{
    const int PriceStep = 5;

    [Authored] float _incrementPerItem = 0.1f;

    public float IncrementPerItem { get => _incrementPerItem; set => _incrementPerItem = value; }

    public override int GetCount(int inventoryContainedCount)
    {
        var price = ((_incrementPerItem * inventoryContainedCount + 1) * BaseCount).RoundToInt();
        var level = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel;
        return FloatValueRounder.RoundToValue(DS_PlayerLogic.GlobalSingle.BombPriceMultiplierPerLevel.Evaluate(level) * price, PriceStep);
    }
}
