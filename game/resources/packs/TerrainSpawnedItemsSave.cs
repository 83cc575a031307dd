namespace Blastrix;

/// <summary>
/// The saved objects of one placement. An object is identified by its index in the arrays, which does not change when objects are removed.
/// </summary>
public class TerrainSpawnedItemsSave
{
    public int PlacementID;
    public Vector2[] Positions = [];
    /// <summary>1 for a new object; 0 or less if it has been removed.</summary>
    public float[] Healths = [];
    public HashSet<int> BuriedIndexes = [];

    /// <summary>Arguments: index, old health, new health.</summary>
    public event Action<int, float, float>? onHealthChangedAtIndex;
    /// <summary>Argument: the index of the object that has a new position.</summary>
    public event Action<int>? onMovedAtIndex;
    /// <summary>Called when all objects have been placed again.</summary>
    public Action? onSaveRegenerated;

    /// <summary>True if there are changes since the last save.</summary>
    public bool HasChanged { get; set; } = true;

    public void SetHealthAtIndex(int index, float health)
    {
        if (index < 0 || index >= Healths.Length)
            throw new IndexOutOfRangeException($"Index {index} is out of range for Healths array of length {Healths.Length}.");
        var old = Healths[index];
        Healths[index] = health;
        HasChanged = true;
        onHealthChangedAtIndex?.Invoke(index, old, health);
    }

    public void Move(int index, Vector2 position)
    {
        if (Positions[index] == position) return;
        Positions[index] = position;
        HasChanged = true;
        onMovedAtIndex?.Invoke(index);
    }

    /// <summary>Returns true if the value has changed.</summary>
    public bool SetBuried(int index, bool isBuried)
    {
        var isNews = isBuried ? BuriedIndexes.Add(index) : BuriedIndexes.Remove(index);
        HasChanged |= isNews;
        return isNews;
    }

    /// <summary>Copies the saved data without the listeners.</summary>
    public TerrainSpawnedItemsSave Copy() =>
        new() { PlacementID = PlacementID, Positions = [.. Positions], Healths = [.. Healths], BuriedIndexes = new(BuriedIndexes) };
}

/// <summary>
/// The saved data of one category of objects in a map's ground, such as ore. It is saved whenever an inventory is saved, so that collected
/// objects do not appear in the ground again.
/// </summary>
public class MineResourcePlacementPersistentDataset : DS_CloudSaveFileContent, ISaveSnapshot
{
    public List<TerrainSpawnedItemsSave> PlacementSaveStatus = [];

    protected override void OnInitializeInstanceData(IDataSetContext context)
    {
        base.OnInitializeInstanceData(context);
        InventoryData.onBeforeSave += SaveIfChanged;
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        InventoryData.onBeforeSave -= SaveIfChanged;
        base.OnRemoveData(context);
    }

    public override void SaveData(string? category)
    {
        base.SaveData(category);
        foreach (var record in PlacementSaveStatus) record.HasChanged = false;
    }

    public object TakeSnapshot()
    {
        var snapshot = (MineResourcePlacementPersistentDataset)MemberwiseClone();
        snapshot.PlacementSaveStatus = PlacementSaveStatus.ConvertAll(record => record.Copy());
        return snapshot;
    }

    public override void PrepareFileContent() => SaveIfChanged();

    void SaveIfChanged()
    {
        if (IsPersistent && PlacementSaveStatus.Exists(record => record.HasChanged)) SaveData(null);
    }
}
