namespace Blastrix;

/// <summary>
/// Keeps the bombs that the unit can switch between in step with what the player owns: a new kind comes right after the
/// default bomb, a used-up one goes once another is selected.
/// </summary>
public class State_SyncContainedBombsToSelected : MonoStateComponent
{
    [Authored] DSGetter<DS_Blastrix> _blastrix = new();
    [Authored] DSGetter<IInventory> _inventory = new();
    [Authored] ItemRepresentationList _bombsRepresentationList = null!;
    DS_BlastrixCurrencyProvider _currencyProvider = null!;

    public SignalingList<ItemKeyProvider, ItemKeyProvider> SelectedBombs => _blastrix.Data!.SelectedBombKeys;
    public ItemKeyProvider DefaultBombCurrency => _currencyProvider.DefaultBomb;

    IInventory Inventory => _inventory.Data!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _blastrix.GetDataSet(Actor);
        _inventory.GetDataSet(Actor);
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
        if (Inventory.GetItemCount(DefaultBombCurrency) > 0) SelectedBombs.Add(_blastrix.Data!.DefaultBomb!);
        Inventory.RegisterItemChange(DefaultBombCurrency.Key, OnCurrencyChanged);
        _blastrix.Data!.onSelectedBombKeyChanged += OnSelectedBombChanged;
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var pair in _bombsRepresentationList.Pairs) Inventory.UnregisterItemChange(pair.KeyProvider!.Key, OnBombCountChanged);
        Inventory.UnregisterItemChange(DefaultBombCurrency.Key, OnCurrencyChanged);
        _blastrix.Data!.onSelectedBombKeyChanged -= OnSelectedBombChanged;
    }

    void OnBombCountChanged(string itemKey, int oldCount, int newCount)
    {
        if (newCount >= 1) SelectedBombs.Insert(Math.Min(SelectedBombs.Count, 1), _bombsRepresentationList.KeyDictionary[itemKey]);
    }

    void OnCurrencyChanged(string itemKey, int oldCount, int newCount)
    {
        if (oldCount <= 0 && newCount > 0) SelectedBombs.Add(_blastrix.Data!.DefaultBomb!);
    }

    void OnSelectedBombChanged(IDataSetContext? unit, ItemKeyProvider? old, ItemKeyProvider? selected)
    {
        if (old is not null && old != _blastrix.Data!.DefaultBomb && Inventory.GetItemCount(old) == 0 && IsConsumed(old)) SelectedBombs.Remove(old);
    }

    static bool IsConsumed(ItemKeyProvider bomb) => bomb.GetDataSet<DS_BlastrixUsableItem>().ConsumeOnUse;
}
