namespace Engine;

/// <summary>What the colours of a rebuilt field are.</summary>
public enum ChannelMode
{
    /// <summary>Only alpha counts; colours stay as they came.</summary>
    AlphaOnly,
    AlphaWithWhite,
    AlphaWithRed,
}

/// <summary>
/// A picture that stamps cut holes into. It holds a field of pixels over an area of its object: alpha says what is left,
/// colour how dark it is. A <see cref="GroundCollider"/> makes it solid.
/// </summary>
public abstract class DestructibleSprite : Component
{
    static readonly int pixelsId = PropertyId.Of("_FieldTex"), areaId = PropertyId.Of("_FieldArea");

    /// <summary>The pixels that the last cut emptied, as indexes into the field; valid while the events are raised.</summary>
    static readonly List<int> modifiedPixels = [];
    static readonly PropertySet block = new();

    [Authored] float _pixelsPerUnit = 45;
    [Authored] bool _indestructible;
    [Authored] bool _monitorsPixels;
    [Authored] int _solidRange;
    /// <summary>Cuts also clear slivers of up to so many pixels; 0 for none.</summary>
    [Authored] int _thinWall;
    [Authored] PixelMode _pixelMode;
    [Authored] ChannelMode _channelMode = ChannelMode.AlphaWithWhite;
    [Authored] bool _usesPropertyBlock = true;
    [Authored] DSpriteRendererHandler? _rendererHandler;

    Matrix4x4 fieldToObject = Matrix4x4.Identity;
    Matrix4x4 shownAt;

    static DestructibleSprite() => Statics.OnReset(() => AnyPixelsModified = null);

    /// <summary>Raised once for each batch of cuts that emptied pixels, if these are monitored.</summary>
    public event Action<List<int>>? PixelsModified;
    public static event Action<DestructibleSprite, List<int>>? AnyPixelsModified;
    /// <summary>A new field stands.</summary>
    public event Action<DestructibleSprite>? Rebuilt;

    internal event Action? FieldReplaced;
    internal event Action<PixelRect>? FieldCut;

    /// <summary>For each unit of half the size; counts until the next rebuild.</summary>
    public float PixelsPerUnit { get => _pixelsPerUnit; set => _pixelsPerUnit = value; }
    public bool IsIndestructible { get => _indestructible; set => _indestructible = value; }
    /// <summary>Whether pixels that turn empty are reported.</summary>
    public bool MonitorsPixels { get => _monitorsPixels; set => _monitorsPixels = value; }
    /// <summary>How much of the surface resists cuts: pixels fuller than 255 less this lose less; 0 for none.</summary>
    public int SolidRange { get => _solidRange; set => _solidRange = value; }
    public int ThinWall { get => _thinWall; set => _thinWall = value; }
    public PixelMode PixelMode { get => _pixelMode; set => _pixelMode = value; }
    public ChannelMode ChannelMode { get => _channelMode; set => _channelMode = value; }

    /// <summary>Whether the field is shown through the renderer's own values; otherwise through a copy of its material.</summary>
    public bool UsesPropertyBlock => _usesPropertyBlock;

    /// <summary>What draws the field in place of the renderer on this object, if anything.</summary>
    public DSpriteRendererHandler? RendererHandler { get => _rendererHandler.OrNull(); set => _rendererHandler = value; }

    /// <summary>The renderer's private material, unless the field is shown through its values.</summary>
    public Material? MaterialInstance => RendererHandler is { } handler ? handler.MaterialInstance
        : _usesPropertyBlock ? null
        : GetComponent<Renderer>()?.Material;

    /// <summary>The field as a texture, made when it is drawn. It may be destroyed while the field stays.</summary>
    public Texture? AlphaTexture { get; private set; }

    /// <summary>The pixels, once they are built.</summary>
    public PixelField? Field { get; private set; }
    [MemberNotNullWhen(true, nameof(Field))]
    public bool IsReady => Field is not null;

    public int OriginalSolidCount { get; private set; }

    /// <summary>From the field's unit square to the object's space, and to the world.</summary>
    public Matrix4x4 FieldToObject => fieldToObject;
    public Matrix4x4 FieldToWorld => fieldToObject * transform.LocalToWorld;

    /// <summary>From the world to the field's unit square.</summary>
    public Matrix4x4 WorldToField => Matrix4x4.Invert(FieldToWorld, out var inverse) ? inverse : default;

    /// <summary>From whole pixels to the world: (0, 0) is the middle of the first one.</summary>
    public Matrix4x4 PixelToWorld => Field is null
        ? FieldToWorld
        : Matrix4x4.CreateTranslation(0.5f, 0.5f, 0) * Matrix4x4.CreateScale(1f / Field.Width, 1f / Field.Height, 1) * FieldToWorld;

    bool IsShownInPlace => AlphaTexture.IsAlive() && transform.LocalToWorld == shownAt;

    /// <summary>The alpha at a point in the world, as it is; 0 outside the field.</summary>
    public byte AlphaAt(Vector2 point) => Field?.AlphaAt(Vector2.Transform(point, WorldToField)) ?? 0;

    public bool IsSolidAt(Vector2 point) => AlphaAt(point) >= PixelField.SolidFrom;

    /// <summary>Builds the field anew from the picture.</summary>
    public abstract void Rebuild();

    /// <summary>
    /// Cuts all stamps in their order. What stays keeps the darker of its own and the stamp's colour. Then the pixels that
    /// were emptied are reported once.
    /// </summary>
    public void CutMinRGB(List<PaintRequest> paintRequests)
    {
        if (_indestructible || Field is null) return;
        modifiedPixels.Clear();
        var isHeard = _monitorsPixels && (PixelsModified is not null || AnyPixelsModified is not null);
        var toField = WorldToField;
        var changed = default(PixelRect);
        foreach (var request in paintRequests)
            changed.Add(Field.Cut(request.Matrix * toField, request.Shape, request.ShapeSize, request.Shades, _solidRange, _pixelMode, isHeard ? modifiedPixels : null));

        if (_thinWall > 0) changed.Add(SliverBroom.Shared.Sweep(Field, changed, _thinWall, isHeard ? modifiedPixels : null));

        if (!changed.IsEmpty)
        {
            AlphaTexture?.MarkChanged(changed.MinX, changed.MinY, changed.MaxX - changed.MinX, changed.MaxY - changed.MinY);
            Field.Blocks.MarkChanged();
            FieldCut?.Invoke(changed);
        }
        if (modifiedPixels.Count == 0) return;
        PixelsModified?.Invoke(modifiedPixels);
        AnyPixelsModified?.Invoke(this, modifiedPixels);
    }

    /// <summary>Halves the field in both directions: coarser, and a quarter of the work.</summary>
    public void Optimize()
    {
        if (Field is not { Width: > 1, Height: > 1 } old) return;
        var half = new PixelField((old.Width + 1) / 2, (old.Height + 1) / 2);
        for (var y = 0; y < half.Height; y++)
            for (var x = 0; x < half.Width; x++)
            {
                var (left, right) = (2 * x, Math.Min(2 * x + 1, old.Width - 1));
                var (low, high) = (2 * y * old.Width, Math.Min(2 * y + 1, old.Height - 1) * old.Width);
                half.Pixels[y * half.Width + x] = Mean(old.Pixels[low + left], old.Pixels[low + right], old.Pixels[high + left], old.Pixels[high + right]);
            }
        Put(half, fieldToObject);
    }

    /// <summary>Drops field and texture; the sprite is not ready until it is rebuilt.</summary>
    public void Clear()
    {
        DropField();
        FieldReplaced?.Invoke();
    }

    /// <summary>For a field that is out of sight: it stays in little memory, and returns to full size when it is drawn or read.</summary>
    public void DestroyAlphaTexture()
    {
        DropTexture();
        Field?.Pack();
    }

    void DropTexture()
    {
        Objects.DestroyNow(AlphaTexture);
        AlphaTexture = null;
    }

    protected internal override void WhenLateTicked()
    {
        if (Field is null || IsShownInPlace) return;
        if ((RendererHandler?.Renderer ?? GetComponent<Renderer>()) is { enabled: true } renderer) UpdateDrawing(renderer);
    }

    protected internal override void WhenDestroyed() => DropField();

    private protected void Put(PixelField field, in Matrix4x4 toObject)
    {
        DropField();
        Field = field;
        fieldToObject = toObject;
        FieldReplaced?.Invoke();
    }

    void DropField()
    {
        DropTexture();
        Field?.Recycle();
        Field = null;
    }

    /// <summary>The colour that the channel mode gives to every pixel; null if they keep their own.</summary>
    private protected Color32? ChannelColor => _channelMode switch
    {
        ChannelMode.AlphaOnly => null,
        ChannelMode.AlphaWithRed => new Color32(255, 0, 0),
        _ => new Color32(255, 255, 255),
    };

    /// <summary>Gives the channels of a freshly drawn field their mode.</summary>
    private protected void ApplyChannelMode()
    {
        var pixels = Field!.Pixels;
        if (ChannelColor is { } color)
            for (var i = 0; i < pixels.Length; i++) pixels[i] = color with { A = pixels[i].A };
        Field.Recount();
    }

    /// <summary>Counts what is there, makes the field coarser if asked, and raises <see cref="Rebuilt"/>.</summary>
    private protected void FinishRebuild(int optimizeCount)
    {
        OriginalSolidCount = Field!.SolidCount;
        for (; optimizeCount > 0; optimizeCount--) Optimize();
        if ((RendererHandler?.Renderer ?? GetComponent<Renderer>()) is { } renderer) UpdateDrawing(renderer);
        Rebuilt?.Invoke(this);
    }

    /// <summary>Hands the renderer the field's texture and its place in the world, if it hasn't them yet.</summary>
    void UpdateDrawing(Renderer renderer)
    {
        if (IsShownInPlace) return;
        shownAt = transform.LocalToWorld;
        var low = Vector2.Transform(Vector2.Zero, FieldToWorld);
        var size = Vector2.Transform(Vector2.One, FieldToWorld) - low;
        var area = new Vector4(low, size.X, size.Y);
        if (!AlphaTexture.IsAlive()) AlphaTexture = Texture.Over(Field!.Pixels, Field.Width, Field.Height, name, _pixelMode == PixelMode.Smooth ? TextureFilter.Linear : TextureFilter.Pixels);
        if (MaterialInstance is { } material)
        {
            material.SetTexture(pixelsId, AlphaTexture);
            material.SetVector(areaId, area);
            return;
        }
        renderer.GetProperties(block);
        block.SetTexture(pixelsId, AlphaTexture);
        block.SetVector(areaId, area);
        renderer.SetProperties(block);
    }

    static Color32 Mean(Color32 a, Color32 b, Color32 c, Color32 d) => new(
        (byte)((a.R + b.R + c.R + d.R + 2) / 4), (byte)((a.G + b.G + c.G + d.G + 2) / 4),
        (byte)((a.B + b.B + c.B + d.B + 2) / 4), (byte)((a.A + b.A + c.A + d.A + 2) / 4));
}
