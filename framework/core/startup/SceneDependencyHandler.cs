namespace Norvane;

/// <summary>A global object that a scene needs, and its replacement if there is none.</summary>
public struct BlueprintDependencySetup
{
    public SceneObject RealBlueprint;
    public SceneObject MockBlueprint;
}

/// <summary>A scene that is loaded in addition to another one.</summary>
public struct SceneDependency : IChecked
{
    [Authored] string _dependencyID;
    public string SceneName;

    public readonly string DependencyID => _dependencyID;

    readonly IEnumerable<string> IChecked.Faults() => Assets.Find<SceneAsset>(SceneName) is null ? [$"There is no scene {SceneName}."] : [];
}

[Toolkit]
public class SceneDependencyList : DataAsset
{
    [Authored] List<SceneDependency> _sceneDependencies = [];

    public List<SceneDependency> SceneDependencies => _sceneDependencies;
}

/// <summary>
/// Lets a scene be opened on its own, without the normal start-up: creates missing objects, loads the scenes it depends on, and unloads
/// them when it closes.
/// </summary>
[Toolkit]
public class SceneDependencyHandler : Component
{
    static readonly Dictionary<string, SceneDependencyHandler> _sceneDependencyHandlers = [];

    static SceneDependencyHandler() => Statics.OnReset(_sceneDependencyHandlers.Clear);

    [Authored] string _mainBlueprintPath = "Blueprint/Main/P_Main";
    [Authored] string _mockMainBlueprintPath = "Blueprint/Main/P_Main_Mock";
    [Authored] List<BlueprintDependencySetup> _blueprintDependencyList = [];
    [Authored] List<SceneDependency> _sceneDependencyList = [];
    [Authored] bool _spawnBlueprintDependencyBeforePMain;
    readonly List<string> _loadedDependencySceneNames = [];
    string _sceneName = "";

    /// <summary>Goes from 0 to the number of scenes.</summary>
    public float LoadPercentage { get; private set; }

    protected override void WhenCreated()
    {
        _sceneName = sceneObject.Scene!.Name;
        if (!_sceneDependencyHandlers.TryAdd(_sceneName, this) || NorvaneInitializeReferences.Instance is not { } references) return;
        if (references.BufferLogsToBeUsedForLater) LogCollection.Initialize();
        foreach (var service in references.SaveServiceReferences) SaveServiceRegistery.RegisterSaveService(service);
        if (_spawnBlueprintDependencyBeforePMain) SpawnMissing();
        // Run it on the updater, so that a scene that closes at once still unloads what it has started to load.
        StaticUpdater.StartStaticRoutine(SceneDependencyLoading());
    }

    protected override void WhenDestroyed()
    {
        if (_sceneDependencyHandlers.GetValueOrDefault(_sceneName) != this) return;
        _sceneDependencyHandlers.Remove(_sceneName);
        if (App.IsQuitting) return;
        foreach (var scene in _loadedDependencySceneNames) Scenes.Unload(scene);
        _loadedDependencySceneNames.Clear();
    }

    IEnumerator SceneDependencyLoading()
    {
        if (Assets.Find<SceneObject>(_mainBlueprintPath) is not { } main || !GlobalBlueprints.Contains(main))
            GlobalBlueprints.GetOrAdd(Assets.Find<SceneObject>(_mockMainBlueprintPath));
        if (!_spawnBlueprintDependencyBeforePMain) SpawnMissing();

        for (var i = 0; i < _sceneDependencyList.Count; i++)
        {
            var load = Scenes.Load(_sceneDependencyList[i].SceneName, SceneLoad.Add);
            while (!load.IsDone)
            {
                LoadPercentage = i + load.Progress;
                yield return null;
            }
            if (!this.IsAlive())
            {
                Scenes.Unload(load.Name);
                yield break;
            }
            LoadPercentage = i + 1;
            _loadedDependencySceneNames.Add(load.Name);
        }
    }

    void SpawnMissing()
    {
        foreach (var setup in _blueprintDependencyList)
            if (!GlobalBlueprints.Contains(setup.RealBlueprint)) GlobalBlueprints.GetOrAdd(setup.MockBlueprint);
    }
}

/// <summary>Lets code check whether a scene is open. A replacement scene counts as the real one.</summary>
[Toolkit]
public class SceneRegistry : Component
{
    static readonly Dictionary<string, SceneRegistry> _SceneRegistries = [];

    static SceneRegistry() => Statics.OnReset(_SceneRegistries.Clear);

    [Authored] bool _isMockScene;
    [Authored] string _realSceneName = "";
    string _registeredName = "";

    public bool IsMockScene => _isMockScene;

    public static bool ContainsScene(string sceneName) => _SceneRegistries.ContainsKey(sceneName);

    protected override void WhenCreated()
    {
        _registeredName = _isMockScene ? _realSceneName : sceneObject.Scene!.Name;
        _SceneRegistries.Add(_registeredName, this);
    }

    protected override void WhenDestroyed()
    {
        if (_SceneRegistries.GetValueOrDefault(_registeredName) == this) _SceneRegistries.Remove(_registeredName);
    }

    protected override void WhenQuitting()
    {
        if (_SceneRegistries.Count == 0) return; // another one has cleared them
        Log.Info("Clearing Scene Registries");
        _SceneRegistries.Clear();
    }
}
