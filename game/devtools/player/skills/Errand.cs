namespace Blastrix;

/// <summary>
/// Digs to a place on the minimap as soon as the Power is sufficient. If it has fallen past the place, it comes back in the next run.
/// </summary>
abstract class Errand : Skill
{
    const float SecondsARun = 90, HighestClimb = 4;
    /// <summary>The maximum distance of a place below the record depth.</summary>
    const float Foresight = 25;
    const int MaxRuns = 4, MaxFailedRides = 2;

    readonly Dictionary<Vector2, int> _runs = [];
    (PlayerRound? Round, Vector2 Place, float Seconds) _attempt;

    public override bool IsDue => PlayerStatus.IsInRun && Next(below: PlayerStatus.Position.Y + HighestClimb) is not null;
    public override float? ErrandDepth =>
        -Next(below: 0)?.Y is { } depth && Player.Memory.Tried.GetValueOrDefault(RideTo(depth)) < MaxFailedRides ? depth : null;

    /// <summary>The places that are still worth a visit, best first.</summary>
    protected abstract IEnumerable<Vector2> Goals { get; }

    /// <summary>Records that the pipe did not bring the unit above this place. After a few failures, the player no longer tries.</summary>
    public static void NoteFailedRide(PlayerMemory memory, float depth) =>
        memory.Tried[RideTo(depth)] = memory.Tried.GetValueOrDefault(RideTo(depth)) + 1;

    static string RideTo(float depth) => $"{DS_MapLoad.GlobalSingle.ActiveMap?.name} ride to {depth:0}";

    public override async Task Act()
    {
        var (goal, start) = (Next(below: PlayerStatus.Position.Y + HighestClimb)!.Value, Clock.RealNow);
        if (!IsAttempting(goal)) (_attempt, _runs[goal]) = ((Round, goal, 0), _runs.GetValueOrDefault(goal) + 1);
        Player.Mine.Look();
        _attempt.Seconds += await Approach(goal) ? Clock.RealNow - start : SecondsARun;
    }

    /// <summary>Takes the next step. Returns false if there is nothing more to do in this run.</summary>
    protected abstract Task<bool> Approach(Vector2 goal);

    Vector2? Next(float below) => Goals.Where(goal => goal.Y < below && IsWithinReach(goal)
        && (IsAttempting(goal) ? _attempt.Seconds < SecondsARun : _runs.GetValueOrDefault(goal) < MaxRuns)).Cast<Vector2?>()
        .FirstOrDefault();

    bool IsAttempting(Vector2 goal) => _attempt.Round == Round && _attempt.Place == goal;
    bool IsWithinReach(Vector2 goal) => -goal.Y < Player.Mine.Deepest + Foresight && -goal.Y < PlayerStatus.TooWeakDepth;
}

/// <summary>Goes to each machine that unlocks an ability. <see cref="AnswerPanels"/> presses the button there.</summary>
sealed class VisitMachine : Errand
{
    (MineMemory? Mine, List<Actor_AbilityGainMachine> All) _machines;

    protected override IEnumerable<Vector2> Goals
    {
        get
        {
            if (_machines.Mine != Player.Mine) _machines = (Player.Mine, [.. Places.Mapped<Actor_AbilityGainMachine>()]);
            return _machines.All.Where(machine => !machine.Ability.GetDataSet<DS_LockedItem>().IsUnlocked)
                .Select(machine => machine.transform.Position.XY() + new Vector2(0, 0.5f));
        }
    }

    protected override async Task<bool> Approach(Vector2 goal)
    {
        if (PlayerStatus.Unit.ExplosionBlockers.Count == 0)
            return await Player.Legs.HeadFor(MineMemory.CellOf(goal), () => Hands.CanPush("StepIn"));
        Hands.Steer(Vector2.Zero);
        await Hands.Wait(0.5f);
        return true;
    }
}

/// <summary>
/// While a mission requires a treasure bug, stays at a depth where they appear. <see cref="CatchTreasureBug"/> does the rest.
/// </summary>
sealed class LureTreasureBug : Errand
{
    const float Band = 2, Patience = 3;

    (MineMemory? Mine, List<Vector2> All) _haunts;

    /// <summary>A bug is worth at most one ride.</summary>
    public override float? ErrandDepth =>
        base.ErrandDepth is { } depth && KnownPlatform.All.Count(platform => platform.IsOwned && platform.Depth > depth) <= 1
            ? depth : null;

    protected override IEnumerable<Vector2> Goals
    {
        get
        {
            if (!IsAskedFor) return [];
            if (_haunts.Mine != Player.Mine)
                _haunts = (Player.Mine,
                    [.. Places.Mapped<Transform>().Where(IsHaunt).Select(place => place.Position.XY()).OrderBy(place => place.Y)]);
            return _haunts.All.Where(place => -place.Y < Player.Mine.Deepest).Take(1);
        }
    }

    static bool IsAskedFor => GlobalDataSets.GetDataSet<DS_TreasureBugStatPersistent>().CaughtTreasureBugCount == 0
        && GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().ApplicationPlayDuration > State_TreasureBug_Spawn.SpawnCooldown;

    static bool IsHaunt(Transform place) => place.GetComponentInChildren<State_TreasureBug_Spawn>(includeInactive: true) is not null;

    protected override async Task<bool> Approach(Vector2 goal)
    {
        if (Math.Abs(PlayerStatus.Position.Y - goal.Y) < Band)
        {
            Hands.Steer(Vector2.Zero);
            return await Hands.WaitUntil(() => Math.Abs(PlayerStatus.Position.Y - goal.Y) > Band || CatchTreasureBug.Bugs.Any(), Patience)
                && !CatchTreasureBug.Bugs.Any();
        }
        // Dig into rock, because in a shaft the unit would fall past that depth.
        var routes = new Routes(Player.Mine);
        var path = routes.Explore().Where(way => way.Cell.Y == MineMemory.CellOf(goal).Y && Player.Mine[way.Cell] == MineCell.Rock)
            .Select(way => routes.PathTo(way.Cell)).FirstOrDefault();
        if (path is not null) await Player.Legs.Follow(path);
        return path is not null;
    }
}
