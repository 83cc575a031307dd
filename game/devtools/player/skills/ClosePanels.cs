namespace Blastrix;

/// <summary>Leaves a page of the menu that a lesson or an interrupted skill has left open.</summary>
sealed class ClosePanels : Skill
{
    static readonly string[] waysOut = ["Close", "DigTab"];

    public override bool IsDue => PlayerStatus.IsAtBase && !IsInMenu && waysOut.Any(Hands.CanPush);

    public override async Task Act()
    {
        // A lesson's hand takes a moment to appear.
        if (!await Hands.WaitUntil(() => !IsDue || FocusRequestProvider.FocusedButton is not null, 2)) await Hands.Push(waysOut.First(Hands.CanPush), patience: 0);
    }
}
