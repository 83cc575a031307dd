/*
 * Holds the state of one rune slot and links it to the player's saved slots in
 * IRuneSlotController. Writes to RuneKey go to the controller first and are then announced, while
 * setting Index loads the key that the controller has for that slot. Clicks on the current
 * SelectButton go to the IRunePanelControlService of the user actor, which must therefore be set
 * before the slot can be clicked.
 */
namespace Blastrix;

/// <summary>One rune slot in the unit panel.</summary>
public interface IRuneSlotDisplay
{
    int Index { get; set; }
    /// <summary>Raised with the old and the new key.</summary>
    event Action<string?, string?> OnRuneKeyChanged;
    /// <summary>Setting it changes the player's slot.</summary>
    string? RuneKey { get; set; }
    event Action<bool> OnIsSelectedChanged;
    bool IsSelfSelected { get; set; }
    event Action<bool> OnIsAnotherSelectedChanged;
    /// <summary>
    /// With slot 1 of three selected, this is true for slots 0 and 2; with no selection it is false
    /// everywhere, as is IsSelfSelected.
    /// </summary>
    bool IsAnotherSelected { get; set; }
    Button? SelectButton { get; set; }
    event Action<bool> OnHasNotificationChanged;
    /// <summary>True if the slot is empty and there is a rune for it.</summary>
    bool HasNotification { get; set; }
    /// <summary>
    /// Raises no event, so a change alone does not redraw the slot.
    /// </summary>
    bool IsLocked { get; set; }
    event Action<bool> OnHasUpgradeNotificationChanged;
    /// <summary>True if there is a better rune than the one in the slot.</summary>
    bool HasUpgradeNotification { get; set; }
}

public class Actor_RuneSlotDisplay : Actor, IRuneSlotDisplay
{
    string? _runeKey;

    public event Action<string?, string?>? OnRuneKeyChanged;
    public event Action<bool>? OnIsSelectedChanged;
    public event Action<bool>? OnIsAnotherSelectedChanged;
    public event Action<bool>? OnHasNotificationChanged;
    public event Action<bool>? OnHasUpgradeNotificationChanged;

    public bool IsLocked { get; set; }
    public bool IsSelfSelected { get; set => Change(ref field, value, OnIsSelectedChanged); }
    public bool IsAnotherSelected { get; set => Change(ref field, value, OnIsAnotherSelectedChanged); }
    public bool HasNotification { get; set => Change(ref field, value, OnHasNotificationChanged); }
    public bool HasUpgradeNotification { get; set => Change(ref field, value, OnHasUpgradeNotificationChanged); }

    public int Index
    {
        get;
        set
        {
            field = value;
            // Announces the loaded key without writing it back, even if it equals the former one.
            Show(Slots.GetRuneAtSlot(value));
        }
    }

    public string? RuneKey
    {
        get => _runeKey;
        set
        {
            // Ends the chain when the same key is set again. Null and an empty string count as
            // different here.
            if (_runeKey == value) return;
            Slots.SetRuneAtSlot(Index, value);
            Show(value);
        }
    }

    public Button? SelectButton
    {
        get;
        set
        {
            // The handler must leave the old button before the field changes, or a hidden frame's
            // button would stay connected. Setting null only disconnects.
            field?.Clicked -= OnClicked;
            field = value;
            field?.Clicked += OnClicked;
        }
    }

    static IRuneSlotController Slots => GlobalServices.GetService<IRuneSlotController>();

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet<IRuneSlotDisplay>(this);
        SetDataSet(new UsableActorDataSet());
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        // OnStop drops the key, so a restarted slot has to read it again.
        _runeKey = Slots.GetRuneAtSlot(Index);
    }

    protected override void OnStop()
    {
        base.OnStop();
        (_runeKey, SelectButton) = (null, null);
    }

    static void Change(ref bool flag, bool value, Action<bool>? changed)
    {
        if (flag == value) return;
        flag = value;
        changed?.Invoke(value);
    }

    void Show(string? runeKey)
    {
        var oldKey = _runeKey;
        // Stored before the event, because listeners such as the panel's badge check read RuneKey
        // instead of the argument.
        _runeKey = runeKey;
        OnRuneKeyChanged?.Invoke(oldKey, runeKey);
    }

    void OnClicked()
    {
        // The first click may just have selected the slot; the second would clear that selection
        // at once.
        if (SelectButton!.IsDoubleClick) return;
        var panel = UserActor!.GetDataSet<IRunePanelControlService>();
        if (IsSelfSelected) panel.ResetSelectingSlot();
        else panel.RequestSelectSlot(Index);
    }
}
