/*
 * Describes which items exist and where their data is, and delivers them to the item registry. A
 * pair holds either an item and a separate context, or one asset that serves as both. When content
 * is loaded, a list also takes in the items that name it. It then builds dictionaries from its own
 * pairs and those of its sub-lists, and once enabled announces them to the registry, which may not
 * exist yet. The registry can also pull the pairs itself through GetRepresentationsWithSubLists.
 */
namespace Norvane;

/// <summary>An item and the context with its data. In content files, the name is enough for an item that contains its own data.</summary>
public struct ItemKPToDSContextPair : ILoaded
{
    /// <summary>
    /// Decides which fields count: if true, _singularData is both item and data, and the two
    /// separate fields are ignored.
    /// </summary>
    [Authored] bool _singular;
    [Authored] ItemKeyProvider? _keyProvider;
    [Authored] SODataSetContext? _dataContext;
    [Authored, Brief] ItemKeyProviderDataSetContext? _singularData;

    public ItemKPToDSContextPair(ItemKeyProvider? keyProvider, SODataSetContext? dataContext) =>
        (_keyProvider, _dataContext) = (keyProvider, dataContext);
    public ItemKPToDSContextPair(ItemKeyProviderDataSetContext singularData) => (_singular, _singularData) = (true, singularData);

    /// <summary>
    /// Code that reads the pairs checks this before it treats both halves as present.
    /// </summary>
    public readonly bool IsComplete => KeyProvider.IsAlive() && DataContext.IsAlive();

    public ItemKeyProvider? KeyProvider
    {
        readonly get => _singular ? _singularData : _keyProvider;
        set
        {
            // An item with its own data fills both halves, so DataContext changes too. Any other
            // item switches back to the separate fields, and DataContext then returns whatever
            // _dataContext holds.
            if (value is ItemKeyProviderDataSetContext both) (_singular, _singularData) = (true, both);
            else (_singular, _keyProvider) = (false, value);
        }
    }

    public IDataSetContext? DataContext
    {
        readonly get => _singular ? _singularData : _dataContext;
        set
        {
            // A context that is neither kind is stored as null, which leaves the pair incomplete.
            if (value is ItemKeyProviderDataSetContext both) (_singular, _singularData) = (true, both);
            else (_singular, _dataContext) = (false, value as SODataSetContext);
        }
    }

    void ILoaded.WhenLoaded()
    {
        // Content may name only the combined asset, without setting the flag, so the flag is
        // derived from it.
        if (_singularData.IsAlive()) _singular = true;
    }
}

/// <summary>A list of items with their data, which can include other lists. By default, it registers them with the item registry.</summary>
public class ItemRepresentationList : DataAsset, ILoaded
{
    [Authored] bool _autoInstallToSystem = true;
    [Authored] List<ItemKPToDSContextPair> _pairs = [];
    /// <summary>
    /// Must not lead back to this list, since the methods that walk the sub-lists call themselves
    /// for each one.
    /// </summary>
    [Authored] List<ItemRepresentationList> _subLists = [];
    readonly ItemAnnouncement _announcement;
    /// <summary>
    /// Has the same keys as _dsContextDictionary, because Add writes to both or to neither.
    /// </summary>
    Dictionary<string, ItemKeyProvider> _keyDictionary = [];
    Dictionary<string, IDataSetContext> _dsContextDictionary = [];

    public ItemRepresentationList() => _announcement = new(AddMissingItems);

    public bool AutoInstallToSystem => _autoInstallToSystem;
    public List<ItemKPToDSContextPair> Pairs { get => _pairs; set => _pairs = value; }
    public List<ItemRepresentationList> SubLists { get => _subLists; set => _subLists = value; }
    public Dictionary<string, ItemKeyProvider> KeyDictionary => _keyDictionary;
    public Dictionary<string, IDataSetContext> DSContextDictionary => _dsContextDictionary;

    /// <summary>Adds the items that refer to this list, except those without keywords, which are only base blueprints.</summary>
    void ILoaded.WhenLoaded()
    {
        var members = Assets.FindAll<ItemKeyProviderDataSetContext>()
            .Where(item => item.Lists.Contains(this) && item.KeyWordInfos.Count > 0);
        // Sorted by order and then by ordinal name, so the result depends neither on the search
        // order nor on the language of the system. Items that are already in a pair are not added
        // twice.
        foreach (var item in members.OrderBy(item => item.ListOrder).ThenBy(item => item.name, StringComparer.Ordinal))
            if (!_pairs.Exists(pair => pair.KeyProvider == item)) _pairs.Add(new(item));
    }

    protected override void WhenCreated() => InitializeDictionaries();

    protected override void WhenEnabled()
    {
        if (_autoInstallToSystem) InstallToGlobalRepresentationKeeper();
    }

    protected override void WhenDisabled()
    {
        if (_autoInstallToSystem) ClearRegistration();
    }

    /// <summary>Returns the pairs of this list, followed by those of each sub-list.</summary>
    public List<ItemKPToDSContextPair> GetRepresentationsWithSubLists()
    {
        // A copy, so that callers and the sub-lists' pairs do not change this list.
        List<ItemKPToDSContextPair> all = [.. _pairs];
        foreach (var list in _subLists) all.AddRange(list.GetRepresentationsWithSubLists());
        return all;
    }

    public void InstallToGlobalRepresentationKeeper()
    {
        // The dictionaries come first: if the registry exists, Make calls AddMissingItems at once,
        // and that reads them.
        InitializeDictionaries();
        _announcement.Make();
    }

    public void ClearRegistration() => _announcement.Withdraw();

    /// <summary>Updates both dictionaries. For duplicate keys, the first item is used.</summary>
    public void InitializeDictionaries()
    {
        // Three pairs and a sub-list with two keys make five. If the dictionary already holds
        // five, it is kept. With one duplicate it only ever reaches four, so it is rebuilt at each
        // call, with the same first item winning.
        var expected = _pairs.Count;
        foreach (var list in _subLists)
        {
            // Sub-lists go first, because both the expected count and the copying below use their
            // dictionaries.
            list.InitializeDictionaries();
            expected += list._keyDictionary.Count;
        }
        if (_keyDictionary.Count == expected) return;

        (_keyDictionary, _dsContextDictionary) = ([], []);
        // Own pairs are added before those of the sub-lists, so they win if a key occurs in both.
        foreach (var pair in _pairs)
            if (pair.IsComplete) Add(pair.KeyProvider!.Key, pair.KeyProvider, pair.DataContext!);
            else Log.Error("KeyProvider or DataContext is null in " + name, this);
        foreach (var list in _subLists)
            foreach (var (key, item) in list._keyDictionary) Add(key, item, list._dsContextDictionary[key]);
    }

    void Add(string key, ItemKeyProvider item, IDataSetContext context)
    {
        if (_keyDictionary.TryAdd(key, item)) _dsContextDictionary.Add(key, context);
    }

    void AddMissingItems(InventoryRepresentationKeeper registry)
    {
        // Skips items the registry already got from its own lists or another announcement; AddItem
        // would refuse them with a log message. Passing false leaves it to the registry whether
        // they are initialized now or later.
        foreach (var (key, context) in _dsContextDictionary)
            if (!registry.Contains(key)) registry.AddItem(_keyDictionary[key], context, false);
    }
}
