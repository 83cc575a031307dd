namespace Blastrix;

/// <summary>Waits while the haul is counted, and sells it at the normal price, or with a ticket at a better one.</summary>
sealed class SellHaul : Skill
{
    const float TimeToWatch = 2, LongestSale = 10;

    public override bool IsDue => !PlayerStatus.IsInRun && Hands.CanPush("Sell");

    bool SpendsTicket => Player.SpendsTickets && PlayerStatus.Tickets > 0;

    public override async Task Act()
    {
        var coins = PlayerStatus.Coins;
        await Hands.Wait(TimeToWatch);
        if (SpendsTicket && await Hands.Push("Total/Multiply", patience: 0))
            await Hands.WaitUntil(() => Hands.CanPush("Total/Next"), LongestSale);
        else await Hands.Push("Sell");
        await Hands.WaitUntil(() => PlayerStatus.Coins > coins, 5);
        Round.Haul += PlayerStatus.Coins - coins;
    }
}
