using System.Numerics;
using System.Reflection;
using Engine;
using Rlgl = Raylib_cs.Rlgl;

namespace Benchmarks;

/// <summary>
/// The drawing time of a frame of the real game including the HUD, measured in plain blended sprites that fill the window. On a virtual
/// screen, drawing is done in software, where the work per pixel matters as on a weak laptop. The total time on all processors is measured,
/// because other programs hardly affect it.
/// </summary>
static class FillRows
{
    const int Rounds = 50, Layers = 6;

    static Texture? layer;

    static FillRows() => Drawing.AddOverlay(DrawLayers, int.MaxValue);

    [Row("draw a frame of a run, in window-filling sprites", 4, Unit.Count)]
    static double Run() => InSprites(Dig(12) + "wait 0.5\n");

    [Row("draw the height of a blast, in window-filling sprites", Reading.NoLimit, Unit.Count)]
    static double Blast() => InSprites(Dig(12) + "tap Space\nwait 0.2\n");

    static string Dig(int blasts) => "down S\n" + Repeat("tap Space\nwait 0.5\n", blasts);
    static string Repeat(string lines, int times) => string.Concat(Enumerable.Repeat(lines, times));

    /// <summary>
    /// Plays until a given moment and stops time. Frames with and without the layers alternate, so that both have the same noise.
    /// </summary>
    static double InSprites(string play)
    {
        Engine.Tests.VirtualScreen.Require();
        var (bare, covered, last) = (new List<double>(), new List<double>(), 0.0);
        PlayScript.AddCommand("lap", _ =>
        {
            Clock.Scale = 0;
            if (last != 0) (layer is null ? bare : covered).Add(Environment.CpuUsage.TotalTime.TotalSeconds - last);
            layer = layer is null ? Assets.Find<Texture>("Rock") : null;
            last = Environment.CpuUsage.TotalTime.TotalSeconds;
        });
        var script = PlayScript.Parse($"wait 1.5\nclick AcceptAll\nwait 3\n{play}draw on\n{Repeat("lap\n", 2 * Rounds)}quit");
        using var window = new WindowHost("Fill", 1280, 800, script);
        Content.Load(Folders.Content, Assembly.Load("Norvane"), Assembly.Load("Blastrix"));
        Blastrix.EventJournal.Install();
        Scenes.Load("Preload");
        window.Run();
        return Quiet(bare) / ((Quiet(covered) - Quiet(bare)) / Layers);
    }

    /// <summary>Returns the time of a frame with few disturbances. The fastest one would vary from run to run.</summary>
    static double Quiet(List<double> frames) => frames.Order().ElementAt(frames.Count / 10);

    static void DrawLayers(Batcher to)
    {
        if (layer is null) return;
        // The limit is in sprites that blend two mipmaps, as on a graphics card. In software, the game's pictures take less.
        Rlgl.TextureParameters(layer.Handle, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_MIP_LINEAR);
        var window = new Quad
        {
            B = new(0, Screen.Height, 0), C = new(Screen.Width, 0, 0), D = new(Screen.Size, 0),
            Uv = new(Vector2.Zero, Vector2.One),
            Style = new() { Color = Color.White.WithAlpha(0.5f) },
        };
        for (var i = 0; i < Layers; i++) to.AddQuad(Material.Plain, layer, null, window);
    }
}
