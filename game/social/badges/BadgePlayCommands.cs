namespace Blastrix;

static class BadgePlayCommands
{
    /// <summary>Awards a badge without completing its mission.</summary>
    [PlayCommand("earn-badge")]
    static void EarnBadge(ItemKeyProvider badge)
    {
        var badges = (APS_BadgesController)GlobalServices.GetService<IBadgesController>();
        badges.TryUnlockBadge(badge);
        badges.EvaluateTitles();
    }
}
