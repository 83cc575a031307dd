using Raylib_cs;

namespace Engine;

/// <summary>
/// What a camera with a depth buffer draws to: nearer surfaces hide those behind them, and edges are smooth. The finished picture is copied
/// to a normal render texture. It only takes memory while it is in use.
/// </summary>
static unsafe class DepthTarget
{
    const int Frames = 0x8D40, ReadFrame = 0x8CA8, DrawFrame = 0x8CA9, Buffers = 0x8D41;
    const int ColorPart = 0x8CE0, DepthPart = 0x821A, ColorFormat = 0x8058, DepthFormat = 0x88F0;
    const int ColorBits = 0x4000, StencilBits = 0x0400, NearestFilter = 0x2600;
    const int StencilTest = 0x0B90, Always = 0x0207, Different = 0x0205, Keep = 0x1E00, Write = 0x1E01;
    const int SampleCoverage = 0x80A0;
    /// <summary>The parts of a pixel, which have their own colour and depth.</summary>
    public const int Samples = 4;
    const int FramesKept = 60;

    static uint _frame, _colors;
    static int _width, _height, _generation, _lastUse;
    static delegate* unmanaged<int, int, uint, void> _setStencilTest;
    static delegate* unmanaged<int, int, int, void> _setStencilWrite;
    static delegate* unmanaged<float, byte, void> _setCoverage;
    static delegate* unmanaged<int, int, int, int, int, int, int, int, int, int, void> _copy;

    static DepthTarget() => Loop.Add(Phase.End, static () =>
    {
        if (_frame != 0 && Clock.Frame - _lastUse > FramesKept) Unload();
    });

    /// <summary>Selects it as the target. The background must be painted first.</summary>
    public static void Enter(int width, int height)
    {
        if (_frame == 0 || _generation != Gpu.Generation || (width, height) != (DepthTarget._width, DepthTarget._height))
            Load(width, height);
        _lastUse = Clock.Frame;
        Gpu.Enter(_frame, new(0, 0, width, height));
    }

    /// <summary>From now on, draws surfaces that hide each other, and numbers their pixels.</summary>
    public static void BeginSolids()
    {
        ((delegate* unmanaged<int, void>)Need("glClear"))(StencilBits);
        ((delegate* unmanaged<int, void>)Need("glEnable"))(StencilTest);
        ((delegate* unmanaged<int, void>)Need("glEnable"))(SampleCoverage);
        Rlgl.EnableDepthTest();
        Rlgl.EnableBackfaceCulling();
    }

    /// <summary>The pixels that are drawn next get this number.</summary>
    public static void Number(byte number)
    {
        _setStencilTest(Always, number, 255);
        _setStencilWrite(Keep, Keep, Write);
    }

    /// <summary>What is drawn next leaves out the pixels with this number.</summary>
    public static void LeaveOut(byte number)
    {
        _setStencilTest(Different, number, 255);
        _setStencilWrite(Keep, Keep, Keep);
    }

    /// <summary>What is drawn next covers this share of each pixel. Solids can be transparent in any order that way.</summary>
    public static void Cover(float share) => _setCoverage(share, 0);

    /// <summary>From now on, draws pictures that may be transparent, so they no longer hide each other.</summary>
    public static void EndSolids()
    {
        ((delegate* unmanaged<int, void>)Need("glDisable"))(StencilTest);
        ((delegate* unmanaged<int, void>)Need("glDisable"))(SampleCoverage);
        Rlgl.DisableBackfaceCulling();
        Rlgl.DisableDepthMask();
    }

    /// <summary>Copies the picture to the texture.</summary>
    public static void Leave(RenderTexture to)
    {
        Rlgl.EnableDepthMask();
        Rlgl.DisableDepthTest();
        var target = to.Frame; // loading it would bind another one
        Rlgl.BindFramebuffer(ReadFrame, _frame);
        Rlgl.BindFramebuffer(DrawFrame, target);
        _copy(0, 0, _width, _height, 0, 0, _width, _height, ColorBits, NearestFilter);
        Rlgl.BindFramebuffer(Frames, 0);
    }

    static void Load(int width, int height)
    {
        Unload();
        (DepthTarget._width, DepthTarget._height, _generation) = (width, height, Gpu.Generation);
        _setStencilTest = (delegate* unmanaged<int, int, uint, void>)Need("glStencilFunc");
        _setStencilWrite = (delegate* unmanaged<int, int, int, void>)Need("glStencilOp");
        _setCoverage = (delegate* unmanaged<float, byte, void>)Need("glSampleCoverage");
        _copy = (delegate* unmanaged<int, int, int, int, int, int, int, int, int, int, void>)Need("glBlitFramebuffer");
        _frame = Rlgl.LoadFramebuffer();
        Rlgl.EnableFramebuffer(_frame);
        _colors = LoadBuffer(ColorFormat, ColorPart);
        LoadBuffer(DepthFormat, DepthPart);
        if (!Rlgl.FramebufferComplete(_frame)) Log.Error($"The graphics card gives no depth buffer of {width} × {height} pixels.");
    }

    static uint LoadBuffer(int format, int part)
    {
        uint buffer;
        ((delegate* unmanaged<int, uint*, void>)Need("glGenRenderbuffers"))(1, &buffer);
        ((delegate* unmanaged<int, uint, void>)Need("glBindRenderbuffer"))(Buffers, buffer);
        ((delegate* unmanaged<int, int, int, int, int, void>)Need("glRenderbufferStorageMultisample"))(Buffers, Samples, format,
            _width, _height);
        ((delegate* unmanaged<int, int, int, uint, void>)Need("glFramebufferRenderbuffer"))(Frames, part, Buffers, buffer);
        return buffer;
    }

    static void Unload()
    {
        if (_frame != 0 && _generation == Gpu.Generation && Gpu.IsOpen)
        {
            var buffer = _colors;
            ((delegate* unmanaged<int, uint*, void>)Need("glDeleteRenderbuffers"))(1, &buffer);
            Rlgl.UnloadFramebuffer(_frame); // with its depth buffer
        }
        _frame = 0;
    }

    static nint Need(string function) => GraphicsFacts.Function(function) is not 0 and var found
        ? found
        : throw new NotSupportedException($"The graphics driver has no {function}, so nothing can be drawn in three dimensions.");
}
