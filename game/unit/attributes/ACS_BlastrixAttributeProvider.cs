/*
 * Gives access to a unit's attributes and their modification handlers, either by property or by
 * upgrade key. When the service begins, Map searches the actor for each attribute and stores the
 * results in two dictionaries, which the lookups by key then go through. Separately, the service
 * keeps a list of persistent modifiers and announces its changes by events. It does not apply
 * these modifiers to any value itself; that is left to whoever listens or reads the list.
 */
namespace Blastrix;

public class ACS_BlastrixAttributeProvider : ActorMonoService<IBlastrixAttributeProvider>, IBlastrixAttributeProvider
{
    /// <summary>
    /// Each attribute needs two getters, one for its value and one for the handler of its changes.
    /// A new attribute also needs a call of Map in OnServiceBegin, or the lookups by key return
    /// null for it.
    /// </summary>
    [Authored] DSGetter<INumericAttribute> _healthAttribute = new();
    [Authored] DSGetter<IAttributeModificationHandler> _healthAttributeHandler = new();
    [Authored] DSGetter<INumericAttribute> _moveSpeedAttribute = new();
    [Authored] DSGetter<IAttributeModificationHandler> _moveSpeedAttributeHandler = new();
    [Authored] DSGetter<INumericAttribute> _fuelAttribute = new();
    [Authored] DSGetter<IAttributeModificationHandler> _fuelAttributeHandler = new();
    [Authored] DSGetter<INumericAttribute> _resourceCargoAttribute = new();
    [Authored] DSGetter<IAttributeModificationHandler> _resourceCargoAttributeHandler = new();
    [Authored] DSGetter<INumericAttribute> _powerAttribute = new();
    [Authored] DSGetter<IAttributeModificationHandler> _powerAttributeHandler = new();
    [Authored] DSGetter<INumericAttribute> _defaultBombCountAttribute = new();
    [Authored] DSGetter<IAttributeModificationHandler> _defaultBombCountAttributeHandler = new();
    [Authored] DSGetter<INumericAttribute> _bombRadiusAttribute = new();
    [Authored] DSGetter<IAttributeModificationHandler> _bombRadiusAttributeHandler = new();
    [Authored] DSGetter<INumericAttribute> _earningMultiplierAttribute = new();
    [Authored] DSGetter<IAttributeModificationHandler> _earningMultiplierAttributeHandler = new();

    /// <summary>
    /// Both maps are filled together and have the same keys. A null value means that the unit lacks
    /// the attribute.
    /// </summary>
    readonly Dictionary<UpgradeKeyGetter_BlastrixAttribute, INumericAttribute?> _attributeMap = [];
    readonly Dictionary<UpgradeKeyGetter_BlastrixAttribute, IAttributeModificationHandler?> _handleMap = [];
    readonly List<AttributeModificationTarget> _modifiers = [];

    public event Action<AttributeModificationTarget>? OnModifierAdded;
    public event Action<AttributeModificationTarget>? OnModifierRemoved;
    public event Action<AttributeModificationTarget>? OnModifiersChanged;

    public INumericAttribute? HealthAttribute => _healthAttribute.Data;
    public IAttributeModificationHandler? HealthAttributeHandler => _healthAttributeHandler.Data;
    public INumericAttribute? MoveSpeedAttribute => _moveSpeedAttribute.Data;
    public IAttributeModificationHandler? MoveSpeedAttributeHandler => _moveSpeedAttributeHandler.Data;
    public INumericAttribute? FuelAttribute => _fuelAttribute.Data;
    public IAttributeModificationHandler? FuelAttributeHandler => _fuelAttributeHandler.Data;
    public INumericAttribute? ResourceCargoAttribute => _resourceCargoAttribute.Data;
    public IAttributeModificationHandler? ResourceCargoAttributeHandler => _resourceCargoAttributeHandler.Data;
    public INumericAttribute? PowerAttribute => _powerAttribute.Data;
    public IAttributeModificationHandler? PowerAttributeHandler => _powerAttributeHandler.Data;
    public INumericAttribute? DefaultBombCountAttribute => _defaultBombCountAttribute.Data;
    public IAttributeModificationHandler? DefaultBombCountAttributeHandler => _defaultBombCountAttributeHandler.Data;
    public INumericAttribute? BombRadiusAttribute => _bombRadiusAttribute.Data;
    public IAttributeModificationHandler? BombRadiusAttributeHandler => _bombRadiusAttributeHandler.Data;
    public INumericAttribute? EarningMultiplierAttribute => _earningMultiplierAttribute.Data;
    public IAttributeModificationHandler? EarningMultiplierAttributeHandler => _earningMultiplierAttributeHandler.Data;

    /// <summary>
    /// This is the live list, not a copy. Adding or removing a modifier while enumerating it makes
    /// the enumeration throw, so copy it first if the loop can cause such a change.
    /// </summary>
    public IReadOnlyList<AttributeModificationTarget> PersistentModifiers => _modifiers;

    protected override bool BeginOnActorInitialize => true;
    protected override IBlastrixAttributeProvider Service => this;

    public override void OnServiceBegin()
    {
        // The enum names differ from the field names in places: CountMultiplier stands for the
        // default bomb count, RadiusMultiplier for the bomb radius and Cargo for the resource
        // cargo.
        Map(BlastrixAttributeType.HealthPoint, _healthAttribute, _healthAttributeHandler);
        Map(BlastrixAttributeType.MoveSpeed, _moveSpeedAttribute, _moveSpeedAttributeHandler);
        Map(BlastrixAttributeType.Fuel, _fuelAttribute, _fuelAttributeHandler);
        Map(BlastrixAttributeType.Power, _powerAttribute, _powerAttributeHandler);
        Map(BlastrixAttributeType.Cargo, _resourceCargoAttribute, _resourceCargoAttributeHandler);
        Map(BlastrixAttributeType.CountMultiplier, _defaultBombCountAttribute, _defaultBombCountAttributeHandler);
        Map(BlastrixAttributeType.RadiusMultiplier, _bombRadiusAttribute, _bombRadiusAttributeHandler);
        Map(BlastrixAttributeType.Earning, _earningMultiplierAttribute, _earningMultiplierAttributeHandler);
    }

    public override void OnServiceStop() { }

    public INumericAttribute? GetNumericAttribute(UpgradeKeyGetter upgradeKeyGetter) => Find(_attributeMap, upgradeKeyGetter);
    public IAttributeModificationHandler? GetAttributeModificationHandler(UpgradeKeyGetter upgradeKeyGetter) =>
        Find(_handleMap, upgradeKeyGetter);

    public void AddPersistentModifier(AttributeModificationTarget modifier)
    {
        // A modifier is held only once, and adding it again raises no event. One call of
        // RemovePersistentModifier is therefore enough, however often it was added.
        if (_modifiers.Contains(modifier)) return;
        _modifiers.Add(modifier);
        // The list is already changed when the events are raised, so a handler that reads
        // PersistentModifiers finds the new modifier. The specific event comes before the general
        // one, here and on removal.
        OnModifierAdded?.Invoke(modifier);
        OnModifiersChanged?.Invoke(modifier);
    }

    public void RemovePersistentModifier(AttributeModificationTarget modifier)
    {
        // An unknown modifier raises no event, so listeners that undo its effect are not called
        // for something that was not in the list.
        if (!_modifiers.Remove(modifier)) return;
        OnModifierRemoved?.Invoke(modifier);
        OnModifiersChanged?.Invoke(modifier);
    }

    // Not every unit has all attributes.
    void Map(BlastrixAttributeType type, DSGetter<INumericAttribute> attribute, DSGetter<IAttributeModificationHandler> handler)
    {
        var key = new UpgradeKeyGetter_BlastrixAttribute(type);
        // The search must come before Data is read below, because the maps store the result itself
        // and not the getter. If the getter finds other data later, the property shows it but the
        // map does not.
        attribute.TryGetDataSet(Actor);
        handler.TryGetDataSet(Actor);
        _attributeMap[key] = attribute.Data;
        _handleMap[key] = handler.Data;
    }

    // Getters of other types can be equal to a key without having the same hash code, so compare one by one.
    static T? Find<T>(Dictionary<UpgradeKeyGetter_BlastrixAttribute, T?> map, UpgradeKeyGetter wanted) where T : class
    {
        // The dictionary's key is on the left, so its own Equals decides about getters of other
        // types. Null is returned both for an unknown key and for an attribute that the unit
        // lacks, so callers cannot tell the two apart.
        foreach (var (key, found) in map)
            if (key.Equals(wanted)) return found;
        return null;
    }
}
