namespace Blastrix;

/// <summary>Fills the shelf with a section for each type of box that the player owns. Removes a section with its last box.</summary>
public class State_ItemBoxSelectPanel : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();
    [Authored] SceneObject _itemBoxListDisplayBlueprint;
    [Authored] Transform _spawnParent;
    /// <summary>Shown if there are no boxes.</summary>
    [Authored] SceneObject _emptyText;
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
        UpdateEmptyText();
        foreach (var key in ItemDisplays.ItemKeyMainDictionary.Keys) _inventory.RegisterItemChange(key, OnItemCountChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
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
        UpdateEmptyText();
    }

    void UpdateEmptyText() => _emptyText.SetActive(ItemDisplays.ItemKeyMainDictionary.Count == 0);
}
