namespace Blastrix;

/// <summary>
/// All areas of the loaded levels that forbid bombs or make them free. Everything that fires, aims or displays a bomb checks this.
/// </summary>
public class DS_BlastrixUsageModificationZones : DataSet
{
    public List<UsableItemModificationArea> AllBlockedZones { get; } = [];
    /// <summary>For each bomb, the areas that forbid it.</summary>
    public Dictionary<ItemKeyProvider, List<UsableItemModificationArea>> SpecificBlockedZones { get; } = [];
    /// <summary>For each bomb, the areas that allow it but forbid all others.</summary>
    public Dictionary<ItemKeyProvider, List<UsableItemModificationArea>> OnlyAllowedZones { get; } = [];
    public List<UsableItemModificationArea> AllConsumptionInfiniteZones { get; } = [];
    public Dictionary<ItemKeyProvider, List<UsableItemModificationArea>> SpecificConsumptionInfiniteZones { get; } = [];

    public void AddBlastrixUsageModificationZone(UsableItemModificationArea zone)
    {
        if (zone.AllUsageBlocked) AllBlockedZones.Add(zone);
        else
        {
            Add(SpecificBlockedZones, zone.BlockedItems, zone);
            Add(OnlyAllowedZones, zone.OnlyAllowedItems, zone);
        }
        if (zone.AllConsumptionInfinite) AllConsumptionInfiniteZones.Add(zone);
        else Add(SpecificConsumptionInfiniteZones, zone.ConsumptionInfiniteItems, zone);
    }

    public void RemoveBlastrixUsageModificationZone(UsableItemModificationArea zone)
    {
        if (zone.AllUsageBlocked) AllBlockedZones.Remove(zone);
        else
        {
            Remove(SpecificBlockedZones, zone.BlockedItems, zone);
            Remove(OnlyAllowedZones, zone.OnlyAllowedItems, zone);
        }
        if (zone.AllConsumptionInfinite) AllConsumptionInfiniteZones.Remove(zone);
        else Remove(SpecificConsumptionInfiniteZones, zone.ConsumptionInfiniteItems, zone);
    }

    public bool IsCapableOfUsingAny(Vector2 point) => !IsInAny(AllBlockedZones, point);

    public bool IsCapableOfUsing(Vector2 point, ItemKeyProvider? usableItem)
    {
        if (!IsCapableOfUsingAny(point) || IsInAny(SpecificBlockedZones, usableItem, point)) return false;
        foreach (var zones in OnlyAllowedZones.Values)
            foreach (var zone in zones)
                if (zone.SelfRect.Contains(point) && !zone.OnlyAllowedItems.Contains(usableItem!)) return false;
        return true;
    }

    /// <summary>Returns whether all bombs are free at a position.</summary>
    public bool IsInfiniteUsage(Vector2 point) => IsInAny(AllConsumptionInfiniteZones, point);

    public bool IsInfiniteUsage(Vector2 point, ItemKeyProvider? usableItem) =>
        IsInfiniteUsage(point) || IsInAny(SpecificConsumptionInfiniteZones, usableItem, point);

    static bool IsInAny(List<UsableItemModificationArea> zones, Vector2 point)
    {
        foreach (var zone in zones)
            if (zone.SelfRect.Contains(point)) return true;
        return false;
    }

    static bool IsInAny(Dictionary<ItemKeyProvider, List<UsableItemModificationArea>> zones, ItemKeyProvider? item, Vector2 point) =>
        item is not null && zones.TryGetValue(item, out var ofItem) && IsInAny(ofItem, point);

    static void Add(Dictionary<ItemKeyProvider, List<UsableItemModificationArea>> zones, List<ItemKeyProvider> items,
        UsableItemModificationArea zone)
    {
        foreach (var item in items)
            if (zones.TryGetValue(item, out var ofItem)) ofItem.Add(zone);
            else zones[item] = [zone];
    }

    static void Remove(Dictionary<ItemKeyProvider, List<UsableItemModificationArea>> zones, List<ItemKeyProvider> items,
        UsableItemModificationArea zone)
    {
        foreach (var item in items)
            if (zones.TryGetValue(item, out var ofItem) && ofItem.Remove(zone) && ofItem.Count == 0) zones.Remove(item);
    }
}
