namespace Blastrix;

/// <summary>One kind of energy cell. The player's count includes the current cell.</summary>
public class DS_CellItem : DataSet
{
    public float TotalEnergy;
    /// <summary>Per real minute, even while the game is closed.</summary>
    public float EnergyRefillPerMinute;
    /// <summary>Refilling adds no cells beyond this count.</summary>
    public int MaxContainedCount = 5;
}

/// <summary>The saved charge of the current cell, and the time of its last refill.</summary>
public class DS_CellItemPersistent : DS_CloudSaveFileContent
{
    [Authored] float _remainingEnergy = 100;
    /// <summary>In UTC. It starts at the minimum date, so that a new player's first refill fills all cells.</summary>
    public DateTime EnergyRefillStartTime = DateTime.MinValue;

    public float RemainingEnergy { get => _remainingEnergy; set => _remainingEnergy = value; }

    public int RefillEnergyAndGetAddedCellCount(DS_CellItem cell) =>
        RefillEnergyAndGetAddedCellCount(cell.EnergyRefillPerMinute, cell.TotalEnergy);

    /// <summary>Adds the energy for the time since the last refill, and returns the number of additional full cells.</summary>
    public int RefillEnergyAndGetAddedCellCount(float rate, float total)
    {
        var energy = Math.Max(0, RemainingEnergy + TakeElapsedMinutes() * rate);
        RemainingEnergy = (float)(energy % total);
        return (int)Math.Min(energy / total, int.MaxValue);
    }

    public void RefillEnergyClamped(DS_CellItem cell) => RefillEnergyClamped(cell.EnergyRefillPerMinute, cell.TotalEnergy);
    public void RefillEnergyClamped(float rate, float total) => AddEnergyClamped((float)(TakeElapsedMinutes() * rate), total);
    public void AddEnergyClamped(float energy, float total) => RemainingEnergy = Math.Clamp(RemainingEnergy + energy, 0, total);

    // If the clock was set back, returns 0.
    double TakeElapsedMinutes()
    {
        var now = Clock.UtcTime;
        var minutes = (now - EnergyRefillStartTime).TotalMinutes;
        EnergyRefillStartTime = now;
        return Math.Max(0, minutes);
    }
}

/// <summary>The item of an energy cell. Its charge is saved under the asset's name.</summary>
public class SOContext_CellItem : ItemKeyProviderDataSetContext, ILoaded
{
    [Authored] DSInstaller<StringVar> _itemName = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _obtainedItem = new();
    [Authored] DSInstaller<DS_BlastrixCollectedItemCommon> _collected = new();
    [Authored] DSInstaller<DS_CellItem> _cellItem = new();
    [Authored] DSInstaller<DS_CellItemPersistent> _cellItemPersistent = new();

    public override IDataSetInstaller[] GetInstallers()
    {
        _cellItemPersistent.DataSet = new(); // the asset outlives an installation, so start with new data
        return [_itemName, _obtainedItem, _cellItem, _cellItemPersistent, _collected, IconGetter];
    }

    void ILoaded.WhenLoaded() => PersistenceID = name;
}

/// <summary>The cell that fits every skin. It is a reward and never refills.</summary>
public class SOContext_JokerCellItem : SOContext_CellItem
{
    [Authored] DSInstaller<DS_ItemValue> _itemValue = new();

    public override IDataSetInstaller[] GetInstallers() => [.. base.GetInstallers(), _itemValue];
}
