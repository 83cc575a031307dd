namespace Blastrix;

/// <summary>Picks missions out of a list by their state, keeping their order.</summary>
public static class MissionUtility
{
    /// <summary>The first available missions that are still to be completed or claimed.</summary>
    public static List<ItemKeyProvider> GetNonCompletedOrNotCollectedMissionList(IEnumerable<ItemKeyProvider> missions,
        IMissionsClaimedInfoProvider claimedInfoProvider, int count) => missions
        .Where(key => Of(key).IsMissionAvailable && !(claimedInfoProvider.IsMissionClaimed(key) && Of(key).IsCompleted))
        .Take(count).ToList();

    /// <summary>The missions whose reward is waiting, available or not.</summary>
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

    /// <summary>The items of the list itself, without those of its sub-lists.</summary>
    internal static IEnumerable<ItemKeyProvider> OwnItems(this ItemRepresentationList list) =>
        list.Pairs.Select(pair => pair.KeyProvider).OfType<ItemKeyProvider>();

    /// <summary>Every item of the list and its sub-lists once. A missing list has none.</summary>
    internal static IEnumerable<ItemKeyProvider> DistinctItems(this ItemRepresentationList? list) =>
        list?.GetRepresentationsWithSubLists().Select(pair => pair.KeyProvider).OfType<ItemKeyProvider>()
            .DistinctBy(item => item.Key) ?? [];

    static DS_MissionItem Of(ItemKeyProvider mission) => mission.GetDataSet<DS_MissionItem>();
}
