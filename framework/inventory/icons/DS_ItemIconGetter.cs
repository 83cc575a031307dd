namespace Norvane;

/// <summary>Knows how to get an item's picture, and which one suits whom.</summary>
public interface IIconGetter
{
    void Initialize(string itemKey, IDataSetContext? context);
    /// <summary>Makes the picture ready, at once or later.</summary>
    void LoadItemIcon(Action? onLoaded);
    void ReleaseItemIcon();
    void HandleIconRequester(IIconRequester requester);
}

/// <summary>Somebody who shows an item's picture.</summary>
public interface IIconRequester
{
    /// <summary>How many of the item are shown: some items look different in numbers.</summary>
    int RequestedItemCount { get; }
    /// <summary>The variant that is wanted, "Default" being the usual one.</summary>
    string RequestID { get; }
    void OnIconReceived(Sprite? icon);
}

/// <summary>An item's picture. It is loaded for the first who wants it, shared by all, and let go with the last.</summary>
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

    // A load that ends after its picture was released brings nothing that could be shown.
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
