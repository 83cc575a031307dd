namespace Engine;

/// <summary>A texture that cameras and passes can draw to.</summary>
public sealed class RenderTexture(int width, int height, string name = "", bool isPixelated = false)
    : Texture(width, height, name, isPixelated ? TextureFilter.Pixels : TextureFilter.Linear, false, null)
{
    uint _frame, _texture;
    int _generation;

    internal uint Frame { get { Load(); return _frame; } }
    internal override uint Handle { get { Load(); return _texture; } }

    /// <summary>Returns a copy of the pixels. They are all transparent if there is no window.</summary>
    public override Span<Color32> Pixels
    {
        get
        {
            if (!Gpu.IsOpen) return new Color32[Width * Height];
            var pixels = Gpu.ReadTexture(Handle, Width, Height);
            // The texture has premultiplied colours, but callers expect normal ones.
            foreach (ref var pixel in pixels.AsSpan())
                if (pixel.A is > 0 and < 255)
                    (pixel.R, pixel.G, pixel.B) = (Restore(pixel.R, pixel.A), Restore(pixel.G, pixel.A), Restore(pixel.B, pixel.A));
            return pixels;
        }
    }

    /// <summary>Returns a normal texture with the current contents.</summary>
    public Texture Copy(string name = "")
    {
        var copy = new Texture(Width, Height, name);
        Pixels.CopyTo(copy.Pixels);
        return copy;
    }

    static byte Restore(byte part, byte alpha) => (byte)Math.Min(255, (part * 255 + alpha / 2) / alpha);

    void Load()
    {
        if (_generation == Gpu.Generation) return;
        (_frame, _texture) = Gpu.LoadTarget(Width, Height, Filter);
        _generation = Gpu.Generation;
    }

    private protected override void Release()
    {
        if (_generation != 0) Gpu.Abandon(_generation, _frame, _texture);
        _generation = 0;
    }
}
