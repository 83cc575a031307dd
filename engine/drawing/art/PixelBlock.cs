using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Pixels outside the managed heap. The pixels of a picture that is about to be uploaded are large and short-lived, and would fragment the
/// managed heap.
/// </summary>
sealed unsafe class PixelBlock(int width, int height) : IDisposable
{
    Color32* _first = (Color32*)NativeMemory.Alloc((nuint)width * (nuint)height, (nuint)sizeof(Color32));

    public int Width => width;
    public int Height => height;
    public Span<Color32> Pixels => new(_first, width * height);

    /// <summary>Whether the picture is greyscale. It then uses <see cref="GreyPixels"/> instead of <see cref="Pixels"/>.</summary>
    public bool IsGrey { get; private set; }
    public ReadOnlySpan<GreyPixel> GreyPixels => new(_first, width * height);

    /// <summary>Converts the picture to greyscale if it has no colours, as glows, rings and shadows do. This halves its memory.</summary>
    public void DropColorIfGrey()
    {
        if (!GreyPixel.AreAll(Pixels)) return;
        var grey = (GreyPixel*)_first;
        for (var i = 0; i < width * height; i++) grey[i] = new(_first[i].R, _first[i].A);
        IsGrey = true;
    }

    public void Dispose()
    {
        NativeMemory.Free(_first);
        _first = null;
        GC.SuppressFinalize(this);
    }

    ~PixelBlock() => NativeMemory.Free(_first);
}
