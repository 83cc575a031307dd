namespace Blastrix;

/// <summary>
/// Handles a boss's chamber before and after the fight: waits during the long fall and the entrance scene, follows the guide line to the
/// golem and to the prizes, and goes home from Razivod's cave if it has no wings.
/// </summary>
sealed class CrossBossArena : Skill
{
    /// <summary>A prize with a greater difference in height belongs to another chamber.</summary>
    const float Sight = 14;
    /// <summary>Razivod's chamber starts in the rock above the long fall, where the unit still has to dig its way into the shaft.</summary>
    const float ShaftDepth = 720;

    public override bool IsDue => PlayerStatus.IsInRun && (Goal is not null || IsInClosedCave);

    static Vector2? Goal => Places.Awake<State_PlayerGuideLine>().Where(line => line.IsRunning)
        .Select(line => (Vector2?)line.transform.Position.XY() - PlayerStatus.Position)
        .FirstOrDefault(way => way!.Value.Y is > -Sight and < 2);

    static bool IsInClosedCave => PlayerStatus.Depth > ShaftDepth && Places.Awake<Actor_BasePlanetRazivodFall>()
        .Exists(cave => cave.IsRunning && cave.UserActor!.GetDataSet<DS_InterLayer>().LockRequestingActors.Count > 0);

    static bool IsTurnedAway => DS_StoryFlowGlobal.GlobalSingle is var story && !story.IsFallingToRazivodCave
        && !story.Ability_FallRequired!.GetDataSet<DS_LockedItem>().IsUnlocked
        && GlobalServices.GetService<IMissionsController>().IsMissionSectionUnlocked(story.MissionSection_RazivodFall!);

    public override async Task Act()
    {
        Hands.Steer(Goal is { } way ? new(way.X, 0) : Vector2.Zero);
        await Hands.Wait(0.1f);
        if (Goal is null && IsInClosedCave && IsTurnedAway) await Hands.Push("GoHome", patience: 0);
    }
}
