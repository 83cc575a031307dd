namespace Engine;

/// <summary>Base class for everything that is drawn in a rectangle of a canvas. Its mesh is only rebuilt after a change.</summary>
public abstract class Graphic : Component
{
    static readonly CanvasMesh _mesh = new();
    static readonly Material _highlight = new(new Shader("Highlight", """
        vec4 shade()
        {
            vec4 c = texture(_MainTex, uv) * tint * _Color;
            return vec4(min(c.rgb * 1.16 + 0.03, 1.0), c.a);
        }
        """), "Highlight");

    [Authored] Color _color = Color.White;
    [Authored] bool? _takesPresses;
    [Authored] Material? _material;

    Vertex[] _vertices = [];
    int _vertexCount;
    bool _isStale = true, _wasHidden;
    float _drawnAlpha = -1;
    Vector2 _drawnShift;
    (Matrix4x4 ToWorld, Rect Rect) _drawnAt;
    (int At, Texture? Texture, Material? Material) _placed = (-1, null, null);
    Color _tint = Color.White;
    PropertySet? _values;
    Material? _own;
    bool _isHighlighted;

    /// <summary>The canvas that currently draws it.</summary>
    internal Canvas? shownBy;
    /// <summary>The enabled effects on its object.</summary>
    internal List<MeshEffect>? effects;

    public virtual Color Color
    {
        get => _color;
        set
        {
            if (_color == value) return;
            _color = value;
            MarkShapeChanged();
        }
    }

    public float Alpha { get => _color.A; set => Color = _color.WithAlpha(value); }

    /// <summary>
    /// Whether it blocks presses, even at alpha 0. Otherwise, they go through to what is behind it. By default, only graphics of controls
    /// and those on objects with pointer events do.
    /// </summary>
    public bool TakesPresses { get => _takesPresses ?? ServesControl(); set => _takesPresses = value; }

    bool ServesControl()
    {
        foreach (var component in sceneObject.ComponentList)
            if (component is IPointerDown or IPointerUp or IPointerClick or IPointerEnter or IPointerExit or IPointerDrag or IPointerScroll)
                return true;
        return GetComponentInParent<Control>() is not null;
    }

    /// <summary>The material that it shares with others; null for the default one. Setting it removes a private copy.</summary>
    public Material? SharedMaterial
    {
        get => _material;
        set
        {
            if (_material == value && _own is null) return;
            (_material, _own) = (value, null);
            shownBy?.MarkPictureChanged();
        }
    }

    /// <summary>The graphic's own copy of its material, which is created on first use.</summary>
    public Material Material
    {
        get
        {
            if (_own is not null) return _own;
            _own = Objects.Clone(_material ?? Material.Plain);
            shownBy?.MarkPictureChanged();
            return _own;
        }
    }

    public RectTransform Rect => (RectTransform)transform;

    /// <summary>Reads the values that override those of the material.</summary>
    public void GetProperties(PropertySet into) => into.CopyFrom(_values);

    /// <summary>Replaces all overriding values. Null or an empty set restores the material's values.</summary>
    public void SetProperties(PropertySet? replacement)
    {
        if (replacement is null or { IsEmpty: true }) _values = null;
        else (_values ??= new()).CopyFrom(replacement);
        shownBy?.MarkPictureChanged();
    }

    /// <summary>The material that is used for drawing. Derived classes can replace it. Read after each change of the graphic.</summary>
    protected internal virtual Material DrawnMaterial => _own ?? _material ?? (_isHighlighted ? _highlight : Material.Plain);

    /// <summary>The texture that is used for drawing; null for a plain colour.</summary>
    protected internal virtual Texture? DrawnTexture => null;

    internal PropertySet? Properties => _values;
    internal ReadOnlySpan<Vertex> Vertices => _vertices.AsSpan(0, _vertexCount);

    /// <summary>
    /// Whether drawing it would not change any pixel. This is the case for invisible backgrounds that only block presses, which often cover
    /// the whole window.
    /// </summary>
    internal bool IsBlank
    {
        get
        {
            foreach (ref readonly var vertex in Vertices)
                if (vertex.Color.A > 0) return false;
            return _vertexCount == 0 || DrawnMaterial == Material.Plain;
        }
    }

    /// <summary>The colour factor for a widget's state.</summary>
    internal Color Tint
    {
        get => _tint;
        set
        {
            if (_tint == value) return;
            _tint = value;
            MarkShapeChanged();
        }
    }

    /// <summary>Makes it brighter, as under the mouse. A graphic with its own material does not change.</summary>
    internal void Highlight(bool isOn)
    {
        if (_isHighlighted == isOn) return;
        _isHighlighted = isOn;
        shownBy?.MarkPictureChanged();
    }

    /// <summary>How far the upper edge has sunk, on a pressed button.</summary>
    internal float Sunk { get; private set; }

    internal void Sink(float depth)
    {
        if (Sunk == depth) return;
        Sunk = depth;
        MarkShapeChanged();
    }

    /// <summary>Adds the visible triangles, in the rectangle's space.</summary>
    protected abstract void Paint(CanvasMesh mesh);

    /// <summary>Returns the preferred width (axis 0) or height (axis 1) of the content.</summary>
    protected internal virtual float PreferredSize(int axis) => 0;

    /// <summary>Call this after changing something that <see cref="Paint"/> depends on.</summary>
    public void MarkShapeChanged()
    {
        _isStale = true;
        shownBy?.MarkPictureChanged(this);
    }

    /// <summary>Called when its rectangle has moved or changed its size.</summary>
    internal void MarkMoved()
    {
        MarkShapeChanged();
        if (shownBy is not null) Canvas.Changes++;
    }

    /// <summary>Called when the pixel density or the letter atlas has changed.</summary>
    internal virtual void WhenPixelsChanged() { }

    /// <summary>True if it has missed such a change while it was hidden.</summary>
    private protected virtual bool IsOutdated => false;

    /// <summary>Updates the vertices, in the canvas's world space.</summary>
    internal void Prepare(float alpha, Vector2 shift)
    {
        // It was not notified of movements while it was hidden.
        if (_wasHidden) _isStale |= _drawnAt != (Rect.LocalToWorld, Rect.Rect);
        _wasHidden = false;
        if (!_isStale && !IsOutdated && alpha == _drawnAlpha && shift == _drawnShift) return;
        (_isStale, _drawnAlpha, _drawnShift) = (false, alpha, shift);

        _mesh.Clear();
        var toWorld = Rect.LocalToWorld;
        _drawnAt = (toWorld, Rect.Rect);
        Paint(_mesh);
        if (effects is not null)
            foreach (var effect in effects) effect.ModifyMesh(_mesh);
        var triangles = _mesh.Triangles;
        if (_vertices.Length < triangles.Length) _vertices = new Vertex[(triangles.Length + 11) / 12 * 12];
        _vertexCount = triangles.Length;
        if (_vertexCount > 0 && DrawnTexture is { IsPicture: true } picture) picture.ShowAt(PixelSize(picture, toWorld));

        Align(ref toWorld);
        toWorld.Translation += shift.XYZ();
        var corners = _mesh.Vertices;
        for (var i = 0; i < triangles.Length; i++)
        {
            ref var corner = ref corners[triangles[i]];
            ref var to = ref _vertices[i];
            to.Position = Vector3.Transform(corner.Position.XYZ(), toWorld);
            to.Uv = corner.Uv;
            to.Uv2 = corner.Uv2;
            to.Color = corner.Color;
            if (alpha < 1) to.Color.A = (byte)(corner.Color.A * alpha + 0.5f);
        }
    }

    /// <summary>
    /// Returns the size of the texture's pixels in canvas units. Measured at the first triangle, which is a corner in sliced images.
    /// </summary>
    static float PixelSize(Texture picture, in Matrix4x4 toWorld)
    {
        // When graphics pop up, they are briefly enlarged. That does not require a higher resolution.
        const float overshoot = 1.25f;
        var size = Math.Min(SizeAlong(0), SizeAlong(1));
        return float.IsFinite(size) ? size * Math.Max(1, new Vector2(toWorld.M11, toWorld.M12).Length() / overshoot) : 0;

        float SizeAlong(int side)
        {
            ref var from = ref _mesh.Vertices[_mesh.Triangles[side]];
            ref var to = ref _mesh.Vertices[_mesh.Triangles[side + 1]];
            return Vector2.Distance(from.Position, to.Position) / ((to.Uv - from.Uv) * new Vector2(picture.Width, picture.Height)).Length();
        }
    }

    /// <summary>Stores where its vertices start in the canvas's mesh; −1 if they are not included.</summary>
    internal void NotePlace(int place) => _placed = (place, DrawnTexture, DrawnMaterial);

    /// <summary>Updates its vertices in that mesh. Returns false if their number has changed.</summary>
    internal bool TryRedraw(Vertex[] picture)
    {
        var count = _vertexCount;
        Prepare(_drawnAlpha, _drawnShift);
        if (IsBlank) return _placed.At < 0;
        if (_placed.At < 0 || _vertexCount != count || DrawnTexture != _placed.Texture || DrawnMaterial != _placed.Material) return false;
        Vertices.CopyTo(picture.AsSpan(_placed.At));
        return true;
    }

    /// <summary>Can adjust the final position; texts use this to align to whole pixels.</summary>
    private protected virtual void Align(ref Matrix4x4 toWorld) { }

    protected internal override void WhenEnabled()
    {
        if (transform is not RectTransform rect)
        {
            Log.Error($"{name} has a {GetType().Name} but no rectangle to draw it in.", this);
            return;
        }
        if (rect.graphic is { } other && other != this)
            Log.Warning($"{name} draws two things in one rectangle; only the {GetType().Name} is seen.", this);
        rect.graphic = this;
        Layouts.SizeChanged(rect);
        Canvas.MarkOrderChanged(rect);
    }

    protected internal override void WhenDisabled()
    {
        if (transform is not RectTransform rect || rect.graphic != this) return;
        rect.graphic = null;
        shownBy = null;
        _wasHidden = true;
        Layouts.SizeChanged(rect);
        Canvas.MarkOrderChanged(rect);
    }
}
