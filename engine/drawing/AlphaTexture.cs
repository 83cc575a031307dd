/*
 * Keeps the alpha in memory and brings it to the graphics card only when the handle is read. The
 * getter first creates a texture if the generation of Gpu has changed, then uploads the changed
 * rectangle from the array.
 */
namespace Engine;

/// <summary>White pixels that differ only in alpha, such as characters. They take one byte each.</summary>
sealed class AlphaTexture(int width, int height, string name) : Texture(width, height, name, TextureFilter.Linear, false, null)
{
    static readonly byte[] _copied = new byte[MostCopied];

    uint _handle;
    /// <summary>
    /// The Gpu generation that the handle belongs to; 0 while there is no texture to abandon.
    /// </summary>
    int _generation;

    /// <summary>The alpha of all pixels, row by row from the bottom.</summary>
    public byte[] Alpha { get; private set; } = new byte[width * height];

    internal override uint Handle
    {
        get
        {
            if (IsGone) return Transparent.Handle;
            if (_generation != Gpu.Generation)
            {
                _handle = Gpu.LoadTexture<byte>(Width, Height, [], Filter, Repeats);
                _generation = Gpu.Generation;
                // The new texture was created without pixels, so the upload below must fill it.
                MarkChanged();
            }
            if (TakeChanged() is { IsEmpty: false } changed) Upload(changed);
            return _handle;
        }
    }

    void Upload(PixelRect changed)
    {
        var (minX, minY, maxX, maxY) = changed;
        // Rows are packed without gaps, so narrower rectangles fit more rows per upload. With room
        // for two, five rows go as 2, 2 and 1.
        var (width, most) = (maxX - minX, Math.Max(1, MostCopied / (maxX - minX)));
        for (var y = minY; y < maxY; y += most)
        {
            var rows = Math.Min(most, maxY - y);
            for (var row = 0; row < rows; row++) Alpha.AsSpan((y + row) * Width + minX, width).CopyTo(_copied.AsSpan(row * width));
            Gpu.UpdateTexture<byte>(_handle, minX, y, width, rows, _copied);
        }
    }

    protected internal override void WhenDestroyed()
    {
        base.WhenDestroyed();
        Alpha = [];
    }

    private protected override void Release()
    {
        if (_generation != 0) Gpu.Abandon(_generation, 0, _handle);
        _generation = 0;
    }
}
