namespace Blastrix;

/// <summary>A request to change a numeric attribute. Keep the instance to remove the change later.</summary>
public class AttributeModificationArgs(float modification, IActor? requesterFinalUser, IActor? requester, IActor? applier,
    bool isFactor = false, bool maxValueIncreasingFactor = false,
    AttributeModificationArgs.AttributeModificationChanged? onModificationChanged = null, Action? onModificationEnded = null,
    Action<AttributeChange>? onModificationApplied = null, Action<AttributeChange>? onModificationRemoved = null)
{
    /// <summary>Reports who changed the amount: an actor or another modifier.</summary>
    public delegate void AttributeModificationChanged(IActor? modifierAsActor, IAttributeModificationModifier? modifierAsImplementation,
        float oldValue, float newValue);

    /// <summary>The requested amount, before modifiers.</summary>
    public float InitialValue { get; private set; } = modification;
    /// <summary>The amount to add. Modifiers may still change it.</summary>
    public float Modification { get; private set; } = modification;
    /// <summary>True for a change that lasts until it is removed, false for a permanent one.</summary>
    public bool IsFactor { get; } = isFactor;
    /// <summary>If true, the factor also moves the attribute's maximum.</summary>
    public bool MaxValueIncreasingFactor { get; } = maxValueIncreasingFactor;
    /// <summary>The end of the requester's chain of users, such as the unit behind a bomb.</summary>
    public IActor? RequesterFinalUser { get; } = requesterFinalUser;
    public IActor? Requester { get; } = requester;
    /// <summary>The actor that applies the change, such as an effect.</summary>
    public IActor? Applier { get; } = applier;

    public event AttributeModificationChanged? onModificationChanged = onModificationChanged;
    /// <summary>Called when the modifiers are done, before the amount is added.</summary>
    public Action? onModificationEnded = onModificationEnded;
    public Action<AttributeChange>? onModificationApplied = onModificationApplied;
    public Action<AttributeChange>? onModificationRemoved = onModificationRemoved;

    public void ModifyValue(float newValue, IActor modifierAsActor) => ModifyValue(newValue, modifierAsActor, null);
    public void ModifyValue(float newValue, IAttributeModificationModifier modificationModifier) =>
        ModifyValue(newValue, null, modificationModifier);

    void ModifyValue(float newValue, IActor? actor, IAttributeModificationModifier? modifier)
    {
        var old = Modification;
        Modification = newValue;
        if (old != newValue) onModificationChanged?.Invoke(actor, modifier, old, newValue);
    }

    /// <summary>Replaces the requested amount.</summary>
    public void ReinitializeValues(float newValue) => InitialValue = Modification = newValue;
}

/// <summary>The result of a request. The limits are those after the change.</summary>
public readonly record struct AttributeChange(float OldValue, float NewValue, float MinValue, float MaxValue)
{
    /// <summary>True for the change that takes the last health, false for further hits on a dead actor.</summary>
    public bool IsLethal => OldValue > 0 && NewValue <= 0;
}

/// <summary>Can change the amount of each request before it is applied: armour, immunity, a cap.</summary>
public interface IAttributeModificationModifier
{
    void Modify(AttributeModificationArgs args);
}
