namespace Norvane;

/// <summary>A local save file that is synced as a whole.</summary>
public interface ICloudSyncedSaveFile
{
    string FileName { get; }
    string LocalFilePath { get; }
    string MetaData { get; }
    /// <summary>Writes all contents and returns the file's bytes; null if there is no file.</summary>
    byte[]? SaveAndGetFileData();
    void OnFileReceived(byte[] fileData);
    void AddFileContent(ICloudSaveFileContent fileContent);
    void RemoveFileContent(ICloudSaveFileContent fileContent);
}

/// <summary>Data that is stored in such a file.</summary>
public interface ICloudSaveFileContent
{
    void PrepareFileContent();
    /// <summary>Called when the file has been replaced by the one from the cloud. The content must reload its values.</summary>
    void OnSaveFileUpdated();
    string MetaData { get; }
}

public class CloudSaveFile(string fileName) : ICloudSyncedSaveFile
{
    readonly List<ICloudSaveFileContent> _fileContents = [];

    public string FileName { get; } = fileName;
    /// <summary>The file's path in the player's cloud folder.</summary>
    public string CloudFilePath { get; } = fileName + SaveStore.Extension;
    public string LocalFilePath { get; } = SafeFile.PathIn(Folders.Persistent, fileName + SaveStore.Extension);
    public string MetaData => string.Concat(_fileContents.Select(content => content.MetaData));

    public void AddFileContent(ICloudSaveFileContent fileContent)
    {
        if (!_fileContents.Contains(fileContent)) _fileContents.Add(fileContent);
    }

    public void RemoveFileContent(ICloudSaveFileContent fileContent) => _fileContents.Remove(fileContent);

    internal void PrepareContents(Predicate<ICloudSaveFileContent>? isChosen = null)
    {
        foreach (var content in _fileContents.ToArray())
            if (isChosen?.Invoke(content) != false) content.PrepareFileContent();
    }

    public byte[]? SaveAndGetFileData()
    {
        PrepareContents();
        SaveStore.Local.Flush(CloudFilePath);
        return SafeFile.Read(LocalFilePath);
    }

    public void OnFileReceived(byte[] fileData)
    {
        if (!SaveStore.Local.Replace(CloudFilePath, fileData))
        {
            Log.Error($"[CloudSaveFile] The file received for '{LocalFilePath}' is damaged or comes from a later version of the game. The old one stays.");
            return;
        }
        foreach (var content in _fileContents.ToArray()) content.OnSaveFileUpdated();
        // Read the file only now, because writing it saves the contents first.
        SaveStore.Local.Flush(CloudFilePath);
    }
}

/// <summary>All save files that are synced.</summary>
public class DS_CloudSaveFiles : DataSet
{
    readonly List<CloudSaveFile> _saveFiles = [];

    public List<CloudSaveFile> SaveFiles => _saveFiles;

    public CloudSaveFile? GetSaveFile(string fileName) => _saveFiles.Find(file => file.FileName == fileName);

    public CloudSaveFile GetOrAddSaveFile(string fileName)
    {
        if (GetSaveFile(fileName) is { } known) return known;
        var file = new CloudSaveFile(fileName);
        _saveFiles.Add(file);
        return file;
    }

    internal static void Register(ICloudSaveFileContent content, string fileName) =>
        GlobalDataSets.GetOrAddDataset<DS_CloudSaveFiles>().GetOrAddSaveFile(fileName).AddFileContent(content);

    internal static void Unregister(ICloudSaveFileContent content, string fileName)
    {
        if (GlobalDataSets.TryGetDataSet<DS_CloudSaveFiles>(out var files)) files.GetSaveFile(fileName)?.RemoveFileContent(content);
    }

    /// <summary>Adds the files that the cloud lists. Only accepts plain names of save files, because the names come from outside.</summary>
    public void AddListedFiles(IEnumerable<string> cloudPaths)
    {
        foreach (var path in cloudPaths)
            if (path.EndsWith(SaveStore.Extension, StringComparison.Ordinal) && path.Length > SaveStore.Extension.Length && IsPlain(path))
                GetOrAddSaveFile(path[..^SaveStore.Extension.Length]);
            else Log.Warning($"#CLOUD | The cloud lists \"{path}\", which is no save file.");
    }

    static bool IsPlain(string name) => name[0] != '.'
        && name.All(letter => char.IsAsciiLetterOrDigit(letter) || letter is '-' or '_' or '.' or ' ');

    /// <summary>Saves the game and returns the content of all its files at that moment. Returns null if the game cannot be saved.</summary>
    public async Task<Dictionary<CloudSaveFile, byte[]>?> ReadAll()
    {
        // Global data is saved when the files are written.
        foreach (var file in _saveFiles.ToArray()) file.PrepareContents(content => content is not DataSet { IsOwnedGlobally: true });
        return await SaveStore.Local.ReadAll() is { } files
            ? files.ToDictionary(file => GetOrAddSaveFile(Path.GetFileNameWithoutExtension(file.Key)), file => file.Value) : null;
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _saveFiles.Clear();
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        _saveFiles.Clear();
    }
}

/// <summary>Base class for data sets that are stored in a synced file, which is that of their category.</summary>
public abstract class DS_CloudSaveFileContent : DataSet, ICloudSaveFileContent
{
    public virtual string MetaData => "";
    public virtual string FileName => DefaultCategory;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        DS_CloudSaveFiles.Register(this, FileName);
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        DS_CloudSaveFiles.Unregister(this, FileName);
    }

    // Some levels install such data only for as long as they are played.
    public virtual void PrepareFileContent()
    {
        if (IsPersistent) SaveData(null);
    }

    public virtual void OnSaveFileUpdated()
    {
        if (!IsPersistent) return;
        // Loading registers the copy with this data set's key, but only its values are needed.
        SaveServiceRegistery.RemovePersistentData(this);
        var loaded = LoadData(null);
        if (ReferenceEquals(loaded, this) || loaded.GetType() != GetType()) return;
        SaveServiceRegistery.RemovePersistentData((IPersistentData)loaded);
        SaveServiceRegistery.IntroducePersistentData(this, SaveServiceUsageCount);
        foreach (var field in SaveFields.Of(GetType())) field.Set(this, field.Get(loaded));
    }
}

/// <summary>
/// Base class for saved objects in such a file that are not data sets. The owner sets the file and key, registers the object when it is
/// created, and removes it later. Its public and authored fields are saved.
/// </summary>
public abstract class CloudSaveFileContentBasicImplementation : ICloudSaveFileContent
{
    /// <summary>The object's key in the file.</summary>
    public string FileKey { get; set; } = "";
    /// <summary>The file's name without extension.</summary>
    public string FileName { get; set; } = DataSet.DefaultCategoryString;
    public virtual string MetaData => "";

    public void RegisterToGlobal() => DS_CloudSaveFiles.Register(this, FileName);
    public void UnRegisterFromGlobal() => DS_CloudSaveFiles.Unregister(this, FileName);

    public virtual void PrepareFileContent() => SaveStore.Local.Save(FileKey, FileName + SaveStore.Extension, this);

    public virtual void OnSaveFileUpdated()
    {
        try
        {
            SaveTypes.Declare(GetType());
            if (!SaveStore.Local.TryRead<object>(FileKey, FileName + SaveStore.Extension, out var loaded)) return;
            if (loaded?.GetType() != GetType())
                Log.Error($"DataSet type mismatch! Expected: {GetType().FullName}, but got: {loaded?.GetType().FullName}");
            else
                foreach (var field in SaveFields.Of(GetType())) field.Set(this, field.Get(loaded));
        }
        catch (Exception error)
        {
            Log.Error($"Failed to load data, Path: {FileName}{SaveStore.Extension} - Key: {FileKey} error: {error.Message}");
        }
    }
}
