namespace Norvane;

/// <summary>
/// Creates the global objects in sequence, each when the previous actor has finished, so that a loading screen can show the progress. If a
/// scene is tested on its own, it also runs the data part of the start-up.
/// </summary>
[Toolkit]
public class BlastrixOrderedGlobalBlueprintSpawner : Component
{
    [Authored] List<SceneObject> _spawnBeforeInitializeProcess = [];
    [Authored] List<SceneObject> _spawnBeforePMain = [];
    [Authored] List<SceneObject> _spawnAfterPMain = [];
    [Authored] SceneObject? _spawnedPMain;
    [Authored] bool _isMock;
    [Authored] InitializeProcess[] _mockInitializeProcesses = [];
    int _currentIndex;

    public event Action<int>? onCurrentIndexChanged;

    [RunTime] public List<SceneObject> SpawnList = [];

    /// <summary>The index of the current object; after the last one, the length of the list.</summary>
    public int CurrentIndex
    {
        get => _currentIndex;
        set
        {
            if (_currentIndex == value) return;
            _currentIndex = value;
            onCurrentIndexChanged?.Invoke(value);
        }
    }

    /// <summary>The object that is being created, up to and including the main object.</summary>
    public SceneObject? CurrentBlueprint => AllLoaded ? null : _spawnBeforePMain[CurrentIndex];
    public bool AllLoaded => CurrentIndex >= _spawnBeforePMain.Count;

    protected override void WhenCreated()
    {
        if (_spawnedPMain is not null) _spawnBeforePMain.Add(_spawnedPMain);
        _spawnBeforePMain.AddRange(_spawnBeforeInitializeProcess);
        SpawnList = [.. _spawnBeforePMain, .. _spawnAfterPMain];
        StartRoutine(SpawnRoutine());
    }

    IEnumerator SpawnRoutine()
    {
        if (_isMock && NorvaneInitializeReferences.Instance is { } references) PrepareData(references);
        for (var i = 0; i < _spawnBeforeInitializeProcess.Count; i++)
        {
            if (!GlobalBlueprints.Contains(_spawnBeforeInitializeProcess[i])) Spawn(_spawnBeforeInitializeProcess[i]);
            CurrentIndex = i;
        }
        if (_isMock)
            foreach (var process in _mockInitializeProcesses) process.Process();

        for (var i = 0; i < SpawnList.Count; i++)
        {
            if (!GlobalBlueprints.Contains(SpawnList[i]))
            {
                if (!_isMock) yield return null;
                for (var actor = Spawn(SpawnList[i]); actor is { IsFinishedOrCancelled: false };) yield return null;
            }
            CurrentIndex = Math.Max(CurrentIndex, i);
        }
        CurrentIndex++;
    }

    static void PrepareData(NorvaneInitializeReferences references)
    {
        if (references.BufferLogsToBeUsedForLater) LogCollection.Initialize();
        foreach (var context in references.InitializedContexts) context.PrepareDataIfNot();
        foreach (var manifest in references.ImportedManifests) manifest.Install();
    }

    static IActor? Spawn(SceneObject blueprint)
    {
        var actor = GlobalBlueprints.GetOrAdd(blueprint).GetComponent<IActor>();
        actor?.InitializeIfNot();
        actor?.BeginIfNot();
        return actor;
    }
}
