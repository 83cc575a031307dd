namespace Blastrix;

/// <summary>Shows the memory of the saved data in the developer options.</summary>
public class MemoryOptions : Component
{
    [DebugOperation, DebugGroup("Memory")] public long SavedDataBytes { get; private set; }

    [DebugOperation]
    public string MeasureSavedData()
    {
        object[] all = [DefaultPlayerInventory.Data, GlobalDataSets.GetDataSet<DS_MapStatPersistent>(),
            GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>(), DS_PlayerJourney.GlobalSingle];
        var sizes = all.Select(data => (data.GetType().Name, Bytes: data.GetMemorySize())).OrderBy(data => data.Bytes).ToList();
        SavedDataBytes = sizes.Sum(data => data.Bytes);
        foreach (var (name, bytes) in sizes) Log.Info($"{name}: {bytes} bytes");
        return "See the log for each part";
    }
}
