namespace Blastrix;

/// <summary>Sets an attribute by its level, changed by the runes and the skin of the unit.</summary>
public class State_ResetAndSetNumericItemMaxValue : UpgradedAttributeState
{
    [Authored] DSGetter<IBlastrixAttributeProvider> _attributeProvider = new();

    protected override void OnGetData()
    {
        base.OnGetData();
        _attributeProvider.GetDataSet(Actor);
    }

    protected override void OnEnter()
    {
        _attributeProvider.Data!.OnModifiersChanged += OnModifiersChanged;
        base.OnEnter();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _attributeProvider.Data!.OnModifiersChanged -= OnModifiersChanged;
    }

    protected override float ValueOf(float levelValue)
    {
        foreach (var modifier in _attributeProvider.Data!.PersistentModifiers)
            if (IsMine(modifier)) levelValue = modifier.Modify(levelValue);
        return levelValue;
    }

    void OnModifiersChanged(AttributeModificationTarget modifier)
    {
        if (IsMine(modifier)) SetAttribute();
    }

    bool IsMine(AttributeModificationTarget modifier) => _attributeProvider.Data!.GetNumericAttribute(modifier.TargetAttribute) == _attribute.Data;
}
