namespace Engine;

/// <summary>A text in the world. It uses world units and is sorted with the other renderers.</summary>
public sealed class WorldText : Renderer
{
    static readonly CanvasMesh _mesh = new();

    [Authored] string _text = "";
    [Authored] float _fontSize = 0.5f;
    [Authored] FontWeight _weight = FontWeight.SemiBold;
    [Authored] FontStyle _fontStyle = FontStyle.Bold;
    [Authored] Alignment _alignment = Alignment.Center;
    [Authored] Color _color = Color.White;
    [Authored] float _outline = 0.05f;
    [Authored] Color _outlineColor = new Color32(0x24, 0x1a, 0x2e);
    [Authored] float _width;

    readonly TextLayout _layout = new();
    bool _isArranged;

    public WorldText() => IsLit = false;

    /// <summary>The height of the view, in world units, in which a text is sharp.</summary>
    internal const float ViewHeight = 8;

    static float PixelsPerWorldUnit => Screen.Area.Height / ViewHeight;

    public string Text { get => _text; set => Change(ref _text, value); }
    /// <summary>In world units.</summary>
    public float FontSize { get => _fontSize; set => Change(ref _fontSize, value); }
    public FontWeight Weight { get => _weight; set => Change(ref _weight, value); }
    public FontStyle FontStyle { get => _fontStyle; set => Change(ref _fontStyle, value); }
    /// <summary>The position of the text relative to its object.</summary>
    public Alignment Alignment { get => _alignment; set => _alignment = value; }
    public Color Color { get => _color; set => _color = value; }
    public float Alpha { get => _color.A; set => _color.A = value; }
    public float Outline { get => _outline; set => _outline = value; }
    public Color OutlineColor { get => _outlineColor; set => _outlineColor = value; }
    /// <summary>The width at which lines are wrapped; 0 for none.</summary>
    public float Width { get => _width; set => Change(ref _width, value); }

    public Vector2 Size => Arranged().Size;

    protected internal override void WhenEnabled()
    {
        if (_layout.DependsOnDevice) _isArranged = false; // the player may have changed it since the text was last shown
        base.WhenEnabled();
    }

    void Change<T>(ref T field, T value)
    {
        _isArranged &= EqualityComparer<T>.Default.Equals(field, value);
        field = value;
    }

    TextLayout Arranged()
    {
        if (_isArranged) return _layout;
        _layout.Arrange(_text, new(_fontSize, _weight, _fontStyle, 1, true), _width > 0 ? _width : float.PositiveInfinity);
        _isArranged = true;
        return _layout;
    }

    Rect Area
    {
        get
        {
            var size = Arranged().Size;
            return new(new Vector2(-_alignment.X(), _alignment.Down() - 1) * size, size);
        }
    }

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld)
    {
        var area = Area;
        return BoundsOf(new(area.Min - new Vector2(_outline), area.Size + new Vector2(_outline * 2)), toWorld);
    }

    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera)
    {
        if (_text.Length == 0 || _color.A <= 0) return;
        Paint();
        var room = to.Add(_mesh.IndexCount, Look, LetterAtlas.Texture, Properties);
        var style = Brush(Color.White);
        var corners = _mesh.Vertices;
        var triangles = _mesh.Triangles;
        for (var i = 0; i < triangles.Length; i++)
        {
            ref var corner = ref corners[triangles[i]];
            room[i] = style;
            room[i].Position = Vector3.Transform(corner.Position.XYZ(), toWorld);
            room[i].Uv = corner.Uv;
            room[i].Color = corner.Color;
        }
    }

    /// <summary>Creates a mesh with the current text, which uses the returned texture.</summary>
    public Mesh MakeMesh(out Texture letters)
    {
        Paint();
        var copy = new Mesh { name = name };
        foreach (ref var corner in _mesh.Vertices)
        {
            copy.Vertices.Add(corner.Position.XYZ());
            copy.TextureCoordinates.Add(corner.Uv);
            copy.Colors.Add(corner.Color);
        }
        copy.Triangles.AddRange(_mesh.Triangles);
        letters = LetterAtlas.Texture;
        return copy;
    }

    void Paint()
    {
        // If the atlas is cleared in the meantime, the first characters must be requested again.
        var letters = -1;
        for (var tries = 0; tries < 2 && letters != LetterAtlas.Generation; tries++)
        {
            letters = LetterAtlas.Generation;
            _mesh.Clear();
            TextPainter.Paint(_mesh, Arranged(), Area, _alignment, _color, _outline, _outlineColor, PixelsPerWorldUnit);
        }
    }
}
