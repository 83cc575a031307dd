namespace Blastrix;

/// <summary>Handles the selection of a rune for a slot.</summary>
public interface IRunePanelControlService
{
    event Action<int> OnSelectingSlotIndexChanged;
    /// <summary>-1 while no slot is selected.</summary>
    int SelectingSlotIndex { get; }
    /// <summary>Selects the slot and opens the list of runes.</summary>
    void RequestSelectSlot(int slotIndex);
    /// <summary>Clears the selection and returns to the previous page.</summary>
    void ResetSelectingSlot();
    /// <summary>Puts the rune into the selected slot, and removes any other rune of its family from its slot.</summary>
    void RuneDisplaySelected(ItemKeyProvider runeDisplayKey);
    List<Actor> ActiveSlotActors { get; }

    /// <summary>Returns null for an empty slot, and for -1.</summary>
    ItemKeyProvider? RuneAt(int slotIndex) =>
        RuneKeys.Find(ActiveSlotActors.ElementAtOrDefault(slotIndex)?.GetDataSet<IRuneSlotDisplay>().RuneKey);
}

/// <summary>Runs the unit panel's rune slots and their badges. Its actor is the page that lists the runes.</summary>
public class ACS_RunePanelControl : ActorMonoService<IRunePanelControlService>, IRunePanelControlService
{
    const int None = -1;

    [Authored] DSGetter<DS_BlastrixPanel> _blastrixPanel = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    IRuneSlotController _slots = null!;
    DS_IToggleable _page = null!;

    public event Action<int>? OnSelectingSlotIndexChanged;

    public int SelectingSlotIndex { get; private set; } = None;
    public List<Actor> ActiveSlotActors { get; private set; } = [];
    public Actor[] SlotActors => _blastrixPanel.Required.SlotActors;
    protected override IRunePanelControlService Service => this;
    IEnumerable<IRuneSlotDisplay> Displays => ActiveSlotActors.Select(slot => slot.GetDataSet<IRuneSlotDisplay>());

    public override void OnServiceBegin()
    {
        _blastrixPanel.GetDataSet(Actor);
        _slots = GlobalServices.GetService<IRuneSlotController>();
        _page = Actor.GetDataSet<DS_IToggleable>();
        _page.onBeginClosing += OnPageClosing;

        var isShown = _slots.SlotCount > 0 && _slots.GetUnlockedRuneKeys().Count > 0;
        foreach (var slot in SlotActors) slot.sceneObject.SetActive(isShown);
        ActiveSlotActors = isShown ? [.. SlotActors] : [];
        foreach (var (index, slot) in ActiveSlotActors.Index()) Prepare(slot, index);
        foreach (var slot in ActiveSlotActors) slot.BeginIfNot();
        CheckForNotifications();
    }

    public override void OnServiceStop()
    {
        _page.onBeginClosing -= OnPageClosing;
        foreach (var slot in ActiveSlotActors) Guard.Run(() => Stop(slot), this);
        ActiveSlotActors = [];
        Select(None);
    }

    public void RequestSelectSlot(int slotIndex)
    {
        // Open the page first: if it is still closing, its closing event comes now and would clear the selection.
        ToggleableRequestProvider.OpenToggleable(Actor.ActorID);
        Select(slotIndex);
    }

    public void ResetSelectingSlot()
    {
        Select(None);
        // A second request, as from a double click, must not go back one more page.
        if (_page.IsOpeningOrOpened) ToggleableRequestProvider.OpenPreviousOfGivenToggleable(Actor.ActorID);
        CheckForNotifications();
    }

    public void RuneDisplaySelected(ItemKeyProvider runeDisplayKey)
    {
        if (SelectingSlotIndex == None) return;
        var chosen = SlotActors[SelectingSlotIndex].GetDataSet<IRuneSlotDisplay>();
        foreach (var other in Displays)
            if (other != chosen && RuneKeys.Find(other.RuneKey) is { } rune && RuneKeys.FamilyOf(rune) == RuneKeys.FamilyOf(runeDisplayKey))
                other.RuneKey = "";
        chosen.RuneKey = runeDisplayKey.Key;
        ResetSelectingSlot();
    }

    void Prepare(Actor slot, int index)
    {
        slot.UserActor = Actor;
        slot.InitializeIfNot();
        var display = slot.GetDataSet<IRuneSlotDisplay>();
        display.Index = index;
        display.IsSelfSelected = display.IsAnotherSelected = display.HasNotification = display.HasUpgradeNotification = false;
        display.IsLocked = index >= _slots.SlotCount;
        display.OnRuneKeyChanged += OnRuneKeyChanged;
    }

    void Stop(Actor slot)
    {
        if (slot.TryGetDataSet<IRuneSlotDisplay>(out var display)) display.OnRuneKeyChanged -= OnRuneKeyChanged;
        slot.StopIfNot();
    }

    void Select(int slotIndex)
    {
        foreach (var display in Displays)
        {
            display.IsSelfSelected = display.Index == slotIndex;
            display.IsAnotherSelected = slotIndex != None && display.Index != slotIndex;
        }
        if (SelectingSlotIndex == slotIndex) return;
        SelectingSlotIndex = slotIndex;
        OnSelectingSlotIndexChanged?.Invoke(slotIndex);
    }

    // A tab can replace the page at any time.
    void OnPageClosing(DS_IToggleable closing) => Select(None);
    void OnRuneKeyChanged(string? oldKey, string? newKey) => CheckForNotifications();

    // Each unused rune causes at most one badge: on a free slot, or else on a slot with a weaker rune of the same line.
    void CheckForNotifications()
    {
        var spare = _slots.GetUnlockedAndUnpluggedRuneKeys();
        var slotted = Displays.Select(display => RuneKeys.Find(display.RuneKey)).OfType<ItemKeyProvider>().Select(RuneKeys.FamilyOf)
            .ToHashSet();
        foreach (var display in Displays)
        {
            // Skip a rune whose family is already in a slot: it would only move.
            var fitting = display.IsLocked || !string.IsNullOrEmpty(display.RuneKey) ? null
                : spare.Find(rune => slotted.Add(RuneKeys.FamilyOf(rune)));
            display.HasUpgradeNotification = false;
            display.HasNotification = fitting is not null && spare.Remove(fitting);
        }
        foreach (var display in Displays)
        {
            if (RuneKeys.Find(display.RuneKey) is not { } held) continue;
            var better = spare.Find(rune => RuneKeys.AreOneLine(rune, held, ignoredAtEnd: 2) && RankOf(rune) > RankOf(held));
            display.HasUpgradeNotification = better is not null && spare.Remove(better);
        }
    }

    static int RankOf(ItemKeyProvider rune)
    {
        var value = rune.GetDataSet<DS_ItemValue>();
        return value.GetQualityIndex() * 100 + value.SecondaryValue;
    }
}
