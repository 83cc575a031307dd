/*
 * Adds persistent modifiers to the calculation of UpgradedAttributeState. The base class passes
 * the level's value through ValueOf, and a change to a matching modifier runs SetAttribute again.
 */
namespace Blastrix;

/// <summary>Sets an attribute from its level, including the bonuses of runes and skin.</summary>
public class State_ResetAndSetNumericItemMaxValue : UpgradedAttributeState
{
    [Authored, Resolved] DSGetter<IBlastrixAttributeProvider> _attributeProvider = new();

    protected override void OnEnter()
    {
        // Registered before the base class enters, because that already sets the attribute and
        // ends with FinishIfNot.
        _attributeProvider.Required.OnModifiersChanged += OnModifiersChanged;
        UntilExit(() => _attributeProvider.Required.OnModifiersChanged -= OnModifiersChanged);
        base.OnEnter();
    }

    protected override float ValueOf(float levelValue)
    {
        // The list order counts: from 10, a doubling followed by +5 gives 25, the reverse gives
        // 30.
        foreach (var modifier in _attributeProvider.Required.PersistentModifiers)
            if (IsMine(modifier)) levelValue = modifier.Modify(levelValue);
        return levelValue;
    }

    void OnModifiersChanged(AttributeModificationTarget modifier)
    {
        if (IsMine(modifier)) SetAttribute();
    }

    /// <summary>
    /// Compares the attribute objects, not the keys, so the modifier's key is first resolved on
    /// this unit.
    /// </summary>
    bool IsMine(AttributeModificationTarget modifier) =>
        _attributeProvider.Required.GetNumericAttribute(modifier.TargetAttribute) == _attribute.Data;
}
