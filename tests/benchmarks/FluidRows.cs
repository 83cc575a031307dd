using System.Numerics;
using Blastrix;
using Engine;
using Norvane;

namespace Benchmarks;

static class FluidRows
{
    const int Side = 20, Frames = 600;
    const float Spacing = 0.36f;

    /// <summary>Ten seconds in which a block of drops thaws and settles in a cave. The unit waits above it.</summary>
    [Row("a frame with 400 flowing drops, all but drawing", "4 ms")]
    static string FlowingDrops()
    {
        using var game = new HeadlessHost();
        Content.Load(Folders.Content, typeof(DataSet).Assembly, typeof(BombShow).Assembly);
        Content.PrepareCloning().Wait();
        Scenes.Load("Preload");
        BombRows.Play(game, "push AcceptAll\nstate Release\nput 0 -70 6\nput 0 -60 1");

        var pocket = Objects.Clone(Assets.Find<SceneObject>("FuelPocket")!, new Vector3(0, -70, 0), Quaternion.Identity).GetComponent<Actor_FluidGroup>()!;
        pocket.InitializeIfNot();
        var group = pocket.GetDataSet<DS_FluidGroupControl>();
        group.FluidDefaultPositions = [.. Enumerable.Range(0, Side * Side).Select(i => new Vector2(i % Side - Side / 2, i / Side - Side / 2) * Spacing)];
        pocket.BeginIfNot();
        game.Seconds(8);
        group.RequestActivation(group.SpawnedFluids[0]!);

        var times = new double[Frames];
        for (var frame = 0; frame < Frames; frame++)
        {
            var start = ThreadTime.Now;
            game.Frames();
            times[frame] = (ThreadTime.Now - start) * 1e3;
        }
        Array.Sort(times);
        var held = group.SpawnedFluids.Count(drop => drop?.transform.Position.Y > -78);
        return $"{times.Average():0.#} ms; 95% under {times[Frames * 95 / 100]:0.#} ms; {held} drops stay in the cave";
    }
}
