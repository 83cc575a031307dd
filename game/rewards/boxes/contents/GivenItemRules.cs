namespace Blastrix;

/// <summary>Base class for rules that give a specific item.</summary>
public abstract class ItemBoxGivenItem_GivenItemSpecified : IItemBoxGivenItem
{
    [Authored] protected ItemKeyProvider _givenItem;

    protected static int PlayerLevel => GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel;

    public virtual void Initialize() { }
    public abstract bool CanGive(float chestValueMultiplier);
    public abstract GivenItemInfo GetGivenItem(float chestValueMultiplier);
    public abstract int GetBaseFrequency(float chestValueMultiplier);

    public void SetGivenItem(ItemKeyProvider item) => _givenItem = item;
}

/// <summary>Gives nothing while the item's <see cref="DS_ItemBoxContainedLock"/> excludes it from boxes.</summary>
public abstract class ItemBoxGivenItem_BoxContainedLock : ItemBoxGivenItem_GivenItemSpecified
{
    public override bool CanGive(float chestValueMultiplier) =>
        !_givenItem.TryGetDataSet<DS_ItemBoxContainedLock>(out var contained) || contained.IsUnlocked();
}

/// <summary>Also gives nothing while the item itself is locked.</summary>
public abstract class ItemBoxGivenItem_LockedItemGiver : ItemBoxGivenItem_BoxContainedLock
{
    public override bool CanGive(float chestValueMultiplier) =>
        base.CanGive(chestValueMultiplier) && (!_givenItem.TryGetDataSet<DS_LockedItem>(out var locked) || locked.IsUnlocked);
}

/// <summary>Gives a count from a fixed range, whatever the value of the box.</summary>
public class ItemBoxGivenItem_Static : ItemBoxGivenItem_BoxContainedLock
{
    [Authored] Vector2Int _countRange = new(1, 1);
    [Authored] int _frequency = 100;

    public override GivenItemInfo GetGivenItem(float chestValueMultiplier) =>
        new(_givenItem, Chance.Range(_countRange.X, _countRange.Y + 1), _frequency);

    public override int GetBaseFrequency(float chestValueMultiplier) => _frequency;
}

/// <summary>Count and weight depend on the player's level.</summary>
public class ItemBoxGivenItem_EnergyCell : ItemBoxGivenItem_GivenItemSpecified
{
    [Authored] AnimationCurve _playerLevelToEnergyCellCount = new(), _playerLevelToFrequencyCurve = new();

    public override bool CanGive(float chestValueMultiplier) => GetBaseFrequency(chestValueMultiplier) > 0;

    public override GivenItemInfo GetGivenItem(float chestValueMultiplier) =>
        new(_givenItem, _playerLevelToEnergyCellCount.Evaluate(PlayerLevel).RoundToInt(), GetBaseFrequency(chestValueMultiplier));

    public override int GetBaseFrequency(float chestValueMultiplier) => _playerLevelToFrequencyCurve.Evaluate(PlayerLevel).RoundToInt();
}

/// <summary>Gives cards for an item that can still be upgraded. Count and weight depend on its upgrade level.</summary>
public class ItemBoxGivenItem_UpgradeCard : ItemBoxGivenItem_LockedItemGiver
{
    const int Spread = 2;

    public int BaseFrequency;
    UpgradeAbleItemDataset? _upgrades;

    UpgradeAbleItemDataset Upgrades => _upgrades ??= _givenItem.GetVariable<ItemKeyProvider>().Value.GetDataSet<UpgradeAbleItemDataset>();

    public override void Initialize() => _upgrades = null;

    public override bool CanGive(float chestValueMultiplier) =>
        base.CanGive(chestValueMultiplier) && !Upgrades.IsMaxLevel(DefaultPlayerInventory.Data);

    public override GivenItemInfo GetGivenItem(float chestValueMultiplier)
    {
        var boxes = DS_ItemBoxGlobal.GlobalSingle;
        var progress = Upgrades.GetUpgradeLevel(DefaultPlayerInventory.Data) / (float)Upgrades.MaxUpgradeLevel;
        var usual = boxes.ItemLevelCardCountCurve.Evaluate(progress).RoundToInt();
        var count = ((usual + Chance.Range(-Spread, Spread + 1)) * chestValueMultiplier).RoundToInt();
        // A negative count would remove cards.
        return new(_givenItem, Math.Max(count, 0), (boxes.ItemLevelCardFrequencyCurve.Evaluate(progress) * BaseFrequency).RoundToInt());
    }

    public override int GetBaseFrequency(float chestValueMultiplier) => BaseFrequency;
}
