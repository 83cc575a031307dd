using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Pixels outside the managed heap. Those of a picture on its way to the graphics card are large and short-lived, and would leave
/// gaps there that only a long collection closes.
/// </summary>
sealed unsafe class PixelBlock(int width, int height) : IDisposable
{
    Color32* first = (Color32*)NativeMemory.Alloc((nuint)width * (nuint)height, (nuint)sizeof(Color32));

    public int Width => width;
    public int Height => height;
    public Span<Color32> Pixels => new(first, width * height);

    /// <summary>Whether the picture is all in shades of grey, and <see cref="GreyPixels"/> has taken the place of <see cref="Pixels"/>.</summary>
    public bool IsGrey { get; private set; }
    public ReadOnlySpan<GreyPixel> GreyPixels => new(first, width * height);

    /// <summary>Glows, rings and shadows have no colour of their own, and take half the memory without one.</summary>
    public void DropColorIfGrey()
    {
        if (!GreyPixel.AreAll(Pixels)) return;
        var grey = (GreyPixel*)first;
        for (var i = 0; i < width * height; i++) grey[i] = new(first[i].R, first[i].A);
        IsGrey = true;
    }

    public void Dispose()
    {
        NativeMemory.Free(first);
        first = null;
        GC.SuppressFinalize(this);
    }

    ~PixelBlock() => NativeMemory.Free(first);
}
