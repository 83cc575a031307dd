using System.Numerics;
using Blastrix;
using Engine;
using Norvane;

namespace Benchmarks;

static class BlastRows
{
    const int Minute = 60 * 60, FramesPerBlast = 6;

    /// <summary>Digs through the first mine, back and forth and downwards, with ten bombs per second.</summary>
    [Rows]
    static Reading LongestFrame()
    {
        using var game = RealGame.InFirstRun();
        game.Play("nofinds");
        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        var bomb = Assets.Find<SceneObject>("DefaultBomb")!;
        var place = new Vector3(0, -1, 0);
        var way = 0.5f;
        var frames = new FrameLog(game);
        for (var frame = 0; frame < Minute; frame++) frames.Run(frame % FramesPerBlast == 0 ? Throw : null);
        return frames.Longest("the longest frame of a minute with ten blasts a second");

        void Throw()
        {
            if (MathF.Abs(place.X + way) > 15) way = -way;
            place += new Vector3(way, -0.1f, 0);
            unit.GetComponent<Body>()!.Position = place.XY();
            var thrown = unit.GOPool!.Retrieve(bomb, place, Quaternion.Identity)!.GetComponent<Actor>()!;
            thrown.UserActor = unit;
            thrown.InitializeIfNot();
            thrown.BeginIfNot();
        }
    }
}
