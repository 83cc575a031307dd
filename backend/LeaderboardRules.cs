namespace Backend;

internal enum Board { General, Weekly, Monthly }

internal sealed record BoardFile(Board Board, string Name, string Json, string Metadata);

/// <summary>The result of a player in a finished season.</summary>
/// <param name="Players">The number of participants.</param>
internal sealed record SeasonResult(BoardPlayer Player, Board Board, DateTime Start, int Rank, int Players);

/// <summary>Ranks the players and divides the leaderboards into pages. Updates the players' stored results.</summary>
internal static class LeaderboardRules
{
    public const int FirstPage = 100, Page = 200;

    /// <summary>The most experience that a player can gain in an hour, with a margin: the story gives about 60,000.</summary>
    private const long _gainPerHour = 100_000;

    /// <summary>
    /// Updates the players' experience, ends finished seasons and starts new ones. Returns the results of the finished seasons.
    /// </summary>
    public static List<SeasonResult> Advance(List<BoardPlayer> players, DateTime now)
    {
        foreach (var player in players)
            if (!player.IsMadeUp) player.UpdateTotal(_gainPerHour, now);
        var strength = players.Where(player => !player.IsMadeUp).Select(player => player.Total).DefaultIfEmpty().Max();
        foreach (var player in players) player.BeginPractice(strength, now);

        var results = new List<SeasonResult>();
        var changes = new List<(DateTime Time, Action Apply)>();
        foreach (var board in (Board[])[Board.Weekly, Board.Monthly])
        {
            var start = SeasonStart(board, now);
            if (players.Max(player => player.SeasonStart(board)) is { } last && last < start)
                changes.Add((SeasonEnd(board, last).AddSeconds(1), () => results.AddRange(Results(board, last, players))));
            changes.Add((start, () => players.ForEach(player => player.BeginSeason(board, start))));
        }
        // Made-up miners also dig on days on which nobody plays, so each season change needs their experience at that time.
        foreach (var (time, apply) in changes.OrderBy(change => change.Time))
        {
            foreach (var player in players) player.Practise(strength, time);
            apply();
        }
        foreach (var player in players) player.Practise(strength, now);
        return results;
    }

    private static IEnumerable<SeasonResult> Results(Board board, DateTime start, List<BoardPlayer> players)
    {
        var ranked = Rank(board, players.Where(player => player.SeasonStart(board) == start && player.Score(board) > 0));
        return ranked.Select((player, i) => new SeasonResult(player, board, start, i + 1, ranked.Count));
    }

    private static List<BoardPlayer> Rank(Board board, IEnumerable<BoardPlayer> players) =>
        [.. players.OrderByDescending(player => player.Score(board)).ThenByDescending(player => player.Total)
            .ThenBy(player => player.Id, StringComparer.Ordinal)];

    public static IEnumerable<BoardFile> Write(List<BoardPlayer> players, DateTime now) =>
        Enum.GetValues<Board>().SelectMany(board => Write(board, players, now));

    private static IEnumerable<BoardFile> Write(Board board, List<BoardPlayer> players, DateTime now)
    {
        var start = SeasonStart(board, now);
        var ranked = Rank(board, players);

        var pages = new List<BoardPlayer[]> { ranked.Take(FirstPage).ToArray() };
        pages.AddRange(ranked.Skip(FirstPage).Chunk(Page));
        for (var i = 0; i < pages.Count; i++)
            yield return new BoardFile(board, PageName(i), WritePage(board, pages[i]), DocumentJson.Empty);
        for (var i = 0; i < ranked.Count; i++) ranked[i].Ranks[board] = i + 1;

        yield return new BoardFile(board, "leaderboard_mapping.json", WriteMap(board, pages, now), Metadata("generationDate", now));
        if (board == Board.General) yield break;
        var season =
            new Dictionary<string, object?> { ["SeasonStartTime"] = start.Ticks, ["SeasonEndTime"] = SeasonEnd(board, start).Ticks };
        yield return new BoardFile(board, "leaderboardSeasonInfo.json", DocumentJson.Write(season), Metadata("SeasonStartTime", start));
    }

    /// <summary>Weeks start on Monday.</summary>
    public static DateTime SeasonStart(Board board, DateTime now) => board switch
    {
        Board.Weekly => now.Date.AddDays(-(((int)now.DayOfWeek + 6) % 7)),
        Board.Monthly => new DateTime(now.Year, now.Month, 1),
        _ => DateTime.MinValue,
    };

    private static DateTime SeasonEnd(Board board, DateTime start) =>
        (board == Board.Weekly ? start.AddDays(7) : start.AddMonths(1)).AddSeconds(-1);

    private static string PageName(int index) => $"page{index}.json";

    private static string Metadata(string name, DateTime time) => DocumentJson.Write([new(name, $"{time.Ticks}")]);

    // The ranges must not have gaps: for a score between two of them, a game would read the last page.
    private static string WriteMap(Board board, List<BoardPlayer[]> pages, DateTime now)
    {
        var ranges = new List<Dictionary<string, object?>>();
        var above = int.MaxValue;
        foreach (var page in pages)
        {
            var (max, min) = (page[0].Score(board), page[^1].Score(board));
            ranges.Add(new() { ["min"] = min, ["max"] = Math.Max(max, ranges.Count == 0 ? max : above - 1) });
            above = min;
        }
        return DocumentJson.Write(new Dictionary<string, object?>
        {
            ["scoreRangeList"] = ranges,
            ["fileNameList"] = pages.Select((_, i) => PageName(i)),
            ["usersPerFile"] = Page,
            ["usersInFirstFile"] = pages[0].Length,
            ["usersInLastFile"] = pages[^1].Length,
            ["generationDate"] = now.Ticks,
        });
    }

    private static string WritePage(Board board, BoardPlayer[] page) => DocumentJson.Write(new Dictionary<string, object?>
    {
        ["AuthenticationIDs"] = page.Select(player => player.Id),
        ["Names"] = page.Select(player => player.Name),
        ["TotalExpCounts"] = page.Select(player => player.Total),
        ["Scores"] = page.Select(player => player.Score(board)),
        ["CountryCodes"] = page.Select(player => player.Country),
        ["AvatarIndexes"] = page.Select(player => player.Avatar),
        ["SelectedTitleIndexes"] = page.Select(player => player.Title),
        ["LastPositions"] = page.Select(player => player.Ranks.GetValueOrDefault(board, -1)),
        ["VIPIndexes"] = Enumerable.Range(0, page.Length).Where(i => page[i].IsVip),
        ["EliteIndexes"] = Enumerable.Range(0, page.Length).Where(i => page[i].IsElite),
    });
}
