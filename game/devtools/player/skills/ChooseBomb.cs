namespace Blastrix;

/// <summary>Takes a special bomb from the bag once a run. The game goes back to the default bomb when those are used up.</summary>
sealed class ChooseBomb : Skill
{
    PlayerRound? chosen;

    public override bool IsDue => PlayerStatus.IsInRun && chosen != Round && PlaceInBag > 0 && Hands.CanPush("Inventory");

    /// <summary>Only the first nine have a digit.</summary>
    static int PlaceInBag => PlayerStatus.Unit.SelectedBombKeys.Take(9).ToList().FindLastIndex(bomb => bomb.GetCountInDefaultInventory() > 0);

    public override async Task Act()
    {
        chosen = Round;
        if (!await Hands.Push("Inventory")) return;
        await Hands.Wait(1);
        await Hands.Tap(Key.Digit1 + PlaceInBag);
        await Hands.WaitUntil(() => Hands.CanPush("GoHome"), 2);
    }
}
