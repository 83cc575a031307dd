using System.Diagnostics;
using System.Numerics;
using Blastrix;
using Engine;
using Norvane;

namespace Benchmarks;

static class BlastRows
{
    const int Minute = 60 * 60, FramesPerBlast = 6;

    /// <summary>The unit digs its way through the first mine, to and fro and downwards, with ten bombs a second.</summary>
    [Row("the longest frame of a minute with ten blasts a second", "25 ms")]
    static double LongestFrame()
    {
        using var game = new HeadlessHost();
        Log.ToConsole = false;
        var saves = Directory.CreateTempSubdirectory("blasts");
        Folders.Persistent = saves.FullName;
        Content.Load(Folders.Content, typeof(Actor).Assembly, typeof(DS_MapLoad).Assembly);
        Scenes.Load("Preload");
        game.Until(() => BRIXPlayerHelper_Blastrix.BlastrixActor is { IsRunning: true }, 20);
        game.Seconds(3);
        PlayScript.Parse("click DenyAll").Start(); // the question that a first start begins with
        game.Seconds(1);
        // All art is drawn at the first start, not by the first blast.
        foreach (var texture in Assets.FindAll<Texture>())
            if (texture.name.Contains("Stamp")) Measure.Keep = texture.Pixels.Length;

        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        var bomb = Assets.Find<SceneObject>("DefaultBomb")!;
        var place = new Vector3(0, -1, 0);
        var way = 0.5f;
        var longest = 0d;
        for (var frame = 0; frame < Minute; frame++)
        {
            var start = Stopwatch.GetTimestamp();
            if (frame % FramesPerBlast == 0)
            {
                if (MathF.Abs(place.X + way) > 15) way = -way;
                place += new Vector3(way, -0.1f, 0);
                unit.GetComponent<Body>()!.Position = place.XY();
                var thrown = unit.GOPool!.Retrieve(bomb, place, Quaternion.Identity)!.GetComponent<Actor>()!;
                thrown.UserActor = unit;
                thrown.InitializeIfNot();
                thrown.BeginIfNot();
            }
            game.Frames();
            longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalSeconds);
        }
        game.Quit();
        saves.Delete(recursive: true);
        return longest;
    }
}
