namespace Norvane;

/// <summary>
/// A save back-end. The path is the save category; the back-end adds the folder and the extension. These methods do not throw. The game
/// only uses <see cref="KeyFileSaveService"/>, but <c>InitializeReferences</c> can list others in addition.
/// </summary>
public interface ISaveService
{
    /// <summary>Higher priorities are read first.</summary>
    int Priority { get; }
    bool TryGetSave<T>(string key, string path, [MaybeNullWhen(false)] out T saveData);
    /// <summary>Stores the value, and repairs the file if necessary and possible.</summary>
    void TrySave<T>(string key, string path, T saveData);
    /// <summary>Tries once to store the value.</summary>
    void Save<T>(string key, string path, T saveData);
    void DeleteKey(string key, string path);
    string GetServiceName();
    string ServiceFileExtension { get; }
    List<IPersistentData> RegisteredPersistentData { get; }
    void Initialize();
}
