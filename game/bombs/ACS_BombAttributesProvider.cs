namespace Blastrix;

/// <summary>Knows how strong a bomb is at the level that its owner has brought it to.</summary>
public interface IBombAttributesProvider
{
    BombAttributes GetBombAttributes();
}

/// <summary>Gives an actor that shows or carries a bomb the bomb's present numbers, anew each time that it begins.</summary>
public class ACS_BombAttributesProvider : ActorMonoService<IBombAttributesProvider>, IBombAttributesProvider
{
    [Authored] DSVarGetter<ItemKeyProvider> _itemKeyToCheck = new();
    [Authored] DSVarGetter<BombAttributes> _bombAttributes = new();
    [Authored] DSGetter<IInventory> _inventory = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);

    public ItemKeyProvider? ItemKey => _itemKeyToCheck.HasData ? _itemKeyToCheck.Value : null;

    protected override IBombAttributesProvider Service => this;
    protected override bool BeginOnActorPreBegin => true;

    public override void OnServiceBegin() => SetAttributes();
    public override void OnServiceStop() { }

    public BombAttributes GetBombAttributes() => _bombAttributes.Value;

    void SetAttributes()
    {
        _itemKeyToCheck.TryGetDataSet(Actor);
        _inventory.GetDataSet(Actor);
        _bombAttributes.GetDataSet(Actor);
        if (ItemKey is { } item) BombLevel.Apply(Actor, item, _inventory.Data, _bombAttributes.Required);
    }
}

/// <summary>A bomb's upgrade level, written into the numbers of one actor.</summary>
static class BombLevel
{
    /// <summary>Without an inventory, as in a bomb that nobody has thrown, the bomb is as it was made.</summary>
    public static void Apply(IActor bomb, ItemKeyProvider item, IInventory? inventory, IVar<BombAttributes> attributes)
    {
        var level = inventory is not null && item.TryGetDataSet<UpgradeAbleItemDataset>(out var upgrades) ? upgrades.GetUpgradeLevel(inventory) : 0;
        var numbers = item.GetDataSet<DS_BombAttributesItem>();
        attributes.Value = numbers.GetBaseBomAttributesAtLevel(level);
        if (bomb.TryGetDataSet<DS_SubBombSpawner>(out var spawner)) spawner.SubBombAttributeStack = [.. numbers.GetAllSubBombAttributesAtLevel(level)];
    }
}
