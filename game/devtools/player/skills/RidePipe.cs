namespace Blastrix;

/// <summary>Begins a run with a ride up the base's pipe: once out of curiosity, and then when the ground below has run out.</summary>
sealed class RidePipe : Skill
{
    const float GiveUpAfter = 10;
    /// <summary>With more ground than this between its record and the line, it digs on below.</summary>
    const float LeastNewGround = 10;

    PlayerRound? tried;
    bool hasRidden;

    public override bool IsDue => PlayerStatus.IsInRun && tried != Round;

    bool IsWorkedOut =>
        Player.Timeline.Finished is [.., { Ending: RunEnding.NothingLeft }] && PlayerStatus.TooWeakDepth - Player.Mine.Deepest < LeastNewGround;

    public override async Task Act()
    {
        tried = Round;
        if (KnownPlatform.All.Skip(1).FirstOrDefault(platform => platform.IsBase) is not { } home || hasRidden && !IsWorkedOut) return;

        await Hands.Wait(1);
        Player.Mine.Look();
        for (var end = Clock.RealNow + GiveUpAfter; !Hands.CanPush("RideUp");)
            if (Clock.RealNow > end || !await Player.Legs.HeadFor(MineMemory.CellOf(home.PipePosition), () => Hands.CanPush("RideUp"))) return;
        if (!await Hands.Push("RideUp", patience: 0)) return;
        hasRidden = true;
        Round.Unlocked.Add("a pipe ride");
        await Hands.WaitUntil(() => !GlobalDataSets.GetDataSet<DS_TerrainSectionsControl>().IsTraveling, 30);
    }
}
