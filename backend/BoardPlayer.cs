using System.Text.Json;

namespace Backend;

/// <summary>A player on the leaderboards, with the uploaded data and the results of the last run.</summary>
internal sealed class BoardPlayer(string id)
{
    private const int _longestName = 20;

    /// <summary>The field with the name under which the player was listed last. The profile may have another one by now.</summary>
    public const string ListedName = "Name";

    /// <summary>For how many hours a new player may have played without the server.</summary>
    private const int _hoursAlone = 200;

    /// <summary>Far above the last level of Power in the game.</summary>
    private const int _mostPower = 200;

    private readonly PracticeMiner? _practice;
    private long _uploadedTotal;
    private DateTime? _lastSeen;
    private readonly Dictionary<Board, (long Start, int Score)> _seasons = [];

    /// <summary>Creates a made-up miner.</summary>
    public BoardPlayer(PracticeMiner miner, string? known) : this(miner.Id)
    {
        (_practice, Name, Country, Avatar, Title) = (miner, miner.Name, miner.Country, miner.Avatar, miner.Title);
        if (known != null) ReadKnown(known);
        else Total = miner.Total;
    }

    public string Id { get; } = id;
    public string Name { get; private set; } = "";
    /// <summary>A two-letter code, or empty.</summary>
    public string Country { get; private set; } = "";
    public int Avatar { get; private set; }
    public int Title { get; private set; } = -1;
    public bool IsVip { get; private set; }
    public bool IsElite { get; private set; }
    public bool IsMadeUp => _practice != null;

    /// <summary>The upgrade level of the unit's Power.</summary>
    public int Power { get; private set; }

    /// <summary>The total experience so far.</summary>
    public int Total { get; private set; }

    /// <summary>The ranks in the last run.</summary>
    public Dictionary<Board, int> Ranks { get; } = [];

    /// <summary>The experience gained since the start of the season.</summary>
    public int Score(Board board) => board == Board.General ? Total : Total - _seasons[board].Score;

    /// <summary>Reads the uploaded documents, whose contents cannot be trusted.</summary>
    public static BoardPlayer Read(string id, string profile, string? subscriptions, string? inventory, string? known, DateTime now)
    {
        var player = new BoardPlayer(id);
        using (var document = DocumentJson.Parse(profile))
        {
            var fields = document.RootElement;
            player._uploadedTotal = Number(fields, "TotalExpCount") ?? 0;
            player.Name = Text(fields, "PlayerName");
            player.Country = Text(fields, "CountryCode") is { Length: 2 } country ? country : "";
            player.Avatar = ToInt(Number(fields, "PlayerAvatarBlastrixIndex") ?? 0);
            player.Title = ToInt(Number(fields, "SelectedTitleIndex") ?? -1);
        }
        if (subscriptions != null) player.ReadSubscriptions(subscriptions, now);
        if (inventory != null) player.ReadInventory(inventory);
        if (known != null) player.ReadKnown(known);
        return player;
    }

    /// <summary>
    /// Updates the total from the uploaded one. It never decreases, and cannot increase faster than is possible in the game.
    /// </summary>
    public void UpdateTotal(long gainPerHour, DateTime now)
    {
        var hours = _lastSeen is { } last ? Math.Max(0, (now - last).TotalHours) : _hoursAlone;
        Total = ToInt(Math.Clamp(_uploadedTotal, Total, Total + (long)(gainPerHour * hours)));
        _lastSeen = now;
    }

    /// <summary>Adds what a made-up miner digs on each day until the given time that has not been counted yet.</summary>
    /// <param name="playerTotal">The experience of the real player. The miner digs about as well as this player.</param>
    public void Practise(int playerTotal, DateTime until)
    {
        if (_practice == null || _lastSeen is not { } day) return;
        for (; day < until.Date; day = day.AddDays(1)) Total = ToInt((long)Total + PracticeRules.GainOf(_practice, playerTotal, day));
        _lastSeen = day;
    }

    /// <summary>
    /// Gives a new made-up miner some past gains, so that the current seasons do not start empty. This is also done if the clock was set
    /// back.
    /// </summary>
    public void BeginPractice(int playerTotal, DateTime now)
    {
        if (_practice == null || _lastSeen <= now) return;
        var day = now.Date;
        for (var i = 0; i < PracticeRules.DaysBefore && PracticeRules.GainOf(_practice, playerTotal, day.AddDays(-1)) is var gain
            && gain <= Total; i++)
            (Total, day) = (Total - gain, day.AddDays(-1));
        _lastSeen = day;
        _seasons.Clear();
    }

    /// <summary>The start of the season in which the player takes part, or null.</summary>
    public DateTime? SeasonStart(Board board) => _seasons.TryGetValue(board, out var season) ? new DateTime(season.Start) : null;

    /// <summary>For new players, and for all players in a new season: starts counting from the current total.</summary>
    public void BeginSeason(Board board, DateTime start)
    {
        if (board != Board.General && _seasons.GetValueOrDefault(board).Start != start.Ticks) _seasons[board] = (start.Ticks, Total);
    }

    public string WriteKnown()
    {
        var known = new Dictionary<string, object?> { ["Total"] = Total, ["LastSeen"] = _lastSeen!.Value.Ticks, [ListedName] = Name };
        foreach (var (board, rank) in Ranks) known[$"Rank-{board}"] = rank;
        foreach (var (board, season) in _seasons)
        {
            known[$"SeasonStart-{board}"] = season.Start;
            known[$"SeasonStartScore-Exp-{board}"] = season.Score;
        }
        return DocumentJson.Write(known);
    }

    private void ReadKnown(string json)
    {
        using var document = DocumentJson.Parse(json);
        var known = document.RootElement;
        Total = ToInt(Number(known, "Total") ?? 0);
        if (Number(known, "LastSeen") is { } ticks) _lastSeen = new DateTime(ticks);
        foreach (var board in Enum.GetValues<Board>())
        {
            if (Number(known, $"Rank-{board}") is { } rank) Ranks[board] = (int)rank;
            if (Number(known, $"SeasonStart-{board}") is { } start)
                _seasons[board] = (start, ToInt(Number(known, $"SeasonStartScore-Exp-{board}") ?? 0));
        }
    }

    // The fields of each subscription start with its name.
    private void ReadSubscriptions(string json, DateTime now)
    {
        const string isActive = "_IsSubscriptionActive";
        using var document = DocumentJson.Parse(json);
        // The document would search all its fields for each name.
        var fields = document.RootElement.EnumerateObject().ToDictionary(field => field.Name, field => field.Value);
        foreach (var (field, value) in fields)
        {
            if (!field.EndsWith(isActive, StringComparison.Ordinal) || value.ValueKind != JsonValueKind.True) continue;
            var name = field[..^isActive.Length];
            if (!fields.TryGetValue(name + "_SubscriptionEndDate", out var date) || Number(date) is not { } end || end < now.Ticks)
                continue;
            if (name.Contains("VIP")) IsVip = true;
            else if (name.Contains("Elite")) IsElite = true;
        }
    }

    private void ReadInventory(string json)
    {
        using var document = DocumentJson.Parse(json);
        Power = (int)Math.Clamp(Number(document.RootElement, "Attribute_Power") ?? 0, 0, _mostPower);
    }

    private static long? Number(JsonElement fields, string name) => fields.TryGetProperty(name, out var value) ? Number(value) : null;
    private static long? Number(JsonElement value) =>
        value.ValueKind == JsonValueKind.Number && value.TryGetInt64(out var number) ? number : null;

    private static string Text(JsonElement fields, string name)
    {
        if (!fields.TryGetProperty(name, out var value) || value.ValueKind != JsonValueKind.String) return "";
        var text = value.GetString()!;
        return text.Length > _longestName ? text[.._longestName] : text;
    }

    private static int ToInt(long number) => (int)Math.Clamp(number, int.MinValue, int.MaxValue);
}
