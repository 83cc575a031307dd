namespace Blastrix;

/// <summary>Shows the selected default bomb, and how many of it the next run begins with.</summary>
public class DefaultBombPlate : Component
{
    [Authored] Mono_ItemIcon _icon = null!;
    [Authored] Label _count = null!;
    IPlayerDefaultBombService? _service;

    ItemKeyProvider Provider => _service!.SelectedDefaultBombProvider!;
    ItemKeyProvider Bomb => Provider.GetDataSet<DS_DefaultBombProvider>().UsedBombKey;

    protected override void WhenEnabled()
    {
        if (!GlobalServices.TryGetService(out _service)) return;
        _service.OnSelectedDefaultBombProviderChanged += OnSelectionChanged;
        DefaultPlayerInventory.onItemChanged += OnItemChanged;
        OnSelectionChanged(null, Provider);
    }

    protected override void WhenDisabled()
    {
        if (_service is null) return;
        _service.OnSelectedDefaultBombProviderChanged -= OnSelectionChanged;
        DefaultPlayerInventory.onItemChanged -= OnItemChanged;
    }

    void OnSelectionChanged(ItemKeyProvider? old, ItemKeyProvider provider)
    {
        _icon.Configure(provider, "Default");
        OnItemChanged(Bomb.Key, DefaultPlayerInventory.GetItemCount(Bomb));
    }

    void OnItemChanged(string itemKey, int count)
    {
        if (itemKey == Bomb.Key) _count.Text = count.ToString();
    }
}
