namespace Blastrix;

/// <summary>One kind of energy cell. The inventory counts the cells, including the one in use.</summary>
public class DS_CellItem : DataSet
{
    public float TotalEnergy;
    /// <summary>In real minutes, also while the game is closed.</summary>
    public float EnergyRefillPerMinute;
    /// <summary>Refilling adds no cells beyond this count.</summary>
    public int MaxContainedCount = 5;
}

/// <summary>The saved charge of the cell in use, and the time of its last refill.</summary>
public class DS_CellItemPersistent : DS_CloudSaveFileContent
{
    [Authored] float _remainingEnergy = 100;
    /// <summary>UTC. It starts in the distant past, so that a new player's first refill fills all cells.</summary>
    public DateTime EnergyRefillStartTime = DateTime.MinValue;

    public float RemainingEnergy { get => _remainingEnergy; set => _remainingEnergy = value; }

    public int RefillEnergyAndGetAddedCellCount(DS_CellItem cell) => RefillEnergyAndGetAddedCellCount(cell.EnergyRefillPerMinute, cell.TotalEnergy);

    /// <summary>Adds the energy earned since the last refill, and returns the whole cells that overflow.</summary>
    public int RefillEnergyAndGetAddedCellCount(float rate, float total)
    {
        var energy = Math.Max(0, RemainingEnergy + TakeElapsedMinutes() * rate);
        RemainingEnergy = (float)(energy % total);
        return (int)Math.Min(energy / total, int.MaxValue);
    }

    public void RefillEnergyClamped(DS_CellItem cell) => RefillEnergyClamped(cell.EnergyRefillPerMinute, cell.TotalEnergy);
    public void RefillEnergyClamped(float rate, float total) => AddEnergyClamped((float)(TakeElapsedMinutes() * rate), total);
    public void AddEnergyClamped(float energy, float total) => RemainingEnergy = Math.Clamp(RemainingEnergy + energy, 0, total);

    // A clock that was set back costs nothing.
    double TakeElapsedMinutes()
    {
        var now = Clock.UtcTime;
        var minutes = (now - EnergyRefillStartTime).TotalMinutes;
        EnergyRefillStartTime = now;
        return Math.Max(0, minutes);
    }
}

/// <summary>An energy cell as an item. Its charge is saved under the asset's name.</summary>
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
        _cellItemPersistent.DataSet = new(); // the asset outlives an installation, and must not carry its charge into the next
        return [_itemName, _obtainedItem, _cellItem, _cellItemPersistent, _collected, IconGetter];
    }

    void ILoaded.WhenLoaded() => PersistenceID = name;
}

/// <summary>The cell that fits every skin. It is given as a reward and never refills.</summary>
public class SOContext_JokerCellItem : SOContext_CellItem
{
    [Authored] DSInstaller<DS_ItemValue> _itemValue = new();

    public override IDataSetInstaller[] GetInstallers() => [.. base.GetInstallers(), _itemValue];
}
