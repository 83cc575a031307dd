namespace Blastrix;

/// <summary>Lays out the bombs that the unit can switch between: its default bomb, then all others that it carries.</summary>
public class State_InitializeSelectedBombs : MonoStateComponent
{
    [Authored] DSGetter<DS_Blastrix> _playerBombDataset = new();
    [Authored] DSGetter<IInventory> _inventory = new();
    /// <summary>In the order in which the player is shown them.</summary>
    [Authored] ItemRepresentationList _bombsRepresentationList = null!;

    public ItemKeyProvider? DefaultBomb => _playerBombDataset.Data!.DefaultBomb;
    public SignalingList<ItemKeyProvider, ItemKeyProvider> SelectedBombs => _playerBombDataset.Data!.SelectedBombKeys;

    protected override void OnGetData()
    {
        base.OnGetData();
        _playerBombDataset.GetDataSet(Actor);
        _inventory.GetDataSet(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        SelectedBombs.Clear();
        _bombsRepresentationList.InitializeDictionaries();
        SelectedBombs.Add(DefaultBomb!);
        foreach (var bomb in _bombsRepresentationList.KeyDictionary.Values)
            if (_inventory.Data!.GetItemCount(bomb) >= 1) SelectedBombs.Add(bomb);
        FinishIfNot();
    }
}
