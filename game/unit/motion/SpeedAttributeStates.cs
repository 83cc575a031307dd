/*
 * Carries the level of the speed upgrade over to the crawl data of the movement modules through
 * DS_BlastrixMovementAttributeItem.ApplyTo. One state does this for the controller's default
 * module when OnLevelApplied is called. The other does it for the active module, on entering and
 * again after each change of the item or of the active module until it exits.
 */
namespace Blastrix;

/// <summary>Sets the unit's speed from the level of the speed upgrade and its bonuses, and the crawl's settings from the level.</summary>
public class State_SetBlastrixSpeedAttribute : State_ResetAndSetNumericItemMaxValue
{
    [Authored] DSGetter<DS_BlastrixMovementAttributeItem> _movementAttribute = new();
    [Authored, Resolved] DSGetter<IBlastrixMovementController> _movement = new();

    protected override void OnGetData()
    {
        base.OnGetData();
        _movementAttribute.GetDataSet(Item);
    }

    /// <summary>
    /// Writes to the default module even while another module has control.
    /// </summary>
    protected override void OnLevelApplied(int level) =>
        _movementAttribute.Required.ApplyTo(_movement.Required.DefaultModule.GetDataSet<DS_BlastrixMovementModule_Default>(), level);
}

/// <summary>Sets the crawl's settings of the active movement module from the level of the speed upgrade.</summary>
[Toolkit]
public class State_SyncBlastrixSpeedAttribute : MonoStateComponent
{
    [Authored] DSGetter<DS_BlastrixMovementAttributeItem> _movementAttribute = new();
    [Authored] DSGetter<UpgradeAbleItemDataset> _upgradable = new();
    [Authored, Resolved] DSGetter<IBlastrixMovementController> _movement = new();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _itemKeyData = new();
    ItemKeyProvider _item = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _item = _itemKeyData.Value;
        var context = _item.GetDefaultKeeperItemContext();
        _movementAttribute.GetDataSet(context);
        _upgradable.GetDataSet(context);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // The events report only later changes, so the present level is applied first.
        SetAttribute();
        _item.RegisterOnChange(OnLevelChanged);
        UntilExit(() => _item.UnregisterOnChange(OnLevelChanged));
        _movement.Required.ActiveModuleChanged += OnActiveModuleChanged;
        UntilExit(() => _movement.Required.ActiveModuleChanged -= OnActiveModuleChanged);
        FinishIfNot();
    }

    void SetAttribute()
    {
        // Without an active module, or with one that has no crawl data, nothing is set; the next
        // module change tries again.
        if (_movement.Required.ActiveModule?.TryGetDataSet<DS_BlastrixMovementModule_Default>() is { } crawl)
            _movementAttribute.Required.ApplyTo(crawl, _upgradable.Required.GetUpgradeLevel(DefaultPlayerInventory.Data));
    }

    /// <summary>
    /// The arguments are not needed, because SetAttribute reads the level from the inventory again.
    /// </summary>
    void OnLevelChanged(string key, int old, int now) => SetAttribute();
    void OnActiveModuleChanged(IActor? old, IActor? now) => SetAttribute();
}
