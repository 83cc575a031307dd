namespace Blastrix;

/// <summary>The global service that unlocks mission sections and answers questions about them. Queries are not cached.</summary>
public interface IMissionsController : IBindableData
{
    /// <summary>Not raised for sections that are already unlocked when the service begins.</summary>
    event Action<ItemKeyProvider> OnMissionSectionUnlocked;

    void UnlockMissionSection(ItemKeyProvider missionSectionKey);
    bool IsMissionSectionUnlocked(ItemKeyProvider missionSectionKey);
    bool IsMissionSectionClaimed(ItemKeyProvider missionSectionKey);
    bool IsMissionSectionAllMissionsCompleted(ItemKeyProvider missionSectionKey);
    bool IsMissionCompleted(ItemKeyProvider missionKey);
    /// <summary>Always false for a mission whose section is not shown in the mission panel.</summary>
    bool IsMissionClaimed(ItemKeyProvider missionKey);
    bool IsAnyStoryMissionSectionUnlocked();
    /// <summary>The sections of the mission panel that are unlocked and still have something to claim.</summary>
    List<ItemKeyProvider> GetActiveMissionSections();
}
