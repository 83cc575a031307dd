namespace Engine;

/// <summary>
/// Draws the shadow that a destructible sprite casts on the background. It is darkest next to the rock and fades out. It is visible in the
/// sprite's holes and in a strip beyond its borders, where it continues over the holes of the next sprite.
/// </summary>
public class RimShadowRenderer : Renderer
{
    /// <summary>The shadow is so blurred that a low resolution is sufficient.</summary>
    const int Pixels = 36;
    /// <summary>The shadow is made of this many copies of the rock's shape, each offset a little further.</summary>
    const int Copies = 6;

    /// <summary>Shorter runs are between the waves of a cave's edge. Their lines are as thin as that edge's.</summary>
    const float ShortRun = 1;
    /// <summary>The length over which a line gets thinner at its ends. A wide end would stick out from behind the edge of a cut.</summary>
    const float TaperedEnd = 0.2f;
    /// <summary>Up to this shade, the edge of a cut looks like a line.</summary>
    const int DarkRim = 94;

    static AlphaTexture? _solidShadow;

    /// <summary>Finds the holes. Without it, the shape is a solid square.</summary>
    [Authored] HoleBackdropRenderer? _holes = null;
    /// <summary>The size of the solid square, centred on the object.</summary>
    [Authored] Vector2 _size = new(1);
    /// <summary>The offset of the shadow, to the right and down. Must be less than a block of the sprite.</summary>
    [Authored] Vector2 _cast = new(0.2f, -0.3f);
    [Authored] Color _color = Color.Black;
    /// <summary>The width of the line along the straight borders, which is visible where a neighbour has been removed.</summary>
    [Authored] float _borderWidth = 0.07f;
    [Authored] Color _borderColor = Color.Black;

    /// <summary>The lines next to rock at the borders, relative to the area.</summary>
    readonly List<Quad> _border = [];
    AlphaTexture? _shadow;
    /// <summary>The blocks of the sprite in which the shadow falls into a hole.</summary>
    ulong _shaded;
    DestructibleSprite? _listened;
    bool _isUpToDate;

    /// <summary>Whether the upper border has a line too. Not needed with grass, which has its own.</summary>
    public bool HasTopBorder { get; set; } = true;

    DestructibleSprite? Sprite => _holes?.Sprite;

    protected internal override void WhenEnabled()
    {
        base.WhenEnabled();
        _isUpToDate = false;
        _listened = Sprite;
        if (_listened is null) return;
        _listened.FieldReplaced += Forget;
        _listened.FieldCut += OnCut;
    }

    protected internal override void WhenDisabled()
    {
        base.WhenDisabled();
        Objects.DestroyNow(_shadow);
        _shadow = null;
        if (_listened is null) return;
        _listened.FieldReplaced -= Forget;
        _listened.FieldCut -= OnCut;
    }

    void OnCut(PixelRect changed) => Forget();
    void Forget() => _isUpToDate = false;

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld)
    {
        var area = AreaIn(toWorld);
        return BoundsOf(new(area.Min + _cast with { X = -_borderWidth }, area.Size + Vector2.Abs(_cast) + new Vector2(_borderWidth)),
            Matrix4x4.Identity);
    }

    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera)
    {
        if (Sprite is { AlphaTexture: null }) return;
        var area = AreaIn(toWorld);
        if (!_isUpToDate) Update(area.Size);
        var (picture, line) = Sprite is null ? (_solidShadow!, _solidShadow!) : (_shadow!, Texture.White);
        var shaded = new Rect(area.X, area.Y + _cast.Y, area.Width + _cast.X, area.Height - _cast.Y);
        Add(new(area.Max.X, shaded.Y, _cast.X, shaded.Height));
        Add(new(area.X, shaded.Y, area.Width, -_cast.Y));
        if (Sprite is { Field.Blocks: var blocks })
            foreach (var part in FieldBlocks.Cover(blocks.Open & _shaded, stackalloc Rect[FieldBlocks.MostAreas]))
                Add(new(area.Min + part.Min * area.Size, part.Size * area.Size));
        var (corner, brush) = (area.Min.XYZ(), Brush(_borderColor));
        foreach (var part in _border)
            to.AddQuad(Look, line, Properties, new()
            {
                A = corner + part.A,
                B = corner + part.B,
                C = corner + part.C,
                D = corner + part.D,
                Uv = new(0.5f, 0.5f, 0, 0),
                Style = brush,
            });

        void Add(Rect part) =>
            to.AddQuad(Look, picture, Properties, Quad(part, new((part.Min - shaded.Min) / shaded.Size, part.Size / shaded.Size), _color));
    }

    Quad Quad(Rect part, Rect uv, Color color) => new()
    {
        A = part.Min.XYZ(),
        B = new(part.X, part.Max.Y, 0),
        C = new(part.Max.X, part.Y, 0),
        D = part.Max.XYZ(),
        Uv = uv,
        Style = Brush(color),
    };

    Rect AreaIn(in Matrix4x4 toWorld)
    {
        if (Sprite is not { } sprite) return new(toWorld.Translation.XY() - _size / 2, _size);
        var (min, max) = (Vector2.Transform(Vector2.Zero, sprite.FieldToWorld), Vector2.Transform(Vector2.One, sprite.FieldToWorld));
        return new(min, max - min);
    }

    void Update(Vector2 size)
    {
        _isUpToDate = true;
        var field = Sprite?.Field;
        if (field is null) _solidShadow ??= Painted(new(Pixels, Pixels, "Shadow"), null, size);
        else _shadow = Painted(_shadow ?? new(Pixels, Pixels, name), field, size);

        _border.Clear();
        var (width, height) = field is null ? (1, 1) : (field.Width, field.Height);
        var pixel = size / new Vector2(width, height);
        var (up, right) = (pixel with { X = 0 }, pixel with { Y = 0 });
        var (wide, high) = (new Vector2(_borderWidth, 0), new Vector2(0, _borderWidth));
        AddRuns(height, 0, width, Vector2.Zero, up, -wide);
        AddRuns(height, width - 1, width, size with { Y = 0 }, up, wide);
        AddRuns(width, 0, 1, Vector2.Zero, right, -high);
        if (HasTopBorder) AddRuns(width, (height - 1) * width, 1, size with { X = 0 }, right, high);

        // Add a line next to each run of solid pixels, unless the edge of a cut already looks like one.
        void AddRuns(int count, int first, int step, Vector2 from, Vector2 along, Vector2 outward)
        {
            var length = 0;
            for (var i = 0; i <= count; i++)
            {
                if (i < count && (field is null || field.Pixels[first + i * step] is { A: >= PixelField.SolidFrom, R: > DarkRim }))
                    length++;
                else if (length > 0)
                {
                    AddLine(i - length, i);
                    length = 0;
                }
            }

            void AddLine(int start, int end)
            {
                if ((end - start) * along.Length() < ShortRun)
                {
                    Add(start, end, outward / 2, outward / 2);
                    return;
                }
                var taper = (int)(TaperedEnd / along.Length());
                var (wideStart, wideEnd) = (start == 0 ? 0 : start + taper, end == count ? count : end - taper);
                Add(start, wideStart, outward / 2, outward);
                Add(wideStart, wideEnd, outward, outward);
                Add(wideEnd, end, outward, outward / 2);
            }

            void Add(int start, int end, Vector2 startWidth, Vector2 endWidth)
            {
                if (start == end) return;
                var (a, c) = (from + along * start, from + along * end);
                _border.Add(new() { A = a.XYZ(), B = (a + startWidth).XYZ(), C = c.XYZ(), D = (c + endWidth).XYZ() });
            }
        }
    }

    /// <summary>Draws the shadow of the shape on its own area and on the strips to the right and below.</summary>
    AlphaTexture Painted(AlphaTexture picture, PixelField? field, Vector2 size)
    {
        var cast = _cast / size;
        var step = (Vector2.One + Vector2.Abs(cast)) / Pixels;
        _shaded = 0;
        for (var y = 0; y < Pixels; y++)
            for (var x = 0; x < Pixels; x++)
            {
                var (at, sum) = (new Vector2(x + 0.5f, y + 0.5f) * step + cast with { X = 0 }, 0);
                for (var i = 1; i <= Copies; i++)
                {
                    var caster = at - cast * i / Copies;
                    sum += field?.AlphaAt(caster) ?? (caster.X is >= 0 and < 1 && caster.Y is >= 0 and < 1 ? 255 : 0);
                }
                picture.Alpha[y * Pixels + x] = (byte)(sum / Copies);
                // Filtering extends the shadow by half a pixel on each side.
                if (sum >= Copies && field?.AlphaAt(at) < PixelField.SolidFrom) _shaded |= FieldBlocks.Under(Rect.FromCenter(at, 2 * step));
            }
        picture.MarkChanged();
        return picture;
    }
}
