using System.Numerics;
using System.Runtime.CompilerServices;
using Blastrix;
using Engine;
using Norvane;

namespace Benchmarks;

/// <summary>
/// The real maps without a window. The times are those of the main thread, because the headless clock does not wait between frames.
/// </summary>
static class MapRows
{
    static readonly string[] maps = ["Dozidirer", "Beach", "Moon", "FirstMap"];

    /// <summary>The loading screen is shown for at least 3.5 s; this measures the work behind it.</summary>
    [Row("change the map, the slowest of twenty changes", 1, Unit.Seconds)]
    static double Change() => InGame(game => Enumerable.Range(0, 20).Max(change => GoTo(game, maps[change % maps.Length])));

    /// <summary>Leaves each map from its bottom, after all of its places have been active.</summary>
    [Rows]
    static Reading[] Memory() => InGame<Reading[]>(game =>
    {
        var left = new List<WeakReference>();
        var before = AfterChanges(8);
        var grown = AfterChanges(20) - before;
        var alive = left.Select(part => part.Target).OfType<SceneObject>().Select(part => part.name).ToList();
        // The runtime's pooled buffers are still growing, so the number of objects is the more accurate test.
        return [new("memory that twenty changes of the map add", grown, Reading.NoLimit, Unit.Megabytes, $"to {before / 1e6:0} MB"),
            new("objects of those maps that are still in memory", alive.Count, 0, Unit.Count, string.Join(", ", alive.Distinct().Take(8)))];

        long AfterChanges(int count)
        {
            for (var change = 0; change < count; change++)
            {
                VisitEveryTile(game);
                left.RemoveAll(part => !part.IsAlive);
                left.AddRange(ObjectsOfMap());
                GoTo(game, maps[change % maps.Length]);
            }
            game.Seconds(10);
            LogCollection.Clear(); // it grows up to its own limit
            GC.Collect();
            left.RemoveAll(part => !part.IsAlive);
            left.TrimExcess();
            return GC.GetTotalMemory(forceFullCollection: true);
        }
    });

    [Row("change the map to a fully dug Old Quarry", 1, Unit.Seconds)]
    static double LoadDug() => InGame(DigAndReturn);

    static T InGame<T>(Func<HeadlessHost, T> measure)
    {
        using var game = RealGame.Start("push AcceptAll\nstate Release\nnolevels\ntimeout 60");
        return measure(game);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    static void VisitEveryTile(HeadlessHost game)
    {
        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        unit.GetComponent<Body>()!.Simulated = false;
        var bottom = MapPlaces.Of(DS_MapLoad.GlobalSingle.ActiveMap).Min(place => place.transform.Position.Y);
        for (var y = 0f; y > bottom; y -= 21)
        {
            unit.MovementTransform.Position = new(0, y, 0);
            game.Frames(25);
        }
    }

    /// <summary>Pooled objects are kept when the map changes.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static List<WeakReference> ObjectsOfMap() =>
        [.. Scenes.Active.Roots.SelectMany(root => root.GetComponentsInChildren<Transform>(includeInactive: true))
            .Where(part => part.GetComponentInParent<GOPoolMember>() is null).Select(part => new WeakReference(part.sceneObject))];

    /// <summary>Waits until the ground under the unit is ready.</summary>
    static double GoTo(HeadlessHost game, string map)
    {
        var start = ThreadTime.Now;
        game.Play("map " + map);
        game.Until(() => GlobalDataSets.GetDataSet<SignalingListMainBehaviourDataset>().SignalingList.Count == 0);
        return ThreadTime.Now - start;
    }

    /// <summary>Stores an explosion every 1.5 units in the whole map.</summary>
    internal static double DigAndReturn(HeadlessHost game)
    {
        foreach (var actor in Objects.FindAll<CoreActor>())
        {
            if (!actor.TryGetDataSet<DS_TerrainTile>(out var tile)) continue;
            var (cuts, setup) = (actor.GetDataSet<DS_CommandTile>(), tile.CellInstantiateSetup);
            var cells = setup.InstantiateData.Select(setup.AreaOf).ToArray();
            for (var blast = 0; blast < 28 * 32; blast++)
            {
                var at = tile.BoundsCollider.Bounds.Min.XY() + new Vector2(blast % 32 + 0.5f, blast / 32 + 0.5f) * 1.5f;
                var cut = new CutCommandArgs(at, new(2.4f), 0, Color.White, blast % 360);
                for (var id = 0; id < cells.Length; id++)
                    if (cells[id].Overlaps(Rect.FromCenter(at, cut.CutSize))) cuts.AddCommand(cut, id);
            }
        }
        GlobalEvents.SaveAllGlobalPersistentData();
        GoTo(game, "Moon");
        return GoTo(game, "FirstMap");
    }
}
