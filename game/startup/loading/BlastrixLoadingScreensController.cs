namespace Blastrix;

/// <summary>Shows a loading screen at the start of the game and at every change of map. No level starts while one is loading.</summary>
public class BlastrixLoadingScreensController : Component
{
    /// <summary>The time per frame for creating blueprints behind the screen. The bar still moves smoothly.</summary>
    static readonly TimeSpan BuildingPerFrame = TimeSpan.FromMilliseconds(10);

    [Authored] AsyncEventField<MapRequestArgs> _mapRequest = new();
    [Authored] SceneObject _initialLoadingScreenBlueprint;
    [Authored] AssetReference<SceneObject> _regularLoadingScreenBlueprint = new();
    [Authored] AssetReference<SceneObject> _eventLoadingScreenBlueprint = new();
    /// <summary>Replaces a map's loading screen that fails to load.</summary>
    [Authored] SceneObject _bareScreenBlueprint;
    DS_MapLogic? _mapLogic;

    protected override void WhenCreated() => Scenes.Keep(sceneObject);

    protected override void WhenStarted()
    {
        Screen.NeverSleeps = true;
        StartRoutine(Run(Objects.Clone(_initialLoadingScreenBlueprint, transform)));
        _mapRequest.TryRegisterEvent(null, (_, request) => StartRoutine(CoverMapChange(request.RequestedMap!)),
            MapRequestKnowPriorities.LoadingPanel, null);
    }

    protected override void WhenDestroyed() => _mapRequest.TryUnregisterEvent(null);

    IEnumerator CoverMapChange(ItemKeyProvider map)
    {
        var item = map.GetDataSet<DS_MapItem>();
        Content.Expect(Assets.Find<SceneAsset>(item.SceneAssetName));
        var isEvent = item.MapType == MapType.EventMap;
        var template = isEvent ? _eventLoadingScreenBlueprint : _regularLoadingScreenBlueprint;
        var load = template.LoadAsset();
        while (!load.IsDone) yield return null;

        // Only a map's loading screen ends the old level, so there must always be one.
        var screen = load.Result is { } blueprint ? Objects.Clone(blueprint, transform) : CreateBareScreen(template);
        screen.GetComponent<LoadingScreen_Map>()!.ShowDestination(map);
        yield return Run(screen);
        template.ReleaseAsset();
    }

    SceneObject CreateBareScreen(AssetReference template)
    {
        Log.Error($"The loading screen \"{template.RuntimeKey}\" could not be loaded. The map changes without it.", this);
        return Objects.Clone(_bareScreenBlueprint, transform);
    }

    IEnumerator Run(SceneObject screenObject)
    {
        var screen = screenObject.GetComponent<BlastrixLoadingScreen>()!;
        yield return screen.StartAndWaitUntilDone();
        _mapRequest.FinishOperation();
        while (_mapLogic is null && !GlobalDataSets.TryGetDataSet(out _mapLogic)) yield return null;
        _mapLogic.MapLoadingActive = true;
        PausesRun.SetTransition(this, true);
        var rehearsal = LevelShaders.Prepare();
        while (!screen.IsDone | rehearsal?.CompileNext() == true)
        {
            Content.BuildAhead(BuildingPerFrame);
            yield return null;
        }
        Content.BuildAhead(TimeSpan.MaxValue);
        screenObject.SetActive(false);
        Objects.Destroy(screenObject);
        _mapLogic.MapLoadingActive = false;
        PausesRun.SetTransition(this, false);
    }
}
