/*
 * Asks an item's DS_ItemIconGetter for an icon and puts the sprite that arrives on a list of
 * targets. Actor_ItemIcon is itself the requester: it settles its item by the time it begins,
 * sends the request, and releases it when it stops. ItemIcon works without an actor and hands the
 * request to a separate requester object, which its subclasses build for UI images or sprite
 * renderers. It holds one requester at a time, so each new Configure call replaces the previous
 * request, and disabling the component ends it.
 */
namespace Norvane;

public enum RequestIDFetchType { Direct = 0, VariableGetter = 1 }
public enum ItemKeyProviderFetchType { SelfItemKeyVariable = 0, VariableGetter = 1 }
public enum ItemCountFetchType { DirectCount = 0, InventoryGetter = 1, VariableGetter = 2 }

/// <summary>
/// An actor that shows an item's icon while it runs. The item, the variant and the count are set in content or come from variables.
/// </summary>
[Toolkit]
public class Actor_ItemIcon : Actor, IIconRequester
{
    [Authored] RequestIDFetchType _requestIDFetchType;
    [Authored] string _requestID = "Default";
    [Authored] DSVarGetter<string> _requestIDGetter = new();
    [Authored] ItemKeyProviderFetchType _itemKeyFetchType;
    [Authored] RefVar<ItemKeyProvider> _loadedItemKey = new();
    [Authored] DSVarGetter<ItemKeyProvider> _itemKeyGetter = new();
    [Authored] ItemCountFetchType _itemCountFetch;
    [Authored] int _directItemCount;
    [Authored] DSGetter<IInventory> _inventoryGetter = DSGetter<IInventory>.SingleGlobal();
    [Authored] DSVarGetter<int> _itemCountGetter = new();
    [Authored] List<Image> _images = [];
    /// <summary>
    /// The variable that holds the shown item. It is set in OnInitialize for the actor's own
    /// variable and in OnBegin for a getter, so it is null before that and the inventory count
    /// can't be read yet.
    /// </summary>
    IVar<ItemKeyProvider>? _itemKey;
    DS_ItemIconGetter? _itemIconGetter;

    /// <summary>
    /// With VariableGetter, setting the ID writes into the shared variable, so its other readers
    /// see the new value too. With an undefined fetch type, reading gives "Default" and setting
    /// does nothing.
    /// </summary>
    public string RequestID
    {
        get => _requestIDFetchType switch
        {
            RequestIDFetchType.Direct => _requestID,
            RequestIDFetchType.VariableGetter => _requestIDGetter.Get(this)!.Value,
            _ => "Default",
        };
        set
        {
            if (_requestIDFetchType == RequestIDFetchType.Direct) _requestID = value;
            else if (_requestIDFetchType == RequestIDFetchType.VariableGetter) _requestIDGetter.Get(this)!.Value = value;
        }
    }

    /// <summary>
    /// Calculated on each read, so an inventory count follows the current stock. The
    /// InventoryGetter case needs both the item and the inventory that OnBegin resolves.
    /// </summary>
    public int RequestedItemCount => _itemCountFetch switch
    {
        ItemCountFetchType.DirectCount => _directItemCount,
        ItemCountFetchType.InventoryGetter => _inventoryGetter.Required.GetItemCount(_itemKey!.Value.Key),
        ItemCountFetchType.VariableGetter => _itemCountGetter.Get(this)!.Value,
        _ => 1,
    };

    protected override void OnInitialize()
    {
        base.OnInitialize();
        // An item from a getter is looked up later, in OnBegin; only the actor's own variable is
        // ready to be registered here.
        if (_itemKeyFetchType != ItemKeyProviderFetchType.SelfItemKeyVariable) return;
        _itemKey = _loadedItemKey;
        SetDataSet(_loadedItemKey);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        // The result is not used here. The call resolves the inventory for RequestedItemCount, so
        // it must come before the request, which passes this actor to the icon getter.
        _inventoryGetter.GetDataSet(this);
        if (_itemKeyFetchType == ItemKeyProviderFetchType.VariableGetter) _itemKey = _itemKeyGetter.Get(this);
        // Kept in a field so that OnStop releases the request at the same getter that received it,
        // even if the item variable has changed in between.
        _itemIconGetter = _itemKey!.Value.GetDataSet<DS_ItemIconGetter>();
        _itemIconGetter.RequestItemIcon(this);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _itemIconGetter?.ReleaseItemIcon(this);
    }

    /// <summary>
    /// A null icon is passed on as well, which clears the images.
    /// </summary>
    public void OnIconReceived(Sprite? icon)
    {
        foreach (var image in _images) image.Sprite = icon;
    }
}

/// <summary>Base class for showing an item's icon without an actor. The item is set in content or by code.</summary>
public abstract class ItemIcon<TTarget, TRequester> : Component where TTarget : Component where TRequester : IconRequesterBase
{
    [Authored] protected List<TTarget> _images = [];
    [Authored] bool _autoConfigure;
    [Authored] string _requestID = "Default";
    [Authored] ItemKeyProvider? _itemKey;
    [Authored] int _requestedItemCount = 1;
    /// <summary>
    /// The active request, or null if there is none.
    /// </summary>
    TRequester? _iconRequester;

    public List<TTarget> Images => _images;

    protected override void WhenEnabled()
    {
        // Auto-configuration needs an item key set in content. Without it, an icon configured by
        // code does not come back after the component is disabled and enabled again; the caller
        // must call Configure again.
        if (_autoConfigure) Configure(_requestID, _itemKey!.GetDataSet<DS_ItemIconGetter>(), _requestedItemCount);
    }

    protected override void WhenDisabled() => Release();

    /// <summary>
    /// Uses a fixed count. The overload with an item key gives the requester the item and an
    /// inventory instead of a number.
    /// </summary>
    public void Configure(string requestID, DS_ItemIconGetter iconGetter, int requestedItemCount) =>
        Show(iconGetter, MakeRequester(requestID, requestedItemCount));

    public void Configure(string requestID, DS_ItemIconGetter iconGetter, ItemKeyProvider itemKey, IInventory? customInventory) =>
        Show(iconGetter, MakeRequester(requestID, itemKey, customInventory));

    public void Configure(ItemKeyProvider itemKey, string requestID) =>
        Configure(requestID, itemKey.GetDataSet<DS_ItemIconGetter>(), itemKey, null);

    /// <summary>
    /// Can be called repeatedly: the field is cleared, so a second call does nothing.
    /// </summary>
    public void Release()
    {
        _iconRequester?.Release();
        _iconRequester = null;
    }

    protected abstract TRequester MakeRequester(string requestID, int count);
    protected abstract TRequester MakeRequester(string requestID, ItemKeyProvider itemKey, IInventory? customInventory);

    /// <summary>
    /// Ends the old request before the new one starts, so that two requesters do not compete for
    /// the same targets.
    /// </summary>
    void Show(DS_ItemIconGetter iconGetter, TRequester requester)
    {
        Release();
        // Stored before the request is sent, so that a Release call during Request already reaches
        // this requester.
        _iconRequester = requester;
        requester.Request(iconGetter);
    }
}

/// <summary>Shows the icon on UI images.</summary>
public class Mono_ItemIcon : ItemIcon<Image, IconRequester_Images>
{
    protected override IconRequester_Images MakeRequester(string requestID, int count) => new(requestID, count, _images);
    protected override IconRequester_Images MakeRequester(string requestID, ItemKeyProvider itemKey, IInventory? customInventory) =>
        new(requestID, itemKey, _images, customInventory);

    public void OnIconReceived(Sprite? icon)
    {
        foreach (var image in _images) image.Sprite = icon;
    }
}

/// <summary>Shows the icon in the world, at the sprite's own size or at a fixed width.</summary>
public class Mono_SpriteItemIcon : ItemIcon<SpriteRenderer, IconRequester_SpriteRenderers>
{
    [Authored] bool _isFixedSize;
    [Authored] float _fixedSize;

    /// <summary>
    /// Null selects the sprite's own size. The value is read when a requester is made, so a later
    /// change only takes effect with the next Configure.
    /// </summary>
    float? Size => _isFixedSize ? _fixedSize : null;

    /// <summary>
    /// The initializer sets Size before Show calls Request, so the size is known when the icon
    /// arrives.
    /// </summary>
    protected override IconRequester_SpriteRenderers MakeRequester(string requestID, int count) =>
        new(requestID, count, _images) { Size = Size };
    protected override IconRequester_SpriteRenderers MakeRequester(string requestID, ItemKeyProvider itemKey,
        IInventory? customInventory) => new(requestID, itemKey, _images, customInventory) { Size = Size };
}
