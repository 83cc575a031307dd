namespace Blastrix;

static class ChamberPlayCommands
{
    /// <summary>Plays the chamber that the unit is at through the keys, until the unit is out of it or the time is up.</summary>
    [PlayCommand("chamber")]
    static IEnumerator Pass(float seconds = float.PositiveInfinity)
    {
        var player = new ScriptedPlayer();
        Skill[] skills = [new AnswerPanels { Player = player }, new PassChamber { Player = player }];
        Task? act = null;
        for (var end = Clock.RealNow + seconds; PassChamber.Chamber is { } chamber && Clock.RealNow < end;)
        {
            if (!PlayerStatus.IsInRun) throw new InvalidOperationException($"The fight in {chamber.name} is lost.");
            if (act is not { IsCompleted: false })
            {
                act?.GetAwaiter().GetResult();
                act = (skills[0].IsDue ? skills[0] : skills[1]).Act();
            }
            else player.Hands.Resume();
            yield return null;
        }
        player.Hands.Steer(Vector2.Zero);
    }
}
