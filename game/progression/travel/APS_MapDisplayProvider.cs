namespace Blastrix;

public interface IMapDisplayProvideService
{
    /// <summary>Raises <see cref="onRegularMapBlueprintsReady"/> when the blueprints are loaded, which may be at once.</summary>
    void RequestRegularMapBlueprints();
    event Action<Dictionary<ItemKeyProvider, SceneObject>>? onRegularMapBlueprintsReady;
}

/// <summary>Loads the cards of the regular maps on the first request, and keeps them until the next run.</summary>
public class APS_MapDisplayProvider : ApplicationMonoService<IMapDisplayProvideService>, IMapDisplayProvideService
{
    ItemRepresentationList _regularMapItems = null!;
    Dictionary<ItemKeyProvider, SceneObject>? _blueprints;
    CancellationTokenSource? _cancellationTokenSource;
    bool _isLoadingAllBlueprints;

    public event Action<Dictionary<ItemKeyProvider, SceneObject>>? onRegularMapBlueprintsReady;

    protected override IMapDisplayProvideService Service => this;

    public override void OnServiceBegin()
    {
        _regularMapItems = DS_MapLogic.GlobalSingle.RegularMaps;
        BrixGameStateProvider.onPlayerReleasedChanged += OnPlayerReleasedChanged;
    }

    public override void OnServiceStop()
    {
        BrixGameStateProvider.onPlayerReleasedChanged -= OnPlayerReleasedChanged;
        DropBlueprints();
    }

    public void RequestRegularMapBlueprints()
    {
        if (_isLoadingAllBlueprints) return;
        if (_blueprints is null) LoadAllBlueprints((_cancellationTokenSource ??= new()).Token).Forget(this);
        else onRegularMapBlueprintsReady?.Invoke(_blueprints);
    }

    async Task LoadAllBlueprints(CancellationToken token)
    {
        _isLoadingAllBlueprints = true;
        Dictionary<ItemKeyProvider, SceneObject> loaded = [];
        foreach (var map in _regularMapItems.OwnItems())
        {
            var blueprint = await map.GetDataSet<DS_MapItem>().DisplayBlueprint.RequestAsset(this, null);
            if (token.IsCancellationRequested) return;
            if (blueprint is not null) loaded.Add(map, blueprint);
        }
        (_blueprints, _isLoadingAllBlueprints) = (loaded, false);
        onRegularMapBlueprintsReady?.Invoke(loaded);
    }

    void OnPlayerReleasedChanged(bool isReleased)
    {
        if (!isReleased || _cancellationTokenSource is null) return;
        DropBlueprints();
        foreach (var map in _regularMapItems.OwnItems()) map.GetDataSet<DS_MapItem>().DisplayBlueprint.RequestRelease(this, null);
    }

    void DropBlueprints()
    {
        _cancellationTokenSource?.Cancel();
        _cancellationTokenSource?.Dispose();
        (_cancellationTokenSource, _blueprints, _isLoadingAllBlueprints) = (null, null, false);
    }
}
