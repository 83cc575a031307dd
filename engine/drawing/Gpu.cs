using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine;

/// <summary>The graphics card. Without a window it is closed, and all methods do nothing.</summary>
static unsafe class Gpu
{
    const int UnsignedByte = 0x1401, Float = 0x1406;

    // The next frame is written while the card still reads the last one, so the buffers are used in turn. Software reads them at once.
    static readonly (uint Array, uint Buffer, int Size)[] _arrays = new (uint, uint, int)[8];
    static (uint Array, uint Buffer, int Size) _whole;
    static int _turn;
    static uint _currentArray, _currentProgram;
    /// <summary>Programs that have not been used yet. Drivers postpone much of the compilation to the first draw call.</summary>
    static readonly HashSet<uint> _undrawn = [];
    static readonly ConcurrentQueue<(int Generation, uint Frame, uint Texture)> _abandoned = new();
    static readonly Dictionary<uint, long> _bytesOfTextures = [];

    /// <summary>Increases with each new window. Resources from an earlier generation are no longer on the card.</summary>
    public static int Generation { get; private set; }
    public static bool IsOpen { get; private set; }
    /// <summary>Whether everything is drawn on the processor, where reading textures takes most of the time.</summary>
    public static bool IsSoftware { get; private set; }

    /// <summary>The total size of all textures on the card, including mipmaps.</summary>
    public static long TextureBytes => _bytesOfTextures.Values.Sum();

    public static void Open()
    {
        Generation++;
        IsOpen = true;
        IsSoftware = GraphicsFacts.IsSoftware;
        Rlgl.DisableBackfaceCulling();
        Rlgl.DisableDepthTest();
        // Raylib remembers the blend mode of the last window and would not set it again in this one.
        Rlgl.SetBlendMode(BlendMode.Alpha);
    }

    /// <summary>
    /// A software driver starts its shader compiler for the first mipmap, which takes a tenth of a second. This does it early.
    /// </summary>
    public static void WarmUp() => UnloadTexture(LoadTexture<Color32>(4, 4, new Color32[16], TextureFilter.Smooth, false));

    public static void Close()
    {
        foreach (ref var array in _arrays.AsSpan()) Unload(ref array);
        Unload(ref _whole);
        _bytesOfTextures.Clear();
        _undrawn.Clear();
        IsOpen = false;
    }

    static void Unload(ref (uint Array, uint Buffer, int Size) array)
    {
        if (array.Array != 0)
        {
            Rlgl.UnloadVertexBuffer(array.Buffer);
            Rlgl.UnloadVertexArray(array.Array);
        }
        array = default;
    }

    /// <typeparam name="TPixel">With bytes, each one is the alpha of a white pixel.</typeparam>
    /// <param name="pixels">Empty if the pixels are uploaded later.</param>
    public static uint LoadTexture<TPixel>(int width, int height, ReadOnlySpan<TPixel> pixels, TextureFilter filter, bool repeats)
        where TPixel : unmanaged
    {
        fixed (TPixel* data = pixels)
        {
            var id = Rlgl.LoadTexture(data, width, height, FormatOf<TPixel>(), 1);
            SetSampling(id, filter, repeats);
            if (typeof(TPixel) == typeof(byte)) ReadAsAlpha(id);
            if (filter == TextureFilter.Smooth) MakeSmallerCopies(id, width, height);
            _bytesOfTextures[id] = (long)sizeof(TPixel) * width * height * (filter == TextureFilter.Smooth ? 4 : 3) / 3;
            return id;
        }
    }

    static PixelFormat FormatOf<TPixel>() =>
        typeof(TPixel) == typeof(byte) ? PixelFormat.UncompressedGrayscale
        : typeof(TPixel) == typeof(GreyPixel) ? PixelFormat.UncompressedGrayAlpha
        : PixelFormat.UncompressedR8G8B8A8;

    /// <summary>Makes shaders read a single-channel texture as white with this alpha. Raylib would show it as grey.</summary>
    static void ReadAsAlpha(uint id)
    {
        const int texture2D = 0x0DE1, firstSwizzle = 0x8E42, one = 1, red = 0x1903;
        var setParameter = (delegate* unmanaged<int, int, int, void>)GraphicsFacts.Function("glTexParameteri");
        if (setParameter is null) throw new NotSupportedException("The graphics driver has no glTexParameteri, so no text can be drawn.");
        Bind(id);
        for (var channel = 0; channel < 4; channel++) setParameter(texture2D, firstSwizzle + channel, channel == 3 ? red : one);
    }

    public static void MakeSmallerCopies(uint id, int width, int height)
    {
        int levels;
        Rlgl.GenTextureMipmaps(id, width, height, PixelFormat.UncompressedR8G8B8A8, &levels);
    }

    static void SetSampling(uint id, TextureFilter filter, bool repeats)
    {
        var wrap = repeats ? Rlgl.TEXTURE_WRAP_REPEAT : Rlgl.TEXTURE_WRAP_CLAMP;
        Rlgl.TextureParameters(id, Rlgl.TEXTURE_WRAP_S, wrap);
        Rlgl.TextureParameters(id, Rlgl.TEXTURE_WRAP_T, wrap);
        Rlgl.TextureParameters(id, Rlgl.TEXTURE_MAG_FILTER,
            filter == TextureFilter.Pixels ? Rlgl.TEXTURE_FILTER_NEAREST : Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(id, Rlgl.TEXTURE_MIN_FILTER, filter switch
        {
            TextureFilter.Pixels => Rlgl.TEXTURE_FILTER_NEAREST,
            TextureFilter.Linear => Rlgl.TEXTURE_FILTER_LINEAR,
            // Blending two mipmaps takes a tenth of a frame in software, and looks the same because pictures have the size at which they
            // are visible.
            _ => IsSoftware ? Rlgl.TEXTURE_FILTER_LINEAR_MIP_NEAREST : Rlgl.TEXTURE_FILTER_MIP_LINEAR,
        });
    }

    public static void UpdateTexture<TPixel>(uint id, int x, int y, int width, int height, ReadOnlySpan<TPixel> pixels)
        where TPixel : unmanaged
    {
        fixed (TPixel* data = pixels) Rlgl.UpdateTexture(id, x, y, width, height, FormatOf<TPixel>(), data);
    }

    public static void UnloadTexture(uint id)
    {
        Rlgl.UnloadTexture(id);
        _bytesOfTextures.Remove(id);
    }

    /// <summary>
    /// Called by the garbage collector's thread for textures that are no longer referenced. They are deleted in the next frame.
    /// </summary>
    public static void Abandon(int generation, uint frame, uint texture) => _abandoned.Enqueue((generation, frame, texture));

    public static void UnloadAbandoned()
    {
        while (_abandoned.TryDequeue(out var one))
        {
            if (one.Generation != Generation || !IsOpen) continue;
            if (one.Frame != 0) UnloadTarget(one.Frame, one.Texture);
            else UnloadTexture(one.Texture);
        }
    }

    /// <summary>Creates a texture and a frame buffer for drawing into it.</summary>
    public static (uint Frame, uint Texture) LoadTarget(int width, int height, TextureFilter filter)
    {
        var texture = Rlgl.LoadTexture(null, width, height, PixelFormat.UncompressedR8G8B8A8, 1);
        SetSampling(texture, filter, repeats: false);
        _bytesOfTextures[texture] = 4L * width * height;
        var frame = Rlgl.LoadFramebuffer();
        Rlgl.FramebufferAttach(frame, texture, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
        if (!Rlgl.FramebufferComplete(frame)) Log.Error($"The graphics card gives no render texture of {width} × {height} pixels.");
        return (frame, texture);
    }

    public static void UnloadTarget(uint frame, uint texture)
    {
        UnloadTexture(texture);
        Rlgl.UnloadFramebuffer(frame);
    }

    /// <summary>Sets the target for the following draw calls; 0 is the window.</summary>
    public static void Enter(uint frame, Rect area)
    {
        if (frame == 0) Rlgl.DisableFramebuffer();
        else Rlgl.EnableFramebuffer(frame);
        Rlgl.Viewport((int)area.X, (int)area.Y, (int)MathF.Round(area.Width), (int)MathF.Round(area.Height));
    }

    public static void Clear(Color color)
    {
        Color32 c = (color * color.A).WithAlpha(color.A);
        Rlgl.ClearColor(c.R, c.G, c.B, c.A);
        Rlgl.ClearScreenBuffers();
    }

    /// <summary>Compiles a shader program; returns 0 if it has errors.</summary>
    public static uint LoadProgram(string vertexCode, string fragmentCode)
    {
        ProcessMemory.BeginProgram();
        var (vertex, fragment) = (Marshal.StringToCoTaskMemUTF8(vertexCode), Marshal.StringToCoTaskMemUTF8(fragmentCode));
        // Compile both in one call, or the driver would keep the separate shaders in memory as well.
        var program = Rlgl.LoadShaderCode((sbyte*)vertex, (sbyte*)fragment);
        Marshal.FreeCoTaskMem(vertex);
        Marshal.FreeCoTaskMem(fragment);
        if (program == Rlgl.GetShaderIdDefault()) return 0;
        _undrawn.Add(program);
        return program;
    }

    public static void UnloadProgram(uint program)
    {
        if (_undrawn.Remove(program) && _undrawn.Count == 0) ProcessMemory.EndProgram();
        if (_currentProgram == program) Use(0);
        Rlgl.UnloadShaderProgram(program);
    }

    /// <summary>Unloads the driver's compiler, which takes some 10 MB. It is loaded again for the next new program, in 2 ms.</summary>
    public static void RestCompiler()
    {
        if (IsOpen && GraphicsFacts.Function("glReleaseShaderCompiler") is not 0 and var release) ((delegate* unmanaged<void>)release)();
    }

    public static int Location(uint program, string name)
    {
        var text = Marshal.StringToCoTaskMemUTF8(name);
        var place = Rlgl.GetLocationUniform(program, (sbyte*)text);
        Marshal.FreeCoTaskMem(text);
        return place;
    }

    public static void Use(uint program) => Rlgl.EnableShader(_currentProgram = program);

    public static void Set(int location, float value)
    {
        if (location >= 0) Rlgl.SetUniform(location, &value, (int)ShaderUniformDataType.Float, 1);
    }

    public static void Set(int location, int value)
    {
        if (location >= 0) Rlgl.SetUniform(location, &value, (int)ShaderUniformDataType.Int, 1);
    }

    public static void Set(int location, Vector4 value, int parts = 4)
    {
        if (location >= 0) Rlgl.SetUniform(location, &value, (int)ShaderUniformDataType.Float + parts - 1, 1);
    }

    public static void Set(int location, ReadOnlySpan<Vector4> values)
    {
        if (location < 0 || values.IsEmpty) return;
        fixed (Vector4* data = values) Rlgl.SetUniform(location, data, (int)ShaderUniformDataType.Vec4, values.Length);
    }

    public static void Set(int location, Matrix4x4 matrix)
    {
        if (location >= 0) Rlgl.SetUniformMatrix(location, Matrix4x4.Transpose(matrix));
    }

    public static void UseSlot(int slot) => Rlgl.ActiveTextureSlot(slot);
    /// <summary>Binds the texture to the current slot.</summary>
    public static void Bind(uint texture) => Rlgl.EnableTexture(texture);

    /// <summary>Uploads all vertices of a frame at once and selects their buffer.</summary>
    public static void Upload(ReadOnlySpan<Vertex> vertices)
    {
        _turn = IsSoftware ? 0 : (_turn + 1) % _arrays.Length;
        ref var array = ref _arrays[_turn];
        if (array.Size < vertices.Length)
        {
            Unload(ref array);
            // Allocate some more, since there are eight buffers and frames have different sizes.
            array = MakeArray(Math.Max(vertices.Length * 5 / 4, 4096));
        }
        Rlgl.EnableVertexArray(_currentArray = array.Array);
        fixed (Vertex* data = vertices) Rlgl.UpdateVertexBuffer(array.Buffer, data, vertices.Length * sizeof(Vertex), 0);
    }

    static (uint, uint, int) MakeArray(int size)
    {
        var array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(array);
        var buffer = Rlgl.LoadVertexBuffer(null, size * sizeof(Vertex), true);
        Rlgl.SetVertexAttribute(0, 3, Float, false, sizeof(Vertex), 0);
        Rlgl.SetVertexAttribute(1, 2, Float, false, sizeof(Vertex), 12);
        Rlgl.SetVertexAttribute(2, 4, UnsignedByte, true, sizeof(Vertex), 20);
        Rlgl.SetVertexAttribute(3, 4, UnsignedByte, false, sizeof(Vertex), 24);
        Rlgl.SetVertexAttribute(4, 2, Float, false, sizeof(Vertex), 28);
        for (var i = 0u; i < 5; i++) Rlgl.EnableVertexAttribute(i);
        return (array, buffer, size);
    }

    /// <summary>Fills the whole target with a texture. The shader's view matrix must be the identity.</summary>
    public static void DrawWhole()
    {
        if (_whole.Array == 0)
        {
            _whole = MakeArray(3);
            // A single triangle that is larger than the target avoids a seam.
            Span<Vertex> corners = [Corner(-1, -1), Corner(3, -1), Corner(-1, 3)];
            fixed (Vertex* data = corners) Rlgl.UpdateVertexBuffer(_whole.Buffer, data, 3 * sizeof(Vertex), 0);
        }
        Rlgl.EnableVertexArray(_currentArray = _whole.Array);
        Draw(0, 3);

        static Vertex Corner(float x, float y) =>
            new() { Position = new(x, y, 0), Uv = new((x + 1) / 2, (y + 1) / 2), Color = new(255, 255, 255) };
    }

    public static void Draw(int first, int count)
    {
        Rlgl.DrawVertexArray(first, count);
        if (_undrawn.Count > 0 && _undrawn.Remove(_currentProgram) && _undrawn.Count == 0) ProcessMemory.EndProgram();
    }

    public static void SetBlend(Blend blend)
    {
        // Software drivers skip what lies below a surface only if blending is off, instead of on with factors that replace everything.
        if (blend == Blend.Replace) Rlgl.DisableColorBlend();
        else Rlgl.EnableColorBlend();
        // The shaders return premultiplied colours, so that additive and normal blending can use the same mode.
        var (from, to) = blend switch
        {
            Blend.Multiply => (Rlgl.DST_COLOR, Rlgl.ONE_MINUS_SRC_ALPHA),
            Blend.Replace => (Rlgl.ONE, Rlgl.ZERO),
            _ => (Rlgl.ONE, Rlgl.ONE_MINUS_SRC_ALPHA),
        };
        Rlgl.SetBlendFactors(from, to, Rlgl.FUNC_ADD);
        Rlgl.SetBlendMode(BlendMode.Custom);
        // When the mode changes, Raylib draws its own empty batch and unbinds our buffers.
        Rlgl.EnableVertexArray(_currentArray);
        Rlgl.EnableShader(_currentProgram);
    }

    /// <summary>Clips drawing to a rectangle in pixels from the lower left. Null means no clipping.</summary>
    public static void SetClip(Rect? clip)
    {
        if (clip is not { } area)
        {
            Rlgl.DisableScissorTest();
            return;
        }
        Rlgl.EnableScissorTest();
        var (min, max) = (area.Min, area.Max);
        int x = (int)MathF.Round(min.X), y = (int)MathF.Round(min.Y);
        Rlgl.Scissor(x, y, Math.Max(0, (int)MathF.Round(max.X) - x), Math.Max(0, (int)MathF.Round(max.Y) - y));
    }

    /// <summary>Reads the pixels of a texture back from the card, row by row from the bottom.</summary>
    public static Color32[] ReadTexture(uint id, int width, int height)
    {
        var data = Rlgl.ReadTexturePixels(id, width, height, PixelFormat.UncompressedR8G8B8A8);
        var pixels = new Span<Color32>(data, width * height).ToArray();
        Raylib.MemFree(data);
        return pixels;
    }

    /// <summary>Saves the window's contents as a PNG or QOI file.</summary>
    public static void SaveScreen(string path, int width, int height)
    {
        var data = Rlgl.ReadScreenPixels(width, height);
        var image =
            new Raylib_cs.Image { Data = data, Width = width, Height = height, Mipmaps = 1, Format = PixelFormat.UncompressedR8G8B8A8 };
        if (Path.GetDirectoryName(Path.GetFullPath(path)) is { } folder) Directory.CreateDirectory(folder);
        if (!Raylib.ExportImage(image, path)) Log.Error($"The screenshot {path} can't be written.");
        Raylib.MemFree(data);
    }
}
