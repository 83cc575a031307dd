namespace Engine;

/// <summary>The flat tones of a <see cref="Solid"/> and its ink outline.</summary>
public sealed class Paint : DataAsset
{
    const int MaxPaints = 256;

    static readonly Dictionary<Paint, byte> _rows = [];

    [Authored] Color _color = Color.White;
    [Authored] Color _dark = new(0.8f, 0.8f, 0.8f);
    [Authored] Color _light = Color.White;
    [Authored] Color _ink = new(0.141f, 0.102f, 0.18f);

    static Paint() => Statics.OnReset(StartOver);

    /// <summary>The tones of all paints that have been drawn, one row each.</summary>
    internal static Texture Tones { get; private set; } = NewTones();

    public Color Color => _color;
    /// <summary>The tone of what is turned away from the light.</summary>
    public Color Dark => _dark;
    /// <summary>The tone of highlights, and of faces that point up.</summary>
    public Color Light => _light;

    internal byte Row
    {
        get
        {
            if (_rows.TryGetValue(this, out var row)) return row;
            if (_rows.Count == MaxPaints) StartOver();
            row = (byte)_rows.Count;
            _rows.Add(this, row);
            (Tones[0, row], Tones[1, row], Tones[2, row], Tones[3, row]) = (_color, _dark, _light, _ink);
            return row;
        }
    }

    static void StartOver()
    {
        _rows.Clear();
        Tones = NewTones();
    }

    static Texture NewTones() => new(4, MaxPaints, "Paints", TextureFilter.Pixels);
}
