namespace Norvane;

/// <summary>Part of the first scene: runs the start-up, then creates the objects that are needed first, and the main object.</summary>
public class BlastrixPreloadSceneProcess : Component
{
    [Authored] List<SceneObject> _beforePMainBlueprintSpawnList = [];
    [Authored] string _mainBlueprintPath = "Blueprint/Main/P_Main";
    [Authored] bool _waitForRuntimeInitializing;

    protected override void WhenCreated()
    {
        // Not on this object, which is destroyed when the first level replaces the scene.
        StaticUpdater.StartStaticRoutine(RuntimeInitializer.InitializeAsync());
        if (!_waitForRuntimeInitializing || RuntimeInitializer.IsFinished) StartRoutine(SpawnBlueprints());
        else RuntimeInitializer.onFinished += OnFinished;
    }

    protected override void WhenDestroyed() => RuntimeInitializer.onFinished -= OnFinished;

    void OnFinished()
    {
        RuntimeInitializer.onFinished -= OnFinished;
        StartRoutine(SpawnBlueprints());
    }

    IEnumerator SpawnBlueprints()
    {
        foreach (var blueprint in _beforePMainBlueprintSpawnList) GlobalBlueprints.GetOrAdd(blueprint);
        yield return null;
        if (Assets.Find<SceneObject>(_mainBlueprintPath) is { } main) GlobalBlueprints.GetOrAdd(main);
        else Log.Error($"There is no main blueprint {_mainBlueprintPath}.", this);
    }
}
