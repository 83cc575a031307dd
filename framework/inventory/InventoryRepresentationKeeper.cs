/*
 * Gathers items and their data contexts under text keys, so that other code can reach an item's
 * data from its key alone. On installation the registry empties its main dictionary, takes in the
 * pairs of its authored lists through AddItem, and then hands each context its key. Items and
 * lists that load on their own come in through ItemAnnouncement, which waits for the registry if
 * there is none yet. The extension methods and the context getter then read from the global
 * registry, so they need it to exist and to contain the item.
 */
namespace Norvane;

/// <summary>
/// The registry of all items. Finds an item's data by its key, and an item by its key as text. For duplicate keys, the first item is kept.
/// </summary>
public class InventoryRepresentationKeeper : DataSet<InventoryRepresentationKeeper>
{
    /// <summary>
    /// If false, items are stored and prepared, but get their keys only when InitializeContexts is
    /// called.
    /// </summary>
    [Authored] bool _autoInitialize = true;
    [Authored] List<ItemRepresentationList> _itemRepresentationLists = [];
    Dictionary<string, IDataSetContext> _dictionary = [];
    readonly Dictionary<string, ItemKeyProvider> _knownItemKeysDictionary = [];
    /// <summary>
    /// Different keys can shorten to the same text: "A=x" and "B=x" both become "x". The entry
    /// stays with whichever item came first.
    /// </summary>
    readonly Dictionary<string, ItemKeyProvider> _knownItemMinimizedKeysDictionary = [];
    readonly Dictionary<string, Dictionary<string, IDataSetContext>> _categoryDictionary = [];
    /// <summary>
    /// False while the lists are being collected, true once InitializeContexts has run. AddItem
    /// reads it to decide whether a new item is initialized on the spot.
    /// </summary>
    bool _initializeAllowed;

    public Dictionary<string, IDataSetContext> Dictionary => _dictionary;
    public Dictionary<string, ItemKeyProvider> KnownItemKeys => _knownItemKeysDictionary;
    public Dictionary<string, ItemKeyProvider> KnownItemMinimizedKeys => _knownItemMinimizedKeysDictionary;
    /// <summary>For each category, its items by key. A category is the value of a keyword.</summary>
    public Dictionary<string, Dictionary<string, IDataSetContext>> CategoryDictionary => _categoryDictionary;

    /// <summary>
    /// Reading an unknown key throws, so call Contains first if in doubt. Writing replaces only
    /// this entry: it neither prepares the context nor touches the categories and known keys.
    /// </summary>
    public IDataSetContext this[string key]
    {
        get => _dictionary[key];
        set => _dictionary[key] = value;
    }

    public bool Contains(string key) => _dictionary.ContainsKey(key);

    protected override void OnInitializeData(IDataSetContext? context)
    {
        // Must come before Initialize. If it were still true, AddItem would initialize each item
        // while collecting, and InitializeContexts would return without doing anything.
        _initializeAllowed = false;
        Initialize();
        if (_autoInitialize) InitializeContexts();
        base.OnInitializeData(context);
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        // Loops over a copy, because removal raises events whose handlers may add items. An item
        // that throws is logged, and the rest are still removed.
        foreach (var item in _dictionary.Values.ToArray())
            try
            {
                if (item is ItemKeyProviderDataSetContext own) own.RemoveData();
                else (item as SODataSetContext)?.RemoveData();
            }
            catch (Exception error) { Log.Exception(error); }
    }

    /// <summary>Resets it to its own lists.</summary>
    public void Initialize()
    {
        // A new dictionary instead of a cleared one, so a reference taken earlier from the
        // Dictionary property keeps showing the old content.
        _dictionary = [];
        foreach (var list in _itemRepresentationLists)
            foreach (var pair in list.GetRepresentationsWithSubLists())
                if (pair.IsComplete) AddItem(pair.KeyProvider!, pair.DataContext!, false);

        // A context that was already prepared returns early from PrepareDataIfNot and may still be
        // marked as initialized from before, so the marks are cleared here.
        foreach (var item in _dictionary.Values)
        {
            if (item is IInitializedNorvaneObject<string> byKey) byKey.IsInitialized = false;
            if (item is IInitializedNorvaneObject<ItemKeyProvider> byItem) byItem.IsInitialized = false;
        }
    }

    /// <summary>Initializes all items with their keys, once. Items that are added later are initialized at once.</summary>
    public void InitializeContexts()
    {
        if (_initializeAllowed) return;
        // A key that was only set through the indexer has no known item, so its context gets the
        // text key alone.
        foreach (var (key, context) in _dictionary.ToArray()) Initialize(context, key, _knownItemKeysDictionary.GetValueOrDefault(key));
        _initializeAllowed = true;
    }

    public void AddItem(ItemKeyProvider keyProvider, IDataSetContext dataContext, bool forceInitialize)
    {
        var key = keyProvider.Key;
        // Returns before anything is prepared, so a second item with the same key leaves the
        // registry and its own data untouched.
        if (_dictionary.ContainsKey(key))
        {
            Log.Info($"Key = {key} was re-added again, this should not be happening,if this was intentional disregard this but know that you should not do that!");
            return;
        }
        // Has to precede Initialize, which passes the key on to installed data sets. Before
        // preparation there are none to receive it.
        dataContext.PrepareDataIfNot();
        if (forceInitialize || _initializeAllowed) Initialize(dataContext, key, keyProvider);

        _dictionary.Add(key, dataContext);
        // An item with the key "ItemType=Bomb,ItemTypeCount=DynamiteLauncher" is filed under both
        // "Bomb" and "DynamiteLauncher".
        foreach (var category in keyProvider.GetCategories())
        {
            if (!_categoryDictionary.TryGetValue(category, out var members)) _categoryDictionary[category] = members = [];
            // Two keywords of one item can have the same value, which yields the category twice.
            // Add would throw the second time.
            members.TryAdd(key, dataContext);
        }
        _knownItemKeysDictionary[key] = keyProvider;
        // The short name may already be there from the same item, as Initialize does not empty
        // this dictionary. Comparing the full keys limits the warning to real clashes; the later
        // item can still be found by its full key.
        if (!_knownItemMinimizedKeysDictionary.TryAdd(keyProvider.MinimizedKey, keyProvider)
            && _knownItemMinimizedKeysDictionary[keyProvider.MinimizedKey].Key != key)
            Log.Warning($"{keyProvider.name} and {_knownItemMinimizedKeysDictionary[keyProvider.MinimizedKey].name} share the short name {keyProvider.MinimizedKey}, so documents only know the latter.");
    }

    /// <summary>
    /// A context may accept the text key, the item, both or neither, and is given only what it
    /// accepts.
    /// </summary>
    static void Initialize(IDataSetContext context, string key, ItemKeyProvider? item)
    {
        (context as IInitializedNorvaneObject<string>)?.Initialize(key);
        if (item is not null) (context as IInitializedNorvaneObject<ItemKeyProvider>)?.Initialize(item);
    }
}

/// <summary>Installs the registry of items.</summary>
[Toolkit]
public class InventoryRepresentationKeeperManifest : MBDataSetManifest
{
    [Authored] DSInstaller<InventoryRepresentationKeeper> _inventoryRepresentationKeeper = new();

    public override void OnInstallManifestData(IActor? actor) => _inventoryRepresentationKeeper.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_inventoryRepresentationKeeper];
}

/// <summary>A call to the global registry of items, made at once or as soon as the registry exists.</summary>
sealed class ItemAnnouncement(Action<InventoryRepresentationKeeper> announce)
{
    public void Make()
    {
        if (GlobalDataSets.TryGetDataSet<InventoryRepresentationKeeper>(out var registry)) announce(registry);
        else DataSetRegistry<InventoryRepresentationKeeper>.RegisterDataChanged(OnRegistryChanged);
    }

    /// <summary>
    /// Only stops the waiting. Items that were already announced stay in the registry.
    /// </summary>
    public void Withdraw() => DataSetRegistry<InventoryRepresentationKeeper>.UnRegisterDataChanged(OnRegistryChanged);

    void OnRegistryChanged(DataChangeArgs<InventoryRepresentationKeeper> change)
    {
        // A change without new data means there is still no registry, so the call keeps waiting.
        if (change.NewData is null) return;
        // Withdrawn before the call, so that a later change of the registry does not repeat it,
        // even if the call throws.
        Withdraw();
        announce(change.NewData);
    }
}

/// <summary>Lets a getter address the data of the item in a variable.</summary>
public struct CG_ItemKeyContext() : IContextGetter
{
    [Authored] bool _useItemKeyAsString;
    [Authored] DSVarGetter<ItemKeyProvider> _itemKey = new();
    [Authored] DSVarGetter<string> _itemKeyAsString = new();

    /// <summary>
    /// The flag selects which of the two variables is read; the other can stay empty. The selected
    /// one must yield a value, and its key must be registered.
    /// </summary>
    public readonly IDataSetContext GetAddressMain(IDataSetContext actor) => HInventoryExtensions.GetDefaultKeeperItemContext(
        _useItemKeyAsString ? _itemKeyAsString.Get(actor)!.Value : _itemKey.Get(actor)!.Value.Key);

    public readonly IEventContext? GetAddressEventContext(IEventContext actor) => null;
}

/// <summary>Shortcuts to an item's data through the registry. An unknown item is an error.</summary>
public static partial class HInventoryExtensions
{
    static InventoryRepresentationKeeper Keeper => InventoryRepresentationKeeper.GlobalSingle;

    public static bool IsDefaultKeeperContainsContext(this ItemKeyProvider key) => Keeper.Contains(key.Key);
    public static IDataSetContext GetDefaultKeeperItemContext(this ItemKeyProvider key) => Keeper[key.Key];
    public static IDataSetContext GetDefaultKeeperItemContext(string key) => Keeper[key];

    public static T GetDataSet<T>(this ItemKeyProvider key) where T : class => Keeper[key.Key].GetDataSet<T>();
    public static T GetDataSet<T>(this ItemKeyProvider key, string datasetKey) where T : class => Keeper[key.Key].GetDataSet<T>(datasetKey);
    /// <summary>
    /// False means that the item lacks such a data set. An unregistered item still throws, because
    /// it is looked up first.
    /// </summary>
    public static bool TryGetDataSet<T>(this ItemKeyProvider key, [NotNullWhen(true)] out T? data) where T : class =>
        Keeper[key.Key].TryGetDataSet(out data);
    public static bool TryGetDataSet<T>(this ItemKeyProvider key, string datasetKey, [NotNullWhen(true)] out T? data) where T : class =>
        Keeper[key.Key].TryGetDataSet(datasetKey, out data);

    /// <summary>
    /// A variable is a data set of type IVar, so GetVariable&lt;int&gt; looks for IVar&lt;int&gt;
    /// in the item's context.
    /// </summary>
    public static IVar<T> GetVariable<T>(this ItemKeyProvider itemKey) => itemKey.GetDataSet<IVar<T>>();
    public static IVar<T> GetVariable<T>(this ItemKeyProvider itemKey, string datasetKey) => itemKey.GetDataSet<IVar<T>>(datasetKey);
    public static bool TryGetVariable<T>(this ItemKeyProvider itemKey, [NotNullWhen(true)] out IVar<T>? variable) =>
        itemKey.TryGetDataSet(out variable);
    public static bool TryGetVariable<T>(this ItemKeyProvider itemKey, string datasetKey, [NotNullWhen(true)] out IVar<T>? variable) =>
        itemKey.TryGetDataSet(datasetKey, out variable);

    /// <summary>
    /// Throws for an unknown key, while the Try version below returns false.
    /// </summary>
    public static ItemKeyProvider GetItemKeyProviderFromItemKey(string itemKey) => Keeper.KnownItemKeys[itemKey];
    public static bool TryGetItemKeyProviderFromItemKey(string itemKey, [NotNullWhen(true)] out ItemKeyProvider? keyProvider) =>
        Keeper.KnownItemKeys.TryGetValue(itemKey, out keyProvider);
}
