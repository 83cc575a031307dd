namespace Blastrix;

/// <summary>
/// What is left of the objects of one placement. An object's number is its place in the arrays, which it keeps when it is
/// gone.
/// </summary>
public class TerrainSpawnedItemsSave
{
    public int PlacementID;
    public Vector2[] Positions = [];
    /// <summary>1 when new, 0 or less once the object is gone.</summary>
    public float[] Healths = [];
    public HashSet<int> BuriedIndexes = [];

    /// <summary>The object, its old health and its new one.</summary>
    public event Action<int, float, float>? onHealthChangedAtIndex;
    /// <summary>All objects lie anew.</summary>
    public Action? onSaveRegenerated;

    /// <summary>Since it was last saved.</summary>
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

    /// <summary>Whether that was news.</summary>
    public bool SetBuried(int index, bool isBuried)
    {
        var isNews = isBuried ? BuriedIndexes.Add(index) : BuriedIndexes.Remove(index);
        HasChanged |= isNews;
        return isNews;
    }

    /// <summary>Copies what is saved, without the listeners.</summary>
    public TerrainSpawnedItemsSave Copy() =>
        new() { PlacementID = PlacementID, Positions = [.. Positions], Healths = [.. Healths], BuriedIndexes = new(BuriedIndexes) };
}

/// <summary>
/// All that a map remembers of one sort of objects in its ground, such as its ore. It is saved whenever an inventory is: what
/// the player has taken is not to lie in the ground again.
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

    void SaveIfChanged()
    {
        if (IsPersistent && PlacementSaveStatus.Exists(record => record.HasChanged)) SaveData(null);
    }
}
