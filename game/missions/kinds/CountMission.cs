namespace Blastrix;

/// <summary>
/// Base class for missions that compare a count with a target. They save no progress, so anything done before the mission was unlocked
/// counts too.
/// </summary>
public abstract class CountMission(string label, string? description = null) : IMission
{
    public string MissionLabel = label;
    public string MissionDescription = description ?? label;

    protected abstract int Count { get; }
    protected abstract int Target { get; }

    public virtual bool IsCompleted() => Count >= Target;
    public float GetTargetProgress() => Target;
    public float GetCurrentProgress() => Count;
    public virtual string GetName() => Fill(MissionLabel);
    public virtual string GetDescription() => Fill(MissionDescription);
    public virtual string GetProgressText() => $"{Count}/{Target}";

    /// <summary>Replaces the placeholders of a label or description.</summary>
    protected virtual string Fill(string text) => text.Replace("<count>", $"{Target}");
}

/// <summary>Base class for missions that require a number of one item.</summary>
public abstract class ItemCountMission(string label, string? description = null) : CountMission(label, description)
{
    public ItemKeyProviderCountPack MissionItem;
    /// <summary>Leave it empty to use the item's display name.</summary>
    public DSVarGetter<string>? ItemNameGetter;

    protected override int Target => MissionItem.Count;
    protected virtual string TargetText => $"{Target}";

    protected override string Fill(string text) =>
        text.Replace("<item_name>", MissionItem.ItemKey.NameBy(ItemNameGetter)).Replace("<item_count>", TargetText);
}

/// <summary>Base class for missions that count an item in the statistics of one map.</summary>
public abstract class MapItemCountMission(string label) : ItemCountMission(label)
{
    public ItemKeyProvider MapKey;

    protected override int Count => MissionStats.OfMap(MapKey) is { } pack ? CountsIn(pack).Of(MissionItem.ItemKey) : 0;

    protected abstract Dictionary<string, int>? CountsIn(MapStatPack pack);
    protected override string Fill(string text) => base.Fill(text).Replace("<map_name>", MapKey.NameBy(ItemNameGetter));
}

/// <summary>The statistics that missions read. Missing entries count as 0.</summary>
static class MissionStats
{
    public static DS_PlayerStatsPersistent Player => GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>();
    public static IEnumerable<MapStatPack> AllMaps => Maps.MapStat?.Values.OfType<MapStatPack>() ?? [];

    static DS_MapStatPersistent Maps => GlobalDataSets.GetDataSet<DS_MapStatPersistent>();

    public static MapStatPack? OfMap(ItemKeyProvider? map) => map is not null && Maps.TryGetMapStat(map, out var pack) ? pack : null;
    public static float DepthIn(ItemKeyProvider? map) => OfMap(map)?.MaxDepth ?? 0;
    public static float InMetres(float depth) => depth * Metres.PerUnit;
    public static int MetresIn(ItemKeyProvider? map) => InMetres(DepthIn(map)).RoundToInt();
    public static int Of(this Dictionary<string, int>? counts, ItemKeyProvider item) => counts?.GetValueOrDefault(item.MinimizedKey) ?? 0;
}

static class MissionTexts
{
    public static string NameBy(this ItemKeyProvider item, DSVarGetter<string>? getter) =>
        getter is null ? item.GetItemName() : getter.Get(item.GetDefaultKeeperItemContext())!.Value;

    public static string WithProgress(this IMission mission, string text) =>
        text.Replace("<current>", $"{mission.GetCurrentProgress():0}").Replace("<target>", $"{mission.GetTargetProgress():0}");

    public static string DepthProgress(this IMission mission) =>
        $"{mission.GetCurrentProgress().RoundToInt()}m / {mission.GetTargetProgress().RoundToInt()}m";
}
