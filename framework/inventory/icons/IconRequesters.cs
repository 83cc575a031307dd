/*
 * Connects one item's shared icon to whatever shows it: UI images, world sprites or a callback.
 * Request registers the requester with a DS_ItemIconGetter, which loads the icon if needed and
 * answers through OnIconReceived, either during the call or later. That stores the sprite and
 * passes it to the subclass's Show. The icon getter counts a requester as one user, however many
 * images it fills, so each Request needs a Release in the end for the icon to be unloaded.
 */
namespace Norvane;

/// <summary>Base class for showing one item's icon at a time. The requested count is fixed, or that of an item in an inventory.</summary>
public abstract class IconRequesterBase : IIconRequester
{
    readonly int? _displayedItemCount;

    protected IconRequesterBase(string requestID, int? displayedItemCount) =>
        (RequestID, _displayedItemCount) = (requestID, displayedItemCount);

    protected IconRequesterBase(string requestID, ItemKeyProvider countCheckedItemKey, IInventory? customInventory) =>
        (RequestID, CountCheckedItemKey, CustomInventory) = (requestID, countCheckedItemKey, customInventory);

    public string RequestID { get; set; }
    public ItemKeyProvider? CountCheckedItemKey { get; }
    /// <summary>The inventory with that item's count; null for the player's inventory.</summary>
    public IInventory? CustomInventory { get; }
    /// <summary>
    /// Null before the icon arrives, after Release, and also when the answer itself was null, so
    /// null does not prove that a load is still running.
    /// </summary>
    public Sprite? LoadedSprite { get; private set; }
    public DS_ItemIconGetter? IconGetter { get; private set; }

    /// <summary>
    /// Worked out anew on each read. A fixed count wins, even 0, since only null falls through to
    /// the inventory; with neither a fixed count nor a counted item, the result is 0.
    /// </summary>
    public int RequestedItemCount => _displayedItemCount
        ?? (CountCheckedItemKey is null ? 0 : (CustomInventory ?? DefaultPlayerInventory.Data).GetItemCount(CountCheckedItemKey.Key));

    public void Request(DS_ItemIconGetter iconGetter)
    {
        // The same icon getter is not asked twice. To have the icon chosen again after the count
        // or RequestID has changed, call Release first.
        if (ReferenceEquals(iconGetter, IconGetter)) return;
        // Leaving the old icon getter first keeps a load that is still running there from
        // delivering its icon over the new one.
        Release();
        // Set before the request, because the answer may come during it, and a listener that then
        // calls Release must find the icon getter to leave.
        IconGetter = iconGetter;
        iconGetter.RequestItemIcon(this);
    }

    /// <summary>Does nothing for an item without an icon.</summary>
    public void Request(ItemKeyProvider itemKeyProvider)
    {
        if (itemKeyProvider.TryGetDataSet<DS_ItemIconGetter>(out var iconGetter)) Request(iconGetter);
    }

    public void Release()
    {
        // The icon getter unloads the icon when its last requester leaves. Show is not called, so
        // the targets keep their sprite until another icon arrives. A second Release does nothing.
        IconGetter?.ReleaseItemIcon(this);
        IconGetter = null;
        LoadedSprite = null;
    }

    public void OnIconReceived(Sprite? icon)
    {
        LoadedSprite = icon;
        Show(icon);
    }

    protected abstract void Show(Sprite? icon);
}

/// <summary>Shows the icon on UI images.</summary>
public class IconRequester_Images : IconRequesterBase
{
    /// <summary>
    /// Without a count, RequestedItemCount is 0, so an icon that depends on the count is chosen as
    /// for an amount of 0.
    /// </summary>
    public IconRequester_Images(IEnumerable<Image> images, int? displayedItemCount = null) : this("Default", displayedItemCount, images) { }
    public IconRequester_Images(Image image, int? displayedItemCount = null) : this("Default", displayedItemCount, image) { }
    public IconRequester_Images(string requestID, int? displayedItemCount, Image image) : this(requestID, displayedItemCount, [image]) { }
    public IconRequester_Images(string requestID, int? displayedItemCount, IEnumerable<Image> images)
        : base(requestID, displayedItemCount) => Images = images;
    public IconRequester_Images(string requestID, ItemKeyProvider countCheckedItemKey, Image image,
        IInventory? customInventory) : this(requestID, countCheckedItemKey, [image], customInventory) { }
    public IconRequester_Images(string requestID, ItemKeyProvider countCheckedItemKey, IEnumerable<Image> images,
        IInventory? customInventory) : base(requestID, countCheckedItemKey, customInventory) => Images = images;

    /// <summary>
    /// Kept as given and enumerated for each icon, so later changes to a passed list take effect
    /// with the next one.
    /// </summary>
    public IEnumerable<Image> Images { get; }

    protected override void Show(Sprite? icon)
    {
        // The icon may arrive long after the request, so images that are gone by then are skipped
        // and the others still get it.
        foreach (var image in Images)
            if (image.IsAlive()) image.Sprite = icon;
    }
}

/// <summary>Shows the icon on sprites in the world, optionally at a fixed width.</summary>
public class IconRequester_SpriteRenderers : IconRequesterBase
{
    public IconRequester_SpriteRenderers(IEnumerable<SpriteRenderer> renderers, int? displayedItemCount = null)
        : this("Default", displayedItemCount, renderers) { }
    public IconRequester_SpriteRenderers(SpriteRenderer renderer, int? displayedItemCount = null)
        : this("Default", displayedItemCount, renderer) { }
    public IconRequester_SpriteRenderers(string requestID, int? displayedItemCount, SpriteRenderer renderer)
        : this(requestID, displayedItemCount, [renderer]) { }
    public IconRequester_SpriteRenderers(string requestID, int? displayedItemCount, IEnumerable<SpriteRenderer> renderers)
        : base(requestID, displayedItemCount) => SpriteRenderers = renderers;
    public IconRequester_SpriteRenderers(string requestID, ItemKeyProvider countCheckedItemKey, SpriteRenderer renderer,
        IInventory? customInventory) : this(requestID, countCheckedItemKey, [renderer], customInventory) { }
    public IconRequester_SpriteRenderers(string requestID, ItemKeyProvider countCheckedItemKey, IEnumerable<SpriteRenderer> renderers,
        IInventory? customInventory) : base(requestID, countCheckedItemKey, customInventory) => SpriteRenderers = renderers;

    public IEnumerable<SpriteRenderer> SpriteRenderers { get; }
    /// <summary>
    /// Set this before Request, since it is applied only when an icon arrives. Null leaves the
    /// renderer's size alone.
    /// </summary>
    public float? Size { get; set; }

    protected override void Show(Sprite? icon)
    {
        foreach (var renderer in SpriteRenderers)
        {
            if (!renderer.IsAlive()) continue;
            renderer.Sprite = icon;
            // Comes after the sprite is assigned, so that the size is worked out for the new
            // sprite and not the previous one.
            if (Size is { } size) renderer.SetSizeConsideringSprite(size, isWorldSize: false);
        }
    }
}

/// <summary>Passes the icon to listeners.</summary>
public class IconRequester_Sprite : IconRequesterBase
{
    /// <summary>
    /// Raised once for each icon received, with null if there is none. A listener added later is
    /// not told of an earlier icon, but can read LoadedSprite.
    /// </summary>
    public event Action<Sprite?>? OnSpriteReceived;

    public IconRequester_Sprite(string requestID, int? displayedItemCount, Action<Sprite?> onSpriteReceived)
        : base(requestID, displayedItemCount) => OnSpriteReceived = onSpriteReceived;
    public IconRequester_Sprite(string requestID, ItemKeyProvider countCheckedItemKey, Action<Sprite?> onSpriteReceived,
        IInventory? customInventory) : base(requestID, countCheckedItemKey, customInventory) => OnSpriteReceived = onSpriteReceived;

    protected override void Show(Sprite? icon) => OnSpriteReceived?.Invoke(icon);
}
