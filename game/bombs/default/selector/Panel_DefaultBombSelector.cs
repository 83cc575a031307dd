namespace Blastrix;

/// <summary>Shows a card for each unlocked default bomb, and closes when another one is selected.</summary>
public class Panel_DefaultBombSelector : QAToggleableActor
{
    [Authored] Transform _spawnParent;
    readonly List<Actor> _instances = [];
    readonly List<LoadableReferenceHandlerSceneObject> _requestedList = [];
    IPlayerDefaultBombService _playerDefaultBombService = null!;
    /// <summary>Incremented when the cards are cleared, which cancels a refill that is still loading.</summary>
    int _filling;

    protected override void OnBegin()
    {
        _playerDefaultBombService = GlobalServices.GetService<IPlayerDefaultBombService>();
        _playerDefaultBombService.OnSelectedDefaultBombProviderChanged += OnSelectionChanged;
        base.OnBegin();
    }

    protected override void OnOpening() => Fill().Forget(this);
    protected override void OnClosed() => Clear();

    protected override void OnStop()
    {
        _playerDefaultBombService.OnSelectedDefaultBombProviderChanged -= OnSelectionChanged;
        Clear();
        base.OnStop();
    }

    void OnSelectionChanged(ItemKeyProvider? old, ItemKeyProvider selected) => ToggleableRequestProvider.CloseToggleable(ActorID);

    async Task Fill()
    {
        // The panel may be opened again before it has finished closing.
        Clear();
        var filling = _filling;
        foreach (var provider in _playerDefaultBombService.GetUnlockedDefaultBombProviders().ToArray())
        {
            var reference = provider.GetDataSet<DS_DefaultBombProvider>().SelectDisplayBlueprint;
            _requestedList.Add(reference);
            var blueprint = await reference.RequestAsset(this, null);
            if (filling != _filling) return;

            var card = Objects.Clone(blueprint!, _spawnParent).GetComponent<Actor>()!;
            card.UserActor = this;
            card.InitializeIfNot();
            card.GetDataSet<IVar<ItemKeyProvider>>().Value = provider;
            _instances.Add(card);
            // A card shows only one of its buttons at a time, so they can share a key.
            foreach (var button in card.GetComponentsInChildren<Button>(true)) button.Key = Key.Digit0 + _instances.Count;
            card.BeginIfNot();
        }
    }

    void Clear()
    {
        _filling++;
        foreach (var card in _instances.Where(card => card.IsAlive()))
        {
            card.StopIfNot();
            Objects.Destroy(card.sceneObject);
        }
        _instances.Clear();
        foreach (var reference in _requestedList.DistinctBy(reference => reference.AssetReference.RuntimeKey))
            reference.RequestRelease(this, null);
        _requestedList.Clear();
    }
}
