namespace Blastrix;

/// <summary>The icon of the item "default bomb", which is that of the current default bomb.</summary>
public class IconGetter_DefaultBomb : IconGetterBase, IIconRequester
{
    [Authored] Sprite? _defaultIcon;
    DS_ItemIconGetter? _registeredIconGetter;
    Action? _onIconLoaded;
    Sprite? _loadedSprite;
    DS_Blastrix? _blastrix;

    public int RequestedItemCount => _blastrix?.DefaultBomb is { } bomb ? DefaultPlayerInventory.GetItemCount(bomb) : 0;
    public string RequestID => "Default";

    public override void LoadItemIcon(Action? onLoaded)
    {
        _onIconLoaded = onLoaded;
        DataSetRegistry<DS_Blastrix>.RegisterDataChanged(OnUnitChanged);
        Watch(GlobalDataSets.TryGetDataSet<DS_Blastrix>(out var unit) ? unit : null);
        // Without a unit there would never be a callback, and the displays would stay empty.
        if (_blastrix?.DefaultBomb is { } bomb) RequestIconOf(bomb);
        else onLoaded?.Invoke();
    }

    public override void ReleaseItemIcon()
    {
        Watch(null);
        RequestIconOf(null);
        DataSetRegistry<DS_Blastrix>.UnRegisterDataChanged(OnUnitChanged);
    }

    public override void HandleIconRequester(IIconRequester requester) =>
        requester.OnIconReceived(requester.RequestID is "CollectedCard" or "ItemFlow" ? _defaultIcon : _loadedSprite ?? _defaultIcon);

    public void OnIconReceived(Sprite? icon)
    {
        _loadedSprite = icon;
        _onIconLoaded?.Invoke();
    }

    void OnUnitChanged(DataChangeArgs<DS_Blastrix> change) => Watch(change.NewData);

    void Watch(DS_Blastrix? unit)
    {
        _blastrix?.onDefaultBombProviderKeyChanged -= OnProviderChanged;
        _blastrix = unit;
        _blastrix?.onDefaultBombProviderKeyChanged += OnProviderChanged;
    }

    void OnProviderChanged(IDataSetContext? unit, ItemKeyProvider? old, ItemKeyProvider? provider) => RequestIconOf(_blastrix!.DefaultBomb);

    void RequestIconOf(ItemKeyProvider? bomb)
    {
        _registeredIconGetter?.ReleaseItemIcon(this);
        _registeredIconGetter = bomb?.GetDataSet<DS_ItemIconGetter>();
        _registeredIconGetter?.RequestItemIcon(this);
    }
}
