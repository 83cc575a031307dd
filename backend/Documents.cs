using System.Text;

namespace Backend;

/// <summary>Reads and changes documents. Every change gives a document a new random version, so nobody overwrites what they have not read.</summary>
internal static class Documents
{
    public static Task<(string Json, long Version)?> Read(Query query, string owner, string table) =>
        query.First($"SELECT json, version FROM document WHERE owner = {owner} AND name = {table}", row => ((string, long)?)(row.GetString(0), row.GetInt64(1)));

    /// <summary>Writes what "change" makes of the stored document, which is null if there is none. It is called again if another call comes between.</summary>
    public static Task Change(Database database, string owner, string table, Func<string?, string> change) => Task.Run(async () =>
    {
        while (true)
        {
            var stored = await database.Read(query => Read(query, owner, table));
            var json = change(stored?.Json);
            if (Encoding.UTF8.GetByteCount(json) > Limits.DocumentBytes) throw new BackendException(Refusal.TooLarge, "The document is larger than 1 MB.");

            var written = await database.Write(query => stored is var (_, version)
                ? query.Execute($"UPDATE document SET json = {json}, version = {NewVersion()} WHERE owner = {owner} AND name = {table} AND version = {version}")
                : Create(query, owner, table, json));
            if (written == 1) return;
        }
    });

    private static async Task<int> Create(Query query, string owner, string table, string json)
    {
        await LockPlayer(query, owner);
        var documents = await query.First($"SELECT COUNT(*) FROM document WHERE owner = {owner}", row => row.GetInt64(0));
        if (documents >= Limits.DocumentsPerPlayer) throw new BackendException(Refusal.TooLarge, "There is no room for more documents.");
        return await query.Execute($"INSERT INTO document (owner, name, version, json) VALUES ({owner}, {table}, {NewVersion()}, {json}) ON CONFLICT DO NOTHING");
    }

    /// <summary>Writes a document whatever was there, as only the host and the leaderboards may.</summary>
    public static Task<int> Replace(Query query, string owner, string table, string json) => query.Execute(
        $"""
        INSERT INTO document (owner, name, version, json) VALUES ({owner}, {table}, {NewVersion()}, {json})
        ON CONFLICT (owner, name) DO UPDATE SET version = excluded.version, json = excluded.json
        """);

    /// <summary>Lets other transactions that count the player's documents or files wait for this one.</summary>
    public static async Task LockPlayer(Query query, string player)
    {
        if (await query.Execute($"UPDATE player SET hidden = hidden WHERE id = {player}") == 0)
            throw new BackendException(Refusal.NotSignedIn, "There is no such player.");
    }

    private static long NewVersion() => Random.Shared.NextInt64();
}
