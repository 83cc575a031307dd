/*
 * Drives the widgets of one skin's energy bar from its fuel handler. OnBegin looks up the data,
 * refills once and starts Follow, which refills and redraws in each frame while the skin is
 * unlocked. If the bar is not enabled at that time, WhenEnabled starts Follow later. The widgets
 * are in DS_BlastrixSkinEnergyDisplay, which its manifest installs and OnBegin requires.
 */
namespace Blastrix;

/// <summary>Shows a skin's energy in a panel, and refills it while the panel is open.</summary>
public class Actor_EnergyBar : CoreActor
{
    /// <summary>
    /// The share of the current cell from which the panel says full instead of showing a time.
    /// </summary>
    const float NearlyFull = 0.99f;

    [Authored] DSVarGetter<ItemKeyProvider> _itemKeyDataset = new();
    [Authored] DSGetter<IBoostContainer> _boostContainer = DSGetter<IBoostContainer>.SingleGlobal();
    DS_BlastrixSkinEnergyDisplay _display = null!;
    DS_LockedItem _lockedItem = null!;
    DS_BlastrixSkinFuelHandler _shellFuelHandler = null!;
    BoostTypeData? _infiniteBoostData;

    public Progressor EnergyBar => _display.EnergyBar;

    protected override void OnBegin()
    {
        base.OnBegin();
        _display = GetDataSet<DS_BlastrixSkinEnergyDisplay>();
        // Null if the container has no such type, which counts as not infinite. The type object
        // stays while its instances come and go, so one lookup is enough.
        _infiniteBoostData = _boostContainer.GetDataSet(this)?.GetBoostTypeDataByKey(_display.InfiniteEnergyKey);
        var skin = _itemKeyDataset.Get(this)!.Value;
        (_lockedItem, _shellFuelHandler) = (skin.GetDataSet<DS_LockedItem>(), skin.GetDataSet<DS_BlastrixSkinFuelHandler>());
        RefillEnergy();
        if (IsActiveAndEnabled) StartRoutine(Follow());
    }

    // The bar of a locked skin is hidden at first.
    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        // Before OnBegin the data is still missing, and OnBegin starts Follow itself.
        if (!IsRunning) return;
        StopAllRoutines();
        StartRoutine(Follow());
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
    }

    void RefillEnergy()
    {
        // Follow calls this in each frame, so it does not ask for a save; the handler still saves
        // when it adds a cell.
        _shellFuelHandler.RefillEnergy(save: false);
        EnergyBar.SetValue(_shellFuelHandler.Percentage, animated: false);
    }

    IEnumerator Follow()
    {
        while (true)
        {
            if (_lockedItem.IsUnlocked)
            {
                RefillEnergy();
                ShowCharge();
                ShowCellCount();
            }
            yield return null;
        }
    }

    /// <summary>
    /// Infinite goes before full, and full before the time, so just one bottom text shows. Full
    /// refers to the current cell, but low to all cells: with cells of 100, a single one at 5 is
    /// low, while 5 and a full spare make 105, which is enough.
    /// </summary>
    void ShowCharge()
    {
        var isInfinite = _infiniteBoostData is { ActiveBoosts.Count: > 0 };
        var isFull = _shellFuelHandler.Percentage >= NearlyFull;
        _display.BottomText_Infinite.SetActive(isInfinite);
        _display.BottomText_ChargeFull.SetActive(!isInfinite && isFull);
        _display.BottomText_Time.SetActive(!isInfinite && !isFull);
        if (isInfinite) return;

        var isLow = _shellFuelHandler.IsLowCharge;
        _display.ChargeStatus_Low.SetActive(isLow);
        _display.ChargeStatus_Enough.SetActive(!isLow);
        if (!isFull) ShowTimeUntilFull();
    }

    /// <summary>
    /// Covers only the current cell, rounded up to whole seconds. With 39 of 100 left and 2 per
    /// minute, 61 * 60 / 2 = 1830 seconds show as "30:30"; with 98 left, 60 seconds show as "60".
    /// </summary>
    void ShowTimeUntilFull()
    {
        var cell = _shellFuelHandler.FuelCellItem;
        var missing = cell.TotalEnergy - _shellFuelHandler.FuelCellPersistent.RemainingEnergy;
        var seconds = (int)MathF.Ceiling(missing * 60 / cell.EnergyRefillPerMinute);
        // The last minute starts with "60", because "1:0" would look like a mistake.
        if (seconds <= 60) _display.ChargeTime.Write($"{seconds}{_display.ChargeTimeSuffix}");
        else _display.ChargeTime.Write($"{seconds / 60}:{seconds % 60}{_display.ChargeTimeSuffix}");
    }

    /// <summary>
    /// Jokers are in the count but not in the maximum, which only limits refilling: 5 own cells and
    /// 2 jokers with a maximum of 5 show "7 / 5".
    /// </summary>
    void ShowCellCount()
    {
        var cells = _shellFuelHandler.JokerFuelCellCount + _shellFuelHandler.ShellFuelCellCount;
        foreach (var text in _display.CellCountTexts)
            if (_display.SetEnergyCountTextWithMaxCount) text.Write($"{cells} / {_shellFuelHandler.FuelCellItem.MaxContainedCount}");
            else text.Write($"{cells}");
    }
}

/// <summary>The widgets of an energy bar.</summary>
public class DS_BlastrixSkinEnergyDisplay : DataSet
{
    public GenericKey InfiniteEnergyKey;
    public Progressor EnergyBar;
    public SceneObject ChargeStatus_Low, ChargeStatus_Enough;
    public SceneObject BottomText_ChargeFull, BottomText_Time, BottomText_Infinite;
    public Label ChargeTime;
    public Label[] CellCountTexts = [];
    public bool SetEnergyCountTextWithMaxCount;
    public string ChargeTimeSuffix = "";
}

public class MNF_BlastrixSkinEnergyDisplay : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BlastrixSkinEnergyDisplay> _shellDisplay = new();

    public override void OnInstallManifestData(IActor? actor) => _shellDisplay.InstallField(actor);
}
