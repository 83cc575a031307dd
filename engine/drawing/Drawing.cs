namespace Engine;

/// <summary>Draws each frame: every running camera in its order, then what lies flat on the screen.</summary>
public static class Drawing
{
    static readonly Batcher batcher = new();
    static readonly DrawList list = new();
    static readonly List<(int Order, Action<Batcher> Draw)> overlays = [];
    static readonly List<Camera> cameras = [];
    static string? screenshot;

    static Drawing()
    {
        Statics.OnReset(() => screenshot = null);
        Loop.Add(Phase.Draw, DrawFrame);
        Loop.Add(Phase.End, CloseGaps);
        PlayScript.AddCommand("screenshot", words => TakeScreenshot(words[0]));
    }

    /// <summary>Draw calls and vertices of the last frame.</summary>
    public static (int Calls, int Vertices) LastFrame { get; private set; }

    /// <summary>
    /// Adds lasting work that draws over the world, in the units of <see cref="Screen"/>; lower orders come first. Call it
    /// once, from a static constructor.
    /// </summary>
    public static void AddOverlay(Action<Batcher> draw, int order = 0)
    {
        var place = overlays.FindIndex(other => other.Order > order);
        overlays.Insert(place < 0 ? overlays.Count : place, (order, draw));
    }

    /// <summary>Writes the finished picture of this frame to a PNG file.</summary>
    public static void TakeScreenshot(string path)
    {
        if (Gpu.IsOpen) screenshot = path;
        else Log.Warning($"Without a window there is nothing to see on the screenshot {path}.");
    }

    /// <summary>Draws what a camera sees into its target, now; for snapshots.</summary>
    public static void Render(Camera camera)
    {
        if (!Gpu.IsOpen) return;
        if (camera.Target is { } target) Gpu.Enter(target.Frame, new(0, 0, target.Width, target.Height));
        else Gpu.Enter(0, Screen.Area);
        if (camera.Clears) Gpu.Clear(camera.Background);
        Lighting.Gather(camera);
        Collect(camera, batcher);
        Finish(camera.View);
    }

    /// <summary>Hands over the triangles of all that the camera sees, in drawing order.</summary>
    internal static void Collect(Camera camera, Batcher to) => list.Draw(camera, to);

    static void DrawFrame()
    {
        if (!Gpu.IsOpen) return;
        LastFrame = default;

        Gpu.Enter(0, new(0, 0, Screen.PixelWidth, Screen.PixelHeight));
        cameras.Clear();
        foreach (var camera in Camera.Running)
            if (camera is not null) cameras.Insert(cameras.FindLastIndex(other => other.Order <= camera.Order) + 1, camera);
        if (!cameras.Exists(camera => camera.Target is null && camera.Clears))
            Gpu.Clear(Color.Black);
        foreach (var camera in cameras) Render(camera);

        Gpu.Enter(0, Screen.Area);
        foreach (var (_, draw) in overlays)
        {
            Guard.Run(draw, batcher);
            Finish(ScreenView);
        }
        if (screenshot is null) return;
        Gpu.SaveScreen(screenshot, Screen.PixelWidth, Screen.PixelHeight);
        screenshot = null;
    }

    static void Finish(in View view)
    {
        LastFrame = (LastFrame.Calls + batcher.DrawCalls, LastFrame.Vertices + batcher.VertexCount);
        batcher.Draw(view);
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
    }
}
