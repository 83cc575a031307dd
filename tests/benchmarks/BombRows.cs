using Blastrix;
using Engine;
using Norvane;

namespace Benchmarks;

static class BombRows
{
    const int LongestUseInFrames = 45 * 60;

    /// <summary>
    /// Fires each bomb, fully upgraded, for the first time in this game. BLASTRIX_BOMBS=all prints a line for each. Publish the
    /// benchmarks with -p:PublishReadyToRun=true, as ./play does the game, or the row mostly measures the compiler.
    /// </summary>
    [Row("the longest frame with the worst bomb, all but drawing", "16 ms")]
    static string WorstBomb()
    {
        using var game = new HeadlessHost();
        Content.Load(Folders.Content, typeof(DataSet).Assembly, typeof(BombShow).Assembly);
        Content.PrepareCloning().Wait();
        Scenes.Load("Preload");
        Play(game, "push AcceptAll\nstate Release");

        var frames = new List<(double Seconds, string Bomb)>();
        foreach (var bomb in BombPlayCommands.AllBombs)
        {
            Play(game, "power 20\nregrow\npocket 0 -30\nwait 1");
            frames.Add((LongestFrame(game, bomb), bomb.name));
            if (Environment.GetEnvironmentVariable("BLASTRIX_BOMBS") == "all") Console.WriteLine($"    {Written(frames[^1])}");
        }
        return Written(frames.Max());

        static string Written((double Seconds, string Bomb) frame) => $"{frame.Seconds * 1e3:0.#} ms ({frame.Bomb})";
    }

    static double LongestFrame(HeadlessHost game, ItemKeyProvider bomb)
    {
        BombPlayCommands.Select(bomb, bomb.GetDataSet<UpgradeAbleItemDataset>().MaxUpgradeLevel);
        var (x, y) = (Screen.Center.X, Screen.Center.Y);
        var script = PlayScript.Parse($"press {x} {y}\nwait 2 frames\nmove {x + 200} {y - 400}\nwait 1\nrelease\nwait 0.5\ntap E\nwait 1");
        script.Start();
        var unit = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        var longest = 0.0;
        for (var frame = 0; frame < LongestUseInFrames && (!script.IsOver || unit.ActiveUsableInstance is not null); frame++)
        {
            var start = ThreadTime.Now;
            game.Frames();
            longest = Math.Max(longest, ThreadTime.Now - start);
        }
        return longest;
    }

    internal static void Play(HeadlessHost game, string commands)
    {
        var script = PlayScript.Parse(commands);
        script.Start();
        while (!script.IsOver) game.Frames();
        if (script.HasFailed) throw new InvalidOperationException($"The script failed: {commands}");
    }
}
