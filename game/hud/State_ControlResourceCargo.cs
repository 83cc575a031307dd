namespace Blastrix;

/// <summary>
/// The unit's room for ore. The attribute's maximum is the capacity, its current value what is still free. Ore that is blasted
/// free is taken only while there is room, or under a boost.
/// </summary>
public class State_ControlResourceCargo : AttributeHandleOwnerState
{
    /// <summary>By so much a capacity may be off before it is set anew.</summary>
    const float Tolerance = 1;

    /// <summary>Where the cargo's upgrade is counted.</summary>
    [Authored] DSGetter<IInventory> _inventory = new();
    /// <summary>Where the ore lies.</summary>
    [Authored] DSGetter<IInventory> _mineInventory = new();
    [Authored] DSGetter<IBlastrixAttributeProvider> _attributeProvider = new();
    [Authored] DSGetter<DS_NumericAttributeItem> _attributeItem = new();
    [Authored] DSGetter<UpgradeAbleItemDataset> _upgradable = new();
    [Authored] DSVarGetter<ItemKeyProvider> _cargoKey = new();
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _inGameMineEvent = new();
    /// <summary>The same, for what has found room.</summary>
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _inGameMinePassedLocalEvent = new();
    [Authored] EventField _playerRebased = new();
    /// <summary>Who carries the boost.</summary>
    [Authored] DSContextAddress _targetActor = new();
    /// <summary>All that takes room.</summary>
    [Authored] ItemRepresentationList _mines = null!;
    [Authored] GenericKey _infiniteCargoBoost = null!;
    AttributeModificationArgs _attributeModification = null!;
    IActor? _targetActorCache;

    INumericAttribute Cargo => _attribute.Data!;
    bool IsInfinite => _targetActorCache?.ContainsTag(_infiniteCargoBoost.ID) == true;

    protected override bool RegisterModificationApplied => false;
    protected override bool RegisterValueChange => false;

    protected override void OnGetData()
    {
        base.OnGetData();
        _inventory.GetDataSet(Actor);
        _mineInventory.GetDataSet(Actor);
        _attributeProvider.GetDataSet(Actor);
        var item = _cargoKey.Get(Actor)!.Value.GetDefaultKeeperItemContext();
        _attributeItem.GetDataSet(item);
        _upgradable.GetDataSet(item);
        _targetActorCache = _targetActor.GetAddressMain(Actor) as IActor;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _attributeModification = new(0, Actor.FinalUser, Actor, Actor);
        _handle.Data!.ResetToDefault();
        SetCargoMax();
        Cargo.SetCurrentMaximum();
        _inventory.Data!.RegisterItemChange(_cargoKey.Value.Key, OnLevelChanged);
        FinishIfNot();

        var load = 0;
        foreach (var mine in _mines.Pairs)
        {
            _mineInventory.Data!.RegisterItemChange(mine.KeyProvider!.Key, OnMineCountChanged);
            load += Math.Max(0, _mineInventory.Data.GetItemCount(mine.KeyProvider.Key));
        }
        if (load > 0) ChangeFreeSpace(-load);
        RegisterToEventField(_inGameMineEvent, OnMineCollected);
        RegisterToEventField(_playerRebased, OnRebased);
        _attributeProvider.Data!.OnModifiersChanged += OnModifiersChanged;
    }

    protected override void OnExit()
    {
        base.OnExit();
        _inventory.Data!.UnregisterItemChange(_cargoKey.Value.Key, OnLevelChanged);
        foreach (var mine in _mines.Pairs) _mineInventory.Data!.UnregisterItemChange(mine.KeyProvider!.Key, OnMineCountChanged);
        _attributeProvider.Data!.OnModifiersChanged -= OnModifiersChanged;
    }

    void OnMineCollected(EventArgs args, TerrainSpawnedItemCollectArgs collectArgs)
    {
        if (Cargo.Current > 0 || IsInfinite) _inGameMinePassedLocalEvent.Raise(Actor, collectArgs);
    }

    void OnMineCountChanged(string itemKey, int oldCount, int newCount)
    {
        if (!IsInfinite) ChangeFreeSpace(oldCount - newCount);
    }

    void OnLevelChanged(string itemKey, int oldLevel, int newLevel) => SetCargoMax();
    void OnModifiersChanged(AttributeModificationTarget modifier) => SetCargoMax();
    void OnRebased(EventArgs args) => SetCargoMax();

    void SetCargoMax()
    {
        var capacity = _attributeItem.Data!.GetAttributeValue(_upgradable.Data!.GetUpgradeLevel(_inventory.Data!));
        foreach (var modifier in _attributeProvider.Data!.PersistentModifiers)
            if (_attributeProvider.Data.GetNumericAttribute(modifier.TargetAttribute) == Cargo) capacity = modifier.Modify(capacity);
        if (MathF.Abs(Cargo.CurrentMax - capacity) <= Tolerance) return;

        var load = Cargo.CurrentMax - Cargo.Current;
        _handle.Data!.ResetToDefault();
        _handle.Data.RequestHandle(new(capacity - Cargo.Current, Actor.FinalUser, Actor, Actor, isFactor: true, maxValueIncreasingFactor: true));
        ChangeFreeSpace(-load);
    }

    void ChangeFreeSpace(float change)
    {
        _attributeModification.ReinitializeValues(change);
        _handle.Data!.RequestHandle(_attributeModification);
    }
}
