namespace Norvane;

/// <summary>Attributes that are upgraded together, for a number of consecutive levels.</summary>
public class CombinedUpgradePack
{
    public UpgradeKeyGetter[] UpgradedFields = [];
    public int UpgurededLevelCount = 1;
}

/// <summary>
/// An upgrade that raises several attributes according to a plan, which defines for each level which attributes go up by one. Its own level
/// is the count of its item; the highest one is the length of the plan minus one.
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

    /// <summary>The attributes that each level raises.</summary>
    public Dictionary<int, UpgradeKeyGetter[]> LevelUpgradeMap => _levelUpgradeMap ??= SpreadPacks();
    public HashSet<UpgradeKeyGetter> AllIncludedUpgradeKeys =>
        _allIncludedUpgradeKeys ??= [.. UpgradePacks.SelectMany(pack => pack.UpgradedFields)];
    /// <summary>The level of each attribute when a combined level is reached.</summary>
    public Dictionary<int, Dictionary<UpgradeKeyGetter, int>> LevelUpgradeExpectedLevelMap =>
        _levelUpgradeExpectedLevelMap ??= CountUpgrades();

    public void Initialize(string initializeParameter)
    {
        IsInitialized = true;
        _selfKey = initializeParameter;
        RefreshCache();
    }

    /// <summary>Call it when the plan or an owner's items have changed.</summary>
    public void RefreshCache()
    {
        _upgradableItemCache.Clear();
        _levelUpgradeMap = null;
        _allIncludedUpgradeKeys = null;
        _levelUpgradeExpectedLevelMap = null;
    }

    public int GetUpgradeLevel(IInventory inventory) => inventory.GetItemCount(_selfKey);

    /// <summary>Returns the owner's items that a level raises.</summary>
    public IEnumerable<ItemKeyProvider> GetUpgradableItems(IDataSetContext keysContainedContext, int upgradeLevel)
    {
        foreach (var getter in LevelUpgradeMap[upgradeLevel]) yield return ItemOf(getter, keysContainedContext);
    }

    /// <summary>
    /// Raises the attributes of a level. The caller must have paid for it without saving, and must save afterwards, so that half an upgrade
    /// is never stored.
    /// </summary>
    public void Upgrade(IDataSetContext keysContainedContext, int upgradeLevel, IInventory inventory)
    {
        foreach (var item in GetUpgradableItems(keysContainedContext, upgradeLevel)) inventory.AddItem(item.Key, 1, false);
    }

    /// <summary>Sets the combined level, and all attributes to the levels in the plan.</summary>
    public void SetLevel(IDataSetContext keysContainedContext, IInventory inventory, int level)
    {
        if (MaxUpgradeLevel == 0) return;
        level = Math.Clamp(level, 0, MaxUpgradeLevel - 1);
        SetAttributes(keysContainedContext, inventory, level);
        SetCount(inventory, _selfKey, level, false);
    }

    /// <summary>Finds the highest level for which the owner's attributes are sufficient, and sets everything to that level.</summary>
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

    public void AddToUpgradeItemCacheIfNotExist(UpgradeKeyGetter upgradeKeyGetter, IDataSetContext keysContainedContext) =>
        ItemOf(upgradeKeyGetter, keysContainedContext);

    bool IsSupported(IDataSetContext owner, IInventory inventory, int level)
    {
        foreach (var (getter, expected) in LevelUpgradeExpectedLevelMap[level])
            if (inventory.GetItemCount(ItemOf(getter, owner).Key) < expected) return false;
        return true;
    }

    void SetAttributes(IDataSetContext owner, IInventory inventory, int level)
    {
        foreach (var (getter, expected) in LevelUpgradeExpectedLevelMap[level])
            SetCount(inventory, ItemOf(getter, owner).Key, expected, false);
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

/// <summary>The item of a combined upgrade, with its price.</summary>
[Toolkit]
public class SOContext_CombinedUpgrade : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<StringVar> _itemName = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    public DSInstaller<DS_CombinedUpgradeItem> CombinedUpgrade = new();
    public DSInstaller<UpgradeAbleItemDataset> Cost = new();

    public override IDataSetInstaller[] GetInstallers() => [_itemName, IconGetter, CombinedUpgrade, Cost];
}
