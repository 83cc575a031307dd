/*
 * Turns the downloaded JSON of a season, a score map or a page into objects, without keeping any
 * state. A map has to be read before its pages: ReadMap creates each page with its rank range but
 * no rows, and ReadPage numbers the rows from the start of that range. All readers go through
 * Parse and then through small converters. A broken structure, such as lists of unequal length,
 * throws, while a missing or mistyped single value becomes 0 or an empty text.
 */
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Blastrix;

/// <summary>
/// Reads the published leaderboard files. They come from a server, so they are validated: invalid data causes an <see
/// cref="InvalidDataException"/>.
/// </summary>
public static class LeaderboardFormat
{
    public static (DateTime Start, DateTime End) ReadSeason(LeaderboardSeasonType type, byte[] file)
    {
        var info = Parse(file) ?? throw new InvalidDataException($"Failed to parse LeaderboardSeasonInfo JSON for {type}");
        var start = TimeOf(info["SeasonStartTime"]);
        // The end time is optional. Without it, a weekly season that starts on a Wednesday gets (7
        // - 3) % 7 = 4 more days and ends that Sunday at 23:59:59; one that starts on a Sunday
        // gets 0 and ends the same day.
        return (start, info["SeasonEndTime"] is { } end ? TimeOf(end) : EndOf(type, start));
    }

    /// <summary>Weeks end on Sunday.</summary>
    public static DateTime EndOf(LeaderboardSeasonType type, DateTime start) => type switch
    {
        LeaderboardSeasonType.Weekly => start.AddDays((7 - (int)start.DayOfWeek) % 7).Date.AddDays(1).AddSeconds(-1),
        LeaderboardSeasonType.Monthly => new DateTime(start.Year, start.Month, 1).AddMonths(1).AddSeconds(-1),
        _ => start.AddMonths(1),
    };

    public static ScoreToPlayerLeaderboardFileMap ReadMap(byte[] file)
    {
        var node = Parse(file) ?? throw new InvalidDataException("Failed to parse score mapping JSON: root node is null");
        if (!TryGetList(node, "scoreRangeList", out var ranges) || !TryGetList(node, "fileNameList", out var names))
            throw new InvalidDataException("Score mapping data is invalid: scoreRangeList or fileNameList is null");
        // The two lists are parallel: entry i of both describes page i, so unequal lengths would
        // pair scores with the wrong files.
        if (ranges.Count != names.Count)
            throw new InvalidDataException(
                $"Score mapping data mismatch: scoreRangeList count ({ranges.Count}) != fileNameList count ({names.Count})");

        var map = new ScoreToPlayerLeaderboardFileMap
        {
            UsersPerFile = IntOf(node["usersPerFile"]),
            UsersInFirstFile = IntOf(node["usersInFirstFile"]),
            UsersInLastFile = IntOf(node["usersInLastFile"]),
            GenerationDate = TimeOf(node["generationDate"]),
        };
        // The last rank given out so far. The file holds no ranks, so they follow from the page
        // sizes: with 100 users in the first file, 500 per file and 30 in the last, three pages
        // get the ranks 1 to 100, 101 to 600 and 601 to 630.
        var last = 0;
        for (var i = 0; i < names.Count; i++)
        {
            var name = TextOf(names[i]);
            if (name.Length == 0) throw new InvalidDataException($"Score mapping data invalid: fileName at index {i} is null or empty");
            // The name is used in a path.
            if (name[0] == '.' || !name.All(letter => char.IsAsciiLetterOrDigit(letter) || letter is '-' or '_' or '.'))
                throw new InvalidDataException($"Score mapping data invalid: \"{name}\" is no plain file name");
            var range = new Vector2Int(IntOf(Member(ranges[i], "min")), IntOf(Member(ranges[i], "max")));
            // The first page is checked before the last, so a map with a single page uses
            // UsersInFirstFile.
            var users = i == 0 ? map.UsersInFirstFile : i == names.Count - 1 ? map.UsersInLastFile : map.UsersPerFile;
            map.ScoreRangeList.Add(range);
            map.FileNameList.Add(name);
            map.FileList.Add(name, new(name, range, new(last + 1, last + users)));
            last += users;
        }
        return map;
    }

    /// <param name="findCountry">Returns the item key of a country, given its code.</param>
    public static List<LeaderboardEntry> ReadPage(LeaderboardFile page, byte[] file, Func<string, string> findCountry)
    {
        var node = Parse(file) ?? throw new InvalidDataException("Failed to parse JSON");
        if (!TryGetList(node, "Names", out var names) || !TryGetList(node, "TotalExpCounts", out var totals)
            || !TryGetList(node, "AvatarIndexes", out var avatars)
            || !TryGetList(node, "SelectedTitleIndexes", out var titles) || !TryGetList(node, "Scores", out var scores)
            || !TryGetList(node, "AuthenticationIDs", out var ids))
            throw new InvalidDataException("Missing required arrays in JSON");
        // A row is spread over these lists at the same index, so they must all be as long as the
        // names.
        if (new[] { totals, avatars, titles, scores, ids }.Any(list => list.Count != names.Count))
            throw new InvalidDataException($"Array length mismatch. Names: {names.Count}, Exp: {totals.Count}, Avatars: {avatars.Count}, Title Indexes: {titles.Count}, Scores: {scores.Count}");

        // These two lists are optional and may be shorter than the names; rows beyond their end
        // get no previous rank or no country.
        var (last, countries) = (node["LastPositions"] as JsonArray ?? [], node["CountryCodes"] as JsonArray ?? []);
        // Both lists hold row positions within this page, starting at 0, and not ranks.
        var (vips, elites) = (IndexesIn(node["VIPIndexes"]), IndexesIn(node["EliteIndexes"]));
        return [.. names.Select((name, i) =>
        {
            var rank = page.RankRange.X + i;
            // The change is the old rank minus the new one, so a climb is positive: from 110 to
            // 105 gives 5. Ranks start at 1, so a previous rank of 0 or less counts as unknown and
            // gives -1 and no change.
            var (before, change) = i < last.Count && IntOf(last[i]) is > 0 and var known ? (known, known - rank) : (-1, (int?)null);
            return new LeaderboardEntry(IntOf(totals[i]), IntOf(scores[i]), rank, before, change, new()
            {
                ID = TextOf(ids[i]),
                Name = TextOf(name),
                AvatarBlastrixIndex = IntOf(avatars[i]),
                SelectedTitleIndex = IntOf(titles[i]),
                CountryKey = i < countries.Count ? findCountry(TextOf(countries[i])) : "",
                IsVIP = vips.Contains(i),
                IsElite = elites.Contains(i),
            });
        })];
    }

    static JsonObject? Parse(byte[] file)
    {
        // Null means that the JSON is valid but its root is no object, for example a list; the
        // callers turn that into their own exception. Malformed JSON is rethrown as
        // InvalidDataException, so that callers have one type to catch.
        try { return JsonNode.Parse(file) as JsonObject; }
        catch (JsonException error) { throw new InvalidDataException(error.Message, error); }
    }

    /// <summary>A missing list is treated as empty.</summary>
    static bool TryGetList(JsonObject node, string name, out JsonArray list)
    {
        list = node[name] as JsonArray ?? [];
        // False only if the member exists but is something other than a list.
        return node[name] is null or JsonArray;
    }

    static HashSet<int> IndexesIn(JsonNode? list) => list is JsonArray indexes ? [.. indexes.Select(IntOf)] : [];
    static JsonNode? Member(JsonNode? node, string name) => (node as JsonObject)?[name];
    static string TextOf(JsonNode? node) => node is JsonValue value && value.TryGetValue<string>(out var text) ? text : "";
    /// <summary>
    /// Whole numbers are tried first, because a double can't hold every long exactly, which matters
    /// for ticks. Fractions are cut towards zero, so 12.9 becomes 12, and anything that is no
    /// number becomes 0.
    /// </summary>
    static long LongOf(JsonNode? node) =>
        node is JsonValue value
            ? value.TryGetValue<long>(out var number) ? number : value.TryGetValue<double>(out var fraction) ? (long)fraction : 0 : 0;
    static int IntOf(JsonNode? node) => (int)Math.Clamp(LongOf(node), int.MinValue, int.MaxValue);
    /// <summary>
    /// The number is a count of ticks. It is clamped because the DateTime constructor throws
    /// outside this range; a missing time becomes the earliest possible date.
    /// </summary>
    static DateTime TimeOf(JsonNode? node) => new(Math.Clamp(LongOf(node), 0, DateTime.MaxValue.Ticks));
}
