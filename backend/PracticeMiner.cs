namespace Backend;

/// <summary>A made-up miner, so that somebody who plays alone has a league.</summary>
/// <param name="Country">A two-letter code.</param>
/// <param name="Total">The experience with which the miner joins.</param>
/// <param name="Diligence">How much is dug on an ordinary day; 1 is somebody who plays for half an hour.</param>
public sealed record PracticeMiner(string Id, string Name, string Country, int Avatar, int Title, int Total, double Diligence);

/// <summary>How made-up miners gain experience. The same miner gains the same on the same day, whenever that is worked out.</summary>
internal static class PracticeRules
{
    /// <summary>How far back a past reaches; a monthly season is never longer.</summary>
    public const int DaysBefore = 31;

    /// <summary>What the miner gains on that day. It grows with what the real player can do.</summary>
    public static int GainOf(PracticeMiner miner, int playerTotal, DateTime day) => (int)(HalfAnHourOf(playerTotal) * miner.Diligence * MoodOf(miner.Id, day));

    private static double HalfAnHourOf(int playerTotal) => Math.Min(50_000, 12_000 + 0.15 * playerTotal);

    /// <summary>Between a day off and a very good one.</summary>
    private static double MoodOf(string miner, DateTime day)
    {
        var state = (uint)(day.Ticks / TimeSpan.TicksPerDay);
        foreach (var letter in miner) state = (state ^ letter) * 16777619;
        state = (state ^ state >> 15) * 2246822519;
        var mood = (state ^ state >> 13) % 1000 / 1000.0;
        return mood < 0.25 ? 0 : 0.4 + 1.2 * mood;
    }
}
