/*
 * Pushes buttons in two cases: the one in `Player.Hand` while a tutorial shows it, and otherwise
 * an exit of an open panel, after a pause in which the hand may return.
 */
namespace Blastrix;

/// <summary>Reads a tutorial's caption and presses the button that it points at.</summary>
sealed class FollowTheHand : Skill
{
    const float TimeToRead = 1.5f;

    public override bool IsDue => Player.Hand is not null;

    public override async Task Act()
    {
        var (button, coins) = (Player.Hand!, PlayerStatus.Coins);
        Hands.Steer(Vector2.Zero);
        await Hands.Wait(TimeToRead);
        // The hand may have moved on during the wait; a later turn then reads the new caption from
        // the start.
        if (button != Player.Hand) return;
        // Read before the push, which may itself leave the base.
        var (wasAtBase, startsRun) = (PlayerStatus.IsAtBase, OnScreen.IsCalled(button.transform, "Dig"));
        if (!await Hands.Push(button)) return;
        // Fewer coins than before the wait mean that the push paid for something.
        if (wasAtBase && PlayerStatus.Coins < coins) Round.Bought.Add("lesson");
        if (startsRun && await Hands.WaitUntil(() => PlayerStatus.IsInRun, 10)) Player.Timeline.FinishRound();
    }
}

/// <summary>Closes panels that a tutorial has left open, unless the hand comes back.</summary>
sealed class ClosePanels : Skill
{
    const float TimeToLook = 2;

    /// <summary>
    /// The order counts: the first exit that can be pushed is taken.
    /// </summary>
    public static readonly string[] Exits = ["CloseMap", "RunInventory/Close", "Runes/Back", "UpgradePanel/Close", "ArmoryPanel/Close",
        "SettingsPanel/Close", "PausePanel/GoOn"];

    public override bool IsDue => Exits.Any(Hands.CanPush);

    public override async Task Act()
    {
        var exit = Exits.First(Hands.CanPush);
        Hands.Steer(Vector2.Zero);
        if (!await Hands.WaitUntil(() => Player.Hand is not null, TimeToLook)) await Hands.Push(exit, patience: 0);
    }
}
