using System.Numerics;
using Blastrix;
using Engine;
using Norvane;

namespace Benchmarks;

static class EnemyRows
{
    const int Frames = 60 * 60, FramesPerBlast = 6, FramesPerMissile = 20;

    /// <summary>
    /// No enemy dies, so their number stays the same. Each explosion hits the walkers around it and cuts the ground below them.
    /// </summary>
    [Rows]
    static Reading[] Brawl()
    {
        using var game = RealGame.InFirstRun();
        game.Play("power 100\nput 10 -30 4\nwait 1");

        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        var pool = DefaultPoolProvider.GetGOPool()!;
        string[] kinds = ["Skeleton", "Chaser", "Crab"];
        var enemies = Enumerable.Range(0, 30).Select(i => Begin(kinds[i % kinds.Length], new(8 + i * 0.14f, -30))).ToList();
        // Spawning them at once is not part of the fight, and neither is the garbage collection after it.
        game.Frames(2);
        GC.Collect();
        var frames = new FrameLog(game);
        for (var frame = 0; frame < Frames; frame++)
        {
            foreach (var actor in enemies.Append(unit)) actor.GetDataSet<NumericAttributeDataSet>().SetAll(1e5f, 0);
            foreach (var actor in enemies.Append(unit)) actor.GetDataSet<NumericAttributeDataSet>().SetCurrentMaximum();
            frames.Run(() =>
            {
                // A missile that is destroyed as soon as it starts.
                if (frame % FramesPerBlast == 0) Blast(enemies[frame / FramesPerBlast % enemies.Count].transform.Position.XY());
                if (frame % FramesPerMissile == 0) Launch(unit.transform.Position.XY() + new Vector2(0, 3));
            });
        }
        return [frames.Mean("a frame with 30 enemies, missiles and ten blasts a second"),
            frames.Longest("the longest frame of that minute")];

        void Blast(Vector2 at) =>
            Begin("WavingMissile", at, missile => missile.UserActor = unit).GetDataSet<NumericAttributeDataSet>().Current = 0;

        void Launch(Vector2 at) => Begin("WavingMissile", at, missile =>
        {
            missile.UserActor = unit;
            missile.InitializeIfNot();
            missile.GetDataSet<WavingMissileDataset>().WavingStopPoint = at - Vector2.UnitY;
            missile.GetDataSet<TargetedLaunchedEnemyDataset>().HitPoint = unit.transform.Position;
        });

        IActor Begin(string blueprint, Vector2 at, Action<IActor>? prepare = null)
        {
            var actor = pool.Retrieve(Assets.Find<SceneObject>(blueprint)!, at.XYZ(), Quaternion.Identity)!.GetComponent<IActor>()!;
            prepare?.Invoke(actor);
            actor.InitializeIfNot();
            actor.BeginIfNot();
            return actor;
        }
    }
}
