namespace Blastrix;

/// <summary>
/// Updates the unit's selectable bombs when the player's inventory changes: a new kind is added after the default bomb, and a used-up one
/// is removed when another one is selected.
/// </summary>
public class State_SyncContainedBombsToSelected : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Blastrix> _blastrix = new();
    [Authored, Resolved] DSGetter<IInventory> _inventory = new();
    [Authored] ItemRepresentationList _bombsRepresentationList;
    DS_BlastrixCurrencyProvider _currencyProvider = null!;

    public SignalingList<ItemKeyProvider, ItemKeyProvider> SelectedBombs => _blastrix.Required.SelectedBombKeys;
    public ItemKeyProvider DefaultBombCurrency => _currencyProvider.DefaultBomb;

    IInventory Inventory => _inventory.Required;

    protected override void OnGetData()
    {
        base.OnGetData();
        _currencyProvider = DS_BlastrixCurrencyProvider.GlobalSingle;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        SelectedBombs.IsUnique = true;
        foreach (var pair in _bombsRepresentationList.Pairs)
        {
            var bomb = pair.KeyProvider!;
            if (Inventory.GetItemCount(bomb) >= 1) SelectedBombs.Add(bomb);
            else if (IsConsumed(bomb)) SelectedBombs.Remove(bomb);
            Inventory.RegisterItemChange(bomb.Key, OnBombCountChanged);
        }
        if (Inventory.GetItemCount(DefaultBombCurrency) > 0) SelectedBombs.Add(_blastrix.Required.DefaultBomb!);
        Inventory.RegisterItemChange(DefaultBombCurrency.Key, OnCurrencyChanged);
        UntilExit(() => Inventory.UnregisterItemChange(DefaultBombCurrency.Key, OnCurrencyChanged));
        _blastrix.Required.onSelectedBombKeyChanged += OnSelectedBombChanged;
        UntilExit(() => _blastrix.Required.onSelectedBombKeyChanged -= OnSelectedBombChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var pair in _bombsRepresentationList.Pairs) Inventory.UnregisterItemChange(pair.KeyProvider!.Key, OnBombCountChanged);
    }

    void OnBombCountChanged(string itemKey, int oldCount, int newCount)
    {
        if (newCount >= 1) SelectedBombs.Insert(Math.Min(SelectedBombs.Count, 1), _bombsRepresentationList.KeyDictionary[itemKey]);
    }

    void OnCurrencyChanged(string itemKey, int oldCount, int newCount)
    {
        if (oldCount <= 0 && newCount > 0) SelectedBombs.Add(_blastrix.Required.DefaultBomb!);
    }

    void OnSelectedBombChanged(IDataSetContext? unit, ItemKeyProvider? old, ItemKeyProvider? selected)
    {
        if (old is not null && old != _blastrix.Required.DefaultBomb && Inventory.GetItemCount(old) == 0 && IsConsumed(old))
            SelectedBombs.Remove(old);
    }

    static bool IsConsumed(ItemKeyProvider bomb) => bomb.GetDataSet<DS_BlastrixUsableItem>().ConsumeOnUse;
}
