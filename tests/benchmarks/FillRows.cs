using System.Diagnostics;
using System.Numerics;
using System.Reflection;
using Engine;

namespace Benchmarks;

/// <summary>
/// What the real game's frames cost to draw, HUD included, counted in blended sprites that fill the window. On a virtual
/// screen the drawing is done in software, where each pixel's work shows as it does on a weak laptop.
/// </summary>
static class FillRows
{
    const int Frames = 30, Layers = 8;

    const string Begin = "wait 1.5\nclick AcceptAll\nwait 3\n";

    [Row("draw a frame of a run, in window-filling sprites", "6")]
    static string Run() => InSprites(Begin + Dig(12));

    [Row("draw the height of a blast, in window-filling sprites", "")]
    static string Blast() => InSprites(Begin + Dig(12) + "tap Space\nwait 0.2\n");

    [Row("draw the surface, in window-filling sprites", "")]
    static string Surface() => InSprites(Begin + Dig(1));

    static string Dig(int blasts) => "down S\n" + string.Concat(Enumerable.Repeat("tap Space\nwait 0.5\n", blasts));

    static string InSprites(string play)
    {
        Engine.Tests.VirtualScreen.Require();
        var (empty, layered) = (Sprites(0), Sprites(Layers));
        var game = FastestFrame(play, () =>
        {
            Content.Load(Folders.Content, Assembly.Load("Norvane"), Assembly.Load("Blastrix"));
            Scenes.Load("Preload");
        });
        return $"{(game - empty) / ((layered - empty) / Layers):0.0}";
    }

    static double Sprites(int count) => FastestFrame("", () =>
    {
        const string picture = "art/ground/Rock.svg";
        Content.Load([new ContentFile(picture, Path.Combine(Folders.Content, picture))]);
        var sprite = Assets.Find<Sprite>("Rock")!;
        var stretch = new Vector3(Screen.Aspect * sprite.Area.Height / sprite.Area.Width, 1, 1);
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        (camera.IsOrthographic, camera.HalfHeight) = (true, sprite.Area.Height / 2);
        camera.transform.Position = sprite.Area.Center.XYZ(-5) * stretch;
        for (var i = 0; i < count; i++)
        {
            var layer = new SceneObject("Layer").AddComponent<SpriteRenderer>();
            (layer.Sprite, layer.Color, layer.IsLit) = (sprite, Color.White.WithAlpha(0.5f), false);
            layer.transform.LocalScale = stretch;
        }
    });

    /// <summary>Plays up to a moment, stops the game's time there and returns the seconds of the fastest frame that shows it.</summary>
    static double FastestFrame(string play, Action load)
    {
        var (best, last) = (double.MaxValue, 0L);
        PlayScript.AddCommand("lap", _ =>
        {
            Clock.Scale = 0;
            if (last != 0) best = Math.Min(best, Stopwatch.GetElapsedTime(last).TotalSeconds);
            last = Stopwatch.GetTimestamp();
        });
        var script = PlayScript.Parse(play + "draw on\n" + string.Concat(Enumerable.Repeat("lap\n", Frames)) + "quit");
        using var window = new WindowHost("Fill", 1280, 800, script);
        Log.ToConsole = false;
        load();
        window.Run();
        return best;
    }
}
