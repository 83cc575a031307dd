namespace Blastrix;

/// <summary>
/// Fills the shelf with a section for each type of box that the player owns. Removes a section with its last box, and closes the shelf with
/// the last section.
/// </summary>
public class State_ItemBoxSelectPanel : MonoStateComponent
{
    const float QuietSeconds = 0.3f;

    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();
    [Authored] SceneObject _itemBoxListDisplayBlueprint;
    [Authored] Transform _spawnParent;
    /// <summary>Shown if the shelf is opened without any boxes.</summary>
    [Authored] SceneObject _emptyText;
    /// <summary>The layer of the panels that show what was in a box.</summary>
    [Authored] GenericKey _rewardLayer;
    IInventory _inventory = null!;

    public DS_ItemDisplays ItemDisplays => _itemDisplays.Required;

    protected override void OnGetData()
    {
        base.OnGetData();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        SpawnItemBoxDisplays();
        _emptyText.SetActive(ItemDisplays.ItemKeyMainDictionary.Count == 0);
        foreach (var key in ItemDisplays.ItemKeyMainDictionary.Keys) _inventory.RegisterItemChange(key, OnItemCountChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        foreach (var key in ItemDisplays.ItemKeyMainDictionary.Keys) _inventory.UnregisterItemChange(key, OnItemCountChanged);
        ItemDisplays.Clear(alsoStopActors: true, alsoDestroyActors: true);
    }

    void SpawnItemBoxDisplays()
    {
        foreach (var box in _inventory.GetOwnedItemBoxes())
        {
            var display = ItemActors.Create(_itemBoxListDisplayBlueprint, _spawnParent, Actor, box);
            ItemDisplays.AddActor(display);
            display.BeginIfNot();
        }
    }

    void OnItemCountChanged(string itemKey, int oldCount, int newCount)
    {
        if (newCount >= 1) return;
        if (ItemDisplays.ItemKeyMainDictionary.TryGetValue(itemKey, out var display))
        {
            display.StopIfNot();
            ItemDisplays.RemoveActor(display);
            display.sceneObject.Destroy();
        }
        _inventory.UnregisterItemChange(itemKey, OnItemCountChanged);
        if (ItemDisplays.ItemKeyMainDictionary.Count == 0) StartRoutine(CloseAfterRewards());
    }

    // Closed earlier, the shelf would end the tutorial that is completed by the contents of the box.
    IEnumerator CloseAfterRewards()
    {
        var rewards = GlobalDataSets.GetDataSet<ToggleableGroupDataSet>(_rewardLayer.ID);
        for (var quiet = 0f; quiet < QuietSeconds; quiet += Clock.RealDelta)
        {
            if (rewards.OpenedOrOpening is not null) quiet = 0;
            yield return Wait.Frame;
        }
        ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
    }
}
