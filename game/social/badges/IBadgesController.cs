namespace Blastrix;

/// <summary>A rank that a number of badges earns. Its place in the list is its index, and index 0 stands for having none.</summary>
public class PlayerTitle
{
    public string Title = "";
    public int BadgeCondition;
    public Sprite? Icon;
}

/// <summary>Awards badges and titles, and knows which of them the player shows.</summary>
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
    /// <summary>Takes back the notice about new badges.</summary>
    void RemoveBadgePointNotifications();
    void SetCurrentTitleIndex(int index);
    /// <summary>By ascending number of badges.</summary>
    IReadOnlyList<PlayerTitle> PlayerTitles { get; }
    void EvaluateBadges();
    void EvaluateTitles();
    /// <summary>False during the first lessons.</summary>
    bool CanUnlockBadgesAndTitles();
    /// <summary>Raised with the index of the title that has just been reached.</summary>
    event Action<int>? OnTitleUnlocked;
}
