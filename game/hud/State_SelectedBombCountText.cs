/*
 * Keeps a bomb counter in step with the inventory, the shown item key and the unit's boost tags.
 * OnBegin resolves the datasets, subscribes to the three events and calls Set, which derives the
 * whole look from the current state; OnStop undoes the subscriptions. SetItemCountAnimated lets a
 * number run in _counting for collected items, and a relevant inventory or key change ends that
 * run so that it cannot write over the fresh count. SetDisplayKeyAsPlayerSelectedKey feeds a
 * display by copying the player's selected bomb into an item key dataset, whose change event leads
 * back to Set.
 */
namespace Blastrix;

/// <summary>
/// Shows how many of the selected bomb are left. For the default bomb, includes those that can still be paid for. Collected bombs fly to
/// this display.
/// </summary>
public class State_SelectedBombCountText : CoreActor, IBasicItemDisplay
{
    /// <summary>The tag of all bomb items.</summary>
    const string BombFamily = "Bomb";

    [Authored] DSGetter<IInventory> _inventory = new();
    [Authored] DSVarGetter<ItemKeyProvider> _itemKeyDataset = new();
    [Authored] SceneObject _countBadgeParent;
    [Authored] List<Label> _countTexts = [];
    /// <summary>Visible while there is a bomb to fire.</summary>
    [Authored] List<SceneObject> _enoughBombCount = [];
    [Authored] List<SceneObject> _notEnoughBombCount = [];
    [Authored] Animator _animator;
    [Authored] GenericKey _infiniteBombBoostKey;
    CoreActor _playerBlastrixActor = null!;
    Routine? _counting;

    public IInventory Inventory => _inventory.Required;
    public Animator? Animator => _animator;
    public Transform MovementTarget => _animator.transform;

    static ItemKeyProvider Currency => DS_BlastrixCurrencyProvider.DefaultBombKey;
    ItemKeyProvider? Shown => _itemKeyDataset.Value;
    bool IsDefaultBomb => Shown == BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb;

    protected override void OnBegin()
    {
        base.OnBegin();
        _inventory.GetDataSet(this);
        _itemKeyDataset.GetDataSet(this);
        _playerBlastrixActor = (CoreActor)BRIXPlayerHelper_Blastrix.BlastrixActor!;
        RegisterItemFly();
        Inventory.onItemChanged += OnItemChanged;
        _itemKeyDataset.onValueChanged += OnItemKeyChanged;
        _playerBlastrixActor.onTagsChanged += OnTagsChanged;
        Set();
    }

    protected override void OnStop()
    {
        base.OnStop();
        UnRegisterItemFly();
        Inventory.onItemChanged -= OnItemChanged;
        _itemKeyDataset.onValueChanged -= OnItemKeyChanged;
        _playerBlastrixActor.onTagsChanged -= OnTagsChanged;
        StopAllRoutines();
    }

    public void Set()
    {
        // Without a shown item, the display stays as it was.
        if (Shown is not { } bomb) return;
        var count = PlayerBombBlastrixUtility.CountWithCurrency(Inventory, bomb);
        // The number matters only if firing uses the bomb up. While the unit has the boost tag,
        // the default bomb is not counted and the badge disappears, but another bomb that is
        // consumed on use keeps its number.
        var isCounted = bomb.GetDataSet<DS_BlastrixUsableItem>().ConsumeOnUse
            && !(IsDefaultBomb && _playerBlastrixActor.ContainsTag(_infiniteBombBoostKey.ID));

        _countBadgeParent.SetActive(isCounted);
        if (isCounted) Write(count);
        foreach (var part in _enoughBombCount) part.SetActive(!isCounted || count > 0);
        foreach (var part in _notEnoughBombCount) part.SetActive(!isCounted || count > 0);
    }

    public void SetItemCountAnimated(ItemKeyProvider itemKey, int startCount, int endCount, float duration, float delay)
    {
        // Currency counts only while the default bomb is shown, since it is worth default bombs.
        // Calls for other items that don't match the shown one are ignored.
        var isCurrency = IsDefaultBomb && itemKey == Currency;
        if (itemKey != Shown && !isCurrency) return;
        startCount = Math.Max(startCount, 0);
        if (isCurrency)
        {
            // The arguments are amounts of currency here, so both are converted and added to the
            // bombs already owned. With 2 bombs and currency worth 1 bomb before and 3 after, the
            // number runs from 3 to 5.
            var bombs = Inventory.GetItemCount(Shown!);
            startCount = bombs + PlayerBombBlastrixUtility.ConvertDefaultBombCurrency(startCount);
            endCount = bombs + PlayerBombBlastrixUtility.ConvertDefaultBombCurrency(endCount);
        }
        StopRoutine(_counting);
        _counting = StartRoutine(RunningNumber.Run(startCount, endCount, duration, delay, Write, Set));
    }

    public void FlyingItemReached() { }

    void RegisterItemFly()
    {
        if (!GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>(out var targets)) return;
        targets.RegisterFlyTargetAsDisplay(Currency.Key, this);
        targets.RegisterFlyTargetAsDisplay(BombFamily, this);
    }

    void UnRegisterItemFly()
    {
        if (!GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>(out var targets)) return;
        targets.RemoveFlyTargetAsDisplay(Currency.Key, this);
        targets.RemoveFlyTargetAsDisplay(BombFamily, this);
    }

    void OnItemChanged(string itemKey, int count)
    {
        // The currency matters too, because the default bomb's count includes bombs that it can
        // still pay for.
        if (itemKey == Shown?.Key || itemKey == Currency.Key) SetAtOnce();
    }

    void OnItemKeyChanged(IDataSetContext? context, ItemKeyProvider? old, ItemKeyProvider? now) => SetAtOnce();

    void SetAtOnce()
    {
        StopRoutine(_counting);
        Set();
    }

    void OnTagsChanged(ITagOwner unit, string tag)
    {
        if (tag == _infiniteBombBoostKey.ID) Set();
    }

    void Write(int count)
    {
        foreach (var label in _countTexts) label.Write(count);
    }
}

/// <summary>Sets the item of a display to the selected bomb.</summary>
public class SetDisplayKeyAsPlayerSelectedKey : MonoStateComponent
{
    [Authored] DSVarGetter<ItemKeyProvider?> _itemKeyDataset = new();
    DS_Blastrix? _unit;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Kept for OnExit, so that the handler is removed from the same dataset it was added to.
        _unit = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        _itemKeyDataset.GetDataSet(Actor);
        // The event reports only later selections, so the current one is copied first.
        _itemKeyDataset.Value = _unit.SelectedBombKey;
        _unit.onSelectedBombKeyChanged += OnSelectedBombKeyChanged;
    }

    protected override void OnExit()
    {
        base.OnExit();
        _unit!.onSelectedBombKeyChanged -= OnSelectedBombKeyChanged;
    }

    void OnSelectedBombKeyChanged(IDataSetContext? context, ItemKeyProvider? old, ItemKeyProvider? now) => _itemKeyDataset.Value = now;
}
