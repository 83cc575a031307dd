namespace Blastrix;

/// <summary>All item boxes, and the numbers that are used for their contents.</summary>
public class DS_ItemBoxGlobal : DataSet<DS_ItemBoxGlobal>
{
    public List<ItemBoxKeyIAPKeys> ItemBoxKeyIAPKeysList = [];
    public ItemRepresentationList ItemBoxList;
    public RewardTypeCountProbability[] rewardTypeCountProbabilities = [];
    /// <summary>Both use the item's level divided by its maximum level.</summary>
    public AnimationCurve ItemLevelCardCountCurve = new(), ItemLevelCardFrequencyCurve = new();
    public SceneObject? ItemBoxDiscardDisplayBlueprint;

    /// <summary>The minimum and maximum of currency in a box at the player's level.</summary>
    public Vector2Int CurrencyCountWindow { get; private set; }

    public void UpdateCurrencyCountWindow(AnimationCurve curve, int playerLevel)
    {
        var usual = curve.Evaluate(playerLevel);
        CurrencyCountWindow = new((0.75f * usual).RoundToInt(), (1.25f * usual).RoundToInt());
    }

    public ItemBoxKeyIAPKeys? GetIAPKeysForItemBox(ItemKeyProvider itemBoxKey) =>
        ItemBoxKeyIAPKeysList.Find(products => products.ItemBoxKey.MinimizedKey == itemBoxKey.MinimizedKey);
}

/// <summary>The three products with keys for a type of box.</summary>
public class ItemBoxKeyIAPKeys
{
    public ItemKeyProvider ItemBoxKey;
    public ItemKeyProvider IAPKey_Tier_1, IAPKey_Tier_2, IAPKey_Tier_3;
}

/// <summary>The probability that a box contains this many kinds of rewards, by player level.</summary>
public class RewardTypeCountProbability
{
    public int RewardCount;
    public AnimationCurve PlayerLevelProbabilityWeightCurve = new();
}

/// <summary>The saved state of the player's boxes, by minimized key.</summary>
public class DS_ItemBoxGlobalPersistent : DataSet<DS_ItemBoxGlobalPersistent>
{
    /// <summary>A local time for each timed copy, in the order in which they were received.</summary>
    public Dictionary<string, List<DateTime>> TimedItemBoxOpenTimes = [];
    [Authored] Dictionary<string, int> _itemBoxCountsToDiscard = [];

    public Dictionary<string, int> ItemBoxCountsToDiscard => _itemBoxCountsToDiscard;

    /// <summary>Copies without a stored time return the minimum date, so they are ready.</summary>
    public DateTime GetItemBoxOpenTime(string id, int index) =>
        TimedItemBoxOpenTimes.TryGetValue(id, out var times) && index < times.Count ? times[index] : DateTime.MinValue;

    /// <summary>Does not save, so that the caller can save once for several boxes.</summary>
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

    /// <summary>
    /// If the remaining time is longer than the box's duration, the computer's clock has been set back, and it starts again.
    /// </summary>
    public DateTime GetItemBoxOpenTime(ItemKeyProvider box, int index)
    {
        var (time, latest) =
            (GetItemBoxOpenTime(box.MinimizedKey, index), Clock.LocalTime.AddHours(box.GetDataSet<DS_ItemBox>().TimedLockDurationInHours));
        return time <= latest ? time : TimedItemBoxOpenTimes[box.MinimizedKey][index] = latest;
    }

    /// <summary>Makes the copy ready. If another one was opened since, the index can be too high.</summary>
    public void EndWait(ItemKeyProvider box, int index)
    {
        if (!TimedItemBoxOpenTimes.TryGetValue(box.MinimizedKey, out var times) || times.Count == 0) return;
        times[Math.Min(index, times.Count - 1)] = Clock.LocalTime;
        SaveData(null);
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
