namespace Blastrix;

/// <summary>Changes an attribute through requests, which can be modified, observed and removed again.</summary>
public interface IAttributeModificationHandler : IDataSet
{
    /// <summary>Actors that get an event for each request and may change its amount.</summary>
    List<IActor> AttributeModifierActors { get; }
    /// <summary>Called before the modifier actors.</summary>
    List<IAttributeModificationModifier> AttributeModificationModifiers { get; }

    /// <summary>Called when the modifiers are done, before the amount is added.</summary>
    Action<AttributeModificationArgs>? onModificationEnded { get; set; }
    Action<AttributeModificationArgs, AttributeChange>? onModificationAppliedOrRemoved { get; set; }
    Action<AttributeModificationArgs, AttributeChange>? onModificationApplied { get; set; }
    Action<AttributeModificationArgs, AttributeChange>? onModificationRemoved { get; set; }
    Action? onResetApplied { get; set; }

    AttributeModificationArgs? LastHandledArgs { get; set; }
    bool IsResetting { get; set; }
    /// <summary>The applied requests that last until they are removed.</summary>
    IReadOnlyList<AttributeModificationArgs> Factors { get; }

    /// <summary>Runs the modifiers on a request without applying it.</summary>
    void HandleEffect(AttributeModificationArgs args);
    void RequestHandle(AttributeModificationArgs args);
    /// <summary>Removes a factor. Does nothing for any other request.</summary>
    void RequestRemove(AttributeModificationArgs args);
    bool IsFactorApplied(AttributeModificationArgs args);
    /// <summary>Removes all factors and sets the attribute to its maximum.</summary>
    void ResetToDefault();
}

/// <summary>Changes an attribute on behalf of its handler, and remembers how much each factor changed it.</summary>
sealed class AttributeFactors
{
    readonly List<AttributeModificationArgs> _factors = [];
    readonly List<(float Value, float Max)> _shares = [];

    public IReadOnlyList<AttributeModificationArgs> All => _factors;

    public static void Handle(IAttributeModificationHandler handler, EventField<AttributeModificationArgs> handleEvent,
        AttributeModificationArgs args)
    {
        // Iterate over a copy: a shield that breaks here removes itself from the list.
        var modifiers = HListPool<IAttributeModificationModifier>.Get();
        modifiers.AddRange(handler.AttributeModificationModifiers);
        foreach (var modifier in modifiers) modifier.Modify(args);
        HListPool<IAttributeModificationModifier>.Return(modifiers);
        for (var i = 0; i < handler.AttributeModifierActors.Count; i++) handleEvent.Raise(handler.AttributeModifierActors[i], args);
        handler.LastHandledArgs = args;
    }

    public void Apply(IAttributeModificationHandler handler, NumericAttributeDataSet attribute, AttributeModificationArgs args)
    {
        handler.HandleEffect(args);
        args.onModificationEnded?.Invoke();
        handler.onModificationEnded?.Invoke(args);

        var old = attribute.Current;
        if (args.IsFactor) AddFactor(attribute, args);
        attribute.Current += args.Modification;

        var change = ChangeSince(old, attribute);
        args.onModificationApplied?.Invoke(change);
        handler.onModificationApplied?.Invoke(args, change);
        handler.onModificationAppliedOrRemoved?.Invoke(args, change);
    }

    public void TakeBack(IAttributeModificationHandler handler, NumericAttributeDataSet attribute, AttributeModificationArgs args)
    {
        if (_factors.IndexOf(args) is not (>= 0 and var place)) return;
        var (value, max) = _shares[place];
        // Remove it before the callbacks, or a listener could remove it a second time.
        RemoveFactor(place);

        var old = attribute.Current;
        attribute.CurrentMax -= max;
        attribute.Current -= value;

        var change = ChangeSince(old, attribute);
        args.onModificationRemoved?.Invoke(change);
        handler.onModificationRemoved?.Invoke(args, change);
        handler.onModificationAppliedOrRemoved?.Invoke(args, change);
    }

    public void TakeAllBack(IAttributeModificationHandler handler, NumericAttributeDataSet attribute)
    {
        while (_factors.Count > 0) TakeBack(handler, attribute, _factors[^1]);
    }

    public void Reset(IAttributeModificationHandler handler, NumericAttributeDataSet attribute)
    {
        handler.IsResetting = true;
        TakeAllBack(handler, attribute);
        attribute.Current = attribute.CurrentMax;
        handler.IsResetting = false;
        handler.onResetApplied?.Invoke();
    }

    // Only remember what the limits let through. Otherwise a boost at full health would leave less than full health when it ends.
    void AddFactor(NumericAttributeDataSet attribute, AttributeModificationArgs args)
    {
        var amount = args.Modification;
        var max = args.MaxValueIncreasingFactor ? amount : 0;
        attribute.CurrentMax += max;
        var room = amount > 0 ? attribute.CurrentMax - attribute.Current : attribute.CurrentMin - attribute.Current;
        _factors.Add(args);
        _shares.Add((amount > 0 ? Math.Clamp(room, 0, amount) : Math.Clamp(room, amount, 0), max));
    }

    void RemoveFactor(int place)
    {
        _factors.RemoveAt(place);
        _shares.RemoveAt(place);
    }

    static AttributeChange ChangeSince(float old, NumericAttributeDataSet attribute) =>
        new(old, attribute.Current, attribute.CurrentMin, attribute.CurrentMax);
}
