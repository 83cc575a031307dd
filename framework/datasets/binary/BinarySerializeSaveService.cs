/*
 * Adapts BinarySerializer to the save service interface: it appends the extension to the save
 * path, passes the key on, and turns exceptions from loading and deleting into log entries.
 */
namespace Norvane;

/// <summary>The save back-end for binary files. It repairs them while reading, without notifying the data sets.</summary>
[Toolkit]
public class BinarySerializeSaveService : ISaveService
{
    static readonly string _serviceFileExtension = ".bin";

    [Authored] int _priority;

    public int Priority => _priority;
    public string ServiceFileExtension => _serviceFileExtension;
    public List<IPersistentData> RegisteredPersistentData { get; private set; } = [];
    public string GetServiceName() => "Binary Serializer Service";

    public void Initialize() => RegisteredPersistentData = [];

    public void Save<T>(string key, string path, T saveData) => TrySave(key, path, saveData);

    // The serializer logs its errors.
    public void TrySave<T>(string key, string path, T saveData) => BinarySerializer.Save(path + _serviceFileExtension, key, saveData);

    /// <summary>
    /// Returns false both for a missing key and for an error. The serializer handles unreadable
    /// files and values itself, but can still throw, for example for a refused file name.
    /// </summary>
    public bool TryGetSave<T>(string key, string path, [MaybeNullWhen(false)] out T saveData)
    {
        try
        {
            return BinarySerializer.TryLoad(path + _serviceFileExtension, key, out saveData);
        }
        catch (Exception error)
        {
            Log.Exception(error);
            saveData = default;
            return false;
        }
    }

    public void DeleteKey(string key, string path)
    {
        // Deleting has no error handling in the serializer, unlike saving, so exceptions are
        // caught here.
        try { BinarySerializer.DeleteKey(path + _serviceFileExtension, key); }
        catch (Exception error) { Log.Exception(error); }
    }
}
