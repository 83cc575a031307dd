using System.Collections;

namespace Engine;

/// <summary>
/// The page of the developer options that shows the properties of all added objects as editors and their methods as buttons, along with the
/// methods with a <see cref="DebugOperationAttribute"/>. Each group of options is placed in the shortest column. If it has its own
/// components, it shows only their marked methods.
/// </summary>
public sealed class DebugOptionsPage : Component
{
    [Authored] List<Component> _components = [];
    [Authored] List<Transform> _columns = [];
    [Authored] DebugRow _heading = null!;
    [Authored] DebugRow _value = null!;
    [Authored] DebugRow _switch = null!;
    [Authored] DebugRow _choice = null!;
    [Authored] DebugRow _operation = null!;

    protected internal override void WhenEnabled()
    {
        DebugPage.OptionsChanged += Show;
        Show();
    }

    protected internal override void WhenDisabled() => DebugPage.OptionsChanged -= Show;

    void Show()
    {
        foreach (var column in _columns)
            foreach (var row in column.Children.ToArray()) Objects.DestroyNow(row.sceneObject);
        if (_components.Count > 0)
        {
            foreach (var component in _components) Show(DebugOption.TitleOf(component), [.. DebugOption.MarkedOf(component)]);
            return;
        }
        foreach (var owner in DebugPage.Shown)
            Show(owner is EngineObject { name: var name } ? name : DebugOption.TitleOf(owner), DebugOption.Of(owner));
        foreach (var component in Objects.FindAll<Component>())
            if (!DebugPage.Shown.Contains(component)) Show(component.name, [.. DebugOption.MarkedOf(component)]);
    }

    void Show(string title, List<DebugOption> options)
    {
        for (var (from, to) = (0, 0); from < options.Count; from = to)
        {
            to = options.FindIndex(from + 1, option => option.Group is not null) is >= 0 and var next ? next : options.Count;
            var column = _columns.MinBy(column => column.Children.Count)!;
            Objects.Clone(_heading, column).Title = options[from].Group ?? title;
            for (var i = from; i < to; i++)
            {
                var row = Objects.Clone(RowFor(options[i]), column);
                row.Title = options[i].Name;
                row.Bind(options[i]);
            }
        }
    }

    DebugRow RowFor(DebugOption option) =>
        option.Type is null ? _operation : option.IsSwitch ? _switch : option.IsChoice ? _choice : _value;
}

/// <summary>A row of the developer options, with the widget for its type of option.</summary>
public sealed class DebugRow : Component
{
    const float AnswerDuration = 3;

    [Authored] Label _title = null!;
    [Authored] Label? _text = null;
    [Authored] Control? _control = null;

    DebugOption? _option;
    /// <summary>The value that the field showed when it got the focus.</summary>
    string _valueBefore = "";

    internal string Title { set => _title.Text = value; }

    /// <summary>Shows the current value of the option, and applies changes by the player.</summary>
    internal void Bind(DebugOption option)
    {
        _option = option;
        if (_control is TextField field)
        {
            field.IsInteractable = option.CanWrite;
            field.EditEnded += text =>
            {
                // The value may have changed since the field got the focus, so write only what the player has typed.
                if (text != _valueBefore) option.Write(text);
            };
        }
        else if (_control is Toggle toggle) toggle.Changed += on => option.Write(on);
        else if (_control is Button button) button.Clicked += option.Type is null ? Run : option.ChooseNext;
        Refresh();
    }

    void Run()
    {
        if (_option!.Run() is not { } answer) return;
        StopAllRoutines();
        StartRoutine(Show(answer));
    }

    /// <summary>Shows the method's answer instead of its name for a while.</summary>
    IEnumerator Show(string answer)
    {
        Title = answer;
        yield return Wait.RealSeconds(AnswerDuration);
        Title = _option!.Name;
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
        if (_option?.Type is null) return;
        var value = _option.Value;
        var text = DebugOption.Written(value);
        if (_control is Toggle toggle && value is bool isOn)
        {
            toggle.SetQuietly(isOn);
            text = "";
        }
        if (_control is TextField field)
        {
            if (field.IsFocused) return;
            _valueBefore = text;
            if (field.Text != text) field.SetQuietly(text);
        }
        else if (_text.IsAlive()) _text.Text = text;
    }
}
