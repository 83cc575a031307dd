namespace Blastrix;

/// <summary>Drops a few times when the unit is on the plinko board, and then goes home.</summary>
sealed class PlayPlinko : Skill
{
    const int Drops = 3;
    const float LongestFall = 10;

    public override bool IsDue => PlayerStatus.IsInRun && Round.Ending is null
        && BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixMovementController>().ActiveModule is Actor_HiddenTilePlinkoControl;

    public override async Task Act()
    {
        Hands.Steer(Vector2.Zero);
        for (var drop = 1; drop <= Drops; drop++)
        {
            await Hands.Wait(drop / 2f);
            await Hands.Tap(Key.Space);
            if (!await Hands.Push("DropAgain", LongestFall)) break;
        }
        Round.Ending = RunEnding.NothingLeft;
    }
}
