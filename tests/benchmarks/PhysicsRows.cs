using System.Diagnostics;
using System.Numerics;
using Engine;

namespace Benchmarks;

static class PhysicsRows
{
    const int StampSize = 90;

    /// <summary>A round hole with a soft, dark edge.</summary>
    static readonly Color32[] hole = MakeHole();
    static readonly Sprite white = new(new Texture(6, 6), 1);

    static Color32[] MakeHole()
    {
        var stamp = new Color32[StampSize * StampSize];
        for (var i = 0; i < stamp.Length; i++)
        {
            var away = new Vector2(i % StampSize + 0.5f, i / StampSize + 0.5f) / StampSize * 2 - Vector2.One;
            var depth = Math.Clamp((1 - away.Length()) * 10, 0, 1);
            stamp[i] = new Color(depth, depth, depth, depth);
        }
        return stamp;
    }

    static DestructibleRenderer Cell(Vector2 center)
    {
        var cell = new SceneObject("cell");
        cell.transform.Position = center.XYZ();
        cell.AddComponent<SpriteRenderer>().Sprite = white;
        var rock = cell.AddComponent<DestructibleRenderer>();
        rock.RebuildFast(0);
        cell.AddComponent<GroundCollider>();
        return rock;
    }

    static List<PaintRequest> Blast(Vector2 center) =>
        [new(PaintRequest.StampMatrix(center, new(4), 30), hole, new(StampSize, StampSize), Color.White)];

    internal static double Best(int rounds, Action prepare, Action work)
    {
        var best = double.MaxValue;
        for (var round = 0; round < rounds; round++)
        {
            prepare();
            var start = Stopwatch.GetTimestamp();
            work();
            best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalSeconds);
        }
        return best;
    }

    [Rows]
    static Reading Stamp()
    {
        var (cut, loop) = (Cut(), PlainLoop());
        return new("cut a stamp of 90 × 90 pixels, in plain loops over them", cut / loop, 1.2, Unit.Count, $"{cut * 1e6:0.#} µs");
    }

    static double PlainLoop()
    {
        var (field, stamp) = (new Color32[135 * 135], new Color32[StampSize * StampSize]);
        new Random(1).NextBytes(System.Runtime.InteropServices.MemoryMarshal.AsBytes(stamp.AsSpan()));
        return Best(30_000, () => Array.Fill(field, new(255, 255, 255)), () =>
        {
            for (var y = 0; y < StampSize; y++)
                for (var x = 0; x < StampSize; x++)
                {
                    ref var pixel = ref field[(y + 20) * 135 + x + 20];
                    var cut = stamp[y * StampSize + x];
                    pixel = new(Math.Min(pixel.R, cut.R), Math.Min(pixel.G, cut.G), Math.Min(pixel.B, cut.B),
                        (byte)Math.Max(pixel.A - cut.A, 0));
                }
        });
    }

    static double Cut()
    {
        using var game = new HeadlessHost();
        var rock = Cell(default);
        rock.MonitorsPixels = true;
        rock.PixelsModified += _ => { };
        var blast = Blast(default);
        return Best(30_000, () => rock.Field!.Fill(new(255, 255, 255)), () => rock.CutMinRGB(blast));
    }

    [Row("new outline and collider after that cut", 0.2, Unit.Milliseconds)]
    static double Outline()
    {
        using var game = new HeadlessHost();
        var rocks = new DestructibleRenderer[9];
        for (var i = 0; i < rocks.Length; i++) rocks[i] = Cell(new(i % 3 * 6, i / 3 * 6));
        var blast = Blast(new(6, 6));
        return Best(1000, () =>
        {
            rocks[4].RebuildFast(0);
            Physics.OverlapPoint(default, 1);
            rocks[4].CutMinRGB(blast);
        }, () => Physics.OverlapPoint(default, 1));
    }

    /// <summary>Creates 400 cells with a hole in each, and 500 balls that never come to rest.</summary>
    internal static List<Body> Level(HeadlessHost game)
    {
        var random = new Random(1);
        for (var i = 0; i < 400; i++)
        {
            var center = new Vector2(i % 20, -i / 20) * 6;
            Cell(center).CutMinRGB(Blast(center + new Vector2(random.NextSingle() * 4 - 2, random.NextSingle() * 4 - 2)));
        }
        var balls = new List<Body>();
        for (var i = 0; i < 500; i++)
        {
            var ball = new SceneObject("ball");
            ball.transform.Position = new(random.NextSingle() * 114, random.NextSingle() * -114, 0);
            ball.AddComponent<CircleCollider>().Radius = 0.2f;
            balls.Add(ball.AddComponent<Body>());
        }
        game.Frames(200, 0.02f);
        return balls;
    }

    internal static void Push(List<Body> balls, int frame)
    {
        foreach (var ball in balls) ball.AddForce(new(5 * MathF.Sin(frame * 0.1f), 0));
    }

    [Row("step a level of 400 cells with 500 moving bodies", 3, Unit.Milliseconds)]
    static double Step()
    {
        using var game = new HeadlessHost();
        var balls = Level(game);
        var frame = 0;
        return Best(300, () => Push(balls, frame++), () => game.Frames(1, 0.02f));
    }

    [Row("memory allocated in such a step", 0, Unit.Bytes)]
    static double SteadyStep()
    {
        using var game = new HeadlessHost();
        var balls = Level(game);
        for (var frame = 0; frame < 200; frame++)
        {
            Push(balls, frame);
            game.Frames(1, 0.02f);
        }
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var frame = 200; frame < 300; frame++)
        {
            Push(balls, frame);
            game.Frames(1, 0.02f);
        }
        return (GC.GetAllocatedBytesForCurrentThread() - before) / 100;
    }
}
