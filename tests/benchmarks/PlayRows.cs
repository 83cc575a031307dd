using Blastrix;
using Engine;

namespace Benchmarks;

/// <summary>Frames of the real maps with all their contents.</summary>
static class PlayRows
{
    /// <summary>Three minutes of the scripted player late in the story, without its own calculations and its time at the base.</summary>
    [Rows]
    static Reading[] Ordinary()
    {
        using var game = RealGame.Start("from-act 4\nwait 5");
        var (player, frames) = (new ScriptedPlayer(), new FrameLog(game));
        for (var frame = 0; frame < 3 * 60 * 60; frame++)
        {
            player.Tick();
            frames.Scene = player.Doing?.GetType().Name ?? "";
            if (PlayerStatus.IsInRun) frames.Run();
            else game.Frames();
        }
        return [frames.Mean("a frame of ordinary play in a populated level")];
    }

    [Rows]
    static Reading[] DugQuarry()
    {
        using var game = RealGame.InFirstRun();
        MapRows.DigAndReturn(game);
        var frames = Descend(game, 1040);
        return [frames.Mean("a frame on the way down a fully dug Old Quarry"), Longest(frames)];
    }

    [Rows]
    static Reading[] Beach()
    {
        using var game = RealGame.InFirstRun();
        game.Play("map Beach\nwait 3");
        var frames = Descend(game, 820);
        return [frames.Mean("a frame on the way down the Beach"), Longest(frames)];
    }

    static Reading Longest(FrameLog frames) =>
        frames.Longest("the longest of those frames, in which a tile wakes") with { Limit = Reading.NoLimit };

    /// <summary>Moves the unit down at 12 units per second, through every tile as it is activated.</summary>
    static FrameLog Descend(HeadlessHost game, float depth)
    {
        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        unit.GetComponent<Body>()!.Simulated = false;
        var frames = new FrameLog(game);
        for (var y = 0f; y < depth; y += 0.2f)
        {
            unit.MovementTransform.Position = new(0, -y, 0);
            frames.Scene = $"at a depth of {y:0}";
            frames.Run();
        }
        return frames;
    }
}
