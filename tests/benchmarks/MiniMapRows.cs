using Blastrix;
using Engine;
using Norvane;

namespace Benchmarks;

static class MiniMapRows
{
    /// <summary>
    /// All cuts are visible, and none is removed as a near duplicate. Adds up the frames from pressing the key to the open panel.
    /// </summary>
    [Rows]
    static IEnumerable<Reading> Open()
    {
        using var game = RealGame.InFirstRun();
        game.Play("unlock MiniMapAbility\nwait 1");
        var cuts = TerrainTilesHelper.GetBelongingTerrainTilesAtPoint(new(0, -10))[0].GetDataSet<DS_CommandTile>();
        for (var i = 0; i < 20_000; i++)
            cuts.AddCommand(new(new(i / 2 % 100 * 0.37f - 20, -i / 200 * 0.37f), new(i % 2 == 0 ? 0.1f : 1), 0, Color.White, 0), 0);
        // Storing so many cuts at once is not part of opening the map, and neither is collecting their garbage. The second collection is
        // the slow one that follows each full one.
        GC.Collect();
        GC.Collect(1);
        game.Seconds(1);

        foreach (var work in (string[])["open the minimap with 20,000 cuts for the first time", "open it again"])
        {
            var frames = new FrameLog(game);
            frames.Play("tap M\nwait 4 frames");
            yield return frames.Sum(work, 50);
            game.Play("timeout 0\nuntil CloseMap\ntimeout 5\nwait 1\ntap Escape\nuntil OpenMap\nwait 1");
        }
    }
}
