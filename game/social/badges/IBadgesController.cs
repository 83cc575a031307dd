namespace Blastrix;

/// <summary>A title for a certain number of badges. Its index is that in the list; index 0 means no title.</summary>
public class PlayerTitle
{
    public string Title = "";
    public int BadgeCondition;
    public Sprite? Icon;
}

/// <summary>Awards badges and titles, and stores which of them the player displays.</summary>
public interface IBadgesController
{
    bool IsBadgeCompleted(ItemKeyProvider badgeKey);
    bool IsBadgeCompleted(string badgeMinimizedKey);
    IReadOnlyList<string> GetCompletedBadgeMinimizedKeys();
    void SetSelectedBadgeId(string badgeMinimizedKey);
    string? GetSelectedBadgeId();
    int GetSelectedTitleIndex();
    /// <summary>The highest title that the player has reached.</summary>
    int GetCurrentTitleIndex();
    void SetSelectedTitleIndex(int index);
    /// <summary>Removes the notice about new badges.</summary>
    void RemoveBadgePointNotifications();
    void SetCurrentTitleIndex(int index);
    /// <summary>Sorted by the required number of badges.</summary>
    IReadOnlyList<PlayerTitle> PlayerTitles { get; }
    void EvaluateBadges();
    void EvaluateTitles();
    /// <summary>False during the first tutorial.</summary>
    bool CanUnlockBadgesAndTitles();
    /// <summary>Raised with the index of the title that has just been reached.</summary>
    event Action<int>? OnTitleUnlocked;
}
