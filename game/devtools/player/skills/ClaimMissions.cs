/*
 * Claims completed missions in one visit per round, marking the round first so that a failed visit
 * is not repeated. An open panel makes the skill due regardless of that mark, so a later turn can
 * still close one left behind.
 */
namespace Blastrix;

/// <summary>Opens the mission panel once per stay at the base if there is a reward, and scrolls through it to claim them all.</summary>
sealed class ClaimMissions : Skill
{
    const string Tab = "MissionTab", Claim = "MissionPanel/Claim", Close = "MissionPanel/Close";
    const float LongestSearch = 6;

    PlayerRound? _visited;

    public override bool IsDue => Hands.CanPush(Close) || _visited != Round && IsInMenu && Hands.CanPush(Tab) && IsAnyWaiting;

    static bool IsAnyWaiting => GlobalServices.GetService<IMissionsController>().GetActiveMissionSections().Any(section =>
        MissionUtility.GetCompletedAndNotCollectedMissionList(section.GetDataSet<DS_MissionSection>().Missions,
            section.GetDataSet<IMissionsClaimedInfoProvider>()).Count > 0);

    public override async Task Act()
    {
        _visited = Round;
        if (!Hands.CanPush(Close)) await Hands.MustPush(Tab);
        await Hands.Wait(1);
        while (IsAnyWaiting && await ScrollToClaim() && await Hands.Push(Claim)) Round.Claimed.Add("mission");
        await Hands.Push(Close);
    }

    async Task<bool> ScrollToClaim()
    {
        if (Hands.CanPush(Claim)) return true;
        // Keeps scrolling until a claim button can be pushed or six seconds pass. Steering must
        // return to zero either way, or the input would stay held.
        Hands.Steer(-Vector2.UnitY);
        var isInView = await Hands.WaitUntil(() => Hands.CanPush(Claim), LongestSearch);
        Hands.Steer(Vector2.Zero);
        return isInView;
    }
}
