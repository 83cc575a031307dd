using System.Text.RegularExpressions;

namespace Backend;

/// <summary>The names of documents and files, and the documents that players can read but not write.</summary>
public static partial class Tables
{
    /// <summary>Letters to a player. The host writes them, and the player marks them as read.</summary>
    public const string Mail = "MailBox";

    /// <summary>The leaderboards' data about a player.</summary>
    public const string Leaderboard = "Leaderboard";

    /// <summary>Written by the host for all players: the rewards of the leaderboards' seasons.</summary>
    public const string Shared = "Shared";

    /// <summary>Written by the host for all players, and readable without a session: remote values.</summary>
    public const string Config = "Config";

    /// <summary>The owner of documents that don't belong to a player. No player has an empty ID.</summary>
    public const string Host = "";

    internal static string OwnerOf(string table, string player) => table is Shared or Config ? Host : player;

    internal static bool IsReadOnly(string table) => table is Mail or Leaderboard or Shared or Config;

    internal static void CheckTable(string table)
    {
        if (!TableName().IsMatch(table))
            throw new BackendException(Refusal.Malformed, "A table is named by up to 64 letters, digits and underscores.");
    }

    /// <summary>Splits "folder/name". The name can contain folders, as in "PlayerLogs/Log_1.txt".</summary>
    internal static (string Folder, string Name) SplitPath(string path)
    {
        var slash = path.IndexOf('/');
        if (path.Length > 200 || slash < 0 || !FilePath().IsMatch(path))
            throw new BackendException(Refusal.Malformed, "This is no path of a file.");
        return (path[..slash], path[(slash + 1)..]);
    }

    [GeneratedRegex(@"^[A-Za-z0-9_]{1,64}\z")]
    private static partial Regex TableName();

    // No part can start or end with a dot or a space. This excludes "..", in case the path is used as a local one.
    [GeneratedRegex(@"^[A-Za-z0-9_-]+(/[A-Za-z0-9_-]([A-Za-z0-9_. -]*[A-Za-z0-9_-])?)+\z")]
    private static partial Regex FilePath();
}
