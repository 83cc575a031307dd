namespace Blastrix;

/// <summary>All numbers of a unit with their handlers, and what changes them for good.</summary>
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

    /// <summary>The unit's attribute behind that upgrade; none if it has no such attribute.</summary>
    INumericAttribute? GetNumericAttribute(UpgradeKeyGetter upgradeKeyGetter);
    IAttributeModificationHandler? GetAttributeModificationHandler(UpgradeKeyGetter upgradeKeyGetter);

    IReadOnlyList<AttributeModificationTarget> PersistentModifiers { get; }
    event Action<AttributeModificationTarget> OnModifierAdded;
    event Action<AttributeModificationTarget> OnModifierRemoved;
    /// <summary>After either of the two.</summary>
    event Action<AttributeModificationTarget> OnModifiersChanged;
    void AddPersistentModifier(AttributeModificationTarget modifier);
    void RemovePersistentModifier(AttributeModificationTarget modifier);
}
