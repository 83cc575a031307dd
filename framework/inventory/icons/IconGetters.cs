namespace Norvane;

public abstract class IconGetterBase : IIconGetter
{
    protected string _itemKey = "";
    protected IDataSetContext? _context;

    public virtual void Initialize(string itemKey, IDataSetContext? context) => (_itemKey, _context) = (itemKey, context);
    public abstract void LoadItemIcon(Action? onLoaded);
    public abstract void ReleaseItemIcon();
    public abstract void HandleIconRequester(IIconRequester requester);
}

/// <summary>Base class for icons that are always loaded.</summary>
public abstract class ReadyIconGetter : IconGetterBase
{
    public override void LoadItemIcon(Action? onLoaded) => onLoaded?.Invoke();
    public override void ReleaseItemIcon() { }
    public override void HandleIconRequester(IIconRequester requester) => requester.OnIconReceived(SpriteFor(requester));
    protected abstract Sprite? SpriteFor(IIconRequester requester);
}

/// <summary>One icon for all requests.</summary>
public class IconGetter_DirectSprite : ReadyIconGetter
{
    [Authored] Sprite? _sprite;

    public Sprite? Sprite { get => _sprite; set => _sprite = value; }
    protected override Sprite? SpriteFor(IIconRequester requester) => _sprite;
}

public struct CountSpritePack
{
    /// <summary>The minimum and maximum count.</summary>
    public Vector2Int ItemCountWindow;
    public Sprite Sprite;
}

/// <summary>
/// An icon that depends on the count, such as a coin, a pile, or a chest of coins. If no range matches, the first icon is used.
/// </summary>
public class IconGetter_ItemCountSprite : ReadyIconGetter
{
    [Authored] CountSpritePack[] _countSpritePacks = [];

    protected override Sprite? SpriteFor(IIconRequester requester)
    {
        var count = requester.RequestedItemCount;
        foreach (var pack in _countSpritePacks)
            if (pack.ItemCountWindow.X <= count && count <= pack.ItemCountWindow.Y) return pack.Sprite;
        return _countSpritePacks.FirstOrDefault().Sprite;
    }
}

/// <summary>A random icon of a list for each request.</summary>
[Toolkit]
public class IconGetter_RandomFromSpriteList : ReadyIconGetter
{
    [Authored] List<Sprite> _sprites = [];

    protected override Sprite? SpriteFor(IIconRequester requester) =>
        _sprites.Count == 0 ? null : _sprites[Chance.Range(0, _sprites.Count)];
}

public struct RequestSpritePack
{
    public string Request;
    public Sprite Sprite;
}

/// <summary>One icon for each variant. For an unknown variant, the first icon is used.</summary>
public class IconGetter_RequestMapSprite : ReadyIconGetter
{
    [Authored] RequestSpritePack[] _requestSpritePacks = [];

    public RequestSpritePack[] RequestSpritePacks => _requestSpritePacks;

    protected override Sprite? SpriteFor(IIconRequester requester)
    {
        var id = requester.RequestID;
        if (!string.IsNullOrEmpty(id))
            foreach (var pack in _requestSpritePacks)
                if (pack.Request == id) return pack.Sprite;
        return _requestSpritePacks.FirstOrDefault().Sprite;
    }
}
