/*
 * Measures how visible objects are collected into a batcher: the number of draw calls, the time
 * for sprites, and the time for moving particles. Sprites builds the scene, camera and batcher
 * inside a host that the caller has already created. The timed closures clear the batcher after
 * each collection, so every call starts with an empty one.
 */
using System.Numerics;
using Engine;

namespace Benchmarks;

static class DrawingRows
{
    /// <summary>Creates a field of sprites that are all visible, with alternating textures.</summary>
    static (Camera, Batcher) Sprites(int count, int textures)
    {
        var sprites = Enumerable.Range(0, textures).Select(_ => new Sprite(new Texture(64, 64))).ToArray();
        for (var i = 0; i < count; i++)
        {
            var renderer = new SceneObject("Sprite").AddComponent<SpriteRenderer>();
            // With 5,000 sprites this is a grid of 100 by 50, from (-5, -2.5) to (4.9, 2.4).
            renderer.transform.Position = new(i % 100 * 0.1f - 5, i / 100 * 0.1f - 2.5f, 0);
            renderer.Sprite = sprites[i % textures];
            // Sprites with the same texture also share a sorting order. Neighbours differ in both,
            // so batches form only after sorting: 5,000 sprites of 20 textures make 20 groups of
            // 250.
            renderer.SortingOrder = i % textures;
        }
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.transform.Position = new(0, 0, -50);
        return (camera, new Batcher());
    }

    [Row("draw calls for 5,000 sprites of 20 textures", 20, Unit.Count)]
    static double Calls()
    {
        using var game = new HeadlessHost();
        var (camera, batcher) = Sprites(5000, 20);
        Drawing.Collect(camera, batcher);
        return batcher.DrawCalls;
    }

    [Row("sort and batch 5,000 sprites of 20 textures", Reading.NoLimit, Unit.Microseconds)]
    static double Batch()
    {
        using var game = new HeadlessHost();
        var (camera, batcher) = Sprites(5000, 20);
        return Measure.Time(() =>
        {
            Drawing.Collect(camera, batcher);
            batcher.Clear();
        });
    }

    [Row("move and batch 2,000 particles", Reading.NoLimit, Unit.Microseconds)]
    static double Particles()
    {
        using var game = new HeadlessHost();
        // No sprites are made here; only the camera and the batcher are needed.
        var (camera, batcher) = Sprites(0, 1);
        var system = new SceneObject("Sparks").AddComponent<ParticleSystem>();
        (system.Most, system.Lifetime, system.Spin) = (2000, 1e6f, 90);
        system.Emit(2000);
        return Measure.Time(() =>
        {
            game.Frames();
            Drawing.Collect(camera, batcher);
            batcher.Clear();
        });
    }
}
