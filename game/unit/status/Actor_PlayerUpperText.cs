/*
 * Picks one text per update and raises events to have the actor shown or hidden. ShowText prefers
 * the bomb text over the cargo text. _outOfBombTriggered says that a shortage may be announced:
 * OnItemChanged sets it at once when the last default bomb is spent, while OnSelectedBombChanged
 * leaves it to TellLater, which waits first. ShowText also checks the supply itself, so the flag
 * alone never shows the text.
 */
namespace Blastrix;

/// <summary>Shows a text over the unit when there are no bombs left, or no room for ore.</summary>
public class Actor_PlayerUpperText : QAToggleableActor
{
    static readonly Wait _waitForSeconds = Wait.Seconds(3);

    [Authored] DSGetter<DS_Blastrix> _player = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] DSGetter<IBlastrixBombBlueprintController> _supply = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] DSGetter<NumericAttributeDataSet> _cargo = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] EventField<IActor> _showEvent = new();
    [Authored] EventField<IActor> _hideEvent = new();
    [Authored] SceneObject _outOfBombText;
    [Authored] SceneObject _cargoText;
    // Never shown, but hidden together with the others if a unit has them.
    [Authored] SceneObject? _outOfEnergyText;
    [Authored] SceneObject? _upgradeNeededText;
    bool _outOfBombTriggered;

    public DS_Blastrix Blastrix => _player.Required;
    public static ItemKeyProvider DefaultBombCurrency => DS_BlastrixCurrencyProvider.DefaultBombKey;

    /// <summary>
    /// The attribute counts the room that is left: 4 of 100 gives 0.04 and counts as full, 6 of 100
    /// gives 0.06 and does not.
    /// </summary>
    public static bool IsCargoFull(INumericAttribute cargo) => cargo.CurrentPercentage < 0.05f;

    protected override void OnBegin()
    {
        base.OnBegin();
        _player.GetDataSet(this);
        _supply.GetDataSet(this);
        _cargo.GetDataSet(this);
        _outOfBombTriggered = false;
        Blastrix.onSelectedBombKeyChanged += OnSelectedBombChanged;
        DefaultPlayerInventory.onItemChanged += OnItemChanged;
        StaticUpdater.onUpdate += ShowText;
    }

    protected override void OnStop()
    {
        base.OnStop();
        Blastrix.onSelectedBombKeyChanged -= OnSelectedBombChanged;
        DefaultPlayerInventory.onItemChanged -= OnItemChanged;
        StaticUpdater.onUpdate -= ShowText;
        Activate(null);
        // A waiting TellLater would otherwise set the flag after the actor has stopped.
        StopAllRoutines();
    }

    void ShowText()
    {
        var text = _outOfBombTriggered && ShouldActivateOutBombText() ? _outOfBombText : IsCargoFull(_cargo.Required) ? _cargoText : null;
        Activate(text);
        // The event is raised again on each update until the toggle state agrees, so its receivers
        // must accept repeated requests.
        if ((text is not null) == _toggleableData.IsOpeningOrOpened) return;
        (text is not null ? _showEvent : _hideEvent).Raise(this, this);
    }

    void Activate(SceneObject? text)
    {
        foreach (var any in (ReadOnlySpan<SceneObject?>)[_outOfBombText, _cargoText, _outOfEnergyText, _upgradeNeededText])
            any?.SetActive(any == text);
    }

    void OnSelectedBombChanged(IDataSetContext? unit, ItemKeyProvider? old, ItemKeyProvider? now)
    {
        // Without a new bomb, a pending wait goes on; it checks the supply again at its end.
        if (now is not null) StopAllRoutines();
        if (ShouldActivateOutBombText()) StartRoutine(TellLater());
        else _outOfBombTriggered = false;
    }

    // The last bomb may still free more bombs.
    IEnumerator TellLater()
    {
        _outOfBombTriggered = false;
        yield return null;
        while (Blastrix.ActiveUsableInstance is not null) yield return null;
        // The 3 seconds start when no bomb is active any more: if the active one ends after 2
        // seconds, the text can come after about 5.
        yield return _waitForSeconds;
        _outOfBombTriggered = ShouldActivateOutBombText();
    }

    void OnItemChanged(string item, int count)
    {
        if (item == Blastrix.SelectedBombKey?.Key)
        {
            StopAllRoutines();
            // There is no wait here: an empty stock of the selected default bomb counts at once,
            // unless the supply check still finds a bomb. For another selected bomb, this resets
            // the flag.
            _outOfBombTriggered = Blastrix.SelectedBombKey == Blastrix.DefaultBomb && count == 0 && ShouldActivateOutBombText();
            if (_outOfBombTriggered) BlastrixHaptic.PlayPreset(BlastrixHapticType.Failure);
        }
        else if (_outOfBombTriggered && item == DefaultBombCurrency.Key && count > 0)
        {
            _outOfBombTriggered = false;
            StopAllRoutines();
        }
    }

    // A boost can make the default bomb free, even if there is none in stock.
    bool ShouldActivateOutBombText() =>
        Blastrix.SelectedBombKey is { } bomb && !_supply.Required.HasAnother(bomb) && !_supply.Required.HasAnother(Blastrix.DefaultBomb!);
}
