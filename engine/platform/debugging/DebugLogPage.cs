namespace Engine;

/// <summary>Shows the end of the log, which grows while the page is open.</summary>
public sealed class DebugLogPage : Component
{
    const float RefreshTime = 0.2f;

    [Authored] Transform _lines = null!;
    [Authored] Label _line = null!;
    [Authored] ScrollList _list = null!;
    /// <summary>The number of lines; 0 for all that are kept.</summary>
    [Authored] int _most = 0;

    readonly List<Label> _labels = [];
    float _lastRefresh;
    bool _isAtEnd;
    volatile bool _isOutdated;

    protected internal override void WhenEnabled()
    {
        Log.Written += OnWritten;
        _list.Scrolled += OnScrolled;
        _isAtEnd = true;
        Show();
    }

    protected internal override void WhenDisabled()
    {
        Log.Written -= OnWritten;
        _list.Scrolled -= OnScrolled;
    }

    void OnScrolled(Vector2 position) => _isAtEnd = position.Y < 0.01f;

    // Called on the thread that logs.
    void OnWritten(LogEntry entry) => _isOutdated = true;

    protected internal override void WhenTicked()
    {
        if (_isOutdated && Clock.RealNow - _lastRefresh > RefreshTime) Show();
    }

    // Only after the new lines have been arranged.
    protected internal override void WhenLateTicked()
    {
        if (_isAtEnd) _list.VerticalPosition = 0;
    }

    void Show()
    {
        (_isOutdated, _lastRefresh) = (false, Clock.RealNow);
        var entries = Log.Recent.ToArray();
        if (_most > 0 && entries.Length > _most) entries = entries[^_most..];
        while (_labels.Count < entries.Length) _labels.Add(Objects.Clone(_line, _lines));
        for (var i = 0; i < _labels.Count; i++)
        {
            _labels[i].sceneObject.SetActive(i < entries.Length);
            if (i < entries.Length)
                _labels[i].Text = entries[i].Kind == LogKind.Log ? entries[i].Message : $"{entries[i].Kind}: {entries[i].Message}";
        }
    }
}
