namespace Blastrix;

static class ChamberPlayCommands
{
    /// <summary>Plays the current chamber with the keys until the unit has left it or the time is up.</summary>
    [PlayCommand("chamber")]
    static IEnumerator Pass(float seconds = float.PositiveInfinity)
    {
        var end = Clock.RealNow + seconds;
        return PlayUntil(() => Clock.RealNow >= end);
    }

    /// <summary>Plays the chamber until there is a living enemy whose name starts with the given text.</summary>
    [PlayCommand("chamber-until")]
    static IEnumerator Meet(string enemy) =>
        PlayUntil(() => FightEnemies.Enemies.Any(actor => actor.name.StartsWith(enemy, StringComparison.Ordinal)));

    static IEnumerator PlayUntil(Func<bool> isDone)
    {
        var player = new ScriptedPlayer();
        Skill[] skills = [new AnswerPanels { Player = player }, new PassChamber { Player = player }];
        Task? act = null;
        while (PassChamber.Chamber is { } chamber && !isDone())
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
