namespace Blastrix;

/// <summary>Goes to a ruined platform that it knows and can pay for, and makes it the base.</summary>
sealed class RepairPlatform : Skill
{
    const float GiveUpAfter = 90, Sight = 12;

    (PlayerRound? Round, KnownPlatform? InSight, float Since) _attempt;
    PlayerRound? _slipped;

    public override bool IsDue => PlayerStatus.IsInRun && !IsRocketReady && KnownPlatform.WantedWith(Player.Mine) is { } ruin
        && ruin.Price <= PlayerStatus.Coins && PlayerStatus.Depth < ruin.Depth + Sight
        && (IsNewAttempt(ruin) || Round.RunSeconds < _attempt.Since + GiveUpAfter);

    /// <summary>Then there is nothing left to do below it.</summary>
    static bool IsRocketReady => RocketProgress.HasEnoughFuel && !RocketProgress.IsLaunched;

    public override async Task Act()
    {
        var ruin = KnownPlatform.WantedWith(Player.Mine)!;
        if (IsNewAttempt(ruin)) _attempt = (Round, IsInSight(ruin) ? ruin : null, Round.RunSeconds);
        if (IsOnDeck(ruin) && !Hands.CanPush("Establish"))
        {
            // Stop here, or the unit would roll past the offer.
            Hands.Steer(Vector2.Zero);
            await Hands.WaitUntil(() => Hands.CanPush("Establish"), 0.6f);
        }
        if (!Hands.CanPush("Establish"))
        {
            // It was steered down through the hatch, into an old shaft. The next run digs down beside that shaft.
            if (_slipped != Round && PlayerStatus.Depth > ruin.Depth + 1)
            {
                _slipped = Round;
                Player.Mine.MarkSlip(ruin.Position);
            }
            // On the deck beside the hatch.
            var stand = MineMemory.CellOf(ruin.Position + new Vector2(PlayerStatus.Position.X < ruin.Position.X ? -1.8f : 1.8f, 0.9f));
            if (!await Player.Legs.HeadFor(stand, until: () => Hands.CanPush("Establish"))) _attempt.Since = float.MinValue;
        }
        else if (await Hands.Push("Establish", patience: 0) && await Hands.WaitUntil(() => ruin.IsBase, 5)) Round.Bought.Add(ruin.Key.name);
    }

    /// <summary>A player that has given up on the way there tries again when it happens to pass the ruin.</summary>
    bool IsNewAttempt(KnownPlatform ruin) => _attempt.Round != Round || IsInSight(ruin) && _attempt.InSight != ruin;

    static bool IsOnDeck(KnownPlatform ruin) => PlayerStatus.Position - ruin.Position is { X: > -5 and < 5, Y: > 0 and < 1.5f };

    static bool IsInSight(KnownPlatform ruin) => Math.Abs(ruin.Depth - PlayerStatus.Depth) < Sight;
}
