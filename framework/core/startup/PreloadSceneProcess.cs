using System.Diagnostics;

namespace Norvane;

/// <summary>Part of the first scene: runs the start-up and loads the main object.</summary>
[Toolkit]
public class PreloadSceneProcess : Component
{
    [Authored] string _mainBlueprintPath = "Blueprint/Main/P_Main";
    [Authored] bool _waitForRuntimeInitializing;
    [Authored] int _startDelayFrames;

    protected override void WhenStarted() => StartRoutine(Begin());

    IEnumerator Begin()
    {
        for (var i = 0; i < _startDelayFrames; i++) yield return null;
        // Not on this object, which is destroyed when the first level replaces the scene.
        StaticUpdater.StartStaticRoutine(RuntimeInitializer.InitializeAsync());
        if (!_waitForRuntimeInitializing || RuntimeInitializer.IsFinished) StartRoutine(LoadMainBlueprintAsync());
        else RuntimeInitializer.onFinished += OnFinished;
    }

    void OnFinished()
    {
        RuntimeInitializer.onFinished -= OnFinished;
        StartRoutine(LoadMainBlueprintAsync());
    }

    IEnumerator LoadMainBlueprintAsync()
    {
        var watch = Stopwatch.StartNew();
        var load = Assets.Load<SceneObject>(_mainBlueprintPath);
        yield return load;
        yield return null;
        Log.Info($"[PreloadSceneProcess] Loaded main blueprint in {watch.Elapsed.TotalSeconds} seconds.");
        GlobalBlueprints.GetOrAdd(load.Result);
    }
}
