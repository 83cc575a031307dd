namespace Blastrix;

/// <summary>Filters missions by their state and keeps their order.</summary>
public static class MissionUtility
{
    /// <summary>Returns the first available missions that are not yet completed or not yet claimed.</summary>
    public static List<ItemKeyProvider> GetNonCompletedOrNotCollectedMissionList(IEnumerable<ItemKeyProvider> missions,
        IMissionsClaimedInfoProvider claimedInfoProvider, int count) => missions
        .Where(key => Of(key).IsMissionAvailable && !(claimedInfoProvider.IsMissionClaimed(key) && Of(key).IsCompleted))
        .Take(count).ToList();

    /// <summary>Returns the missions with an unclaimed reward, whether or not they are available.</summary>
    public static List<ItemKeyProvider> GetCompletedAndNotCollectedMissionList(IEnumerable<ItemKeyProvider> missions,
        IMissionsClaimedInfoProvider claimedInfoProvider) =>
        [.. missions.Where(key => !claimedInfoProvider.IsMissionClaimed(key) && Of(key).IsCompleted)];

    public static List<ItemKeyProvider> GetCompletedMissionList(IEnumerable<ItemKeyProvider> missions) =>
        [.. missions.Where(key => Of(key) is { IsMissionAvailable: true, IsCompleted: true })];

    public static List<ItemKeyProvider> GetNonCompletedOrNotCollectedMissionList(ItemRepresentationList missions,
        IMissionsClaimedInfoProvider claimedInfoProvider, int count) =>
        GetNonCompletedOrNotCollectedMissionList(missions.KeyDictionary.Values, claimedInfoProvider, count);

    public static List<ItemKeyProvider> GetCompletedAndNotCollectedMissionList(ItemRepresentationList missions,
        IMissionsClaimedInfoProvider claimedInfoProvider) =>
        GetCompletedAndNotCollectedMissionList(missions.KeyDictionary.Values, claimedInfoProvider);

    public static List<ItemKeyProvider> GetCompletedMissionList(ItemRepresentationList missions) =>
        GetCompletedMissionList(missions.KeyDictionary.Values);

    /// <summary>Returns the items of the list itself, without its sub-lists.</summary>
    internal static IEnumerable<ItemKeyProvider> OwnItems(this ItemRepresentationList list) =>
        list.Pairs.Select(pair => pair.KeyProvider).OfType<ItemKeyProvider>();

    /// <summary>Returns every item of the list and its sub-lists once; empty for null.</summary>
    internal static IEnumerable<ItemKeyProvider> DistinctItems(this ItemRepresentationList? list) =>
        list?.GetRepresentationsWithSubLists().Select(pair => pair.KeyProvider).OfType<ItemKeyProvider>()
            .DistinctBy(item => item.Key) ?? [];

    static DS_MissionItem Of(ItemKeyProvider mission) => mission.GetDataSet<DS_MissionItem>();
}
