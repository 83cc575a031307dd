namespace Norvane;

/// <summary>
/// Assigns a fixed list of places to optional buttons. The highest priority gets the first place. For equal priorities, the first requester
/// comes first.
/// </summary>
public class UISlotContainer : Component
{
    [Authored] List<RectTransform> _slots = [];
    readonly List<UISlotRequester> _activeRequesters = [];
    readonly Dictionary<RectTransform, UISlotRequester> _occupants = [];
    int _rebalances;

    public IReadOnlyList<RectTransform> Slots => _slots;
    public int SlotCount => _slots.Count;
    public int FreeSlotCount => SlotCount - _occupants.Count;

    /// <summary>Returns false if no place is free; the requester then waits, and is notified when it gets one.</summary>
    public bool RequestSlot(UISlotRequester? requester, [NotNullWhen(true)] out RectTransform? assignedSlot)
    {
        assignedSlot = null;
        if (requester is null) return false;
        if (!_activeRequesters.Contains(requester))
            _activeRequesters.Insert(_activeRequesters.FindLastIndex(other => other.Priority >= requester.Priority) + 1, requester);
        Rebalance();
        assignedSlot = requester.AssignedSlot;
        return requester.HasSlot;
    }

    /// <summary>Removes the requester without notifying it. Those behind it move up.</summary>
    public void ReleaseSlot(UISlotRequester? requester)
    {
        if (requester is null || !_activeRequesters.Remove(requester)) return;
        requester.ClearAssignment();
        Rebalance();
    }

    public bool IsSlotOccupied(RectTransform slot) => _occupants.ContainsKey(slot);
    public UISlotRequester? GetOccupant(RectTransform slot) => _occupants.GetValueOrDefault(slot);

    void Rebalance()
    {
        var current = ++_rebalances;
        _occupants.Clear();
        // A callback may request or release a place. That call updates all requesters itself, so stop here.
        for (var i = 0; i < _activeRequesters.Count && current == _rebalances; i++)
        {
            var slot = i < SlotCount && _slots[i].IsAlive() ? _slots[i] : null;
            if (slot is not null) _occupants[slot] = _activeRequesters[i];
            _activeRequesters[i].MoveTo(slot);
        }
    }
}

/// <summary>A claim to a place in a <see cref="UISlotContainer"/>, with callbacks for when that place changes.</summary>
public class UISlotRequester(
    int priority, Action<RectTransform>? onAssigned = null, Action<RectTransform>? onMoved = null, Action? onRevoked = null)
{
    public event Action<RectTransform>? OnSlotAssigned = onAssigned;
    public event Action<RectTransform>? OnSlotMoved = onMoved;
    public event Action? OnSlotRevoked = onRevoked;

    public int Priority { get; } = priority;
    public RectTransform? AssignedSlot { get; private set; }
    public bool HasSlot => AssignedSlot.IsAlive();

    /// <summary>Clears the place without a callback.</summary>
    public void ClearAssignment() => AssignedSlot = null;

    internal void MoveTo(RectTransform? slot)
    {
        var before = AssignedSlot;
        if (slot == before) return;
        AssignedSlot = slot;
        if (slot is null) OnSlotRevoked?.Invoke();
        else if (before is null) OnSlotAssigned?.Invoke(slot);
        else OnSlotMoved?.Invoke(slot);
    }
}
