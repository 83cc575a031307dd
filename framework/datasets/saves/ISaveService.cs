namespace Norvane;

/// <summary>
/// A save back-end. The path is the save category; the back-end chooses folder and extension. None of this throws. The game uses
/// <see cref="KeyFileSaveService"/> alone; <c>InitializeReferences</c> could list others beside it.
/// </summary>
public interface ISaveService
{
    /// <summary>Higher ones are asked first.</summary>
    int Priority { get; }
    bool TryGetSave<T>(string key, string path, [MaybeNullWhen(false)] out T saveData);
    /// <summary>Stores the value, with whatever repair the back-end has.</summary>
    void TrySave<T>(string key, string path, T saveData);
    /// <summary>One plain attempt.</summary>
    void Save<T>(string key, string path, T saveData);
    void DeleteKey(string key, string path);
    string GetServiceName();
    string ServiceFileExtension { get; }
    List<IPersistentData> RegisteredPersistentData { get; }
    void Initialize();
}
