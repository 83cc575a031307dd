namespace Blastrix;

/// <summary>
/// Goes to the shelf once per stay at the base if a box is ready, and opens all ready ones. <see cref="AnswerPanels"/> does the clicking.
/// </summary>
sealed class OpenBoxes : Skill
{
    const string Open = "BoxShelfPanel/Open", Close = "BoxShelfPanel/Close";
    /// <summary>The animation of a key plays first.</summary>
    const float LongestOpening = 5;

    PlayerRound? _visited;

    public override bool IsDue => Hands.CanPush(Close) || _visited != Round && IsInMenu && IsAnyReady;

    static bool IsAnyReady => DefaultPlayerInventory.Data.GetOwnedItemBoxes().CheckIfAnyOpenReady(DefaultPlayerInventory.Data);

    public override async Task Act()
    {
        _visited = Round;
        if (IsInMenu) await Hands.MustPush("Boxes");
        if (await Hands.Push(Open, patience: 1) && await Hands.WaitUntil(() => Hands.CanPush("NextItem"), LongestOpening))
            Round.Claimed.Add("box");
        else await Hands.Push(Close);
    }
}
