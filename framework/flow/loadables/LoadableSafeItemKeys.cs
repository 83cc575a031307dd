namespace Norvane;

/// <summary>Marks classes that refer to items by their minimized keys, which can be resolved when the items are registered.</summary>
public interface ILoadableSafeItemKeyOwner;

/// <summary>A field that refers to an item, by asset or by minimized key. The key is resolved on first use.</summary>
public class LoadableSafeItemKeyPicker : ILoadableSafeItemKeyOwner
{
    [Authored, Brief] ItemKeyProvider? _itemKeyProviderBuildOnly;
    [Authored] string _itemKeyMinimizedName = "";
    bool _isInitialized;

    public ItemKeyProvider? ItemKeyProvider
    {
        get
        {
            if (_isInitialized) return _itemKeyProviderBuildOnly;
            if (!string.IsNullOrEmpty(_itemKeyMinimizedName))
                _itemKeyProviderBuildOnly = InventoryRepresentationKeeper.GlobalSingle.KnownItemMinimizedKeys[_itemKeyMinimizedName];
            _isInitialized = true;
            return _itemKeyProviderBuildOnly;
        }
        set
        {
            _itemKeyProviderBuildOnly = value;
            _itemKeyMinimizedName = value?.MinimizedKey ?? "";
        }
    }

    public string? Key => ItemKeyProvider?.Key;

    public static implicit operator ItemKeyProvider?(LoadableSafeItemKeyPicker picker) => picker.ItemKeyProvider;
}

/// <summary>A list of items by minimized key. It is resolved on first use and then cached.</summary>
public class ItemRepresentationListForLoadableReference : DataAsset
{
    public List<string> AllItemMinimizedKeys = [];
    /// <summary>The items of these lists are added after the others.</summary>
    [Authored] List<ItemRepresentationList> _subLists = [];
    readonly Dictionary<string, ItemKeyProvider> _keyDictionary = [];
    readonly Dictionary<string, IDataSetContext> _dsContextDictionary = [];
    readonly List<ItemKPToDSContextPair> _pairs = [];
    bool _isInitialized;

    public Dictionary<string, ItemKeyProvider> KeyDictionary { get { InitializeIfNot(); return _keyDictionary; } }
    public Dictionary<string, IDataSetContext> DSContextDictionary { get { InitializeIfNot(); return _dsContextDictionary; } }
    public List<ItemKPToDSContextPair> Pairs { get { InitializeIfNot(); return _pairs; } }

    public void InitializeIfNot()
    {
        if (_isInitialized) return;
        var keeper = InventoryRepresentationKeeper.GlobalSingle;
        var listed = _subLists.SelectMany(list => list.GetRepresentationsWithSubLists()).Select(pair => pair.KeyProvider!.MinimizedKey);
        foreach (var name in AllItemMinimizedKeys.Union(listed))
        {
            if (!keeper.KnownItemMinimizedKeys.TryGetValue(name, out var item))
            {
                Log.Exception(new KeyNotFoundException("ItemKeyProvider not found for key: " + name), this);
                continue;
            }
            var context = keeper[item.Key];
            _keyDictionary.Add(item.Key, item);
            _dsContextDictionary.Add(item.Key, context);
            _pairs.Add(new() { KeyProvider = item, DataContext = context });
        }
        _isInitialized = true;
    }
}

/// <summary>Gives an actor a variable with the item that has this minimized key.</summary>
[Toolkit]
public class MNF_ItemKeyProviderVarLoadableSafe : MBDataSetManifest, ILoadableSafeItemKeyOwner
{
    [Authored] DSInstaller<RefVar<ItemKeyProvider>> _runtimeItemKeyDataset = new();
    public string ReferencedItemKeyProviderMinimizedKey = "";

    public override void OnInstallManifestData(IActor? actor)
    {
        if (!string.IsNullOrEmpty(ReferencedItemKeyProviderMinimizedKey))
            _runtimeItemKeyDataset.DataSet!.Value =
                InventoryRepresentationKeeper.GlobalSingle.KnownItemMinimizedKeys[ReferencedItemKeyProviderMinimizedKey];
        _runtimeItemKeyDataset.InstallField(actor);
    }
}
