/*
 * Answers from the saved lists of earned and seen entries, and treats missing data as nothing
 * unseen; a separate check tells whether a rectangle lies in a viewport.
 */
namespace Blastrix;

/// <summary>Checks whether there are badges or titles that the player has not seen yet.</summary>
public static class BadgeNotificationUtility
{
    /// <summary>
    /// An earned key without a badge in the list is skipped.
    /// </summary>
    public static bool HasUnseenBadge(DS_BadgeGlobalPersistent? earned, DS_BadgeGlobal? badges) =>
        earned is not null && badges is not null && earned.CompletedBadgeMinimizedKeys
            .Any(key => !earned.IsBadgeSeen(key) && badges.GetBadgeItemKpByMinimizedKey(key) is not null);

    /// <summary>
    /// A current title of 3 checks indexes 1 to 3. Max turns a negative index into an empty range,
    /// where Range would throw.
    /// </summary>
    public static bool HasUnseenTitle(DS_BadgeGlobalPersistent? earned, DS_PlayerDBPersistent? profile) =>
        earned is not null && profile is not null
        && Enumerable.Range(1, Math.Max(profile.CurrentTitleIndex.Value, 0)).Any(index => !earned.IsTitleSeen(index));

    /// <summary>Touching edges count as visible.</summary>
    public static bool IsRectVisibleInViewport(RectTransform? target, RectTransform? viewport)
    {
        if (target is null || viewport is null || !target.sceneObject.IsActive) return false;
        var (seen, view) = (target.RectIn(viewport), viewport.Rect);
        return seen.Min.X <= view.Max.X && seen.Max.X >= view.Min.X && seen.Min.Y <= view.Max.Y && seen.Max.Y >= view.Min.Y;
    }
}
