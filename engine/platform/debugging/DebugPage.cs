namespace Engine;

/// <summary>
/// The developer options, on top of the game. Each object below <see cref="_pages"/> is a page, with its name as the title of its tab; only
/// the open page is active. The layout is the blueprint "DebugPage".
/// </summary>
public sealed class DebugPage : Component
{
    static readonly List<object> _shown = [];
    static DebugPage? _page;
    static string? _lastTitle;
    static bool _isUnlocked;

    [Authored] string _entryCode = "";
    [Authored] DebugRow _entry = null!;
    [Authored] Button _closeButton = null!;
    [Authored] Transform _pages = null!;
    [Authored] Transform _tabs = null!;
    [Authored] DebugTab _tab = null!;

    readonly List<(DebugTab Tab, SceneObject Page)> _all = [];

    static DebugPage() => Statics.OnReset(() =>
    {
        _shown.Clear();
        (_page, _lastTitle) = (null, null);
        _isUnlocked = false;
    });

    public static bool IsOpen => _page.IsAlive();

    /// <summary>Whether the command line has unlocked the developer options.</summary>
    public static bool StartsUnlocked { get; set; }

    /// <summary>Raised when an object has been added or removed.</summary>
    internal static event Action? OptionsChanged;

    /// <summary>The objects whose properties and operations are shown as options.</summary>
    internal static IReadOnlyList<object> Shown => _shown;

    /// <summary>Adds the object's public properties and its methods without parameters to the options.</summary>
    /// <param name="isFirst">Whether it is shown above all others.</param>
    public static void Add(object options, bool isFirst = false)
    {
        _shown.Insert(isFirst ? 0 : _shown.Count, options);
        OptionsChanged?.Invoke();
    }

    public static void Remove(object options)
    {
        if (_shown.Remove(options)) OptionsChanged?.Invoke();
    }

    /// <summary>
    /// Opens a page, by default the last one. If there is an access code, it must be entered first, once per program run.
    /// </summary>
    public static void Open(string? title = null)
    {
        if (!IsOpen)
        {
            if (Assets.Find<SceneObject>("DebugPage")?.GetComponent<DebugPage>() is not { } blueprint)
            {
                Log.Error("There is no blueprint DebugPage to open.");
                return;
            }
            _page = Objects.Clone(blueprint);
            Scenes.Keep(_page.sceneObject);
        }
        _page!.Show(title ?? _lastTitle);
    }

    public static void Close() => Objects.Destroy(_page.OrNull()?.sceneObject);

    protected internal override void WhenCreated()
    {
        _closeButton.Clicked += Close;
        foreach (var child in _pages.Children)
        {
            var tab = Objects.Clone(_tab, _tabs);
            tab.Bind(child.name, Key.F1 + _all.Count, () => Show(child.name));
            _all.Add((tab, child.sceneObject));
        }
        _entry.Title = "Entry code";
        _entry.AskFor(_entryCode, then: () =>
        {
            _isUnlocked = true;
            Show(_lastTitle);
        });
    }

    void Show(string? title)
    {
        var isLocked = _entryCode.Length > 0 && !_isUnlocked;
        _entry.sceneObject.SetActive(isLocked);
        _tabs.sceneObject.SetActive(!isLocked);
        _pages.sceneObject.SetActive(!isLocked);
        var open = Math.Max(0, _all.FindIndex(one => one.Page.name == title));
        if (title is not null && _all[open].Page.name != title) Log.Error($"The developer options have no page \"{title}\".");
        _lastTitle = _all[open].Page.name;
        // Closing them all first also updates a page that is opened again.
        foreach (var (_, page) in _all) page.SetActive(false);
        foreach (var (tab, page) in _all) tab.IsOpen = page.name == _lastTitle;
        _all[open].Page.SetActive(true);
    }
}

/// <summary>The tab of a page of the developer options.</summary>
public sealed class DebugTab : Component
{
    [Authored] Button _button = null!;
    [Authored] Label _title = null!;
    [Authored] Image _face = null!;
    [Authored] Sprite _open = null!;
    [Authored] Sprite _closed = null!;

    internal bool IsOpen { set => _face.Sprite = value ? _open : _closed; }

    internal void Bind(string title, Key key, Action open)
    {
        _title.Text = title;
        _button.Key = key;
        _button.Clicked += open;
    }
}
