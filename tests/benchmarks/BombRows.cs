using Blastrix;
using Engine;
using Norvane;

namespace Benchmarks;

static class BombRows
{
    const int LongestUseInFrames = 45 * 60;

    /// <summary>Fires each fully upgraded bomb for the first time in a new game.</summary>
    [Rows]
    static Reading WorstBomb()
    {
        using var game = RealGame.InFirstRun();
        var frames = new FrameLog(game);
        foreach (var bomb in BombPlayCommands.AllBombs)
        {
            game.Play("power 20\nregrow\npocket 0 -30\nwait 1");
            frames.Scene = bomb.name;
            Use(bomb, frames);
        }
        return frames.Longest("the longest frame with the worst bomb");
    }

    static void Use(ItemKeyProvider bomb, FrameLog frames)
    {
        BombPlayCommands.Select(bomb, bomb.GetDataSet<UpgradeAbleItemDataset>().MaxUpgradeLevel);
        var (x, y) = (Screen.Center.X, Screen.Center.Y);
        frames.Play($"press {x} {y}\nwait 2 frames\nmove {x + 200} {y - 400}\nwait 1\nrelease\nwait 0.5\ntap T\nwait 1");
        var unit = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        for (var frame = 0; frame < LongestUseInFrames && unit.ActiveUsableInstance is not null; frame++) frames.Run();
    }
}
