namespace Norvane;

/// <summary>Loads an item's icon and selects the right one for each display.</summary>
public interface IIconGetter
{
    void Initialize(string itemKey, IDataSetContext? context);
    /// <summary>Loads the icon. Calls back when it is ready, which may be at once.</summary>
    void LoadItemIcon(Action? onLoaded);
    void ReleaseItemIcon();
    void HandleIconRequester(IIconRequester requester);
}

/// <summary>A display that shows an item's icon.</summary>
public interface IIconRequester
{
    /// <summary>The displayed amount. Some items have different icons for larger amounts.</summary>
    int RequestedItemCount { get; }
    /// <summary>The requested variant; usually "Default".</summary>
    string RequestID { get; }
    void OnIconReceived(Sprite? icon);
}

/// <summary>An item's icon. It is loaded on the first request, shared by all displays, and unloaded after the last one.</summary>
public class DS_ItemIconGetter : DataSet, IInitializedNorvaneObject<string>
{
    public IIconGetter? IconGetter;
    string _itemKey = "";
    int _load;

    public List<IIconRequester> Requests { get; } = [];
    public bool IsInitialized { get; set; }
    public bool IconPrepared { get; private set; }

    public void Initialize(string initializeParameter)
    {
        _itemKey = initializeParameter;
        IsInitialized = true;
        if (HasGetter()) IconGetter.Initialize(_itemKey, Context);
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        if (HasGetter()) IconGetter.ReleaseItemIcon();
        Requests.Clear();
        Forget();
    }

    public void RequestItemIcon(IIconRequester iconRequester)
    {
        if (IconGetter is null)
        {
            Log.Info("IconGetter is null, cannot request icon for " + iconRequester.RequestID);
            iconRequester.OnIconReceived(null);
            return;
        }
        var isNew = !Requests.Contains(iconRequester);
        if (isNew) Requests.Add(iconRequester);
        if (IconPrepared) IconGetter.HandleIconRequester(iconRequester);
        else if (isNew && Requests.Count == 1)
        {
            var load = ++_load;
            IconGetter.LoadItemIcon(() => OnLoaded(load));
        }
    }

    public void ReleaseItemIcon(IIconRequester iconRequester)
    {
        if (IconGetter is null || !Requests.Remove(iconRequester) || Requests.Count > 0) return;
        IconGetter.ReleaseItemIcon();
        Forget();
    }

    // Ignore a load that ends after the icon was released.
    void OnLoaded(int load)
    {
        if (load != _load) return;
        IconPrepared = true;
        foreach (var requester in Requests.ToArray()) IconGetter!.HandleIconRequester(requester);
    }

    void Forget()
    {
        IconPrepared = false;
        _load++;
    }

    [MemberNotNullWhen(true, nameof(IconGetter))]
    bool HasGetter()
    {
        if (IconGetter is null) Log.Warning("IconGetter is not set for ItemKey: " + _itemKey);
        return IconGetter is not null;
    }
}
