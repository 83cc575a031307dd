namespace Norvane;

/// <summary>The attributes that rise together, for so many levels in a row.</summary>
public class CombinedUpgradePack
{
    public UpgradeKeyGetter[] UpgradedFields = [];
    public int UpgurededLevelCount = 1;
}

/// <summary>
/// One upgrade that raises several attributes by a plan: each of its levels names those that go up by one. Its own level is
/// the count of its item and ends one below the length of the plan.
/// </summary>
public class DS_CombinedUpgradeItem : DataSet, IInitializedNorvaneObject<string>
{
    /// <summary>The plan, in the order of the levels.</summary>
    public CombinedUpgradePack[] UpgradePacks = [];
    string _selfKey = "";
    Dictionary<int, UpgradeKeyGetter[]>? _levelUpgradeMap;
    HashSet<UpgradeKeyGetter>? _allIncludedUpgradeKeys;
    Dictionary<int, Dictionary<UpgradeKeyGetter, int>>? _levelUpgradeExpectedLevelMap;
    readonly Dictionary<UpgradeKeyGetter, Dictionary<IDataSetContext, ItemKeyProvider>> _upgradableItemCache = [];

    public bool IsInitialized { get; set; }
    public string UpgradeKey => _selfKey;
    public int MaxUpgradeLevel => LevelUpgradeMap.Count;

    /// <summary>What each level raises.</summary>
    public Dictionary<int, UpgradeKeyGetter[]> LevelUpgradeMap => _levelUpgradeMap ??= SpreadPacks();
    public HashSet<UpgradeKeyGetter> AllIncludedUpgradeKeys => _allIncludedUpgradeKeys ??= [.. UpgradePacks.SelectMany(pack => pack.UpgradedFields)];
    /// <summary>How far each attribute has come by the time a level is reached.</summary>
    public Dictionary<int, Dictionary<UpgradeKeyGetter, int>> LevelUpgradeExpectedLevelMap => _levelUpgradeExpectedLevelMap ??= CountUpgrades();

    public void Initialize(string initializeParameter)
    {
        IsInitialized = true;
        _selfKey = initializeParameter;
        RefreshCache();
    }

    /// <summary>To be called when the plan or an owner's items have changed.</summary>
    public void RefreshCache()
    {
        _upgradableItemCache.Clear();
        _levelUpgradeMap = null;
        _allIncludedUpgradeKeys = null;
        _levelUpgradeExpectedLevelMap = null;
    }

    public int GetUpgradeLevel(IInventory inventory) => inventory.GetItemCount(_selfKey);

    /// <summary>The owner's items that a level raises.</summary>
    public IEnumerable<ItemKeyProvider> GetUpgradableItems(IDataSetContext keysContainedContext, int upgradeLevel)
    {
        foreach (var getter in LevelUpgradeMap[upgradeLevel]) yield return ItemOf(getter, keysContainedContext);
    }

    /// <summary>Raises the attributes of a level. The caller has paid for it without saving, and saves once after this: half an upgrade must never be stored.</summary>
    public void Upgrade(IDataSetContext keysContainedContext, int upgradeLevel, IInventory inventory)
    {
        foreach (var item in GetUpgradableItems(keysContainedContext, upgradeLevel)) inventory.AddItem(item.Key, 1, false);
    }

    /// <summary>Brings the upgrade to a level, and its attributes to where the plan has them there.</summary>
    public void SetLevel(IDataSetContext keysContainedContext, IInventory inventory, int level)
    {
        if (MaxUpgradeLevel == 0) return;
        level = Math.Clamp(level, 0, MaxUpgradeLevel - 1);
        SetAttributes(keysContainedContext, inventory, level);
        SetCount(inventory, _selfKey, level, false);
    }

    /// <summary>Finds the highest level that the owner's attributes bear out, and brings everything to it.</summary>
    public void AdjustLevelConsideringCurrentUpdates(IDataSetContext keysContainedContext, IInventory inventory)
    {
        if (MaxUpgradeLevel == 0) return;
        var unsupported = 0;
        while (unsupported < MaxUpgradeLevel && IsSupported(keysContainedContext, inventory, unsupported)) unsupported++;
        if (unsupported == MaxUpgradeLevel)
        {
            SetLevel(keysContainedContext, inventory, MaxUpgradeLevel - 1);
            return;
        }
        var target = Math.Max(unsupported - 1, 0);
        SetAttributes(keysContainedContext, inventory, target);
        SetCount(inventory, _selfKey, target, true);
    }

    public void AddToUpgradeItemCacheIfNotExist(UpgradeKeyGetter upgradeKeyGetter, IDataSetContext keysContainedContext) => ItemOf(upgradeKeyGetter, keysContainedContext);

    bool IsSupported(IDataSetContext owner, IInventory inventory, int level)
    {
        foreach (var (getter, expected) in LevelUpgradeExpectedLevelMap[level])
            if (inventory.GetItemCount(ItemOf(getter, owner).Key) < expected) return false;
        return true;
    }

    void SetAttributes(IDataSetContext owner, IInventory inventory, int level)
    {
        foreach (var (getter, expected) in LevelUpgradeExpectedLevelMap[level]) SetCount(inventory, ItemOf(getter, owner).Key, expected, false);
    }

    static void SetCount(IInventory inventory, string key, int count, bool saveImmediately)
    {
        if (inventory.GetItemCount(key) != count) inventory.SetItemCount(key, count, saveImmediately);
    }

    ItemKeyProvider ItemOf(UpgradeKeyGetter getter, IDataSetContext owner)
    {
        if (!_upgradableItemCache.TryGetValue(getter, out var byOwner)) _upgradableItemCache[getter] = byOwner = [];
        if (!byOwner.TryGetValue(owner, out var item)) byOwner[owner] = item = getter.GetDataSet(owner)!;
        return item;
    }

    Dictionary<int, UpgradeKeyGetter[]> SpreadPacks()
    {
        var map = new Dictionary<int, UpgradeKeyGetter[]>();
        foreach (var pack in UpgradePacks)
            for (var i = 0; i < pack.UpgurededLevelCount; i++) map.Add(map.Count, pack.UpgradedFields);
        return map;
    }

    Dictionary<int, Dictionary<UpgradeKeyGetter, int>> CountUpgrades()
    {
        var reached = AllIncludedUpgradeKeys.ToDictionary(getter => getter, _ => 0);
        var map = new Dictionary<int, Dictionary<UpgradeKeyGetter, int>>();
        for (var level = 0; level < MaxUpgradeLevel; level++)
        {
            map.Add(level, new(reached));
            foreach (var getter in AllIncludedUpgradeKeys)
                if (LevelUpgradeMap[level].Contains(getter)) reached[getter]++;
        }
        return map;
    }
}

/// <summary>A combined upgrade as an item, with its price.</summary>
public class SOContext_CombinedUpgrade : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<StringVar> _itemName = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    public DSInstaller<DS_CombinedUpgradeItem> CombinedUpgrade = new();
    public DSInstaller<UpgradeAbleItemDataset> Cost = new();

    public override IDataSetInstaller[] GetInstallers() => [_itemName, IconGetter, CombinedUpgrade, Cost];
}
