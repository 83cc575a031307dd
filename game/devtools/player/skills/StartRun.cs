namespace Blastrix;

/// <summary>Leaves the base when there is nothing else to do.</summary>
sealed class StartRun : Skill
{
    public override bool IsDue => IsInMenu;

    public override async Task Act()
    {
        Player.Mine.Obstacles.Clear();
        if (await Hands.Push("Dig", patience: 0) && await Hands.WaitUntil(() => PlayerStatus.IsInRun, 10)) Player.Timeline.FinishRound();
    }
}
