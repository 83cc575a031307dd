namespace Norvane;

/// <summary>How a data set is stored in its context: by type, by type and key, or in an array of its type.</summary>
public enum DataSetInstallType { Single = 0, Key = 1, Index = 2 }

/// <summary>Whether only the first save back-end is used, or every one.</summary>
public enum SaveServiceUsageCount { Single = 0, Multiple = 1 }

public interface IInitializedDataSet : IBindableData
{
    void InitializeData(IDataSetContext? context);
    void OnRemoveData(IDataSetContext? context);
}

/// <summary>The settings with which a data set was installed.</summary>
public interface IInstallAwareData : IBindableData
{
    DataSetInstallType InstallType { get; set; }
    bool IsPersistent { get; set; }
    SaveServiceUsageCount SaveServiceUsageCount { get; set; }
    bool LoadAtInitialize { get; set; }
    bool SaveAtRemove { get; set; }
    string? Key { get; set; }
}

public interface IEditorConfigurableData : IBindableData
{
    /// <summary>Fills derived fields once, when content is loaded.</summary>
    void ConfigureEditorData(IActor actor);
}

public interface IPersistentData
{
    string SaveKey { get; }
    string SavePath { get; }
    void OnCorruptedSaveFileDetected(string key, string path, ISaveService saveService);
}

public interface IDataSet : IInitializedDataSet, IInstallAwareData, IEditorConfigurableData, IPersistentData
{
    IDataSetContext? Context { get; set; }
    IActor? Actor { get; }
    string DefaultCategory { get; set; }
    Transform? Transform { get; set; }
    object LoadData(string? category);
    void SaveData(string? category);
}
