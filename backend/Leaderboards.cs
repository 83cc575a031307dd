using System.Text;
using System.Text.Json;

namespace Backend;

/// <summary>Writes the leaderboard files from the players' uploads, once per day (UTC).</summary>
public sealed class Leaderboards(Database database)
{
    private const string _folder = "Leaderboard-Exp-", _run = "LeaderboardRun";

    internal static bool IsFolder(string folder) => Enum.GetNames<Board>().Any(board => folder == _folder + board);

    /// <summary>Returns false if today's leaderboards already exist or there are no uploads yet.</summary>
    public Task<bool> WriteIfDue(DateTime now) => database.Write(async query =>
    {
        // Several servers can share the database. The first one that changes this row does the work, and the others wait for it here.
        await query.Execute($"INSERT INTO document (owner, name, version, json) VALUES ({Tables.Host}, {_run}, {0L}, {DocumentJson.Empty}) ON CONFLICT DO NOTHING");
        var today = now.Date.Ticks;
        var before = await query.First($"SELECT version FROM document WHERE owner = {Tables.Host} AND name = {_run}", row => row.GetInt64(0));
        // A date far in the future was written when the clock was wrong.
        if (await query.Execute(
            $"""
            UPDATE document SET version = {today} WHERE owner = {Tables.Host} AND name = {_run}
            AND (version < {today} OR version > {now.Date.AddDays(1).Ticks})
            """) == 0) return false;

        var players = await query.All(
            $"""
            SELECT id, profile.json, subscriptions.json, known.json FROM player
            JOIN document AS profile ON profile.owner = id AND profile.name = {"Common"}
            LEFT JOIN document AS subscriptions ON subscriptions.owner = id AND subscriptions.name = {"IAPSubscriptions"}
            LEFT JOIN document AS known ON known.owner = id AND known.name = {Tables.Leaderboard}
            WHERE hidden = 0
            """,
            row => BoardPlayer.Read(row.GetString(0), row.GetString(1), row.IsDBNull(2) ? null : row.GetString(2), row.IsDBNull(3) ? null : row.GetString(3), now));
        if (players.Count == 0)
        {
            await query.Execute($"UPDATE document SET version = {before} WHERE owner = {Tables.Host} AND name = {_run}");
            return false;
        }

        foreach (var board in Enum.GetNames<Board>()) await query.Execute($"DELETE FROM file WHERE folder = {_folder + board}");
        foreach (var file in LeaderboardRules.Write(players, now))
            await Files.Write(query, _folder + file.Board, file.Name, Encoding.UTF8.GetBytes(file.Json), file.Metadata);
        foreach (var player in players) await Documents.Replace(query, player.Id, Tables.Leaderboard, player.WriteKnown());
        return true;
    });
}
