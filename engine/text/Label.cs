using System.Globalization;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// A text in a rectangle. Setting the same text again costs nothing, and numbers can be written without allocating a string:
/// <c>label.Write($"{depth:0} m")</c>.
/// </summary>
public sealed class Label : Graphic
{
    [Authored] string _text = "";
    [Authored] TextStyle? _style;
    [Authored] float _fontSize = 48;
    [Authored] FontWeight _weight = FontWeight.SemiBold;
    [Authored] FontStyle _fontStyle = FontStyle.Bold;
    [Authored] Alignment _alignment = Alignment.Center;
    [Authored] bool _centersLines;
    [Authored] bool _evensLines;
    [Authored] bool _wraps = true;
    [Authored] bool _hasTags = true;
    [Authored] float _lineSpacing = 1;
    [Authored] Padding _margins;
    [Authored] float _outline;
    [Authored] Color _outlineColor = new Color32(0x24, 0x1a, 0x2e);

    readonly TextLayout _layout = new();
    char[] _characters = [];
    int _length = -1;
    string? _asString;
    float _arrangedFor = float.NaN;
    (float Density, int Atlas) _paintedFor;

    public string Text
    {
        get => _length < 0 ? _text : _asString ??= new(_characters, 0, _length);
        set
        {
            if (Set(value)) _asString = value;
            _text = value; // so that clones start with this text
        }
    }

    /// <summary>Setting a style overwrites size, weight, colours, outline and line spacing.</summary>
    public TextStyle? Style
    {
        get => _style;
        set
        {
            _style = value;
            if (value is null) return;
            (FontSize, Weight, FontStyle, LineSpacing) = (value.FontSize, value.Weight, value.FontStyle, value.LineSpacing);
            (Color, Outline, OutlineColor) = (value.Color, value.Outline, value.OutlineColor);
        }
    }

    public float FontSize { get => _fontSize; set => Change(ref _fontSize, value); }
    public FontWeight Weight { get => _weight; set => Change(ref _weight, value); }
    /// <summary>Flags for bold and italic. Bold uses at least the bold weight.</summary>
    public FontStyle FontStyle { get => _fontStyle; set => Change(ref _fontStyle, value); }
    public Alignment Alignment { get => _alignment; set => Change(ref _alignment, value); }
    /// <summary>Whether short lines are centred below long ones, independent of the alignment of the whole text.</summary>
    public bool CentersLines { get => _centersLines; set => Change(ref _centersLines, value); }
    /// <summary>Whether the text is broken into lines of about the same length. Always true for centred lines.</summary>
    public bool EvensLines { get => _evensLines; set => Change(ref _evensLines, value); }
    /// <summary>Whether lines are wrapped at the edge of the rectangle. Otherwise, they extend beyond it.</summary>
    public bool Wraps { get => _wraps; set => Change(ref _wraps, value); }
    /// <summary>Whether tags in angle brackets are applied and numbers are grouped. Disable this for texts that players write.</summary>
    public bool HasTags { get => _hasTags; set => Change(ref _hasTags, value); }
    public float LineSpacing { get => _lineSpacing; set => Change(ref _lineSpacing, value); }
    public Padding Margins { get => _margins; set => Change(ref _margins, value); }
    /// <summary>The width of the outline around the characters; 0 for none.</summary>
    public float Outline { get => _outline; set => Change(ref _outline, value); }
    public Color OutlineColor { get => _outlineColor; set => Change(ref _outlineColor, value); }

    /// <summary>The width of the text without wrapping.</summary>
    public float PreferredWidth => PreferredSize(0);
    public float PreferredHeight => PreferredSize(1);

    /// <summary>The size of the current text.</summary>
    public Vector2 TextSize => Arranged().Size;

    internal int LineCount => Arranged().Lines.Length;

    /// <summary>The centre of the text in the rectangle's space.</summary>
    public Vector2 TextCenter
    {
        get
        {
            var (area, size) = (Area, Arranged().Size);
            var room = area.Size - size;
            return new(area.X + room.X * _alignment.X() + size.X / 2, area.Max.Y - room.Y * _alignment.Down() - size.Y / 2);
        }
    }

    /// <summary>Sets the text. Returns false if it has not changed.</summary>
    public bool Set(ReadOnlySpan<char> text)
    {
        if (text.SequenceEqual(Characters)) return false;
        if (_characters.Length < text.Length) _characters = new char[Math.Max(16, text.Length * 2)];
        text.CopyTo(_characters);
        _length = text.Length;
        _asString = null;
        MarkTextChanged();
        return true;
    }

    /// <summary>Sets an interpolated text, as in <c>Write($"{coins:N0}")</c>, without allocating a string.</summary>
    public bool Write(ref LabelText text) => Set(text.Written);

    /// <summary>Shows a formatted number. Uses the invariant culture by default.</summary>
    public bool Write(double number, ReadOnlySpan<char> format = default, CultureInfo? culture = null)
    {
        Span<char> room = stackalloc char[64];
        return number.TryFormat(room, out var written, format, culture ?? CultureInfo.InvariantCulture)
            ? Set(room[..written])
            : Set(number.ToString(format.ToString(), culture ?? CultureInfo.InvariantCulture));
    }

    internal ReadOnlySpan<char> Characters => _length < 0 ? _text : _characters.AsSpan(0, _length);

    /// <summary>Returns the position before a character. Used for the caret in a text field.</summary>
    internal Vector2 PlaceBefore(int character)
    {
        var (area, text) = (Area, Arranged());
        var y = area.Max.Y - (area.Height - text.Size.Y) * _alignment.Down();
        var index = LineOf(character);
        foreach (var above in text.Lines[..index]) y -= above.Height;
        var line = text.Lines[index];
        return new(area.X + (area.Width - line.Width) * _alignment.X() + text.StartOf(character), y - line.Height / 2);
    }

    internal int LineOf(int character)
    {
        var lines = Arranged().Lines;
        var index = lines.Length - 1;
        while (index > 0 && lines[index].First > character) index--;
        return index;
    }

    /// <summary>Returns the index of the line's first character.</summary>
    internal int FirstOf(int line) => Arranged().Lines is var lines && line < lines.Length ? lines[line].First : int.MaxValue;

    /// <summary>The number of lines that fit into the rectangle.</summary>
    internal int LinesThatFit => Math.Max(1, (int)(Area.Height / Arranged().Lines[0].Height + 0.01f));

    protected internal override Texture? DrawnTexture => LetterAtlas.Texture;

    Rect Area
    {
        get
        {
            var area = Rect.Rect;
            return new(area.X + _margins.Left, area.Y + _margins.Bottom, area.Width - _margins.Left - _margins.Right,
                area.Height - _margins.Top - _margins.Bottom);
        }
    }

    protected internal override void WhenEnabled()
    {
        if (_layout.DependsOnDevice) MarkTextChanged(); // the player may have changed it since the text was last shown
        base.WhenEnabled();
    }

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        MarkTextChanged();
    }

    void MarkTextChanged()
    {
        _arrangedFor = float.NaN;
        MarkShapeChanged();
        if (transform is RectTransform rect) Layouts.SizeChanged(rect);
    }

    TextLayout Arranged() => Arrange(_wraps ? Math.Max(0, Area.Width) : float.PositiveInfinity);

    TextLayout Arrange(float width)
    {
        if (_arrangedFor == width) return _layout;
        var look = new TextLook(_fontSize, _weight, _fontStyle, _lineSpacing, _hasTags)
        {
            CentersLines = _centersLines, EvensLines = _evensLines || _centersLines || _alignment.X() == 0.5f,
        };
        _layout.Arrange(Characters, look, width);
        _arrangedFor = width;
        return _layout;
    }

    protected internal override float PreferredSize(int axis) => axis == 0
        ? MathF.Ceiling(Arrange(float.PositiveInfinity).Size.X) + _margins.Left + _margins.Right
        : Arranged().Size.Y + _margins.Top + _margins.Bottom;

    internal override void WhenPixelsChanged() => MarkShapeChanged();

    private protected override bool IsOutdated => _paintedFor != (Screen.PixelsPerUnit, LetterAtlas.Generation);

    protected override void Paint(CanvasMesh mesh)
    {
        _paintedFor = (Screen.PixelsPerUnit, LetterAtlas.Generation);
        if (Characters.IsEmpty) return;
        TextPainter.Paint(mesh, Arranged(), Area, _alignment, Color * Tint, _outline, _outlineColor, Pixels);
    }

    /// <summary>
    /// Pixels per unit. It is rounded to steps, so that a text that changes its size is scaled instead of being rasterised in every frame.
    /// </summary>
    float Pixels
    {
        get
        {
            var scale = MathF.Abs(Rect.WorldScale.X);
            if (Canvas.Above(Rect) is { IsInWorld: true } canvas) return scale > 0 ? canvas.PixelsPerWorldUnit * scale : 1;
            var step = 0.25f;
            while (step < 4 && step < scale * 0.88f) step *= step < 1 ? 2 : 1.5f;
            return step * Screen.PixelsPerUnit;
        }
    }

    private protected override void Align(ref Matrix4x4 toWorld)
    {
        if (toWorld.M11 != 1 || toWorld.M22 != 1 || toWorld.M12 != 0) return;
        var density = Screen.PixelsPerUnit;
        toWorld.M41 = MathF.Round(toWorld.M41 * density) / density;
        toWorld.M42 = MathF.Round(toWorld.M42 * density) / density;
    }
}

/// <summary>
/// Collects the parts of an interpolated string for <see cref="Label.Write(ref LabelText)"/>, with the invariant culture.
/// </summary>
[InterpolatedStringHandler]
public ref struct LabelText
{
    [ThreadStatic] static char[]? _buffer;

    int _length;

    public LabelText(int literalLength, int formattedCount) => _buffer ??= new char[256];

    internal readonly ReadOnlySpan<char> Written => _buffer.AsSpan(0, _length);

    public void AppendLiteral(string text) => AppendFormatted(text.AsSpan());

    public void AppendFormatted(ReadOnlySpan<char> text)
    {
        while (_length + text.Length > _buffer!.Length) Array.Resize(ref _buffer, _buffer.Length * 2);
        text.CopyTo(_buffer.AsSpan(_length));
        _length += text.Length;
    }

    public void AppendFormatted(string? text) => AppendFormatted(text.AsSpan());

    public void AppendFormatted<T>(T value, string? format = null) where T : ISpanFormattable
    {
        int written;
        while (!value.TryFormat(_buffer.AsSpan(_length), out written, format, CultureInfo.InvariantCulture))
            Array.Resize(ref _buffer, _buffer!.Length * 2);
        _length += written;
    }
}
