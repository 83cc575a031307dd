namespace Blastrix;

/// <summary>Adds the memory of the saved data to the developer options.</summary>
public class SAB_MemoryOptions : AmbrelApplicationBehaviour
{
    readonly MemoryOptions _options = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        DebugPage.Add(_options);
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        DebugPage.Remove(_options);
    }
}

public class MemoryOptions
{
    [DebugGroup("Memory")]
    public long SavedDataBytes { get; private set; }

    /// <summary>The log says what the largest part is.</summary>
    public void MeasureSavedData()
    {
        object[] all = [DefaultPlayerInventory.Data, GlobalDataSets.GetDataSet<DS_MapStatPersistent>(), GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>(), DS_PlayerJourney.GlobalSingle];
        var sizes = all.Select(data => (data.GetType().Name, Bytes: data.GetMemorySize())).OrderBy(data => data.Bytes).ToList();
        SavedDataBytes = sizes.Sum(data => data.Bytes);
        foreach (var (name, bytes) in sizes) Log.Info($"{name}: {bytes} bytes");
    }
}
