namespace Blastrix;

/// <summary>The catalogue of item boxes, and the numbers that all their draws share.</summary>
public class DS_ItemBoxGlobal : DataSet<DS_ItemBoxGlobal>
{
    public List<ItemBoxKeyIAPKeys> ItemBoxKeyIAPKeysList = [];
    public ItemRepresentationList ItemBoxList;
    public RewardTypeCountProbability[] rewardTypeCountProbabilities = [];
    /// <summary>Both are read at an item's level divided by its maximum level.</summary>
    public AnimationCurve ItemLevelCardCountCurve = new(), ItemLevelCardFrequencyCurve = new();
    public SceneObject? ItemBoxDiscardDisplayBlueprint;

    /// <summary>The least and the most currency in a box at the player's level.</summary>
    public Vector2Int CurrencyCountWindow { get; private set; }

    public void UpdateCurrencyCountWindow(AnimationCurve curve, int playerLevel)
    {
        var usual = curve.Evaluate(playerLevel);
        CurrencyCountWindow = new((0.75f * usual).RoundToInt(), (1.25f * usual).RoundToInt());
    }

    public ItemBoxKeyIAPKeys? GetIAPKeysForItemBox(ItemKeyProvider itemBoxKey) =>
        ItemBoxKeyIAPKeysList.Find(products => products.ItemBoxKey.MinimizedKey == itemBoxKey.MinimizedKey);
}

/// <summary>The three products that sell keys for one kind of box.</summary>
public class ItemBoxKeyIAPKeys
{
    public ItemKeyProvider ItemBoxKey;
    public ItemKeyProvider IAPKey_Tier_1, IAPKey_Tier_2, IAPKey_Tier_3;
}

/// <summary>How likely a box holds this many kinds of reward, by player level.</summary>
public class RewardTypeCountProbability
{
    public int RewardCount;
    public AnimationCurve PlayerLevelProbabilityWeightCurve = new();
}

/// <summary>The saved state of the player's boxes, by each box's minimized key.</summary>
public class DS_ItemBoxGlobalPersistent : DataSet<DS_ItemBoxGlobalPersistent>
{
    /// <summary>One local time for each timed copy, in the order of arrival.</summary>
    public Dictionary<string, List<DateTime>> TimedItemBoxOpenTimes = [];
    [Authored] Dictionary<string, int> _itemBoxCountsToDiscard = [];

    public Dictionary<string, int> ItemBoxCountsToDiscard => _itemBoxCountsToDiscard;

    /// <summary>A copy without a stored time gets the minimum date, so it is ready.</summary>
    public DateTime GetItemBoxOpenTime(string id, int index) =>
        TimedItemBoxOpenTimes.TryGetValue(id, out var times) && index < times.Count ? times[index] : DateTime.MinValue;

    /// <summary>Does not save: the caller saves once after a batch.</summary>
    public void AddItemBoxOpenTime(string id, DateTime openTime)
    {
        if (!TimedItemBoxOpenTimes.TryGetValue(id, out var times)) TimedItemBoxOpenTimes[id] = times = [];
        times.Add(openTime);
    }

    public void RemoveTimedItemBoxOpenTime(string id, int index = 0)
    {
        if (!TimedItemBoxOpenTimes.TryGetValue(id, out var times) || index >= times.Count) return;
        times.RemoveAt(index);
        SaveData(null);
    }

    public int GetItemBoxDiscardCount(string id) => _itemBoxCountsToDiscard.GetValueOrDefault(id);

    public void AddItemBoxToDiscard(string id, int count)
    {
        var waiting = GetItemBoxDiscardCount(id);
        Log.Info($"Adding item box with ID {id} to discard with count {count}, current discard count: {waiting}");
        _itemBoxCountsToDiscard[id] = waiting + count;
        SaveData(null);
    }

    public void RemoveTimedItemBoxToDiscard(string id)
    {
        if (_itemBoxCountsToDiscard.Remove(id)) SaveData(null);
    }

    /// <summary>A wait that is a day longer than the box's own began while the computer's clock was ahead, and begins anew.</summary>
    public DateTime GetItemBoxOpenTime(ItemKeyProvider box, int index)
    {
        var (time, latest) = (GetItemBoxOpenTime(box.MinimizedKey, index), Clock.LocalTime.AddHours(box.GetDataSet<DS_ItemBox>().TimedLockDurationInHours));
        return time <= latest.AddDays(1) ? time : TimedItemBoxOpenTimes[box.MinimizedKey][index] = latest;
    }

    public void AddItemBoxOpenTime(ItemKeyProvider box, DateTime openTime) => AddItemBoxOpenTime(box.MinimizedKey, openTime);
    public void RemoveTimedItemBoxOpenTime(ItemKeyProvider box, int index = 0) => RemoveTimedItemBoxOpenTime(box.MinimizedKey, index);
    public int GetItemBoxDiscardCount(ItemKeyProvider box) => GetItemBoxDiscardCount(box.MinimizedKey);
    public void AddItemBoxToDiscard(ItemKeyProvider box, int count) => AddItemBoxToDiscard(box.MinimizedKey, count);
    public void RemoveTimedItemBoxToDiscard(ItemKeyProvider box) => RemoveTimedItemBoxToDiscard(box.MinimizedKey);
}

public class SOManifest_ItemBoxGlobal : SODataSetManifest
{
    public DSInstaller<DS_ItemBoxGlobal> ItemBoxGlobal = new();
    public DSInstaller<DS_ItemBoxGlobalPersistent> ItemBoxGlobalPersistent = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        ItemBoxGlobalPersistent.DataSet = new();
        return [ItemBoxGlobal, ItemBoxGlobalPersistent];
    }

    protected override void OnAfterInstallData(IDataSetContext? context)
    {
        base.OnAfterInstallData(context);
        ItemBoxGlobalPersistent.DataSet = DS_ItemBoxGlobalPersistent.GlobalSingle;
    }
}
