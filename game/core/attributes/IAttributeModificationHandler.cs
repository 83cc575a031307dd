namespace Blastrix;

/// <summary>The way to change an attribute so that others can temper the change, hear of it, and take it back.</summary>
public interface IAttributeModificationHandler : IDataSet
{
    /// <summary>Actors that are asked by an event to change the amount of a request.</summary>
    List<IActor> AttributeModifierActors { get; }
    /// <summary>Asked before the actors.</summary>
    List<IAttributeModificationModifier> AttributeModificationModifiers { get; }

    /// <summary>The amount is settled, but not added yet.</summary>
    Action<AttributeModificationArgs>? onModificationEnded { get; set; }
    Action<AttributeModificationArgs, AttributeChange>? onModificationAppliedOrRemoved { get; set; }
    Action<AttributeModificationArgs, AttributeChange>? onModificationApplied { get; set; }
    Action<AttributeModificationArgs, AttributeChange>? onModificationRemoved { get; set; }
    Action? onResetApplied { get; set; }

    AttributeModificationArgs? LastHandledArgs { get; set; }
    bool IsResetting { get; set; }
    /// <summary>The requests that last until they are taken back.</summary>
    IReadOnlyList<AttributeModificationArgs> Factors { get; }

    /// <summary>Lets modifiers change the amount, without applying it.</summary>
    void HandleEffect(AttributeModificationArgs args);
    void RequestHandle(AttributeModificationArgs args);
    /// <summary>Takes a factor back; nothing for any other request.</summary>
    void RequestRemove(AttributeModificationArgs args);
    bool IsFactorApplied(AttributeModificationArgs args);
    /// <summary>Takes all factors back and fills the attribute.</summary>
    void ResetToDefault();
}

/// <summary>Changes an attribute on behalf of its handler, and remembers what each factor did to it.</summary>
sealed class AttributeFactors
{
    readonly List<AttributeModificationArgs> _factors = [];
    readonly List<(float Value, float Max)> _shares = [];

    public IReadOnlyList<AttributeModificationArgs> All => _factors;

    public static void Handle(IAttributeModificationHandler handler, EventField<AttributeModificationArgs> handleEvent, AttributeModificationArgs args)
    {
        // A shield that breaks leaves the list while it is asked.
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
        // Gone before anyone hears of it, or a listener could take it back a second time.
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

    // What the limits cut off of a factor is not to be taken back: a boost at full health must not end below it.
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
