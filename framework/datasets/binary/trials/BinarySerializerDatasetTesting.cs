using static Norvane.BinarySerializerTestSaveAndLoadKey;

namespace Norvane;

/// <summary>Saves the player's inventory to a file of its own and loads it. The game never reads that file.</summary>
public class BinarySerializerDatasetTesting : Component
{
    const string Key = "Global-InventoryData";

    [Authored] string _fileName = "BinarySerializerInventory";
    InventoryData? _loadedData;

    [DebugOperation, DebugGroup("Inventory")]
    public void TestSaveDataset()
    {
        _loadedData ??= DefaultPlayerInventory.Data;
        if (BinarySerializer.Save(_fileName, Key, _loadedData)) Say("Dataset saved successfully!");
        else Log.Warning(Prefix + "Failed to save dataset. Make sure the file exists and the key is correct.");
    }

    // After a failure, the old object is kept. Otherwise, the next save would overwrite the stored inventory with nothing.
    [DebugOperation]
    public void TestLoadDataset()
    {
        if (BinarySerializer.TryLoad<InventoryData>(_fileName, Key, out var loaded))
        {
            _loadedData = loaded;
            Say("Dataset loaded successfully!");
        }
        else Log.Warning(Prefix + "Failed to load dataset. Make sure the file exists and the key is correct.");
    }
}

/// <summary>Saves and loads a class that has been renamed.</summary>
public class BinarySerializerMovedFromTesting : Component
{
    const string saveFileName = "movedFromTestData.dat", Key = "simpleClass";

    readonly BinarySerializerMovedFromTestingData2 _data = new();

    [DebugOperation, DebugGroup("Renamed class")]
    public void Save()
    {
        _data.floatValue = Chance.Cosmetic.NextSingle() * 100;
        _data.intValue = Chance.Cosmetic.Next(0, 1000);
        Say($"Saving - Float: {_data.floatValue}");
        Say($"Saving - Int: {_data.intValue}");
        if (BinarySerializer.Save(saveFileName, Key, _data)) Say("Simple class saved!");
        else Log.Warning(Prefix + "Simple class could not be saved");
    }

    [DebugOperation]
    public void Load()
    {
        if (!BinarySerializer.FileExists(saveFileName)) Log.Warning(Prefix + "File does not exist. Save first!");
        else if (BinarySerializer.TryLoad<BinarySerializerMovedFromTestingData2>(saveFileName, Key, out var loaded))
        {
            Say("Loaded SimpleClass:");
            Detail($"float: {loaded.floatValue}");
            Detail($"int: {loaded.intValue}");
        }
        else Log.Warning($"{Prefix}Key '{Key}' not found");
    }
}
