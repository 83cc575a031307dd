namespace Norvane;

/// <summary>
/// The slots of an actor, such as the hands and legs of a body, and their occupiers. A new occupier replaces an existing one of the same or
/// a lower priority.
/// </summary>
public class OccupiableSlotDataSet : DataSet
{
    [Authored] List<Actor> _initialOccupiers = [];
    readonly Dictionary<string, OccupationInfo> _slotIDToOccupiableDictionary = [];
    readonly Dictionary<string, List<string>> _occupierIDToSlotIDsDictionary = [];
    readonly Dictionary<string, SlotOccupierDataSet> _occupierIDToOccupierDictionary = [];
    readonly List<SlotOccupierDataSet> _occupierList = [];

    /// <summary>Raised when a slot has been taken over. Arguments: owner, intent, old occupation, new occupation.</summary>
    public event Action<IActor?, OccupationIntentInfo, OccupationInfo, OccupationInfo>? onOverrideClaimSlot;
    public event Action<IActor?, OccupationIntentInfo, OccupationInfo>? onClaimSlot;
    public event Action<IActor?, OccupationInfo>? onReleaseSlot;
    /// <summary>Raised when an occupier has got its first slot.</summary>
    public event Action<IActor?, SlotOccupierDataSet>? onOccupierAdded;
    /// <summary>Raised when an occupier has lost its last slot.</summary>
    public event Action<IActor?, SlotOccupierDataSet>? onOccupierRemoved;
    public event Action<IActor?, OccupationInfo, OccupationInfo>? onSlotOccupationChanged;

    /// <summary>In the order in which they were added.</summary>
    public List<SlotOccupierDataSet> OccupierList => _occupierList;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (context is not { IsInstance: true }) return;
        foreach (var occupier in _initialOccupiers)
        {
            occupier.InitializeIfNot();
            BeginOccupation(occupier);
        }
    }

    public void BeginOccupation(Actor actor) => BeginOccupation(actor.GetDataSet<SlotOccupierDataSet>());

    /// <summary>Gives the occupier all requested slots that are available, and skips the others.</summary>
    public void BeginOccupation(SlotOccupierDataSet occupier)
    {
        foreach (var intent in occupier.OccupiedSlots)
        {
            var taken = new OccupationInfo(occupier, intent);
            if (!TryGetHolder(intent.ID, out var old)) Claim(taken);
            // An optional slot must not be taken from a stronger occupier, even if all required slots are available.
            else if (intent.Priority < old.Priority || !IsAllRequiredSlotsAvailableOrLowerOrSamePriority(occupier)) continue;
            else if (old.Occupier == occupier) return;
            else TakeOver(taken, old);
        }
    }

    public void ReleaseOccupation(Actor actor) => ReleaseOccupation(actor.GetDataSet<SlotOccupierDataSet>().BlueprintID);

    /// <summary>Releases the occupier's remaining slots.</summary>
    public void ReleaseOccupation(string occupyingMainID)
    {
        if (!TryGetOccupier(occupyingMainID, out var occupier))
        {
            Log.Error("Could not found occupier = " + occupyingMainID);
            return;
        }
        foreach (var intent in occupier.OccupiedSlots)
            if (IsSlotOccupiedByOccupier(intent.SlotKey, occupier)) ReleaseSlot(intent.SlotKey);
    }

    public void ReleaseSlotIfOccupied(GenericKey slotKey)
    {
        if (IsSlotOccupied(slotKey)) ReleaseSlot(slotKey);
    }

    public void ReleaseSlot(GenericKey slotKey)
    {
        var old = GetOccupation(slotKey);
        _slotIDToOccupiableDictionary.Remove(slotKey.ID);
        var isRemoved = LoseSlot(old);
        onReleaseSlot?.Invoke(Actor, old);
        onSlotOccupationChanged?.Invoke(Actor, old, default);
        if (isRemoved) onOccupierRemoved?.Invoke(Actor, old.Occupier!);
    }

    public bool TryGetOccupier(string mainID, [NotNullWhen(true)] out SlotOccupierDataSet? occupier) =>
        _occupierIDToOccupierDictionary.TryGetValue(mainID, out occupier);
    public bool IsSlotOccupied(GenericKey slotKey) => TryGetHolder(slotKey.ID, out _);
    public bool IsSlotOccupiedByOccupier(GenericKey slotKey, SlotOccupierDataSet occupier) =>
        TryGetHolder(slotKey.ID, out var held) && held.CompareOccupantIsSame(occupier);

    /// <summary>Returns the occupation of a slot. Throws if it is free.</summary>
    public OccupationInfo GetOccupation(GenericKey slotKey) => _slotIDToOccupiableDictionary[slotKey.ID];

    public bool ContainsOccupier(SlotOccupierDataSet occupier) => _occupierIDToSlotIDsDictionary.ContainsKey(occupier.BlueprintID);
    public bool ContainsOccupier(IActor occupier) => ContainsOccupier(occupier.GetDataSet<SlotOccupierDataSet>());

    public bool IsSlotAvailableOrLowerOrSamePriority(GenericKey slotKey, int priority, SlotOccupierDataSet newOccupier) =>
        IsSlotAvailableOrLowerOrSamePriority(slotKey.ID, priority, newOccupier);

    public bool IsSlotAvailableOrLowerOrSamePriority(string slotID, int priority, SlotOccupierDataSet newOccupier) =>
        !TryGetHolder(slotID, out var held) || priority >= held.Priority;

    /// <summary>Returns whether the occupier can get all required slots, and at least one slot.</summary>
    public bool IsAllRequiredSlotsAvailableOrLowerOrSamePriority(SlotOccupierDataSet newOccupier)
    {
        var isAnyAvailable = newOccupier.OccupiedSlots.Count == 0;
        foreach (var intent in newOccupier.OccupiedSlots)
            if (IsSlotAvailableOrLowerOrSamePriority(intent.ID, intent.Priority, newOccupier)) isAnyAvailable = true;
            else if (!intent.IsOptional) return false;
        return isAnyAvailable;
    }

    /// <summary>Returns whether all requested slots are free, including the optional ones.</summary>
    public bool IsAllRequiredSlotsEmpty(SlotOccupierDataSet occupier)
    {
        foreach (var intent in occupier.OccupiedSlots)
            if (IsSlotOccupied(intent.SlotKey)) return false;
        return true;
    }

    /// <summary>Returns whether any requested slot is free, and adds all free ones to the list.</summary>
    public bool IsAnyRequiredSlotsEmpty(SlotOccupierDataSet occupier, List<GenericKey>? filledAvailableList = null)
    {
        var isAnyEmpty = false;
        foreach (var intent in occupier.OccupiedSlots)
        {
            if (IsSlotOccupied(intent.SlotKey)) continue;
            isAnyEmpty = true;
            filledAvailableList?.Add(intent.SlotKey);
        }
        return isAnyEmpty;
    }

    /// <summary>Adds the current occupiers of the slots that the new one requires.</summary>
    public void FillSetByOccupiersInRequiredSlots(SlotOccupierDataSet newOccupier, HashSet<SlotOccupierDataSet> occupierSet)
    {
        foreach (var intent in newOccupier.OccupiedSlots)
            if (!intent.IsOptional && TryGetHolder(intent.ID, out var held)) occupierSet.Add(held.Occupier!);
    }

    bool TryGetHolder(string slotID, out OccupationInfo held) => _slotIDToOccupiableDictionary.TryGetValue(slotID, out held)
        && held.Occupier is not null;

    // Update all data before raising events.

    void Claim(OccupationInfo taken)
    {
        _slotIDToOccupiableDictionary[taken.ID] = taken;
        var isAdded = GainSlot(taken);
        onClaimSlot?.Invoke(Actor, taken.IntentInfo, taken);
        onSlotOccupationChanged?.Invoke(Actor, default, taken);
        if (isAdded) onOccupierAdded?.Invoke(Actor, taken.Occupier!);
    }

    void TakeOver(OccupationInfo taken, OccupationInfo old)
    {
        _slotIDToOccupiableDictionary[taken.ID] = taken;
        var isAdded = GainSlot(taken);
        var isRemoved = LoseSlot(old);
        onOverrideClaimSlot?.Invoke(Actor, taken.IntentInfo, old, taken);
        onSlotOccupationChanged?.Invoke(Actor, old, taken);
        if (isRemoved) onOccupierRemoved?.Invoke(Actor, old.Occupier!);
        if (isAdded) onOccupierAdded?.Invoke(Actor, taken.Occupier!);
    }

    /// <summary>Returns true for the occupier's first slot.</summary>
    bool GainSlot(OccupationInfo taken)
    {
        var id = taken.Occupier!.BlueprintID;
        _occupierIDToSlotIDsDictionary.AddOrCreate(id, taken.ID);
        if (!_occupierIDToOccupierDictionary.TryAdd(id, taken.Occupier)) return false;
        _occupierList.Add(taken.Occupier);
        return true;
    }

    /// <summary>Returns true for the occupier's last slot.</summary>
    bool LoseSlot(OccupationInfo old)
    {
        var id = old.Occupier!.BlueprintID;
        _occupierIDToSlotIDsDictionary.DecreaseOrRemove(id, old.ID);
        if (_occupierIDToSlotIDsDictionary.ContainsKey(id)) return false;
        if (_occupierIDToOccupierDictionary.Remove(id, out var listed)) _occupierList.Remove(listed);
        return true;
    }
}

[Toolkit]
public class OccupiableSlotManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<OccupiableSlotDataSet> _dataSet = new();

    public override void OnInstallManifestData(IActor? actor) => _dataSet.InstallField(actor);
}
