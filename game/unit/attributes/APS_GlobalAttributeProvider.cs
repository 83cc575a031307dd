/*
 * Works out what an attribute is worth at a level without needing a unit. All overloads of
 * GetAttributeStatus lead to the one that takes an item key, which reads the base value from the
 * item and passes it through the registered modifiers for that item. Nothing is cached, so each
 * call reflects the current list and, without a given level, the player's current inventory.
 * Panels can use the event to know when to ask again.
 */
namespace Blastrix;

/// <summary>Calculates an attribute's value, including runes and skin, for panels. The default is the player's current level.</summary>
public interface IGlobalAttributeProvideService
{
    BlastrixAttributeStatus GetAttributeStatus(BlastrixAttributeType upgradeType, int? level = null);
    BlastrixAttributeStatus GetAttributeStatus(UpgradeKeyGetter upgradeType, int? level = null);
    BlastrixAttributeStatus GetAttributeStatus(ItemKeyProvider upgradeKey, int? level = null);
    /// <summary>Does not affect the unit, which has its own list in <see cref="IBlastrixAttributeProvider"/>.</summary>
    void RegisterModificationTarget(AttributeModificationTarget target);
    void UnRegisterModificationTarget(AttributeModificationTarget target);
    IReadOnlyList<AttributeModificationTarget> ModificationTargets { get; }
    /// <summary>
    /// Raised only if the list has really changed, not for a duplicate registration or the removal
    /// of an unknown target.
    /// </summary>
    event Action? OnModificationTargetsChanged;
}

/// <summary>
/// An attribute's value at a level, before and after the modifiers, which are listed in the order in which they were applied.
/// </summary>
public readonly record struct BlastrixAttributeStatus(int UpgradeLevel, float BaseValue, float FinalValue,
    List<AttributeModificationTarget> Modifiers);

public class APS_GlobalAttributeProvider : ApplicationMonoService<IGlobalAttributeProvideService>, IGlobalAttributeProvideService
{
    readonly List<AttributeModificationTarget> _modificationTargets = [];

    public event Action? OnModificationTargetsChanged;

    public IReadOnlyList<AttributeModificationTarget> ModificationTargets => _modificationTargets;
    protected override IGlobalAttributeProvideService Service => this;

    public override void OnServiceBegin() { }
    public override void OnServiceStop() { }

    public BlastrixAttributeStatus GetAttributeStatus(BlastrixAttributeType upgradeType, int? level = null) =>
        GetAttributeStatus(DS_BlastrixAttributes.GlobalSingle.GetAttribute(upgradeType)!, level);

    public BlastrixAttributeStatus GetAttributeStatus(UpgradeKeyGetter upgradeType, int? level = null) =>
        GetAttributeStatus(upgradeType.GetDataSet(null)!, level);

    public BlastrixAttributeStatus GetAttributeStatus(ItemKeyProvider upgradeKey, int? level = null)
    {
        // Only null selects the player's level; 0 is a level like any other.
        var upgradeLevel = level ?? upgradeKey.GetDataSet<UpgradeAbleItemDataset>().GetUpgradeLevel(DefaultPlayerInventory.Data);
        var baseValue = upgradeKey.GetDataSet<DS_NumericAttributeItem>().GetAttributeValue(upgradeLevel);
        // FindAll returns a new list in order of registration, so a status keeps its modifiers
        // even if targets are registered or removed later.
        var modifiers = _modificationTargets.FindAll(target => target.TargetAttribute.GetDataSet(null) == upgradeKey);
        // Each modifier receives the result of the one before, so the order matters: from 10,
        // adding 5 and then doubling would give 30, the reverse 25. Without modifiers, the final
        // value is the base value.
        return new(upgradeLevel, baseValue, modifiers.Aggregate(baseValue, (value, modifier) => modifier.Modify(value)), modifiers);
    }

    public void RegisterModificationTarget(AttributeModificationTarget target)
    {
        if (_modificationTargets.Contains(target)) return;
        _modificationTargets.Add(target);
        OnModificationTargetsChanged?.Invoke();
    }

    public void UnRegisterModificationTarget(AttributeModificationTarget target)
    {
        if (_modificationTargets.Remove(target)) OnModificationTargetsChanged?.Invoke();
    }
}
