namespace Engine;

/// <summary>Draws each frame: all active cameras in their order, and then the screen canvases.</summary>
public static class Drawing
{
    static readonly Batcher _batcher = new();
    static readonly DrawList _list = new();
    static readonly SolidPainter _solids = new();
    static readonly List<(int Order, Action<Batcher> Draw)> _overlays = [];
    static readonly List<Camera> _cameras = [];
    static readonly RenderFrame _frame = new();
    static DrawingSettings? _settings;
    /// <summary>The paths to save the next frame to.</summary>
    static readonly List<string> _screenshots = [];

    static Drawing()
    {
        Statics.OnReset(() => (_settings, OnlyForScreenshots, RenderScaleDeparture, _view) = (null, false, default, FirstView));
        Statics.OnReset(_screenshots.Clear);
        Statics.OnReset(_frame.ForgetNamed);
        Loop.Add(Phase.Draw, DrawFrame);
        Loop.Add(Phase.End, CloseGaps);
    }

    /// <summary>In world units. Pictures are sharp enough for a view of this height, even if a wider one is visible.</summary>
    const float WidestView = 8;
    /// <summary>
    /// The shader variable with the mipmap level of the patterns in the world. One level for all of them is enough, and in software, a
    /// choice for each pixel would take a tenth of a frame.
    /// </summary>
    static readonly int _worldLod = PropertyId.Of("_WorldLod");

    /// <summary>Used until a camera shows the world.</summary>
    const float FirstView = 7;

    /// <summary>The height of the camera's view, in world units.</summary>
    static float _view = FirstView;

    /// <summary>The number of canvas units in a world unit.</summary>
    internal static float UnitsInWorld => Screen.Height / _view;

    /// <summary>The number of draw calls and vertices in the last frame.</summary>
    public static (int Calls, int Vertices) LastFrame { get; private set; }

    /// <summary>
    /// Draws only those frames that are needed for a screenshot. In software, drawing takes far longer than the rest of a frame.
    /// </summary>
    public static bool OnlyForScreenshots { get; set; }

    /// <summary>Whether the last frame was drawn.</summary>
    internal static bool HasDrawn { get; private set; }

    public static DrawingSettings Settings
    {
        get => _settings ??= new DrawingSettings { name = "Standard" };
        set => _settings = value;
    }

    /// <summary>Temporarily lowers the render scale without changing the settings.</summary>
    public static RenderScaleDeparture RenderScaleDeparture { get; set; }

    /// <summary>The current render scale: that of the settings, with the departure applied.</summary>
    public static float RenderScale => RenderScaleDeparture.From(Settings.RenderScale);

    /// <summary>
    /// Adds a permanent callback that draws over the world, in the units of <see cref="Screen"/>. Lower orders are drawn first. Call it
    /// once, from a static constructor.
    /// </summary>
    public static void AddOverlay(Action<Batcher> draw, int order = 0)
    {
        var place = _overlays.FindIndex(other => other.Order > order);
        _overlays.Insert(place < 0 ? _overlays.Count : place, (order, draw));
    }

    /// <summary>Saves the finished frame as a picture. The extension is .png, or .qoi, which is much faster to write.</summary>
    public static void TakeScreenshot(string path)
    {
        if (Gpu.IsOpen) _screenshots.Add(path);
        else Log.Warning($"Without a window there is nothing to see on the screenshot {path}.");
    }

    /// <summary>Renders a camera to its target immediately, for snapshots.</summary>
    public static void Render(Camera camera)
    {
        if (!Gpu.IsOpen) return;
        PicturePreloader.WaitsForAll = true;
        RenderCamera(camera);
    }

    static void RenderCamera(Camera camera)
    {
        if (camera.HasDepth)
        {
            RenderSpace(camera);
            return;
        }
        var passes = camera.Passes is { } all && all.Passes.Exists(pass => pass.IsActive) ? all.Passes : null;
        var scale = ScaleOf(camera);
        if (passes is null && scale == 1)
        {
            Enter(camera.Target);
            if (camera.Clears) PaintBackground(camera);
            Draw(camera, null, camera.Target?.Height ?? Screen.Area.Height);
            return;
        }

        var picture = camera.Target ?? TakePicture(scale);
        _frame.Begin(camera, picture);
        Enter(picture);
        if (camera.Clears) PaintBackground(camera);
        else if (camera.Target is null) Gpu.Clear(Color.Clear);
        var keepsSharp = scale < 1 && passes?.Exists(static pass => pass is { IsActive: true, BeforeLayer: RenderPass.AtTheEnd }) != true;
        Draw(camera, passes, picture.Height, keepsSharp ? camera.SharpFromOrder : int.MaxValue);
        _frame.End();
        if (camera.Target is not null) return;
        RenderFrame.CopyToScreen(picture, covers: camera.Clears);
        RenderTextures.GiveBack(picture);
        // Now draw the renderers that must not be scaled.
        _list.Draw(camera, _batcher);
        Finish(camera.View);
    }

    static void RenderSpace(Camera camera)
    {
        var picture = camera.Target ?? TakePicture(ScaleOf(camera));
        DepthTarget.Enter(picture.Width, picture.Height);
        PaintBackground(camera);
        var (calls, vertices) = _solids.Draw(camera);
        LastFrame = (LastFrame.Calls + calls, LastFrame.Vertices + vertices);
        Draw(camera, null, picture.Height);
        DepthTarget.Leave(picture);
        if (camera.Target is not null) return;
        RenderFrame.CopyToScreen(picture, covers: camera.Clears);
        RenderTextures.GiveBack(picture);
    }

    static float ScaleOf(Camera camera) => camera.UsesRenderScale && camera.Target is null ? Math.Clamp(RenderScale, 0.05f, 2) : 1;

    static RenderTexture TakePicture(float scale)
    {
        return RenderTextures.Take(Scaled(Screen.Area.Width), Scaled(Screen.Area.Height));
        int Scaled(float length) => Math.Max(1, (int)MathF.Round(length * scale));
    }

    static void PaintBackground(Camera camera)
    {
        Gpu.Clear(camera.Background);
        if (!camera.IsOrthographic && Surroundings.Skybox.IsAlive()) RenderFrame.Fill(null, Surroundings.Skybox, Blend.Normal);
    }

    static void Enter(RenderTexture? target)
    {
        if (target is null) Gpu.Enter(0, Screen.Area);
        else Gpu.Enter(target.Frame, new(0, 0, target.Width, target.Height));
    }

    static void Draw(Camera camera, List<RenderPass>? passes, float rows, int belowOrder = int.MaxValue)
    {
        Lighting.Gather(camera);
        _list.Choose(camera);
        var height = 2 * camera.HalfViewAt(-camera.transform.Position.Z).Y;
        if (camera.Target is null && height > 0) _view = Math.Min(height, WidestView);
        var shrinking = height * UnitsInWorld * Screen.PixelsPerUnit / rows;
        // Patterns are sharper one level below the matching one. In software, shaders read single pixels, so they would flicker there.
        Material.Shared.SetFloat(_worldLod,
            Gpu.IsSoftware ? MathF.Round(MathF.Log2(Math.Max(shrinking, 1))) : MathF.Log2(Math.Max(shrinking, 2)) - 1);
        if (passes is not null)
            foreach (var pass in passes)
            {
                if (!pass.IsActive) continue;
                _list.Draw(camera, _batcher, pass.BeforeLayer);
                Finish(camera.View);
                try { pass.Run(_frame); }
                catch (Exception error) { Log.Exception(error, pass); }
                Enter(_frame.Picture);
            }
        _list.Draw(camera, _batcher, belowOrder: belowOrder);
        Finish(camera.View);
        if (passes is null) return;
        foreach (var pass in passes)
        {
            if (!pass.IsActive) continue;
            try { pass.CleanUp(_frame); }
            catch (Exception error) { Log.Exception(error, pass); }
        }
    }

    /// <summary>Adds the triangles of everything that the camera sees, in drawing order.</summary>
    public static void Collect(Camera camera, Batcher to)
    {
        _list.Choose(camera);
        _list.Draw(camera, to);
    }

    static void DrawFrame()
    {
        HasDrawn = Gpu.IsOpen && (!OnlyForScreenshots || _screenshots.Count > 0);
        if (!HasDrawn) return;
        ProcessMemory.BeginFrame();
        LastFrame = default;
        PicturePreloader.WaitsForAll = _screenshots.Count > 0;

        Gpu.Enter(0, new(0, 0, Screen.PixelWidth, Screen.PixelHeight));
        _cameras.Clear();
        foreach (var camera in Camera.Running)
        {
            if (camera is null) continue;
            var place = _cameras.Count;
            while (place > 0 && _cameras[place - 1].Order > camera.Order) place--;
            _cameras.Insert(place, camera);
        }
        if (!_cameras.Exists(camera => camera.Target is null && camera.Clears))
            Gpu.Clear(Color.Black);
        foreach (var camera in _cameras) RenderCamera(camera);

        Gpu.Enter(0, Screen.Area);
        foreach (var (_, draw) in _overlays)
        {
            Guard.Run(draw, _batcher);
            Finish(ScreenView);
        }
        foreach (var path in _screenshots) Gpu.SaveScreen(path, Screen.PixelWidth, Screen.PixelHeight);
        _screenshots.Clear();
    }

    static void Finish(in View view)
    {
        LastFrame = (LastFrame.Calls + _batcher.DrawCalls, LastFrame.Vertices + _batcher.VertexCount);
        _batcher.Draw(view);
    }

    static View ScreenView => new(new Matrix4x4(
        2 / Screen.Width, 0, 0, 0,
        0, 2 / Screen.Height, 0, 0,
        0, 0, 0, 0,
        -1, -1, 0, 1), Screen.Area.Min, Screen.PixelsPerUnit);

    static void CloseGaps()
    {
        Renderer.Visible.Close();
        Camera.Running.Close();
        Light.Burning.Close();
        RenderTextures.Tidy();
        PicturePreloader.Tidy();
        Gpu.UnloadAbandoned();
    }
}
