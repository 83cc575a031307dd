namespace Blastrix;

static class ChallengePlayCommands
{
    /// <summary>Ends the current challenge, with the user at that place, counted from 1.</summary>
    [PlayCommand("end-challenge")]
    static void End(int place)
    {
        var (saved, rules) = (DS_CollectChallengeGlobalPersistent.GlobalSingle, DS_CollectChallengeGlobal.GlobalSingle);
        var challenge = saved.CurrentChallenge!;
        var updateChance = rules.BotUpdateChance;
        rules.BotUpdateChance = 0; // keeps these scores
        foreach (var (i, bot) in challenge.Bots.Index()) bot.BotScore = 1400 - 230 * i;
        challenge.Score = 1500 - 230 * (place - 1);
        challenge.EndTime = Clock.LocalTime.AddSeconds(-1);
        EventRegistry.Raise("UpdateChallenge");
        rules.BotUpdateChance = updateChance;
    }
}
