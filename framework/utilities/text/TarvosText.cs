namespace Norvane;

/// <summary>
/// A text for panels and floating texts. Sets the label on the same object, raises an event for changes, and applies the language settings
/// to the label.
/// </summary>
public class TarvosText : Component
{
    [Authored] Label? _display;
    [Authored] bool _wordByWord;
    string? _text;

    /// <summary>Shared by all texts, for code that replaces texts. This component does not raise it.</summary>
    public static event Func<TarvosText, string?, string?, string?>? onTextChangedLocalizationPass { add { } remove { } }
    /// <summary>Raised when the text changes, with the old and the new text.</summary>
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
