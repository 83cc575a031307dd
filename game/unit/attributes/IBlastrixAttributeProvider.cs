/*
 * Gives access to a unit's attributes by property or by upgrade key, each as a pair of a value and
 * the handler that modifies it. Persistent modifiers are kept in a list beside them.
 * State_ResetAndSetNumericItemMaxValue reads that list whenever it calculates its attribute, and
 * listens to OnModifiersChanged to calculate again.
 */
namespace Blastrix;

/// <summary>All attributes of a unit with their handlers, and permanent bonuses.</summary>
public interface IBlastrixAttributeProvider
{
    INumericAttribute? HealthAttribute { get; }
    IAttributeModificationHandler? HealthAttributeHandler { get; }
    INumericAttribute? MoveSpeedAttribute { get; }
    IAttributeModificationHandler? MoveSpeedAttributeHandler { get; }
    INumericAttribute? FuelAttribute { get; }
    IAttributeModificationHandler? FuelAttributeHandler { get; }
    INumericAttribute? ResourceCargoAttribute { get; }
    IAttributeModificationHandler? ResourceCargoAttributeHandler { get; }
    INumericAttribute? PowerAttribute { get; }
    IAttributeModificationHandler? PowerAttributeHandler { get; }
    INumericAttribute? DefaultBombCountAttribute { get; }
    IAttributeModificationHandler? DefaultBombCountAttributeHandler { get; }
    INumericAttribute? BombRadiusAttribute { get; }
    IAttributeModificationHandler? BombRadiusAttributeHandler { get; }
    INumericAttribute? EarningMultiplierAttribute { get; }
    IAttributeModificationHandler? EarningMultiplierAttributeHandler { get; }

    /// <summary>Returns null if the unit does not have the attribute.</summary>
    INumericAttribute? GetNumericAttribute(UpgradeKeyGetter upgradeKeyGetter);
    /// <summary>
    /// Takes the same keys as GetNumericAttribute, and callers must expect null here too.
    /// </summary>
    IAttributeModificationHandler? GetAttributeModificationHandler(UpgradeKeyGetter upgradeKeyGetter);

    /// <summary>
    /// Has to contain the change already when OnModifiersChanged is raised, because listeners
    /// recalculate from this list during the event.
    /// </summary>
    IReadOnlyList<AttributeModificationTarget> PersistentModifiers { get; }
    event Action<AttributeModificationTarget> OnModifierAdded;
    event Action<AttributeModificationTarget> OnModifierRemoved;
    /// <summary>Raised after a modifier was added or removed.</summary>
    event Action<AttributeModificationTarget> OnModifiersChanged;
    void AddPersistentModifier(AttributeModificationTarget modifier);
    /// <summary>
    /// No inverse calculation is needed for the attribute's value, since it is built anew from the
    /// level and the remaining modifiers.
    /// </summary>
    void RemovePersistentModifier(AttributeModificationTarget modifier);
}
