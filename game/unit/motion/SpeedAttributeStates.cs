namespace Blastrix;

/// <summary>Sets the unit's speed and its own crawl by the level of the speed upgrade.</summary>
public class State_SetBlastrixSpeedAttribute : UpgradedAttributeState
{
    [Authored] DSGetter<DS_BlastrixMovementAttributeItem> _movementAttribute = new();
    [Authored] DSGetter<IBlastrixMovementController> _movement = new();

    protected override void OnGetData()
    {
        base.OnGetData();
        _movement.GetDataSet(Actor);
        _movementAttribute.GetDataSet(Item);
    }

    protected override void OnLevelApplied(int level) =>
        _movementAttribute.Data!.ApplyTo(_movement.Data!.DefaultModule.GetDataSet<DS_BlastrixMovementModule_Default>(), level);
}

/// <summary>Lets whoever drives the unit crawl as well as the level of the speed upgrade says.</summary>
public class State_SyncBlastrixSpeedAttribute : MonoStateComponent
{
    [Authored] DSGetter<DS_BlastrixMovementAttributeItem> _movementAttribute = new();
    [Authored] DSGetter<UpgradeAbleItemDataset> _upgradable = new();
    [Authored] DSGetter<IBlastrixMovementController> _movement = new();
    [Authored] DSVarGetter<ItemKeyProvider> _itemKeyData = new();
    ItemKeyProvider item = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _movement.GetDataSet(Actor);
        item = _itemKeyData.Get(Actor)!.Value;
        var context = item.GetDefaultKeeperItemContext();
        _movementAttribute.GetDataSet(context);
        _upgradable.GetDataSet(context);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        SetAttribute();
        item.RegisterOnChange(OnLevelChanged);
        _movement.Data!.ActiveModuleChanged += OnActiveModuleChanged;
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        item.UnregisterOnChange(OnLevelChanged);
        _movement.Data!.ActiveModuleChanged -= OnActiveModuleChanged;
    }

    void SetAttribute()
    {
        if (_movement.Data!.ActiveModule?.TryGetDataSet<DS_BlastrixMovementModule_Default>() is { } crawl)
            _movementAttribute.Data!.ApplyTo(crawl, _upgradable.Data!.GetUpgradeLevel(DefaultPlayerInventory.Data));
    }

    void OnLevelChanged(string key, int old, int now) => SetAttribute();
    void OnActiveModuleChanged(IActor? old, IActor? now) => SetAttribute();
}
