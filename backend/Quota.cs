namespace Backend;

/// <summary>
/// Limits the space that players take: each of them, and on a server also all together. What counts is the size in the database, however
/// well the data was compressed on its way.
/// </summary>
/// <param name="folder">A folder on the disk that holds the database; null if only the limit of each player applies.</param>
/// <param name="diskShare">The share of the disk's free space that all players together may take.</param>
public sealed class Quota(Database database, string? folder, double diskShare)
{
    /// <summary>Writes a player's data as one transaction, which fails if the player then has too much.</summary>
    internal Task<T> Write<T>(string player, Func<Query, Task<T>> write) => database.Write(async query =>
    {
        // Others that write data of the same player wait here, so that nothing is counted before it is complete.
        if (await query.Execute($"UPDATE player SET hidden = hidden WHERE id = {player}") == 0)
            throw new BackendException(Refusal.NotSignedIn, "There is no such player.");
        var before = await SizeOf(query, player);
        var result = await write(query);
        var size = await SizeOf(query, player);
        // Even a full server lets players replace and delete.
        if (size <= before) return result;
        if (size > Limits.BytesPerPlayer) throw new BackendException(Refusal.TooLarge, "There is no room for more data.");
        if (folder != null && size > await Rest(query, folder) * Limits.LargestShareOfRest)
            throw new BackendException(Refusal.TooLarge, "The server is full. Tell its host.");
        return result;
    });

    private static Task<long> SizeOf(Query query, string player) => query.First(
        $"""
        SELECT (SELECT COALESCE(SUM(size), 0) FROM file WHERE folder = {player})
            + (SELECT COALESCE(SUM(octet_length(json)), 0) FROM document WHERE owner = {player})
        """, row => Convert.ToInt64(row[0]));

    private async Task<double> Rest(Query query, string folder)
    {
        var taken = await database.Size(query);
        return (taken + new DriveInfo(folder).AvailableFreeSpace) * diskShare - taken;
    }
}
