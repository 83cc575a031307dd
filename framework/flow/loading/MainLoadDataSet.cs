/*
 * Holds the ordered level scenes and the shared state of a level change. The load states write the
 * progress, the scene name and IsSceneLoaded here, and the state machine reads that flag to decide
 * whether an unload step is needed. Each of these properties passes its field and its own event to
 * Change, so other code can follow the loading without knowing the states.
 */
namespace Norvane;

/// <summary>The scenes of the levels, in the order in which they are played.</summary>
public interface ILevelListConfig
{
    int TotalLevelCount { get; }
    string GetLevel(int index);
}

public class LevelListConfig : DataAsset, ILevelListConfig, IChecked
{
    [Authored] List<string> _levelScenes = [];

    /// <summary>
    /// The getter hands out the list itself, so changes to it change the config.
    /// </summary>
    public List<string> LevelScenes { get => _levelScenes; set => _levelScenes = value; }
    public int TotalLevelCount => _levelScenes.Count;
    /// <summary>
    /// The index must be from 0 to TotalLevelCount - 1, or the list throws. Main_LoadGameModeState
    /// clamps it first.
    /// </summary>
    public string GetLevel(int index) => _levelScenes[index];

    IEnumerable<string> IChecked.Faults()
    {
        if (_levelScenes.Count == 0) yield return "A list of levels needs at least one.";
        // Gives one message for each entry without a scene, so a missing scene that is listed
        // twice is reported twice.
        foreach (var scene in _levelScenes)
            if (Assets.Find<SceneAsset>(scene) is null) yield return $"There is no scene {scene}.";
    }
}

/// <summary>The loaded level scene, and the progress of loading.</summary>
public class MainLoadDataSet : DataSet<MainLoadDataSet>
{
    [Authored] LevelListConfig? _levelListConfig;
    string? _loadedScene, _mainSceneName;
    /// <summary>
    /// Unloading starts as complete, because no level is loaded at first.
    /// </summary>
    float _loadProgress, _unloadProgress = 1;
    bool _isSceneLoaded;

    public event Action<IDataSetContext?, string?, string?>? onLoadedSceneChanged;
    public event Action<IDataSetContext?, float, float>? onLoadProgressChanged;
    public event Action<IDataSetContext?, float, float>? onUnloadProgressChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsSceneLoadedChanged;
    public event Action<IDataSetContext?, string?, string?>? onMainSceneNameChanged;

    public LevelListConfig LevelListConfig =>
        _levelListConfig ?? throw new InvalidOperationException("The load data has no \"levelListConfig\".");
    public string? LoadedScene { get => _loadedScene; set => Change(ref _loadedScene, value, onLoadedSceneChanged); }
    public float LoadProgress { get => _loadProgress; set => Change(ref _loadProgress, value, onLoadProgressChanged); }
    public float UnloadProgress { get => _unloadProgress; set => Change(ref _unloadProgress, value, onUnloadProgressChanged); }
    public bool IsSceneLoaded { get => _isSceneLoaded; set => Change(ref _isSceneLoaded, value, onIsSceneLoadedChanged); }
    public string? MainSceneName { get => _mainSceneName; set => Change(ref _mainSceneName, value, onMainSceneNameChanged); }
}
