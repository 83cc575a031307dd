namespace Backend;

/// <summary>The share of players who have reached each level of Power. Games show it as the share of those who get to a depth.</summary>
internal static class PowerShares
{
    /// <summary>The document in which they are stored as a remote value for all games.</summary>
    public const string Table = "PowerShares";

    private const int _decimals = 4;

    public static string Write(IReadOnlyCollection<BoardPlayer> players)
    {
        if (players.Count < 2) return DocumentJson.Empty; // nobody to compare with
        var points = Enumerable.Range(0, players.Max(player => player.Power) + 2).Select(level => new Dictionary<string, object?>
        {
            ["t"] = level,
            ["v"] = Math.Round((double)players.Count(player => player.Power >= level) / players.Count, _decimals),
        });
        return DocumentJson.Write([new("PowerUpgradeReachedPlayerPercantageCurve", new Dictionary<string, object?> { ["keys"] = points })]);
    }
}
