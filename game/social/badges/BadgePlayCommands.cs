namespace Blastrix;

static class BadgePlayCommands
{
    /// <summary>Awards a badge, whatever its mission says.</summary>
    [PlayCommand("earn-badge")]
    static void EarnBadge(ItemKeyProvider badge)
    {
        var badges = (APS_BadgesController)GlobalServices.GetService<IBadgesController>();
        badges.TryUnlockBadge(badge);
        badges.EvaluateTitles();
    }
}
