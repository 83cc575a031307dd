/*
 * Loads the card blueprint on entry and, once it arrives, clones one card for each bomb and
 * registers it in the shared item displays, from which other armory states read the cards. If a
 * minimum count is set, a second blueprint is then loaded for the empty cards that fill the
 * remaining places. Leaving the state destroys both kinds and releases their blueprints.
 */
namespace Blastrix;

/// <summary>Creates a card for each bomb of the armory, unlocked ones first, followed by empty cards.</summary>
public class State_MarketItemsSpawnControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();
    [Authored] LoadableReferenceHandlerSceneObject _itemBlueprint = new();
    [Authored] bool _alsoBegin;
    [Authored] bool _unlockedItemsOnly;
    [Authored] bool _unlockedAndLockedDifferentParents;
    [Authored] RectTransform? _unlockedItemsParent;
    [Authored] RectTransform? _lockedItemsParent;
    [Authored] bool _hasMinSpawnCount;
    [Authored] LoadableReferenceHandlerSceneObject _dummyDisplayBlueprint = new();
    [Authored] int _minSpawnCount = 8;
    /// <summary>
    /// Empty cards are tracked here and not in the item displays, so they are neither selectable
    /// nor counted as bombs.
    /// </summary>
    readonly List<SceneObject> _dummyDisplays = [];
    int _spawnCount;

    Transform Container => _itemDisplays.Required.Container;

    protected override void OnEnter()
    {
        base.OnEnter();
        _itemBlueprint.RequestAsset(this, SpawnCards).Forget(this);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // The clones are destroyed before their blueprint is released.
        _itemDisplays.Required.Clear(alsoStopActors: true, alsoDestroyActors: true);
        _itemBlueprint.RequestRelease(this, SpawnCards);
        if (!_hasMinSpawnCount) return;
        foreach (var dummy in _dummyDisplays) Objects.Destroy(dummy);
        _dummyDisplays.Clear();
        _dummyDisplayBlueprint.RequestRelease(this, SpawnDummies);
    }

    void SpawnCards(SceneObject? blueprint)
    {
        if (blueprint is null) return;
        // Grouping keeps the armory's own order within the unlocked and the locked bombs.
        var byIsUnlocked = DS_PlayerLogic.GlobalSingle.ArmoryItems.Pairs
            .ToLookup(pair => pair.DataContext!.GetDataSet<DS_LockedItem>().IsUnlocked, pair => pair.KeyProvider!);
        _spawnCount = 0;
        foreach (var bomb in byIsUnlocked[true]) SpawnCard(blueprint, bomb, _unlockedItemsParent);
        if (!_unlockedItemsOnly)
            foreach (var bomb in byIsUnlocked[false]) SpawnCard(blueprint, bomb, _lockedItemsParent);
        // Requested last, because SpawnDummies needs the final count of real cards.
        if (_hasMinSpawnCount) _dummyDisplayBlueprint.RequestAsset(this, SpawnDummies).Forget(this);
    }

    void SpawnCard(SceneObject blueprint, ItemKeyProvider bomb, Transform? ownParent)
    {
        // With separate parents, the parent for each group that has bombs must be assigned.
        // Otherwise all cards share the container.
        var card = Objects.Clone(blueprint, _unlockedAndLockedDifferentParents ? ownParent! : Container).GetComponent<Actor>()!;
        card.UserActor = Actor;
        // The order matters: the card must be initialized before its bomb variable is looked up,
        // and the bomb must be set before the card begins, so that its behaviours start with the
        // right one.
        card.InitializeIfNot();
        card.GetDataSet<IVar<ItemKeyProvider>>().Value = bomb;
        card.sceneObject.name = $"{blueprint.name}_{bomb.MinimizedKey}";
        if (_alsoBegin) card.BeginIfNot();
        _itemDisplays.Required.AddActor(card);
        _spawnCount++;
    }

    void SpawnDummies(SceneObject? blueprint)
    {
        if (blueprint is null) return;
        // With 5 cards and a minimum of 8, this adds 3 empty ones; with 8 or more cards, none.
        // Locked bombs that were left out are not counted, so their places are filled as well.
        for (var i = _spawnCount; i < _minSpawnCount; i++) _dummyDisplays.Add(Objects.Clone(blueprint, Container));
    }
}
