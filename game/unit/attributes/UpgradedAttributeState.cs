namespace Blastrix;

/// <summary>Base class for states that keep an attribute and its maximum at the value for its upgrade level.</summary>
public abstract class UpgradedAttributeState : AttributeHandleOwnerState
{
    [Authored, Resolved] DSGetter<IInventory> _inventory = new();
    [Authored, Resolved] DSGetter<EffectApplyAbleDataset> _effectAppliable = new();
    [Authored] DSGetter<DS_NumericAttributeItem> _attributeItem = new();
    [Authored] DSGetter<UpgradeAbleItemDataset> _upgradable = new();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _itemKeyData = new();
    string _itemKey = "";

    protected override bool RegisterModificationApplied => false;
    protected override bool RegisterValueChange => false;

    protected IDataSetContext Item { get; private set; } = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        var item = _itemKeyData.Value;
        _itemKey = item.Key;
        Item = item.GetDefaultKeeperItemContext();
        _attributeItem.GetDataSet(Item);
        _upgradable.GetDataSet(Item);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        SetAttribute();
        _inventory.Required.RegisterItemChange(_itemKey, OnLevelChanged);
        UntilExit(() => _inventory.Required.UnregisterItemChange(_itemKey, OnLevelChanged));
        FinishIfNot();
    }

    protected void SetAttribute()
    {
        // Effects remember how much they have changed the old value, and would remove that from the new one.
        _effectAppliable.Required.RemoveAllEffects();
        _handle.Required.ResetToDefault();
        var level = _upgradable.Required.GetUpgradeLevel(_inventory.Required);
        var value = ValueOf(_attributeItem.Required.GetAttributeValue(level));
        _handle.Required.RequestHandle(
            new(value - _attribute.Required.Current, Actor.FinalUser, Actor, Actor, isFactor: true, maxValueIncreasingFactor: true));
        OnLevelApplied(level);
    }

    /// <summary>Adjusts the value for this unit.</summary>
    protected virtual float ValueOf(float levelValue) => levelValue;
    protected virtual void OnLevelApplied(int level) { }

    void OnLevelChanged(string key, int old, int now) => SetAttribute();
}
