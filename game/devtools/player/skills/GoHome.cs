namespace Blastrix;

/// <summary>
/// Ends the run when the cargo is full, the bombs or the energy are used up, or a wreck would cost part of the haul. It declines the offers
/// to continue.
/// </summary>
sealed class GoHome : Skill
{
    const float AlarmingHealth = 0.15f;

    public override bool IsDue => PlayerStatus.IsInRun && Reason is not null;

    RunEnding? Reason => Round.Ending
        ?? (PlayerStatus.IsCargoFull ? RunEnding.CargoFull
            : PlayerStatus.IsOutOfEnergy ? RunEnding.OutOfEnergy
            : PlayerStatus.DefaultBombsLeft == 0 ? RunEnding.OutOfBombs
            : PlayerStatus.HealthShare < AlarmingHealth && PlayerStatus.PiecesCarried > 0 ? RunEnding.NearlyWrecked : null);

    public override async Task Act()
    {
        Round.Ending = Reason;
        if (await Hands.Push("GoHome")) await Hands.WaitUntil(() => !PlayerStatus.IsInRun, 5);
    }
}

/// <summary>Aborts a run that leads nowhere, whatever the player was doing. The next one starts fresh.</summary>
sealed class GiveUp : Skill
{
    const float LongestRun = 480, LongestOnTheSpot = 50, Spot = 5;

    (Vector2 Place, int Pieces, float Since) _spot;

    public override bool IsDue
    {
        get
        {
            if (!PlayerStatus.IsInRun) _spot.Since = Clock.RealNow;
            else if (Vector2.Distance(_spot.Place, PlayerStatus.Position) > Spot || Round.Pieces != _spot.Pieces
                || PassChamber.Chamber is not null || Player.Doing is CrossVoid)
                _spot = (PlayerStatus.Position, Round.Pieces, Clock.RealNow);
            return PlayerStatus.IsInRun && (Round.RunSeconds > LongestRun || Clock.RealNow > _spot.Since + LongestOnTheSpot)
                && Hands.CanPush("GoHome");
        }
    }

    public override async Task Act()
    {
        Round.Ending = RunEnding.Stuck;
        Player.Mine.MarkMishap();
        if (await Hands.Push("GoHome")) await Hands.WaitUntil(() => !PlayerStatus.IsInRun, 5);
    }
}
