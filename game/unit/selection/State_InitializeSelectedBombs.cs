namespace Blastrix;

/// <summary>Lays out the bombs that the unit can switch between: its default bomb, then all others that it carries.</summary>
public class State_InitializeSelectedBombs : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Blastrix> _playerBombDataset = new();
    [Authored, Resolved] DSGetter<IInventory> _inventory = new();
    /// <summary>In the order in which the player is shown them.</summary>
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
