namespace Blastrix;

/// <summary>Watches the haul being counted, and sells it at the plain price.</summary>
sealed class SellHaul : Skill
{
    const float TimeToWatch = 2;

    public override bool IsDue => !PlayerStatus.IsInRun && Hands.CanPush("Sell");

    public override async Task Act()
    {
        var coins = PlayerStatus.Coins;
        await Hands.Wait(TimeToWatch);
        await Hands.Push("Sell");
        await Hands.WaitUntil(() => PlayerStatus.Coins > coins, 5);
        Round.Haul += PlayerStatus.Coins - coins;
    }
}
