namespace Blastrix;

/// <summary>Leaves the base once nothing else is to be done there.</summary>
sealed class StartRun : Skill
{
    public override bool IsDue => IsInMenu;

    public override async Task Act()
    {
        Player.Mine.Obstacles.Clear();
        if (await Hands.Push("Dig", patience: 0) && await Hands.WaitUntil(() => PlayerStatus.IsInRun, 10)) Player.Timeline.FinishRound();
    }
}
