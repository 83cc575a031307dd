using System.Text;

namespace Engine;

/// <summary>A line that the player writes. While it has the focus, the keys belong to it.</summary>
public sealed class TextField : Control, IPointerClick
{
    const float RepeatAfter = 0.4f, RepeatEvery = 0.04f, Blink = 0.5f;

    static TextField? focused;

    [Authored] string _text = "";
    [Authored] Label? _label;
    [Authored] SceneObject? _placeholder;
    [Authored] int _limit;
    [Authored] bool _isPassword;

    RectTransform? mark;
    int caret;
    Key repeating;
    float repeatIn, focusedAt;

    static TextField() => Statics.OnReset(() => focused = null);

    public TextField() => Lip = Lift = 0;

    /// <summary>Raised at every change of the text, by the player or by code.</summary>
    public event Action<string>? Changed;

    /// <summary>The player has pressed Enter or turned to something else. Never raised by code.</summary>
    public event Action<string>? EditEnded;

    public string Text
    {
        get => _text;
        set
        {
            if (_text == value) return;
            SetQuietly(value);
            Tell(Changed);
        }
    }

    public Label? Label { get => _label; set { _label = value; Show(); } }
    /// <summary>Seen while the text is empty.</summary>
    public SceneObject? Placeholder { get => _placeholder; set { _placeholder = value; Show(); } }
    /// <summary>The most characters it takes; 0 for any number.</summary>
    public int Limit { get => _limit; set => _limit = value; }
    /// <summary>Whether it shows dots instead of what is written.</summary>
    public bool IsPassword { get => _isPassword; set { _isPassword = value; Show(); } }

    public bool IsFocused => focused == this;

    /// <summary>Changes the text without telling anyone.</summary>
    public void SetQuietly(string text)
    {
        _text = text;
        caret = text.Length;
        Show();
    }

    /// <summary>Lets the player write here.</summary>
    public void Focus()
    {
        if (focused == this || !CanInteract) return;
        focused?.EndEdit(byPlayer: false);
        focused = this;
        caret = _text.Length;
        focusedAt = Clock.RealNow;
        Keyboard.SetWriting(true);
        Show();
    }

    /// <summary>The player has pressed something; whatever is not the focused field takes its focus.</summary>
    internal static void LoseFocus(SceneObject? pressed)
    {
        if (focused is { } field && (pressed is null || !pressed.transform.IsChildOf(field.transform))) field.EndEdit(byPlayer: true);
    }

    void EndEdit(bool byPlayer)
    {
        if (focused != this) return;
        focused = null;
        Keyboard.SetWriting(false);
        Show();
        if (byPlayer) Tell(EditEnded);
    }

    void Tell(Action<string>? listeners)
    {
        if (listeners is null) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener, _text, this);
    }

    protected internal override void WhenEnabled()
    {
        base.WhenEnabled();
        Show();
    }

    protected internal override void WhenDisabled()
    {
        EndEdit(byPlayer: false);
        base.WhenDisabled();
    }

    void IPointerClick.OnPointerClick(PointerEvent pointer) => Focus();

    protected internal override void WhenTicked()
    {
        if (focused != this) return;
        foreach (var character in Keyboard.Typed)
            if (!Rune.IsControl(new(character)) && (_limit == 0 || _text.Length < _limit)) Replace(caret, caret, new Rune(character).ToString());

        if (Strikes(Key.Backspace) && caret > 0) Replace(Before(caret), caret, "");
        if (Strikes(Key.Delete) && caret < _text.Length) Replace(caret, After(caret), "");
        if (Strikes(Key.Left)) MoveTo(Before(caret));
        if (Strikes(Key.Right)) MoveTo(After(caret));
        if (Strikes(Key.Home)) MoveTo(0);
        if (Strikes(Key.End)) MoveTo(_text.Length);
        if (mark.IsAlive()) mark.sceneObject.SetActive((Clock.RealNow - focusedAt) % (2 * Blink) < Blink);
        if (Strikes(Key.Enter) || Strikes(Key.KeypadEnter) || Strikes(Key.Escape)) EndEdit(byPlayer: true);
    }

    /// <summary>Whether the key acts in this frame: when it goes down, and again and again while it is held.</summary>
    bool Strikes(Key key)
    {
        if (Keyboard.PressedNow(key))
        {
            (repeating, repeatIn) = (key, RepeatAfter);
            return true;
        }
        if (key != repeating || !Keyboard.IsDown(key) || (repeatIn -= Clock.RealDelta) > 0) return false;
        repeatIn += RepeatEvery;
        return true;
    }

    int Before(int place) => place == 0 ? 0 : place > 1 && char.IsLowSurrogate(_text[place - 1]) ? place - 2 : place - 1;
    int After(int place) => place == _text.Length ? place : place + 1 < _text.Length && char.IsHighSurrogate(_text[place]) ? place + 2 : place + 1;

    void Replace(int from, int to, string with)
    {
        _text = string.Concat(_text.AsSpan(0, from), with, _text.AsSpan(to));
        MoveTo(from + with.Length);
        Tell(Changed);
    }

    void MoveTo(int place)
    {
        caret = Math.Clamp(place, 0, _text.Length);
        focusedAt = Clock.RealNow;
        Show();
    }

    void Show()
    {
        if (_placeholder.IsAlive()) _placeholder.SetActive(_text.Length == 0 && focused != this);
        if (!_label.IsAlive()) return;
        _label.HasTags = _label.Wraps = false;
        _label.Text = _isPassword ? new string('•', _text.Length) : _text;
        ShowMark(_label);
    }

    void ShowMark(Label label)
    {
        if (focused != this)
        {
            if (mark.IsAlive()) mark.sceneObject.SetActive(false);
            return;
        }
        if (!mark.IsAlive())
        {
            mark = new SceneObject("Caret", label.transform).AddComponent<RectTransform>();
            var line = mark.sceneObject.AddComponent<Image>();
            line.TakesPresses = false;
            line.Color = label.Color;
        }
        mark.sceneObject.SetActive(true);
        mark.Size = new(4, label.FontSize * 1.1f);
        // As many characters of the text as there are signs on the label.
        var signs = 0;
        for (var i = 0; i < caret; i++)
            if (!char.IsLowSurrogate(_text[i]) || _isPassword) signs++;
        mark.LocalPosition = label.PlaceBefore(signs).XYZ();
    }
}
