namespace Engine;

public enum TextureFilter
{
    /// <summary>Linear filtering with mipmaps, for textures that never change.</summary>
    Smooth,
    /// <summary>Linear filtering without mipmaps, for textures that change.</summary>
    Linear,
    /// <summary>No filtering: each pixel is a sharp square.</summary>
    Pixels,
}

/// <summary>Draws a picture at the requested size, row by row from the top.</summary>
delegate void PicturePainter(int width, int height, Span<Color32> pixels);

/// <summary>
/// Pixels that code can read and write, row by row from the bottom. After writing, call <see cref="MarkChanged()"/>; only the changed
/// rectangle is uploaded to the graphics card when the texture is drawn next.
/// </summary>
public class Texture : DataAsset, IBulkyAsset
{
    /// <summary>The card also has mipmaps, and at an eighth of the size a picture takes only a 64th of the memory.</summary>
    const int MaxHalvings = 3;
    const int StepsToHalf = 4;
    /// <summary>Parts of rows are uploaded in blocks of this many pixels.</summary>
    private protected const int MostCopied = 1 << 14;

    readonly Lock _gate = new();
    readonly PicturePainter? _picture;
    Color32[]? _pixels;
    /// <summary>The picture that is about to be uploaded, at the size that is needed on the graphics card.</summary>
    volatile Drawn? _drawn;
    Task? _loading;
    uint _handle;
    int _generation;
    /// <summary>How many steps the picture on the graphics card is reduced by: to 7/8, 3/4, 5/8, 1/2, 7/16 …</summary>
    int _reduction;
    /// <summary>Whether the texture on the graphics card is greyscale.</summary>
    bool _isGrey;
    /// <summary>The largest visible size of a pixel, in canvas units and in world units; 0 if it is not visible there.</summary>
    float _largestPixel, _largestInWorld;
    bool _isKnownToShaders;
    float _lastDrawn;
    PixelRect _changed;

    sealed record Drawn(int Reduction, PixelBlock Block);

    public Texture(int width, int height, string name = "", TextureFilter filter = TextureFilter.Linear, bool repeats = false)
        : this(width, height, name, filter, repeats, null) => _pixels = new Color32[width * height];

    private protected Texture(int width, int height, string name, TextureFilter filter, bool repeats, PicturePainter? picture)
    {
        if (width < 1 || height < 1)
            throw new ArgumentOutOfRangeException(nameof(width), $"A texture can't measure {width} × {height} pixels.");
        (Width, Height, Filter, Repeats, _picture) = (width, height, filter, repeats, picture);
        this.name = name;
        if (picture is null) Begin();
    }

    /// <summary>Creates a texture that uses an existing pixel array. Changes must be reported as usual.</summary>
    internal static Texture Over(Color32[] pixels, int width, int height, string name, TextureFilter filter) =>
        new(width, height, name, filter, false, null) { _pixels = pixels };

    /// <summary>Creates a texture whose picture is drawn only when its pixels are needed.</summary>
    /// <param name="isSoft">Whether it needs no mipmaps.</param>
    internal static Texture FromPicture(string name, int width, int height, bool repeats, PicturePainter picture, bool isSoft = false) =>
        new(width, height, name, isSoft ? TextureFilter.Linear : TextureFilter.Smooth, repeats, picture);

    public int Width { get; }
    public int Height { get; }
    public TextureFilter Filter { get; }
    /// <summary>Whether the texture repeats beyond its edges. Otherwise, the edge pixels continue.</summary>
    public bool Repeats { get; }

    internal bool IsPicture => _picture is not null;
    /// <summary>Whether it takes more than 0.7 MB on the graphics card.</summary>
    internal bool IsLarge => Reduced(Width, _reduction) * Reduced(Height, _reduction) > 1 << 17;
    /// <summary>Whether the picture was unloaded from the graphics card because it was not used, and has not been needed since.</summary>
    internal bool WasUnloaded { get; private set; }

    /// <summary>All pixels, for reading and writing.</summary>
    public virtual Span<Color32> Pixels => Load();

    public Color32 this[int x, int y]
    {
        get => Load()[y * Width + x];
        set
        {
            Load()[y * Width + x] = value;
            MarkChanged(x, y, 1, 1);
        }
    }

    /// <summary>Call this after changing the pixels.</summary>
    public void MarkChanged() => MarkChanged(0, 0, Width, Height);

    /// <summary>Call this after changing the pixels in this rectangle.</summary>
    public void MarkChanged(int x, int y, int width, int height) =>
        _changed.Add(new(Math.Max(x, 0), Math.Max(y, 0), Math.Min(x + width, Width), Math.Min(y + height, Height)));

    private protected PixelRect TakeChanged()
    {
        var taken = _changed;
        _changed = default;
        return taken;
    }

    /// <summary>
    /// Reports the size at which the picture is visible. It is rasterised no larger than necessary, since most pictures are made for
    /// windows three times as high.
    /// </summary>
    /// <param name="pixelSize">The size of a pixel in canvas units; infinite if unknown.</param>
    internal void ShowAt(float pixelSize)
    {
        if (pixelSize > _largestPixel && !(_isKnownToShaders && float.IsInfinity(pixelSize))) _largestPixel = pixelSize;
    }

    /// <summary>Like <see cref="ShowAt"/>, for a picture in the world, whose size depends on the camera.</summary>
    /// <param name="pixelSize">The size of a pixel in world units.</param>
    internal void ShowInWorldAt(float pixelSize)
    {
        if (pixelSize > _largestInWorld) _largestInWorld = pixelSize;
    }

    /// <summary>
    /// Like <see cref="ShowInWorldAt"/>, for a picture that shaders draw over the ground. Without it, the picture would be uploaded at full
    /// size.
    /// </summary>
    internal void ShowByShadersAt(float pixelSize)
    {
        ShowInWorldAt(pixelSize);
        _isKnownToShaders = true;
    }

    int PossibleReduction
    {
        get
        {
            var size = Math.Max(_largestPixel, _largestInWorld * Drawing.UnitsInWorld) * Screen.PixelsPerUnit;
            if (size is 0 or >= 1) return 0;
            var halvings = Math.Min((int)-MathF.Log2(size), MaxHalvings);
            // Add a small tolerance, so that a size of exactly 3/4 does not fail because of a rounding error.
            var steps = (int)(2 * StepsToHalf * (1 - size * (1 << halvings)) + 0.01f);
            return StepsToHalf * halvings + Math.Min(steps, StepsToHalf - 1);
        }
    }

    /// <summary>
    /// Creates the pixels on a worker thread, unless they are in memory or on the graphics card. Can be called on any thread.
    /// </summary>
    internal Task StartLoading()
    {
        WasUnloaded = false;
        var possible = PossibleReduction;
        var isOnCard = _generation == Gpu.Generation;
        if (_picture is null || _pixels is not null || _drawn?.Reduction <= possible || isOnCard && _reduction <= possible)
            return Task.CompletedTask;
        // A picture that grows while it is visible is refined in fewer and larger steps.
        if (isOnCard) possible -= possible % 2;
        return _loading is { IsCompletedSuccessfully: false } begun ? begun : _loading = Task.Run(() =>
        {
            try
            {
                var block = new PixelBlock(Reduced(Width, possible), Reduced(Height, possible));
                Draw(block.Pixels, block.Width, block.Height);
                block.DropColorIfGrey();
                _drawn = new(possible, block);
            }
            catch (Exception error)
            {
                // Report the error once. From then on, the picture is transparent.
                Log.Exception(error, this);
                _pixels = new Color32[Width * Height];
            }
        });
    }

    /// <summary>
    /// Frees the pixels of a picture that was preloaded but not changed. They are read from the cache again when it is drawn.
    /// </summary>
    internal void DropPreloaded()
    {
        if (_picture is null || !_changed.IsEmpty || _generation == Gpu.Generation || _loading is not { IsCompleted: true }) return;
        _pixels = null;
        DropDrawn();
    }

    void DropDrawn()
    {
        _drawn?.Block.Dispose();
        _drawn = null;
    }

    /// <summary>
    /// Unloads a picture from the graphics card unless it has been drawn since the given time. Returns false if it is kept.
    /// </summary>
    internal bool UnloadIfUndrawnSince(float time)
    {
        if (_lastDrawn > time || Assets.HoldersOf(this) > 0) return false;
        Unload();
        return true;
    }

    /// <summary>Unloads a picture from the graphics card. It is uploaded again when it is drawn.</summary>
    internal void Unload()
    {
        Release();
        DropDrawn();
        WasUnloaded = true;
    }

    void IBulkyAsset.BringBulk()
    {
        if (_picture is not null) Load();
    }

    /// <summary>Returns the pixels of a picture to the caller, who may change them. They are drawn again when they are needed.</summary>
    public Color32[] TakePixels()
    {
        if (_picture is null || !_changed.IsEmpty) return Pixels.ToArray();
        var taken = Load();
        _pixels = null;
        return taken;
    }

    // The card has a copy, and the picture can be drawn again.
    void IBulkyAsset.DropBulk()
    {
        if (_picture is not null) _pixels = null;
    }

    Color32[] Load()
    {
        if (_pixels is { } ready) return ready;
        lock (_gate)
        {
            if (_pixels is not null) return _pixels;
            var all = new Color32[Width * Height];
            Draw(all, Width, Height);
            return _pixels = all;
        }
    }

    void Draw(Span<Color32> to, int width, int height)
    {
        _picture!(width, height, to);
        // Textures start with the bottom row.
        var spare = new Color32[width];
        for (var y = 0; y < height / 2; y++)
        {
            var upper = to.Slice(y * width, width);
            var lower = to.Slice((height - 1 - y) * width, width);
            upper.CopyTo(spare);
            lower.CopyTo(upper);
            spare.CopyTo(lower);
        }
    }

    /// <summary>
    /// Avoids powers of two, unless the full length is one. A software driver compiles each shader again for such textures, which takes
    /// half a megabyte and some milliseconds.
    /// </summary>
    static int Reduced(int length, int steps)
    {
        if (steps == 0) return length;
        var reduced = Math.Max(1, length * (2 * StepsToHalf - steps % StepsToHalf) / (2 * StepsToHalf) >> steps / StepsToHalf);
        return reduced > 2 && int.IsPow2(reduced) ? reduced - 1 : reduced;
    }

    /// <summary>The up-to-date texture on the graphics card; a transparent one while the picture is still being drawn.</summary>
    internal virtual uint Handle
    {
        get
        {
            if (IsGone) return Transparent.Handle;
            var isOnCard = _generation == Gpu.Generation;
            if (!isOnCard || _reduction > PossibleReduction || _drawn is not null || !_changed.IsEmpty && (_reduction > 0 || _isGrey))
            {
                if (PicturePreloader.WaitFor(StartLoading(), isOnCard)) Upload();
                else if (!isOnCard) return StandIn.Handle;
            }
            else if (!_changed.IsEmpty) UploadChanges();
            _lastDrawn = Clock.RealNow;
            return _handle;
        }
    }

    void Upload()
    {
        if (_generation == Gpu.Generation) Gpu.UnloadTexture(_handle);
        var ready = _pixels is null ? _drawn : null;
        (_reduction, _isGrey) = (ready?.Reduction ?? 0, ready is { Block.IsGrey: true });
        var (width, height) = (Reduced(Width, _reduction), Reduced(Height, _reduction));
        _handle = _isGrey
            ? Gpu.LoadTexture(width, height, ready!.Block.GreyPixels, Filter, Repeats)
            : Gpu.LoadTexture<Color32>(width, height, ready is null ? Load() : ready.Block.Pixels, Filter, Repeats);
        _generation = Gpu.Generation;
        DropDrawn();
        if (_picture is not null)
        {
            // The card has a copy. An unchanged picture can be read from the disk again.
            if (_changed.IsEmpty) _pixels = null;
            PicturePreloader.NoteUploaded(this);
        }
        _changed = default;
    }

    void UploadChanges()
    {
        var (minX, minY, maxX, maxY) = TakeChanged();
        if (2 * (maxX - minX) > Width)
            Gpu.UpdateTexture<Color32>(_handle, 0, minY, Width, maxY - minY, Load().AsSpan(minY * Width, Width * (maxY - minY)));
        else
        {
            var (width, most) = (maxX - minX, Math.Max(1, MostCopied / (maxX - minX)));
            for (var y = minY; y < maxY; y += most)
            {
                var rows = Math.Min(most, maxY - y);
                for (var row = 0; row < rows; row++) Load().AsSpan((y + row) * Width + minX, width).CopyTo(_copied.AsSpan(row * width));
                Gpu.UpdateTexture<Color32>(_handle, minX, y, width, rows, _copied);
            }
        }
        if (Filter == TextureFilter.Smooth) Gpu.MakeSmallerCopies(_handle, Width, Height);
    }

    static readonly Color32[] _copied = new Color32[MostCopied];

    // A hidden label may keep a reference to an old texture for a long time.
    protected internal override void WhenDestroyed()
    {
        Release();
        _pixels = _picture is null ? [] : null;
    }

    ~Texture() => Release();

    /// <summary>Releases the texture on the graphics card. Can be called on any thread.</summary>
    private protected virtual void Release()
    {
        if (_generation != 0) Gpu.Abandon(_generation, 0, _handle);
        _generation = 0;
    }

    /// <summary>
    /// A transparent texture that is read in the same way as this one. In software, the driver would otherwise compile each shader twice.
    /// </summary>
    Texture StandIn => _standIns[2 * (int)Filter + (Repeats ? 1 : 0)] ??= new(3, 3, "StandIn", Filter, Repeats);

    static readonly Texture?[] _standIns = new Texture?[2 * Enum.GetValues<TextureFilter>().Length];

    private protected static Texture Transparent => field ??= new Texture(3, 3, "Transparent");

    static Texture? _white;
    /// <summary>The white texture that is used by renderers without a texture.</summary>
    public static Texture White
    {
        get
        {
            if (_white is null)
            {
                _white = new Texture(3, 3, "White");
                _white.Pixels.Fill(new(255, 255, 255));
            }
            return _white;
        }
    }
}
