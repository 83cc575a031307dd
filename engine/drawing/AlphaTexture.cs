namespace Engine;

/// <summary>White pixels that differ only in alpha, such as characters. They take one byte each.</summary>
sealed class AlphaTexture(int width, int height, string name) : Texture(width, height, name, TextureFilter.Linear, false, null)
{
    static readonly byte[] copied = new byte[MostCopied];

    uint handle;
    int generation;

    /// <summary>The alpha of all pixels, row by row from the bottom.</summary>
    public byte[] Alpha { get; private set; } = new byte[width * height];

    internal override uint Handle
    {
        get
        {
            if (IsGone) return Transparent.Handle;
            if (generation != Gpu.Generation)
            {
                handle = Gpu.LoadTexture<byte>(Width, Height, [], Filter, Repeats);
                generation = Gpu.Generation;
                MarkChanged();
            }
            if (TakeChanged() is { IsEmpty: false } changed) Upload(changed);
            return handle;
        }
    }

    void Upload(PixelRect changed)
    {
        var (minX, minY, maxX, maxY) = changed;
        var (width, most) = (maxX - minX, Math.Max(1, MostCopied / (maxX - minX)));
        for (var y = minY; y < maxY; y += most)
        {
            var rows = Math.Min(most, maxY - y);
            for (var row = 0; row < rows; row++) Alpha.AsSpan((y + row) * Width + minX, width).CopyTo(copied.AsSpan(row * width));
            Gpu.UpdateTexture<byte>(handle, minX, y, width, rows, copied);
        }
    }

    protected internal override void WhenDestroyed()
    {
        base.WhenDestroyed();
        Alpha = [];
    }

    private protected override void Release()
    {
        if (generation != 0) Gpu.Abandon(generation, 0, handle);
        generation = 0;
    }
}
