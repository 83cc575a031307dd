/*
 * Turns an attribute type into its upgrade item through the global attribute data, and sets that
 * item's count in the unit's inventory to the level. Both sources are fetched when the service
 * begins, which must come before the first call.
 */
namespace Blastrix;

public interface IBlastrixAttributeLevelSetter
{
    void SetUpgradeLevelOfAttribute(BlastrixAttributeType attributeType, int level);
}

/// <summary>Sets the upgrade levels of a unit's attributes, which are item counts in its inventory.</summary>
public class ACS_BlastrixUpgradeLevelSetter : ActorMonoService<IBlastrixAttributeLevelSetter>, IBlastrixAttributeLevelSetter
{
    [Authored] DSGetter<IInventory> _inventory = new();
    DS_BlastrixAttributes _attributes = null!;

    protected override bool BeginOnActorInitialize => true;
    protected override IBlastrixAttributeLevelSetter Service => this;

    public override void OnServiceBegin()
    {
        _inventory.GetDataSet(Actor);
        _attributes = DS_BlastrixAttributes.GlobalSingle;
    }

    public override void OnServiceStop() { }

    public void SetUpgradeLevelOfAttribute(BlastrixAttributeType attributeType, int level)
    {
        // The level replaces the count instead of adding to it, and is saved at once. For an
        // attribute without an item, the inventory stays as it is and an error is logged.
        if (_attributes.GetAttribute(attributeType) is { } item) _inventory.Required.SetItemCount(item, level, saveImmediately: true);
        else Log.Error($"{attributeType} of {name} has no upgrade.", this);
    }
}
