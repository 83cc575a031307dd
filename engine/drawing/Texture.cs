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
    const int MostHalvings = 3;
    const int StepsToHalf = 4;
    /// <summary>Parts of rows are uploaded in blocks of this many pixels.</summary>
    private protected const int MostCopied = 1 << 14;

    readonly Lock gate = new();
    readonly PicturePainter? picture;
    Color32[]? pixels;
    /// <summary>The picture that is about to be uploaded, at the size that is needed on the graphics card.</summary>
    volatile Drawn? drawn;
    Task? loading;
    uint handle;
    int generation;
    /// <summary>How many steps the picture on the graphics card is reduced by: to 7/8, 3/4, 5/8, 1/2, 7/16 …</summary>
    int reduction;
    /// <summary>Whether the texture on the graphics card is greyscale.</summary>
    bool isGrey;
    /// <summary>The largest visible size of a pixel, in canvas units and in world units; 0 if it is not visible there.</summary>
    float largestPixel, largestInWorld;
    bool isKnownToShaders;
    float lastDrawn;
    PixelRect changed;

    sealed record Drawn(int Reduction, PixelBlock Block);

    public Texture(int width, int height, string name = "", TextureFilter filter = TextureFilter.Linear, bool repeats = false)
        : this(width, height, name, filter, repeats, null) => pixels = new Color32[width * height];

    private protected Texture(int width, int height, string name, TextureFilter filter, bool repeats, PicturePainter? picture)
    {
        if (width < 1 || height < 1) throw new ArgumentOutOfRangeException(nameof(width), $"A texture can't measure {width} × {height} pixels.");
        (Width, Height, Filter, Repeats, this.picture) = (width, height, filter, repeats, picture);
        this.name = name;
        if (picture is null) Begin();
    }

    /// <summary>Creates a texture that uses an existing pixel array. Changes must be reported as usual.</summary>
    internal static Texture Over(Color32[] pixels, int width, int height, string name, TextureFilter filter) =>
        new(width, height, name, filter, false, null) { pixels = pixels };

    /// <summary>Creates a texture whose picture is drawn only when its pixels are needed.</summary>
    /// <param name="isSoft">Whether it needs no mipmaps.</param>
    internal static Texture FromPicture(string name, int width, int height, bool repeats, PicturePainter picture, bool isSoft = false) =>
        new(width, height, name, isSoft ? TextureFilter.Linear : TextureFilter.Smooth, repeats, picture);

    public int Width { get; }
    public int Height { get; }
    public TextureFilter Filter { get; }
    /// <summary>Whether the texture repeats beyond its edges. Otherwise, the edge pixels continue.</summary>
    public bool Repeats { get; }

    internal bool IsPicture => picture is not null;
    /// <summary>Whether it takes more than 0.7 MB on the graphics card.</summary>
    internal bool IsLarge => Reduced(Width, reduction) * Reduced(Height, reduction) > 1 << 17;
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
        changed.Add(new(Math.Max(x, 0), Math.Max(y, 0), Math.Min(x + width, Width), Math.Min(y + height, Height)));

    private protected PixelRect TakeChanged()
    {
        var taken = changed;
        changed = default;
        return taken;
    }

    /// <summary>
    /// Reports the size at which the picture is visible. It is rasterised no larger than necessary, since most pictures are made for
    /// windows three times as high.
    /// </summary>
    /// <param name="pixelSize">The size of a pixel in canvas units; infinite if unknown.</param>
    internal void ShowAt(float pixelSize)
    {
        if (pixelSize > largestPixel && !(isKnownToShaders && float.IsInfinity(pixelSize))) largestPixel = pixelSize;
    }

    /// <summary>Like <see cref="ShowAt"/>, for a picture in the world, whose size depends on the camera.</summary>
    /// <param name="pixelSize">The size of a pixel in world units.</param>
    internal void ShowInWorldAt(float pixelSize)
    {
        if (pixelSize > largestInWorld) largestInWorld = pixelSize;
    }

    /// <summary>
    /// Like <see cref="ShowInWorldAt"/>, for a picture that shaders draw over the ground. Without it, the picture would be uploaded at full
    /// size.
    /// </summary>
    internal void ShowByShadersAt(float pixelSize)
    {
        ShowInWorldAt(pixelSize);
        isKnownToShaders = true;
    }

    int PossibleReduction
    {
        get
        {
            var size = Math.Max(largestPixel, largestInWorld * Drawing.UnitsInWorld) * Screen.PixelsPerUnit;
            if (size is 0 or >= 1) return 0;
            var halvings = Math.Min((int)-MathF.Log2(size), MostHalvings);
            // Add a small tolerance, so that a size of exactly 3/4 does not fail because of a rounding error.
            var steps = (int)(2 * StepsToHalf * (1 - size * (1 << halvings)) + 0.01f);
            return StepsToHalf * halvings + Math.Min(steps, StepsToHalf - 1);
        }
    }

    /// <summary>Creates the pixels on a worker thread, unless they are in memory or on the graphics card. Can be called on any thread.</summary>
    internal Task StartLoading()
    {
        WasUnloaded = false;
        var possible = PossibleReduction;
        var isOnCard = generation == Gpu.Generation;
        if (picture is null || pixels is not null || drawn?.Reduction <= possible || isOnCard && reduction <= possible) return Task.CompletedTask;
        // A picture that grows while it is visible is refined in fewer and larger steps.
        if (isOnCard) possible -= possible % 2;
        return loading is { IsCompletedSuccessfully: false } begun ? begun : loading = Task.Run(() =>
        {
            try
            {
                var block = new PixelBlock(Reduced(Width, possible), Reduced(Height, possible));
                Draw(block.Pixels, block.Width, block.Height);
                block.DropColorIfGrey();
                drawn = new(possible, block);
            }
            catch (Exception error)
            {
                // Report the error once. From then on, the picture is transparent.
                Log.Exception(error, this);
                pixels = new Color32[Width * Height];
            }
        });
    }

    /// <summary>Frees the pixels of a picture that was preloaded but not changed. They are read from the cache again when it is drawn.</summary>
    internal void DropPreloaded()
    {
        if (picture is null || !changed.IsEmpty || generation == Gpu.Generation || loading is not { IsCompleted: true }) return;
        pixels = null;
        DropDrawn();
    }

    void DropDrawn()
    {
        drawn?.Block.Dispose();
        drawn = null;
    }

    /// <summary>Unloads a picture from the graphics card unless it has been drawn since the given time. Returns false if it is kept.</summary>
    internal bool UnloadIfUndrawnSince(float time)
    {
        if (lastDrawn > time || Assets.HoldersOf(this) > 0) return false;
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
        if (picture is not null) Load();
    }

    /// <summary>Returns the pixels of a picture to the caller, who may change them. They are drawn again when they are needed.</summary>
    public Color32[] TakePixels()
    {
        if (picture is null || !changed.IsEmpty) return Pixels.ToArray();
        var taken = Load();
        pixels = null;
        return taken;
    }

    // The card has a copy, and the picture can be drawn again.
    void IBulkyAsset.DropBulk()
    {
        if (picture is not null) pixels = null;
    }

    Color32[] Load()
    {
        if (pixels is { } ready) return ready;
        lock (gate)
        {
            if (pixels is not null) return pixels;
            var all = new Color32[Width * Height];
            Draw(all, Width, Height);
            return pixels = all;
        }
    }

    void Draw(Span<Color32> to, int width, int height)
    {
        picture!(width, height, to);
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
            var isOnCard = generation == Gpu.Generation;
            if (!isOnCard || reduction > PossibleReduction || drawn is not null || !changed.IsEmpty && (reduction > 0 || isGrey))
            {
                if (PicturePreloader.WaitFor(StartLoading(), isOnCard)) Upload();
                else if (!isOnCard) return StandIn.Handle;
            }
            else if (!changed.IsEmpty) UploadChanges();
            lastDrawn = Clock.RealNow;
            return handle;
        }
    }

    void Upload()
    {
        if (generation == Gpu.Generation) Gpu.UnloadTexture(handle);
        var ready = pixels is null ? drawn : null;
        (reduction, isGrey) = (ready?.Reduction ?? 0, ready is { Block.IsGrey: true });
        var (width, height) = (Reduced(Width, reduction), Reduced(Height, reduction));
        handle = isGrey
            ? Gpu.LoadTexture(width, height, ready!.Block.GreyPixels, Filter, Repeats)
            : Gpu.LoadTexture<Color32>(width, height, ready is null ? Load() : ready.Block.Pixels, Filter, Repeats);
        generation = Gpu.Generation;
        DropDrawn();
        if (picture is not null)
        {
            // The card has a copy. An unchanged picture can be read from the disk again.
            if (changed.IsEmpty) pixels = null;
            PicturePreloader.NoteUploaded(this);
        }
        changed = default;
    }

    void UploadChanges()
    {
        var (minX, minY, maxX, maxY) = TakeChanged();
        if (2 * (maxX - minX) > Width) Gpu.UpdateTexture<Color32>(handle, 0, minY, Width, maxY - minY, Load().AsSpan(minY * Width, Width * (maxY - minY)));
        else
        {
            var (width, most) = (maxX - minX, Math.Max(1, MostCopied / (maxX - minX)));
            for (var y = minY; y < maxY; y += most)
            {
                var rows = Math.Min(most, maxY - y);
                for (var row = 0; row < rows; row++) Load().AsSpan((y + row) * Width + minX, width).CopyTo(copied.AsSpan(row * width));
                Gpu.UpdateTexture<Color32>(handle, minX, y, width, rows, copied);
            }
        }
        if (Filter == TextureFilter.Smooth) Gpu.MakeSmallerCopies(handle, Width, Height);
    }

    static readonly Color32[] copied = new Color32[MostCopied];

    // A hidden label may keep a reference to an old texture for a long time.
    protected internal override void WhenDestroyed()
    {
        Release();
        pixels = picture is null ? [] : null;
    }

    ~Texture() => Release();

    /// <summary>Releases the texture on the graphics card. Can be called on any thread.</summary>
    private protected virtual void Release()
    {
        if (generation != 0) Gpu.Abandon(generation, 0, handle);
        generation = 0;
    }

    /// <summary>
    /// A transparent texture that is read in the same way as this one. In software, the driver would otherwise compile each shader twice.
    /// </summary>
    Texture StandIn => standIns[2 * (int)Filter + (Repeats ? 1 : 0)] ??= new(3, 3, "StandIn", Filter, Repeats);

    static readonly Texture?[] standIns = new Texture?[2 * Enum.GetValues<TextureFilter>().Length];

    private protected static Texture Transparent => field ??= new Texture(3, 3, "Transparent");

    static Texture? white;
    /// <summary>The white texture that is used by renderers without a texture.</summary>
    public static Texture White
    {
        get
        {
            if (white is null)
            {
                white = new Texture(3, 3, "White");
                white.Pixels.Fill(new(255, 255, 255));
            }
            return white;
        }
    }
}
