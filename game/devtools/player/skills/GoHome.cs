namespace Blastrix;

/// <summary>Ends the run when the cargo is full or the bombs or the energy are gone. It declines the offers to go on.</summary>
sealed class GoHome : Skill
{
    public override bool IsDue => PlayerStatus.IsInRun && Reason is not null;

    RunEnding? Reason => Round.Ending
        ?? (PlayerStatus.IsCargoFull ? RunEnding.CargoFull
            : PlayerStatus.IsOutOfEnergy ? RunEnding.OutOfEnergy
            : PlayerStatus.DefaultBombsLeft == 0 ? RunEnding.OutOfBombs : null);

    public override async Task Act()
    {
        Round.Ending = Reason;
        if (await Hands.Push("GoHome")) await Hands.WaitUntil(() => !PlayerStatus.IsInRun, 5);
    }
}
