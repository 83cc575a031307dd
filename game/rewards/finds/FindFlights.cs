namespace Blastrix;

/// <summary>Animates the icons of found items to their counters.</summary>
static class FindFlights
{
    const float Delay = 0.25f, LongestHold = 60;
    static readonly HashSet<ItemKeyProvider> _unseen = [];

    static FindFlights() => Statics.OnReset(_unseen.Clear);

    /// <summary>Returns whether the item is still shown in a closed chest, although the player already owns it.</summary>
    public static bool IsHeldBack(ItemKeyProvider item) => _unseen.Contains(item);

    public static void Burst(ItemKeyProviderCountPack pack, Transform from, Vector2Int iconCount, float scatter, float delay = Delay)
    {
        _unseen.Remove(pack.ItemKey);
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            MovementArgs = new()
            {
                SpawnTransform = from, InitialDelay = delay, SplineType = CurveMotionSplineType.CurvedIfFlyingUpwardOtherwiseUShaped,
            },
            ItemFlowArgs = new() { GivenItems = [pack], SpawnCountRange = iconCount, SpawnPositionRandomnessForAxises = new(scatter) },
        });
    }

    /// <summary>
    /// Hides the contents of a closed chest from their counters, also while other gains are counted. Call it before they are added to the
    /// inventory.
    /// </summary>
    public static void Hide(ItemKeyProviderCountPack pack)
    {
        if (!GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>(out var targets)) return;
        _unseen.Add(pack.ItemKey);
        targets.HiddenCounts[pack.ItemKey.Key] = targets.HiddenCounts.GetValueOrDefault(pack.ItemKey.Key) + pack.Count;
    }

    public static void Reveal(ItemKeyProviderCountPack pack)
    {
        if (!GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>(out var targets)) return;
        var left = targets.HiddenCounts.GetValueOrDefault(pack.ItemKey.Key) - pack.Count;
        if (left > 0) targets.HiddenCounts[pack.ItemKey.Key] = left;
        else targets.HiddenCounts.Remove(pack.ItemKey.Key);
    }

    public static void RevealAll(ItemKeyProvider item) => GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>()?.HiddenCounts.Remove(item.Key);

    public static void RevealAll()
    {
        _unseen.Clear();
        GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>()?.HiddenCounts.Clear();
    }

    /// <summary>
    /// Keeps the item's counter unchanged until the icons fly to it, so that it does not reveal the contents of a closed chest.
    /// </summary>
    public static void HoldBack(ItemKeyProviderCountPack pack)
    {
        _unseen.Add(pack.ItemKey);
        if (GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>()?.GetFlyActorForItemKey(pack.ItemKey) is not { } counter) return;
        var owned = counter.Inventory.GetItemCount(pack.ItemKey.Key);
        counter.SetItemCountAnimated(pack.ItemKey, owned - pack.Count, owned, duration: 0, delay: LongestHold);
    }

    /// <summary>Returns a range of 25 % around the count.</summary>
    public static Vector2Int About(int count) => new((0.75f * count).RoundToInt(), (1.25f * count).RoundToInt());
}
