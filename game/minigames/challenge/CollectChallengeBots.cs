namespace Blastrix;

/// <summary>
/// Simulates the opponents' scores from the time that has passed, so they also change while the game is closed. Each opponent aims for a
/// score that depends on the user's and on the expected ranking. No score ever decreases.
/// </summary>
public static class CollectChallengeBots
{
    /// <summary>During the last minutes, all opponents are updated each time.</summary>
    const int FinalMinutes = 9;
    /// <summary>An opponent that has not been updated for this many minutes is always updated.</summary>
    const float LongestPause = 10;

    /// <param name="expectedSorting">Player IDs. All opponents aim for more than the user if it does not contain them.</param>
    public static void Update(
        CollectChallengeData challenge, DS_CollectChallengeGlobal rules, List<string> expectedSorting, string userID, DateTime now,
        Random random)
    {
        if (challenge.IsTimeOver(now)) now = challenge.EndTime;
        var elapsed = (float)(now - challenge.StartTime).TotalMinutes;
        var isFinal = (int)challenge.GetTimeLeft(now).TotalMinutes <= FinalMinutes;
        var userPlace = expectedSorting.IndexOf(userID);
        var (gap, perMinute) = (rules.BotScoreDifferencePercantagePerPlace, rules.BotMinMaxScorePerMinute);
        var (ahead, behind) = (gap.y * userPlace, 0f);

        foreach (var bot in challenge.Bots)
        {
            var step = float.Lerp(gap.x, gap.y, random.NextSingle());
            var lead = userPlace < expectedSorting.IndexOf(bot.ID) ? behind -= step : ahead -= step;
            var goal = Math.Max(0, challenge.Score + (challenge.Score * lead).CeilToInt());
            var pause = elapsed - bot.LastUpdatedTimeDifference;

            var roll = random.NextSingle();
            if (bot.BotScore > 2 * goal || goal > 2 * bot.BotScore) roll -= 0.5f;
            if (isFinal || pause > LongestPause) roll = 0;
            if (roll >= rules.BotUpdateChance * (pause / 5 + 1)) continue;

            var score = bot.BotScore + Math.Clamp(goal - bot.BotScore, 0, Math.Max(0, pause * perMinute.Y));
            score = Math.Max(score, elapsed * perMinute.X * bot.Power / 100);
            if (score.IsApproximately(bot.BotScore)) continue;
            bot.BotScore = score;
            bot.LastUpdatedTimeDifference = elapsed;
        }
    }
}
