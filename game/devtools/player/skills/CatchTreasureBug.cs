namespace Blastrix;

/// <summary>Digs towards a treasure bug, following the arrow on the HUD, and bombs it once it is in reach.</summary>
sealed class CatchTreasureBug : FightEnemies
{
    const float StrikingDistance = 1.3f, HighestClimb = 4, Patience = 35;

    IActor? _chased;
    float _giveUpTime;

    public static IEnumerable<IActor> Bugs => ActorUtility.GetGlobalList("TreasureBugs") ?? [];

    protected override IActor? Target
    {
        get
        {
            // A reference to a bug that is gone would keep its whole map in memory.
            if (_chased is { IsRunning: false }) _chased = null;
            return Bugs.FirstOrDefault(bug => WayTo(bug).Y < HighestClimb && (bug != _chased || Clock.RealNow < _giveUpTime));
        }
    }

    public override async Task Act()
    {
        if (Target is not { } bug) return;
        if (bug != _chased) (_chased, _giveUpTime) = (bug, Clock.RealNow + Patience);
        Player.Mine.Look();
        var cell = MineMemory.CellOf(bug.MovementTransform.Position.XY());
        if (!IsWithinReach() && await Player.Legs.HeadFor(cell, IsWithinReach)) return;
        // A thin wall may prevent the unit from getting close enough, so blast it.
        if (!await Strike(bug) && bug.IsRunning && PlayerStatus.IsInRun) await Player.Legs.Blast(cell);

        bool IsWithinReach() => !bug.IsRunning || WayTo(bug).Length() < StrikingDistance;
    }
}
