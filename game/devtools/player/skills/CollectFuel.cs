namespace Blastrix;

/// <summary>Drains the fuel pockets from top to bottom, and goes home when there is enough for the rocket.</summary>
sealed class CollectFuel(FollowStory story) : Skill
{
    const float GiveUpAfter = 200, SecondsAtPocket = 35, Reach = 6, HighestClimb = 8;
    /// <summary>The pockets contain more than the rocket needs, so a few drops may remain in each.</summary>
    const int Dregs = 3;

    readonly Dictionary<Actor_FluidGroup, float> _secondsSpent = [];
    (PlayerRound? Round, List<Actor_FluidGroup> All) _pockets;
    PlayerRound? _givenUp;

    public override bool IsDue => PlayerStatus.IsInRun && story.NeedsFuel && _givenUp != Round
        && (RocketProgress.HasGatheredEnoughFuel || (Next is null ? HasPassedTheRest : Round.RunSeconds < GiveUpAfter));
    public override float? ErrandDepth => story.NeedsFuel ? -Wanted.FirstOrDefault()?.transform.Position.Y : null;

    Actor_FluidGroup? Next => Wanted.FirstOrDefault(pocket => pocket.transform.Position.Y < PlayerStatus.Position.Y + HighestClimb);

    /// <summary>If the Power is too low for the last pocket, the rest of the run is better spent on ore.</summary>
    bool HasPassedTheRest => Wanted.Any() && -_pockets.All[^1].transform.Position.Y < PlayerStatus.TooWeakDepth;

    IEnumerable<Actor_FluidGroup> Wanted
    {
        get
        {
            if (_pockets.Round != Round)
            {
                _pockets = (Round, [.. Places.Prepared<Actor_FluidGroup>().OrderByDescending(pocket => pocket.transform.Position.Y)]);
                _secondsSpent.Clear();
            }
            var dregs = _pockets.All.Exists(pocket => pocket.DropsLeft > Dregs) ? Dregs : 0;
            return _pockets.All.Where(pocket => _secondsSpent.GetValueOrDefault(pocket) is var seconds and < SecondsAtPocket
                && pocket.DropsLeft > (seconds is > 0 and < SecondsAtPocket / 2 ? 0 : dregs)
                && -pocket.transform.Position.Y < PlayerStatus.TooWeakDepth);
        }
    }

    public override async Task Act()
    {
        if (RocketProgress.HasGatheredEnoughFuel)
        {
            Round.Ending = RunEnding.Errand;
            return;
        }
        if (Next is not { } pocket)
        {
            // It has fallen past the other pockets. If it cannot fly back, it digs for ore in this run, which also opens other ways.
            var missed = Wanted.Last().transform.Position.XY();
            if (await Player.Legs.FlyTo(MineMemory.CellOf(missed))) return;
            Player.Mine.MarkSlip(missed);
            _givenUp = Round;
            return;
        }
        var start = Clock.RealNow;
        var drop = pocket.IsRunning ? pocket.SpawnedFluids.OfType<FluidActor>().MinBy(DistanceTo) : null;
        Player.Mine.Look();
        var hasWay = await Player.Legs.HeadFor(MineMemory.CellOf((drop ?? (Actor)pocket).transform.Position.XY()));
        if (!hasWay) _secondsSpent[pocket] = SecondsAtPocket;
        else if (PlayerStatus.IsInRun && (DistanceTo(pocket) < Reach || _secondsSpent.ContainsKey(pocket)))
            _secondsSpent[pocket] = _secondsSpent.GetValueOrDefault(pocket) + Clock.RealNow - start;
    }

    static float DistanceTo(Actor thing) => Vector2.Distance(thing.transform.Position.XY(), PlayerStatus.Position);
}
