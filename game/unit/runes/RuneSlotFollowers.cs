namespace Blastrix;

/// <summary>
/// Base class for actors that apply the rune of each filled slot while they run, and revert it when the slot is written again.
/// </summary>
public abstract class RuneSlotFollower : Actor
{
    /// <summary>
    /// By slot index. A download can change the slots without an event, so their current keys do not say what has to be reverted.
    /// </summary>
    readonly Dictionary<int, Action> _undo = [];
    IRuneSlotController _runeSlotController = null!;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _runeSlotController = GlobalServices.GetService<IRuneSlotController>();
        SetDataSet(new UsableActorDataSet());
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        for (var slot = 0; slot < _runeSlotController.SlotCount; slot++) Fill(slot, _runeSlotController.GetRuneAtSlot(slot));
        _runeSlotController.OnRuneSlotChanged += OnRuneSlotChanged;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _runeSlotController.OnRuneSlotChanged -= OnRuneSlotChanged;
        foreach (var slot in _undo.Keys.ToArray()) Empty(slot);
    }

    /// <summary>Applies the rune, and returns an action that reverts it.</summary>
    protected abstract Action Apply(ItemKeyProvider rune);

    void OnRuneSlotChanged(int slot, string? oldKey, string? newKey)
    {
        Empty(slot);
        Fill(slot, newKey);
    }

    void Fill(int slot, string? key)
    {
        if (RuneKeys.Find(key) is { } rune) _undo[slot] = Apply(rune);
        else if (!string.IsNullOrEmpty(key) && _runeSlotController.GetRuneAtSlot(slot) == key)
        {
            _runeSlotController.SetRuneAtSlot(slot, null);
            Log.Error($"Invalid rune key at slot {slot}: {key}. Clearing the slot.", this);
        }
    }

    void Empty(int slot)
    {
        if (_undo.Remove(slot, out var takeBack)) Guard.Run(takeBack, this);
    }
}

/// <summary>Runs one rune actor on the unit for each filled slot.</summary>
public class Actor_RuneUsablesController : RuneSlotFollower
{
    protected override Action Apply(ItemKeyProvider rune) => RuneActor.Spawn(rune, this, transform).StopIfNot;
}

/// <summary>Registers the bonuses of the slotted runes with the global attribute service, so that panels include them.</summary>
public class Actor_RegisterRuneAttributesToGlobal : RuneSlotFollower
{
    protected override Action Apply(ItemKeyProvider rune)
    {
        var attributes = GlobalServices.GetService<IGlobalAttributeProvideService>();
        var targets = rune.GetDataSet<DS_RuneItem>().AttributeTargets;
        Array.ForEach(targets, attributes.RegisterModificationTarget);
        return () => Array.ForEach(targets, attributes.UnRegisterModificationTarget);
    }
}
