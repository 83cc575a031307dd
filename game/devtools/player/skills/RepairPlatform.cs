namespace Blastrix;

/// <summary>Goes to a ruined platform that it knows of and can pay for, and makes it the base.</summary>
sealed class RepairPlatform : Skill
{
    const float GiveUpAfter = 90;

    (PlayerRound? Round, float Since) attempt;

    public override bool IsDue => PlayerStatus.IsInRun && KnownPlatform.WantedWith(Player.Mine)?.Price <= PlayerStatus.Coins
        && (attempt.Round != Round || Round.RunSeconds < attempt.Since + GiveUpAfter);

    public override async Task Act()
    {
        if (attempt.Round != Round) attempt = (Round, Round.RunSeconds);
        var ruin = KnownPlatform.WantedWith(Player.Mine)!;
        if (!Hands.CanPush("Establish"))
        {
            // On the deck beside the hatch, where the floor cannot give way.
            var stand = MineMemory.CellOf(ruin.Position + new Vector2(PlayerStatus.Position.X < ruin.Position.X ? -1.8f : 1.8f, 0.9f));
            if (!await Player.Legs.HeadFor(stand, until: () => Hands.CanPush("Establish"))) attempt.Since = float.MinValue;
        }
        else if (await Hands.Push("Establish", patience: 0) && await Hands.WaitUntil(() => ruin.IsBase, 5)) Round.Bought.Add(ruin.Key.name);
    }
}
