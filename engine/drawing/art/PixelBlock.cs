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

    public void Dispose()
    {
        NativeMemory.Free(first);
        first = null;
        GC.SuppressFinalize(this);
    }

    ~PixelBlock() => NativeMemory.Free(first);
}
