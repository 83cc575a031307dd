namespace Blastrix;

/// <summary>A condition that the player works towards, such as a goal of a mission or a lock.</summary>
public interface IMission
{
    bool IsCompleted();
    float GetTargetProgress();
    float GetCurrentProgress();
    string? GetName();
    string? GetDescription();
    string? GetProgressText();
}

public interface IUnlockableMission
{
    /// <summary>Sets the condition to fulfilled.</summary>
    void Unlock();
}

/// <summary>A mission that only checks its condition between start and stop.</summary>
public interface IStartableMission
{
    bool IsStarted { get; }
    void Start(string startID);
    void Stop();
}

public interface ICompleteFirstTimeInforming
{
    /// <summary>Raised once, when the condition is first fulfilled, with the key of the mission or of the item that was unlocked.</summary>
    event Action<string> OnCompletedFirstTime;
}

/// <summary>A mission that saves data of its own.</summary>
public interface IPersistentMissionData
{
    void SaveData();
}

/// <summary>Decides whether a mission is available yet.</summary>
public interface IMissionStatusProvider
{
    int DisplayPriority { get; }
    bool IsMissionAvailable();
}

/// <summary>A mission that tells its displays when to refresh.</summary>
public interface IDisplayUpdatingMission
{
    event Action OnDisplayUpdateRequested;
    void RegisterToUpdateRequestList(object requester);
    void UnRegisterFromUpdateRequestList(object requester);
}

/// <summary>Tracks which missions of a section have paid their reward.</summary>
public interface IMissionsClaimedInfoProvider : IBindableData
{
    event Action<ItemKeyProvider> OnMissionClaimed;
    bool IsMissionClaimed(ItemKeyProvider missionKey);
    /// <summary>Does not save: the caller saves the claim together with its reward.</summary>
    void ClaimMission(ItemKeyProvider missionKey);
    void SaveData(string? categoryID);
}
