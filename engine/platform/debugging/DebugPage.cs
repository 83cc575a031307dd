namespace Engine;

/// <summary>
/// A page for developers on top of the game. It shows the properties of all added objects as editors and their methods as buttons, along
/// with the methods with a <see cref="DebugOperationAttribute"/> and the end of the log. Its layout is the blueprint "DebugPage".
/// </summary>
public sealed class DebugPage : Component
{
    static readonly List<object> shown = [];
    static DebugPage? page;
    static bool isUnlocked;

    [Authored] string _entryCode = "";
    [Authored] Button _optionsTab = null!;
    [Authored] Button _logTab = null!;
    [Authored] Button _closeButton = null!;
    [Authored] Transform _rows = null!;
    [Authored] DebugRow _heading = null!;
    [Authored] DebugRow _value = null!;
    [Authored] DebugRow _switch = null!;
    [Authored] DebugRow _choice = null!;
    [Authored] DebugRow _operation = null!;
    [Authored] DebugRow _line = null!;

    static DebugPage() => Statics.OnReset(() =>
    {
        shown.Clear();
        page = null;
        isUnlocked = false;
    });

    public static bool IsOpen => page.IsAlive();

    /// <summary>Adds the object's public properties and its methods without parameters.</summary>
    public static void Add(object options)
    {
        shown.Add(options);
        if (IsOpen) page!.ShowOptions();
    }

    public static void Remove(object options)
    {
        if (shown.Remove(options) && IsOpen) page!.ShowOptions();
    }

    /// <summary>Opens the page with its options. If there is an access code, it must be entered first, once per program run.</summary>
    public static void Open()
    {
        if (!IsOpen)
        {
            if (Assets.Find<SceneObject>("DebugPage")?.GetComponent<DebugPage>() is not { } blueprint)
            {
                Log.Error("There is no blueprint DebugPage to open.");
                return;
            }
            page = Objects.Clone(blueprint);
            Scenes.Keep(page.sceneObject);
        }
        page!.ShowOptions();
    }

    public static void Close() => Objects.Destroy(page.OrNull()?.sceneObject);

    protected internal override void WhenCreated()
    {
        _optionsTab.Clicked += ShowOptions;
        _logTab.Clicked += ShowLog;
        _closeButton.Clicked += Close;
    }

    void ShowOptions()
    {
        Clear();
        if (_entryCode.Length > 0 && !isUnlocked)
        {
            Add(_value, "Entry code").AskFor(_entryCode, then: () =>
            {
                isUnlocked = true;
                ShowOptions();
            });
            return;
        }
        foreach (var owner in shown) Show(owner is EngineObject { name: var name } ? name : owner.GetType().Name, DebugOption.Of(owner));
        foreach (var component in Objects.FindAll<Component>())
            if (!shown.Contains(component) && DebugOption.MarkedOf(component).ToList() is { Count: > 0 } operations) Show(component.name, operations);
    }

    void Show(string title, List<DebugOption> options)
    {
        Add(_heading, title);
        foreach (var option in options) Add(RowFor(option), option.Name).Bind(option);
    }

    DebugRow RowFor(DebugOption option) => option.Type is null ? _operation : option.IsSwitch ? _switch : option.IsChoice ? _choice : _value;

    void ShowLog()
    {
        Clear();
        if (_entryCode.Length > 0 && !isUnlocked) return;
        foreach (var (message, _, kind, _) in Log.Recent) Add(_line, kind == LogKind.Log ? message : $"{kind}: {message}");
    }

    void Clear()
    {
        foreach (var row in _rows.Children.ToArray()) Objects.DestroyNow(row.sceneObject);
    }

    DebugRow Add(DebugRow template, string title)
    {
        var row = Objects.Clone(template, _rows);
        row.Title = title;
        return row;
    }
}

/// <summary>A row of the debug page, with the widget for its type of option.</summary>
public sealed class DebugRow : Component
{
    [Authored] Label _title = null!;
    [Authored] Label? _text = null;
    [Authored] Control? _control = null;

    DebugOption? option;

    internal string Title { set => _title.Text = value; }

    /// <summary>Shows the current value of the option, and applies changes by the player.</summary>
    internal void Bind(DebugOption option)
    {
        this.option = option;
        if (_control is TextField field)
        {
            field.IsInteractable = option.CanWrite;
            field.EditEnded += option.Write;
        }
        else if (_control is Toggle toggle) toggle.Changed += on => option.Write(on);
        else if (_control is Button button) button.Clicked += option.Type is null ? option.Run : option.ChooseNext;
        Refresh();
    }

    internal void AskFor(string code, Action then)
    {
        var field = (TextField)_control!;
        field.IsPassword = true;
        field.EditEnded += text => { if (text == code) then(); };
    }

    protected internal override void WhenTicked() => Refresh();

    void Refresh()
    {
        if (option?.Type is null) return;
        var value = option.Value;
        var text = DebugOption.Written(value);
        if (_control is Toggle toggle && value is bool isOn)
        {
            toggle.SetQuietly(isOn);
            text = "";
        }
        if (_control is TextField field)
        {
            if (!field.IsFocused && field.Text != text) field.SetQuietly(text);
        }
        else if (_text.IsAlive()) _text.Text = text;
    }
}
