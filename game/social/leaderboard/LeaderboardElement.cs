namespace Blastrix;

/// <summary>A row of a leaderboard, or a place on its podium.</summary>
public class LeaderboardElement : Component
{
    [Authored] Label? _playerName, _rank, _title, _score;
    /// <summary>Wider names get a smaller font.</summary>
    [Authored] float _widestName = 500;
    /// <summary>
    /// If the name shares its line with the mark of a club and the score: what all fill at most, and what the mark takes.
    /// </summary>
    [Authored] float _widestLine, _markWidth;
    /// <summary>Behind the rank of the first ones.</summary>
    [Authored] Image? _medal;
    [Authored] Sprite[] _medals = [];
    [Authored] SceneObject? _vipFlag, _eliteFlag, _eliteVipFlag;
    /// <summary>Each has a child with a label.</summary>
    [Authored] SceneObject? _arrowUp, _arrowDown, _arrowUnchanged;
    /// <summary>The avatar and the flag.</summary>
    [Authored] PlayerInfoDisplayBase[] _playerDisplays = [];
    /// <summary>Hidden while nobody has this rank.</summary>
    [Authored] SceneObject? _playerDetails;
    float? _fontSize;

    /// <param name="rank">The current rank; the published one can be older.</param>
    public void Configure(LeaderboardEntry? entry, int rank) => Configure(entry, false, rank, entry?.Score ?? -1, -1);

    /// <summary>Fills the player's own row. The rank and score can be newer than the published ones.</summary>
    public void ConfigureForPlayer(LeaderboardEntry entry, int playerRank, int playerScore, int previousRank) =>
        Configure(entry, true, playerRank, playerScore, previousRank);

    void Configure(LeaderboardEntry? entry, bool isPlayer, int resolvedRank, int resolvedScore, int previousRank)
    {
        _rank?.Text = entry is null ? "-" : $"{Math.Max(1, resolvedRank)}";
        _score?.Text = resolvedScore.FormatWithDotSeparator();
        ShowMedal(entry is null ? null : _medals.ElementAtOrDefault(resolvedRank - 1));
        _title?.Text = entry is null ? "" : ResolveTitle(entry.SelectedTitleIndex);
        var (isVip, isElite) = (entry is { IsVIP: true }, entry is { IsElite: true });
        _eliteVipFlag?.SetActive(isVip && isElite);
        _vipFlag?.SetActive(isVip && !isElite);
        _eliteFlag?.SetActive(isElite && !isVip);
        var name = entry is null ? ""
            : isPlayer ? GlobalDataSets.GetDataSet<DS_PlayerDBPersistent>().PlayerInformation.ShownName : entry.PlayerInfo.ShownName;
        ShowName(name, _widestLine > 0 && _score is { } score ? _widestLine - score.PreferredWidth - (isVip || isElite ? _markWidth : 0)
            : _widestName);

        _playerDetails?.SetActive(entry is not null);
        foreach (var display in _playerDisplays)
        {
            display.sceneObject.SetActive(entry is not null
                && (display is not PlayerCountryFlag || entry.PlayerInfo.CountryKey.Length > 0));
            display.SetPlayerInformation(entry?.PlayerInfo);
        }

        if (isPlayer) SetArrowState(resolvedRank > 0 && previousRank > 0 ? previousRank - resolvedRank : null, isSigned: true);
        else SetArrowState(entry is { HasPlayerPositionChange: true } ? entry.PlayerPositionChange : null, isSigned: false);
    }

    void ShowMedal(Sprite? medal)
    {
        _medal?.sceneObject.SetActive(medal is not null);
        if (medal is not null) _medal?.Sprite = medal;
    }

    void ShowName(string name, float widest)
    {
        if (_playerName is not { } label) return;
        _fontSize ??= label.FontSize;
        label.FontSize = _fontSize.Value;
        label.Text = name;
        if (label.PreferredWidth is var width && width > widest) label.FontSize *= widest / width;
    }

    static string ResolveTitle(int titleIndex) =>
        GlobalServices.TryGetService<IBadgesController>(out var badges) && titleIndex >= 0 && titleIndex < badges.PlayerTitles.Count
            ? badges.PlayerTitles[titleIndex].Title : "";

    void SetArrowState(int? change, bool isSigned)
    {
        var shown = change switch { > 0 => _arrowUp, < 0 => _arrowDown, _ => _arrowUnchanged };
        foreach (var arrow in (SceneObject?[])[_arrowUp, _arrowDown, _arrowUnchanged]) arrow?.SetActive(arrow == shown);
        shown?.GetComponentInChildren<Label>(true)?.Text = isSigned && change > 0 ? $"+{change}" : $"{change ?? 0}";
    }
}
