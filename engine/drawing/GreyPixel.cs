using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Engine;

/// <summary>A grey pixel with alpha, which takes half the memory of a coloured one.</summary>
readonly record struct GreyPixel(byte Shade, byte A)
{
    /// <summary>Returns whether all pixels are grey.</summary>
    public static bool AreAll(ReadOnlySpan<Color32> pixels)
    {
        var values = MemoryMarshal.Cast<Color32, uint>(pixels);
        var i = 0;
        for (; i + 8 <= values.Length; i += 8)
        {
            var eight = Vector256.Create(values.Slice(i, 8));
            if (((eight ^ eight >> 8) & Vector256.Create(0xffffu)) != Vector256<uint>.Zero) return false;
        }
        for (; i < values.Length; i++)
            if (((values[i] ^ values[i] >> 8) & 0xffff) != 0) return false;
        return true;
    }
}
