namespace Norvane;

/// <summary>
/// The slots of an actor, such as the hands and legs of a body, and who holds them. A newcomer takes a slot from a holder
/// that wants it no more than the newcomer does.
/// </summary>
public class OccupiableSlotDataSet : DataSet
{
    [Authored] List<Actor> _initialOccupiers = [];
    readonly Dictionary<string, OccupationInfo> _slotIDToOccupiableDictionary = [];
    readonly Dictionary<string, List<string>> _occupierIDToSlotIDsDictionary = [];
    readonly Dictionary<string, SlotOccupierDataSet> _occupierIDToOccupierDictionary = [];
    readonly List<SlotOccupierDataSet> _occupierList = [];

    /// <summary>A slot was taken over: the owner, the wish, the old occupation, the new one.</summary>
    public event Action<IActor?, OccupationIntentInfo, OccupationInfo, OccupationInfo>? onOverrideClaimSlot;
    public event Action<IActor?, OccupationIntentInfo, OccupationInfo>? onClaimSlot;
    public event Action<IActor?, OccupationInfo>? onReleaseSlot;
    /// <summary>The occupier has got its first slot.</summary>
    public event Action<IActor?, SlotOccupierDataSet>? onOccupierAdded;
    /// <summary>The occupier has lost its last slot.</summary>
    public event Action<IActor?, SlotOccupierDataSet>? onOccupierRemoved;
    public event Action<IActor?, OccupationInfo, OccupationInfo>? onSlotOccupationChanged;

    /// <summary>In the order of their arrival.</summary>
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

    /// <summary>Gives the occupier every slot it wants and can have; those it cannot have are passed over.</summary>
    public void BeginOccupation(SlotOccupierDataSet occupier)
    {
        foreach (var intent in occupier.OccupiedSlots)
        {
            var taken = new OccupationInfo(occupier, intent);
            if (!TryGetHolder(intent.ID, out var old)) Claim(taken);
            else if (!IsAllRequiredSlotsAvailableOrLowerOrSamePriority(occupier)) continue;
            else if (old.Occupier == occupier) return;
            else TakeOver(taken, old);
        }
    }

    public void ReleaseOccupation(Actor actor) => ReleaseOccupation(actor.GetDataSet<SlotOccupierDataSet>().BlueprintID);

    /// <summary>Frees the slots that the occupier still holds.</summary>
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

    public bool TryGetOccupier(string mainID, [NotNullWhen(true)] out SlotOccupierDataSet? occupier) => _occupierIDToOccupierDictionary.TryGetValue(mainID, out occupier);
    public bool IsSlotOccupied(GenericKey slotKey) => TryGetHolder(slotKey.ID, out _);
    public bool IsSlotOccupiedByOccupier(GenericKey slotKey, SlotOccupierDataSet occupier) => TryGetHolder(slotKey.ID, out var held) && held.CompareOccupantIsSame(occupier);

    /// <summary>Who holds the slot; an error if nobody does.</summary>
    public OccupationInfo GetOccupation(GenericKey slotKey) => _slotIDToOccupiableDictionary[slotKey.ID];

    public bool ContainsOccupier(SlotOccupierDataSet occupier) => _occupierIDToSlotIDsDictionary.ContainsKey(occupier.BlueprintID);
    public bool ContainsOccupier(IActor occupier) => ContainsOccupier(occupier.GetDataSet<SlotOccupierDataSet>());

    public bool IsSlotAvailableOrLowerOrSamePriority(GenericKey slotKey, int priority, SlotOccupierDataSet newOccupier) =>
        IsSlotAvailableOrLowerOrSamePriority(slotKey.ID, priority, newOccupier);

    public bool IsSlotAvailableOrLowerOrSamePriority(string slotID, int priority, SlotOccupierDataSet newOccupier) =>
        !TryGetHolder(slotID, out var held) || priority >= held.Priority;

    /// <summary>Whether the occupier could have all it needs, and anything at all.</summary>
    public bool IsAllRequiredSlotsAvailableOrLowerOrSamePriority(SlotOccupierDataSet newOccupier)
    {
        var isAnyAvailable = newOccupier.OccupiedSlots.Count == 0;
        foreach (var intent in newOccupier.OccupiedSlots)
            if (IsSlotAvailableOrLowerOrSamePriority(intent.ID, intent.Priority, newOccupier)) isAnyAvailable = true;
            else if (!intent.IsOptional) return false;
        return isAnyAvailable;
    }

    /// <summary>Whether all slots that the occupier names are free, the optional ones too.</summary>
    public bool IsAllRequiredSlotsEmpty(SlotOccupierDataSet occupier)
    {
        foreach (var intent in occupier.OccupiedSlots)
            if (IsSlotOccupied(intent.SlotKey)) return false;
        return true;
    }

    /// <summary>Whether any slot that the occupier names is free; adds all that are to the list.</summary>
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

    /// <summary>Adds those who hold a slot that the newcomer cannot do without.</summary>
    public void FillSetByOccupiersInRequiredSlots(SlotOccupierDataSet newOccupier, HashSet<SlotOccupierDataSet> occupierSet)
    {
        foreach (var intent in newOccupier.OccupiedSlots)
            if (!intent.IsOptional && TryGetHolder(intent.ID, out var held)) occupierSet.Add(held.Occupier!);
    }

    bool TryGetHolder(string slotID, out OccupationInfo held) => _slotIDToOccupiableDictionary.TryGetValue(slotID, out held) && held.Occupier is not null;

    // Nobody is told before the books are right.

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

    /// <summary>True for the occupier's first slot.</summary>
    bool GainSlot(OccupationInfo taken)
    {
        var id = taken.Occupier!.BlueprintID;
        _occupierIDToSlotIDsDictionary.AddOrCreate(id, taken.ID);
        if (!_occupierIDToOccupierDictionary.TryAdd(id, taken.Occupier)) return false;
        _occupierList.Add(taken.Occupier);
        return true;
    }

    /// <summary>True for the occupier's last slot.</summary>
    bool LoseSlot(OccupationInfo old)
    {
        var id = old.Occupier!.BlueprintID;
        _occupierIDToSlotIDsDictionary.DecreaseOrRemove(id, old.ID);
        if (_occupierIDToSlotIDsDictionary.ContainsKey(id)) return false;
        if (_occupierIDToOccupierDictionary.Remove(id, out var listed)) _occupierList.Remove(listed);
        return true;
    }
}

public class OccupiableSlotManifest : MBDataSetManifest
{
    [Authored] DSInstaller<OccupiableSlotDataSet> _dataSet = new();

    public override void OnInstallManifestData(IActor? actor) => _dataSet.InstallField(actor);
}
