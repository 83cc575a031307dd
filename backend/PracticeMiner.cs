namespace Backend;

/// <summary>A made-up miner, who competes with a player who has not joined a server.</summary>
/// <param name="Country">A two-letter code.</param>
/// <param name="Total">The miner's experience when joining.</param>
/// <param name="Diligence">How much the miner digs on an average day; 1 is half an hour of play.</param>
public sealed record PracticeMiner(string Id, string Name, string Country, int Avatar, int Title, int Total, double Diligence);

/// <summary>Calculates the experience of made-up miners. The result for a miner and a day is always the same.</summary>
internal static class PracticeRules
{
    /// <summary>The number of past days for a new miner. No season is longer.</summary>
    public const int DaysBefore = 31;

    /// <summary>The miner's gain on that day. It grows with the real player's experience.</summary>
    public static int GainOf(PracticeMiner miner, int playerTotal, DateTime day) =>
        (int)(HalfAnHourOf(playerTotal) * miner.Diligence * MoodOf(miner.Id, day));

    private static double HalfAnHourOf(int playerTotal) => Math.Min(50_000, 12_000 + 0.15 * playerTotal);

    /// <summary>From 0 on a day off to 1.6 on a very good one.</summary>
    private static double MoodOf(string miner, DateTime day)
    {
        var state = (uint)(day.Ticks / TimeSpan.TicksPerDay);
        foreach (var letter in miner) state = (state ^ letter) * 16777619;
        state = (state ^ state >> 15) * 2246822519;
        var mood = (state ^ state >> 13) % 1000 / 1000.0;
        return mood < 0.25 ? 0 : 0.4 + 1.2 * mood;
    }
}
