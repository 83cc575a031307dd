using System.Data.Common;
using System.Text;
using System.Text.Json;

namespace Backend;

/// <summary>
/// Writes the leaderboard files from the uploaded profiles once a day (UTC), and in a small league also when a new player has joined.
/// Participants of a finished season get a letter.
/// </summary>
public sealed class Leaderboards(Database database)
{
    private const string _folder = "Leaderboard-Exp-", _run = "LeaderboardRun";

    /// <summary>With so few players, the leaderboards are updated as soon as somebody joins.</summary>
    private const int _smallLeague = LeaderboardRules.FirstPage;

    internal static bool IsFolder(string folder) => Enum.GetNames<Board>().Any(board => folder == _folder + board);

    /// <summary>Returns false if today's leaderboards already exist or no profile has been uploaded yet.</summary>
    /// <param name="practice">Made-up miners who take part if the game is played without a server; null on a server.</param>
    public Task<bool> WriteIfDue(DateTime now, IReadOnlyList<PracticeMiner>? practice = null) => database.Write(async query =>
    {
        // Several servers can share the database. The first one that changes this row does the work, and the others wait for it here.
        await query.Execute($"INSERT INTO document (owner, name, version, json) VALUES ({Tables.Host}, {_run}, {0L}, {DocumentJson.Empty}) ON CONFLICT DO NOTHING");
        var today = now.Date.Ticks;
        var before = await query.First($"SELECT version FROM document WHERE owner = {Tables.Host} AND name = {_run}",
            row => row.GetInt64(0));
        // A date far in the future was written when the clock was wrong.
        if (await query.Execute(
            $"""
            UPDATE document SET version = {today} WHERE owner = {Tables.Host} AND name = {_run}
            AND (version < {today} OR version > {now.Date.AddDays(1).Ticks}
                OR (SELECT COUNT(*) FROM document WHERE name = {Tables.Leaderboard}) < {_smallLeague} AND EXISTS (
                    SELECT 1 FROM player JOIN document AS profile ON profile.owner = id AND profile.name = {"Common"}
                    WHERE hidden = 0 AND NOT EXISTS (SELECT 1 FROM document AS known WHERE known.owner = id AND known.name = {Tables.Leaderboard})))
            """) == 0) return false;

        var players = await query.All(
            $"""
            SELECT id, profile.json, subscriptions.json, inventory.json, known.json FROM player
            JOIN document AS profile ON profile.owner = id AND profile.name = {"Common"}
            LEFT JOIN document AS subscriptions ON subscriptions.owner = id AND subscriptions.name = {"IAPSubscriptions"}
            LEFT JOIN document AS inventory ON inventory.owner = id AND inventory.name = {"Inventory"}
            LEFT JOIN document AS known ON known.owner = id AND known.name = {Tables.Leaderboard}
            WHERE hidden = 0
            """,
            row => BoardPlayer.Read(row.GetString(0), row.GetString(1), Text(row, 2), Text(row, 3), Text(row, 4), now));
        if (players.Count == 0)
        {
            await query.Execute($"UPDATE document SET version = {before} WHERE owner = {Tables.Host} AND name = {_run}");
            return false;
        }

        if (practice == null) await Documents.Replace(query, Tables.Host, PowerShares.Table, PowerShares.Write(players));
        if (practice is { Count: > 0 })
        {
            var known = await query.All($"SELECT owner, json FROM document WHERE name = {Tables.Leaderboard}",
                row => (Id: row.GetString(0), Json: row.GetString(1)));
            players.AddRange(practice.Select(miner => new BoardPlayer(miner, known.Find(entry => entry.Id == miner.Id).Json)));
        }

        await SendLetters(query, LeaderboardRules.Advance(players, now), isPractice: practice is { Count: > 0 });
        foreach (var board in Enum.GetNames<Board>()) await query.Execute($"DELETE FROM file WHERE folder = {_folder + board}");
        foreach (var file in LeaderboardRules.Write(players, now))
            await Files.Write(query, _folder + file.Board, file.Name, Encoding.UTF8.GetBytes(file.Json), file.Metadata);
        foreach (var player in players) await Documents.Replace(query, player.Id, Tables.Leaderboard, player.WriteKnown());
        return true;
    });

    private static string? Text(DbDataReader row, int column) => row.IsDBNull(column) ? null : row.GetString(column);

    private static async Task SendLetters(Query query, List<SeasonResult> results, bool isPractice)
    {
        await query.Execute($"INSERT INTO document (owner, name, version, json) VALUES ({Tables.Host}, {Tables.Shared}, {0L}, {SeasonLetters.StandardPrizes}) ON CONFLICT DO NOTHING");
        var (prizes, _) = (await Documents.Read(query, Tables.Host, Tables.Shared))!.Value;
        foreach (var own in results.Where(result => !result.Player.IsMadeUp).GroupBy(result => result.Player.Id))
        {
            // The player's game may change the mailbox at the same time.
            while (true)
            {
                var mailbox = await Documents.Read(query, own.Key, Tables.Mail);
                if (await Documents.Replace(query, own.Key, Tables.Mail, mailbox?.Version,
                    SeasonLetters.Deliver(mailbox?.Json, own, prizes, isPractice)) == 1) break;
            }
        }
    }
}
