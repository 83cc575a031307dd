namespace Blastrix;

/// <summary>Provides a bomb's attributes at its current upgrade level.</summary>
public interface IBombAttributesProvider
{
    BombAttributes GetBombAttributes();
}

/// <summary>Sets a bomb's current attributes on an actor that displays or carries it, each time the actor begins.</summary>
[Toolkit]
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

/// <summary>Writes the attributes of a bomb's upgrade level to an actor.</summary>
static class BombLevel
{
    /// <summary>Without an inventory, as for a bomb without an owner, uses level 0.</summary>
    public static void Apply(IActor bomb, ItemKeyProvider item, IInventory? inventory, IVar<BombAttributes> attributes)
    {
        var level = inventory is not null && item.TryGetDataSet<UpgradeAbleItemDataset>(out var upgrades)
            ? upgrades.GetUpgradeLevel(inventory) : 0;
        var numbers = item.GetDataSet<DS_BombAttributesItem>();
        attributes.Value = numbers.GetBaseBomAttributesAtLevel(level);
        if (bomb.TryGetDataSet<DS_SubBombSpawner>(out var spawner))
            spawner.SubBombAttributeStack = [.. numbers.GetAllSubBombAttributesAtLevel(level)];
    }
}
