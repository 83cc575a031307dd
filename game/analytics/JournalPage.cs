/*
 * Loads the journal's lines in a background task and lays them out as one tall content area, in
 * which a few cloned rows move to the visible lines. WhenEnabled clears the page and starts Load,
 * Show stores the lines and sets the sizes, and WhenLateTicked turns the scroll position into the
 * index of the first visible line and fills the rows. A row's line is parsed when the row is
 * filled, not while loading.
 */
namespace Blastrix;

/// <summary>
/// The page of the developer options that shows the journal, the latest line first. There are only as many rows as are visible: they are
/// filled again while the player scrolls.
/// </summary>
public class JournalPage : Component
{
    const double BytesInMegabyte = 1 << 20;

    [Authored] ScrollList _list;
    [Authored] RectTransform _content;
    [Authored] JournalRow _row;
    [Authored] Label _count, _since, _size;
    [Authored] Progress _used;
    /// <summary>Visible if there is nothing to show.</summary>
    [Authored] SceneObject _empty;
    [Authored] Dictionary<string, Color> _colors = [];
    readonly List<JournalRow> _rows = [];
    string[] _lines = [];
    /// <summary>
    /// -1 matches no scroll position, so the next tick fills the rows even if the player has not
    /// scrolled.
    /// </summary>
    int _first = -1;

    float RowHeight => ((RectTransform)_row.transform).Rect.Height;

    protected override void WhenEnabled()
    {
        Show([], 0);
        Load().Forget(this);
    }

    protected override void WhenLateTicked()
    {
        var scrolled = Math.Max(0, _content.AnchoredPosition.Y);
        var first = (int)(scrolled / RowHeight);
        if (first == _first) return;
        _first = first;
        for (var i = 0; i < _rows.Count; i++) Fill(_rows[i], first + i);
    }

    async Task Load()
    {
        var files = EventJournal.FilesSoFar();
        var (lines, bytes) = await Task.Run(() =>
            (files.SelectMany(JournalFile.ReadLines).Reverse().ToArray(), files.Sum(file => new FileInfo(file).Length)));
        // The page may be closed during the load. The result is then dropped, and the next
        // WhenEnabled loads again.
        if (this.IsAlive() && IsActiveAndEnabled) Show(lines, bytes);
    }

    void Show(string[] lines, long bytes)
    {
        _lines = lines;
        _count.Write($"{lines.Length} lines");
        // Parses from the oldest line only up to the first intact one.
        var oldest = lines.Reverse().Select(JournalEntry.Parse).FirstOrDefault(entry => entry is not null);
        _since.Text = oldest is null ? "" : $"since {oldest.Time.ToLocalTime():d MMMM}";
        _size.Write($"{bytes / BytesInMegabyte:0.0} of {EventJournal.Limit / BytesInMegabyte:0} MB");
        _used.Value = (float)bytes / EventJournal.Limit;
        _empty.SetActive(lines.Length == 0);

        _content.SetSize(1, lines.Length * RowHeight);
        _list.VerticalPosition = 1;
        var visible = (int)(((RectTransform)_list.transform).Rect.Height / RowHeight) + 2;
        while (_rows.Count < visible) _rows.Add(Objects.Clone(_row, _content));
        _first = -1;
    }

    void Fill(JournalRow row, int index)
    {
        row.sceneObject.SetActive(index < _lines.Length);
        if (index >= _lines.Length) return;
        var place = (RectTransform)row.transform;
        place.AnchoredPosition = new(place.AnchoredPosition.X, -index * RowHeight);
        row.Show(JournalEntry.Parse(_lines[index]), _colors, index % 2 == 0);
    }
}

public class JournalRow : Component
{
    [Authored] Image _stripe, _dot;
    [Authored] Label _time, _event, _level, _coins, _minutes, _value;

    /// <summary>The colour depends on the event's first word or its kind.</summary>
    public void Show(JournalEntry? entry, Dictionary<string, Color> colors, bool isStriped)
    {
        _stripe.enabled = isStriped;
        _dot.enabled = entry is not null;
        _time.Text = entry is null ? "" : $"{entry.Time.ToLocalTime():HH:mm:ss}";
        _event.Text = entry?.Event ?? "This line is broken.";
        _level.Text = $"{entry?.Level + 1}"; // levels start at 0
        _coins.Text = $"{entry?.Coins}";
        _minutes.Text = $"{entry?.Seconds / 60:0}";
        _value.Text = entry?.Value ?? "";
        if (entry is null) return;
        // "Coins_Spent:Shop" looks up "Coins", then the kind, and otherwise gets Mist.
        var group = entry.Event.Split(':', '_')[0];
        _dot.Color = colors.TryGetValue(group, out var color) || colors.TryGetValue(entry.Kind, out color) ? color : Palette.Get("Mist");
    }
}
