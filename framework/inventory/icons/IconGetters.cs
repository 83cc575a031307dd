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

/// <summary>Pictures that are there as long as the game is.</summary>
public abstract class ReadyIconGetter : IconGetterBase
{
    public override void LoadItemIcon(Action? onLoaded) => onLoaded?.Invoke();
    public override void ReleaseItemIcon() { }
    public override void HandleIconRequester(IIconRequester requester) => requester.OnIconReceived(SpriteFor(requester));
    protected abstract Sprite? SpriteFor(IIconRequester requester);
}

/// <summary>One picture for all.</summary>
public class IconGetter_DirectSprite : ReadyIconGetter
{
    [Authored] Sprite? _sprite;

    public Sprite? Sprite { get => _sprite; set => _sprite = value; }
    protected override Sprite? SpriteFor(IIconRequester requester) => _sprite;
}

public struct CountSpritePack
{
    /// <summary>The lowest and the highest count.</summary>
    public Vector2Int ItemCountWindow;
    public Sprite Sprite;
}

/// <summary>A coin, a pile, a chest of coins: the picture follows the count. Outside all windows the first one stands.</summary>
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

/// <summary>Any picture of a list, drawn anew for each.</summary>
public class IconGetter_RandomFromSpriteList : ReadyIconGetter
{
    [Authored] List<Sprite> _sprites = [];

    protected override Sprite? SpriteFor(IIconRequester requester) => _sprites.Count == 0 ? null : _sprites[Chance.Range(0, _sprites.Count)];
}

public struct RequestSpritePack
{
    public string Request;
    public Sprite Sprite;
}

/// <summary>A picture for each variant that can be asked for; for any other the first one.</summary>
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
