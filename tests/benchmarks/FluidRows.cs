/*
 * Measures the frames of a block of 400 fluid drops after one of them has been activated. The
 * pocket is initialized first, then gets its drop positions, and only then begins. FrameLog times
 * the 600 frames, and a check of the drops' heights guards against a reading from a scene that
 * fell apart.
 */
using System.Numerics;
using Blastrix;
using Engine;
using Norvane;

namespace Benchmarks;

static class FluidRows
{
    const int Side = 20, Frames = 600;
    const float Spacing = 0.36f;

    /// <summary>Ten seconds in which a block of drops melts and settles in a cave, while the unit waits above it.</summary>
    [Rows]
    static Reading[] FlowingDrops()
    {
        using var game = RealGame.InFirstRun();
        game.Play("put 0 -70 6\nput 0 -60 1");

        var pocket = Objects.Clone(Assets.Find<SceneObject>("FuelPocket")!, new Vector3(0, -70, 0), Quaternion.Identity)
            .GetComponent<Actor_FluidGroup>()!;
        pocket.InitializeIfNot();
        var group = pocket.GetDataSet<DS_FluidGroupControl>();
        // Columns and rows run from -10 to 9, which gives offsets from -3.6 to 3.24.
        group.FluidDefaultPositions = [
            .. Enumerable.Range(0, Side * Side).Select(i => new Vector2(i % Side - Side / 2, i / Side - Side / 2) * Spacing)];
        pocket.BeginIfNot();
        game.Seconds(8);
        group.RequestActivation(group.SpawnedFluids[0]!);

        var frames = new FrameLog(game);
        for (var frame = 0; frame < Frames; frame++) frames.Run();
        // A missing drop also fails this check, because null does not match the pattern "> -78".
        if (group.SpawnedFluids.Any(drop => drop?.transform.Position.Y is not > -78))
            throw new InvalidOperationException("Drops have left the cave.");
        return [frames.Mean("a frame with 400 flowing drops"), frames.Longest("the longest of those frames")];
    }
}
