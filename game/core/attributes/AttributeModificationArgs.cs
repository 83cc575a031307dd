namespace Blastrix;

/// <summary>
/// A request to change a numeric attribute. Who asked for it keeps it, to take it back or to ask for another amount later.
/// </summary>
public class AttributeModificationArgs(float modification, IActor? requesterFinalUser, IActor? requester, IActor? applier,
    bool isFactor = false, bool maxValueIncreasingFactor = false,
    AttributeModificationArgs.AttributeModificationChanged? onModificationChanged = null, Action? onModificationEnded = null,
    Action<AttributeChange>? onModificationApplied = null, Action<AttributeChange>? onModificationRemoved = null)
{
    /// <summary>Tells who changed the amount, an actor or another modifier.</summary>
    public delegate void AttributeModificationChanged(IActor? modifierAsActor, IAttributeModificationModifier? modifierAsImplementation, float oldValue, float newValue);

    /// <summary>The amount as it was asked for.</summary>
    public float InitialValue { get; private set; } = modification;
    /// <summary>The amount that is added; modifiers may still change it.</summary>
    public float Modification { get; private set; } = modification;
    /// <summary>Whether it lasts until it is taken back, instead of changing the attribute for good.</summary>
    public bool IsFactor { get; } = isFactor;
    /// <summary>Whether the factor moves the attribute's maximum too.</summary>
    public bool MaxValueIncreasingFactor { get; } = maxValueIncreasingFactor;
    /// <summary>The last in the requester's chain of users.</summary>
    public IActor? RequesterFinalUser { get; } = requesterFinalUser;
    public IActor? Requester { get; } = requester;
    /// <summary>Who carries it out, such as an effect.</summary>
    public IActor? Applier { get; } = applier;

    public event AttributeModificationChanged? onModificationChanged = onModificationChanged;
    /// <summary>The amount is settled, but not added yet.</summary>
    public Action? onModificationEnded = onModificationEnded;
    public Action<AttributeChange>? onModificationApplied = onModificationApplied;
    public Action<AttributeChange>? onModificationRemoved = onModificationRemoved;

    public void ModifyValue(float newValue, IActor modifierAsActor) => ModifyValue(newValue, modifierAsActor, null);
    public void ModifyValue(float newValue, IAttributeModificationModifier modificationModifier) => ModifyValue(newValue, null, modificationModifier);

    void ModifyValue(float newValue, IActor? actor, IAttributeModificationModifier? modifier)
    {
        var old = Modification;
        Modification = newValue;
        if (old != newValue) onModificationChanged?.Invoke(actor, modifier, old, newValue);
    }

    /// <summary>Asks for another amount from now on.</summary>
    public void ReinitializeValues(float newValue) => InitialValue = Modification = newValue;
}

/// <summary>What a request did to an attribute, whose limits are those after the change.</summary>
public readonly record struct AttributeChange(float OldValue, float NewValue, float MinValue, float MaxValue)
{
    /// <summary>True for the change that takes the last health, but not for further hits on the dead.</summary>
    public bool IsLethal => OldValue > 0 && NewValue <= 0;
}

/// <summary>Looks at each request before it is applied, and may change its amount: armour, immunity, a cap.</summary>
public interface IAttributeModificationModifier
{
    void Modify(AttributeModificationArgs args);
}
