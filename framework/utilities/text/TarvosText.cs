namespace Norvane;

/// <summary>
/// What panels and floating texts write to: it passes the text on to the label beside it, tells of changes, and fits the
/// label to the language settings.
/// </summary>
public class TarvosText : Component
{
    [Authored] Label? _display;
    [Authored] bool _wordByWord;
    string? _text;

    /// <summary>The text is another one: old and new.</summary>
    public event Action<TarvosText, string?, string?>? onTextChanged;

    public bool WordByWord { get => _wordByWord; set => _wordByWord = value; }

    public string? Text
    {
        get => _text;
        set
        {
            var old = _text;
            _text = value;
            if (old != value) onTextChanged?.Invoke(this, old, value);
            if (Display is { } label) label.Text = _text ?? "";
        }
    }

    public string? text { get => Text; set => Text = value; }

    Label? Display => _display ??= GetComponent<Label>();

    protected override void WhenStarted()
    {
        if (SingletonInstance<ILocalizationSingleton>.Instance is not { } localization || Display is not { } label) return;
        _text = label.Text;
        if (localization.ForbidBoldText) label.FontStyle &= ~FontStyle.Bold;
    }
}
