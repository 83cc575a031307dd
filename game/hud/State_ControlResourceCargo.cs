namespace Blastrix;

/// <summary>
/// The unit's cargo. The attribute's maximum is the capacity, its current value the free space. Ore is only collected while there is space,
/// or during a boost.
/// </summary>
public class State_ControlResourceCargo : AttributeHandleOwnerState
{
    /// <summary>Smaller differences in capacity are ignored.</summary>
    const float Tolerance = 1;

    /// <summary>Contains the upgrade level of the cargo.</summary>
    [Authored, Resolved] DSGetter<IInventory> _inventory = new();
    /// <summary>Contains the ore.</summary>
    [Authored, Resolved] DSGetter<IInventory> _mineInventory = new();
    [Authored, Resolved] DSGetter<IBlastrixAttributeProvider> _attributeProvider = new();
    [Authored] DSGetter<DS_NumericAttributeItem> _attributeItem = new();
    [Authored] DSGetter<UpgradeAbleItemDataset> _upgradable = new();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _cargoKey = new();
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _inGameMineEvent = new();
    /// <summary>Raised for ore that fits into the cargo.</summary>
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _inGameMinePassedLocalEvent = new();
    [Authored] EventField _playerRebased = new();
    /// <summary>The actor that has the boost.</summary>
    [Authored] DSContextAddress _targetActor = new();
    /// <summary>All items that need space.</summary>
    [Authored] ItemRepresentationList _mines;
    [Authored] GenericKey _infiniteCargoBoost;
    AttributeModificationArgs _attributeModification = null!;
    IActor? _targetActorCache;
    /// <summary>Pieces that were collected during the boost and need no space.</summary>
    int _weightless;

    INumericAttribute Cargo => _attribute.Required;
    bool IsInfinite => _targetActorCache?.ContainsTag(_infiniteCargoBoost.ID) == true;

    protected override bool RegisterModificationApplied => false;
    protected override bool RegisterValueChange => false;

    protected override void OnGetData()
    {
        base.OnGetData();
        var item = _cargoKey.Value.GetDefaultKeeperItemContext();
        _attributeItem.GetDataSet(item);
        _upgradable.GetDataSet(item);
        _targetActorCache = _targetActor.GetAddressMain(Actor) as IActor;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _attributeModification = new(0, Actor.FinalUser, Actor, Actor);
        _weightless = 0;
        _handle.Required.ResetToDefault();
        SetCargoMax();
        UpdateFreeSpace();
        _inventory.Required.RegisterItemChange(_cargoKey.Value.Key, OnLevelChanged);
        UntilExit(() => _inventory.Required.UnregisterItemChange(_cargoKey.Value.Key, OnLevelChanged));
        FinishIfNot();

        foreach (var mine in _mines.Pairs) _mineInventory.Required.RegisterItemChange(mine.KeyProvider!.Key, OnMineCountChanged);
        RegisterToEventField(_inGameMineEvent, OnMineCollected);
        RegisterToEventField(_playerRebased, OnRebased);
        _attributeProvider.Required.OnModifiersChanged += OnModifiersChanged;
        UntilExit(() => _attributeProvider.Required.OnModifiersChanged -= OnModifiersChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var mine in _mines.Pairs) _mineInventory.Required.UnregisterItemChange(mine.KeyProvider!.Key, OnMineCountChanged);
    }

    void OnMineCollected(EventArgs args, TerrainSpawnedItemCollectArgs collectArgs)
    {
        if (Cargo.Current > 0 || IsInfinite) _inGameMinePassedLocalEvent.Raise(Actor, collectArgs);
    }

    void OnMineCountChanged(string itemKey, int oldCount, int newCount)
    {
        if (IsInfinite && newCount > oldCount) _weightless += newCount - oldCount;
        else UpdateFreeSpace();
    }

    void OnLevelChanged(string itemKey, int oldLevel, int newLevel) => SetCargoMax();
    void OnModifiersChanged(AttributeModificationTarget modifier) => SetCargoMax();
    void OnRebased(EventArgs args) => SetCargoMax();

    void SetCargoMax()
    {
        var capacity = _attributeItem.Required.GetAttributeValue(_upgradable.Required.GetUpgradeLevel(_inventory.Required));
        foreach (var modifier in _attributeProvider.Required.PersistentModifiers)
            if (_attributeProvider.Required.GetNumericAttribute(modifier.TargetAttribute) == Cargo) capacity = modifier.Modify(capacity);
        if (MathF.Abs(Cargo.CurrentMax - capacity) <= Tolerance) return;

        _handle.Required.ResetToDefault();
        _handle.Required.RequestHandle(
            new(capacity - Cargo.Current, Actor.FinalUser, Actor, Actor, isFactor: true, maxValueIncreasingFactor: true));
        UpdateFreeSpace();
    }

    // Count the inventory, because the attribute stops at 0 and does not show how much the cargo is overfilled.
    void UpdateFreeSpace()
    {
        var pieces = 0;
        foreach (var mine in _mines.Pairs) pieces += Math.Max(0, _mineInventory.Required.GetItemCount(mine.KeyProvider!.Key));
        _weightless = Math.Min(_weightless, pieces);
        var change = Math.Max(0, Cargo.CurrentMax - (pieces - _weightless)) - Cargo.Current;
        if (change == 0) return;
        _attributeModification.ReinitializeValues(change);
        _handle.Required.RequestHandle(_attributeModification);
    }
}
