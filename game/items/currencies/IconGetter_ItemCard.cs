namespace Blastrix;

/// <summary>Gives an upgrade card the icon of its item.</summary>
public class IconGetter_ItemCard : IconGetterBase, IIconRequester
{
    DS_ItemIconGetter? _iconGetter;
    Sprite? _loadedSprite;
    Action? _onLoaded;

    public int RequestedItemCount => 1;
    public string RequestID => "ItemCard";

    public override void LoadItemIcon(Action? onLoaded)
    {
        // Not in Initialize: the card may be initialized before its item.
        _iconGetter ??= _context!.GetDataSet<RefVar<ItemKeyProvider>>().Value.GetDataSet<DS_ItemIconGetter>();
        _onLoaded = onLoaded;
        _iconGetter.RequestItemIcon(this);
    }

    public override void ReleaseItemIcon()
    {
        _iconGetter?.ReleaseItemIcon(this);
        (_loadedSprite, _onLoaded) = (null, null);
    }

    public override void HandleIconRequester(IIconRequester requester) => requester.OnIconReceived(_loadedSprite);

    public void OnIconReceived(Sprite? icon)
    {
        _loadedSprite = icon;
        _onLoaded?.Invoke();
    }
}
