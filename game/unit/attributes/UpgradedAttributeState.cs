namespace Blastrix;

/// <summary>Keeps an attribute of the unit, and its maximum, at what the upgrade level of its item makes of it.</summary>
public abstract class UpgradedAttributeState : AttributeHandleOwnerState
{
    [Authored] DSGetter<IInventory> _inventory = new();
    [Authored] DSGetter<EffectApplyAbleDataset> _effectAppliable = new();
    [Authored] DSGetter<DS_NumericAttributeItem> _attributeItem = new();
    [Authored] DSGetter<UpgradeAbleItemDataset> _upgradable = new();
    [Authored] DSVarGetter<ItemKeyProvider> _itemKeyData = new();
    string itemKey = "";

    protected override bool RegisterModificationApplied => false;
    protected override bool RegisterValueChange => false;

    protected IDataSetContext Item { get; private set; } = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _inventory.GetDataSet(Actor);
        _effectAppliable.GetDataSet(Actor);
        var item = _itemKeyData.Get(Actor)!.Value;
        itemKey = item.Key;
        Item = item.GetDefaultKeeperItemContext();
        _attributeItem.GetDataSet(Item);
        _upgradable.GetDataSet(Item);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        SetAttribute();
        _inventory.Data!.RegisterItemChange(itemKey, OnLevelChanged);
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _inventory.Data!.UnregisterItemChange(itemKey, OnLevelChanged);
    }

    protected void SetAttribute()
    {
        // Effects hold on to the old value: those that add to it would be taken back from the new one.
        _effectAppliable.Data!.RemoveAllEffects();
        _handle.Data!.ResetToDefault();
        var level = _upgradable.Data!.GetUpgradeLevel(_inventory.Data!);
        var value = ValueOf(_attributeItem.Data!.GetAttributeValue(level));
        _handle.Data.RequestHandle(new(value - _attribute.Data!.Current, Actor.FinalUser, Actor, Actor, isFactor: true, maxValueIncreasingFactor: true));
        OnLevelApplied(level);
    }

    /// <summary>What becomes of the level's value on this unit.</summary>
    protected virtual float ValueOf(float levelValue) => levelValue;
    protected virtual void OnLevelApplied(int level) { }

    void OnLevelChanged(string key, int old, int now) => SetAttribute();
}
