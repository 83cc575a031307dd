namespace Blastrix;

/// <summary>Sets the unit's selectable bombs: its default bomb, then all others that it carries.</summary>
public class State_InitializeSelectedBombs : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Blastrix> _playerBombDataset = new();
    [Authored, Resolved] DSGetter<IInventory> _inventory = new();
    /// <summary>In display order.</summary>
    [Authored] ItemRepresentationList _bombsRepresentationList;

    public ItemKeyProvider? DefaultBomb => _playerBombDataset.Required.DefaultBomb;
    public SignalingList<ItemKeyProvider, ItemKeyProvider> SelectedBombs => _playerBombDataset.Required.SelectedBombKeys;

    protected override void OnEnter()
    {
        base.OnEnter();
        SelectedBombs.Clear();
        _bombsRepresentationList.InitializeDictionaries();
        SelectedBombs.Add(DefaultBomb!);
        foreach (var bomb in _bombsRepresentationList.KeyDictionary.Values)
            if (_inventory.Required.GetItemCount(bomb) >= 1) SelectedBombs.Add(bomb);
        FinishIfNot();
    }
}
