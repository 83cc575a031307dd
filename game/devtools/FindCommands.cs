namespace Blastrix;

/// <summary>Play script commands for objects in the ground, whose positions differ from game to game.</summary>
static class FindCommands
{
    const float NeighbourReach = 3.5f;

    /// <summary>
    /// Moves the unit beside the highest object of a kind: an item from a pack, the item of a unique find, or a rune. Objects in rock are
    /// preferred to those in caves. Removes random chests and items nearby, so that they do not interfere.
    /// </summary>
    [PlayCommand("beside")]
    static IEnumerator Beside(ItemKeyProvider kind, float distance = 1.1f)
    {
        var place = PlacesOf(kind).DefaultIfEmpty(new(float.NaN)).MaxBy(place => (DS_MapHollows.GlobalSingle.IsRock(place), place.Y));
        if (float.IsNaN(place.X)) throw new InvalidOperationException($"The map has no {kind.name} left.");
        Remove((item, at) => Vector2.Distance(at, place) is > 0.01f and < NeighbourReach && !IsOre(item));
        var put = PlayScript.Parse($"put {place.X} {place.Y + distance} 0.5\nwait 1.5");
        put.Start();
        while (!put.IsOver) yield return null;
    }

    /// <summary>Causes a blast of the unit at the nearest object of a kind, whatever the ground.</summary>
    [PlayCommand("blast")]
    static void Blast(ItemKeyProvider kind)
    {
        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        var spawned = Objects.FindAll<CoreActor>()
            .Where(actor => actor.IsRunning && actor.TryGetDataSet<DS_TerrainSpawned>() is { StableSceneObject.IsActive: true } find
                && find.ItemKey == kind)
            .Select(actor => actor.transform.Position.XY());
        var place = spawned.Concat(PlacesOf(kind)).MinBy(place => Vector2.Distance(place, unit.MovementTransform.Position.XY()));
        EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest",
            new(place.XYZ(), 0.9f, 0, Color.White, 0, null, 0, requestingActor: unit));
    }

    /// <summary>Removes chests, item givers and buried prizes from this map, for scripts about something else.</summary>
    [PlayCommand("nofinds")]
    static void RemoveFinds()
    {
        if (Objects.FindAll<Actor_GlobalUniqueTerrainItemSpawner>().SingleOrDefault() is not { } spawner) return;
        var finds = spawner.transform.Parent!;
        foreach (var actor in finds.GetComponentsInChildren<Actor>()) actor.StopIfNot();
        Objects.Destroy(finds.sceneObject);
    }

    /// <summary>Removes chests, item givers and boost boxes of all other kinds from this map.</summary>
    [PlayCommand("only-finds")]
    static void KeepOnly(ItemKeyProvider kind) => Remove((item, _) => item != kind && !IsOre(item));

    /// <summary>Removes the ore, chests and item givers that would hang in the air in a scripted hollow.</summary>
    internal static void EmptyHollow(Vector2 centre, float radius) => Remove((_, place) => Vector2.Distance(place, centre) < radius);

    static bool IsOre(ItemKeyProvider item) => item.TryGetDataSet<DS_MineResourceItem>(out _);

    /// <summary>Removes them without a reward. Buried ones stay.</summary>
    static void Remove(Func<ItemKeyProvider, Vector2, bool> isUnwanted)
    {
        foreach (var actor in Objects.FindAll<CoreActor>())
        {
            if (!actor.IsRunning || actor.TryGetDataSet<DS_TerrainSpawnedItemPack>() is not { SpawnedItemsSave: var record } pack) continue;
            for (var i = 0; i < record.Positions.Length; i++)
            {
                if (pack.IsIDBuried(i) || !isUnwanted(pack.TerrainSpawnedItemPlacement.KeyPlacement, record.Positions[i])) continue;
                record.SetHealthAtIndex(i, 0);
                pack.SpawnedActors[i]?.StopIfNot();
                pack.SpawnedActors[i] = null;
            }
        }
    }

    static IEnumerable<Vector2> PlacesOf(ItemKeyProvider kind)
    {
        foreach (var actor in Objects.FindAll<Actor>().Where(actor => actor.IsRunning))
            if (actor.TryGetDataSet<DS_TerrainSpawnedItemPack>() is { SpawnedItemsSave: var record } pack)
            {
                if (pack.TerrainSpawnedItemPlacement.KeyPlacement != kind) continue;
                for (var i = 0; i < record.Positions.Length; i++)
                    if (record.Healths[i] > 0) yield return record.Positions[i];
            }
            else if (actor is UniqueTerrainSpawned_SelfGivenBase find && find.GivenItems.Any(given => given.ItemKey == kind)
                || actor is Actor_RuneBox && actor.GetVariable<ItemKeyProvider>().Value == kind)
                yield return actor.transform.Position.XY();
    }
}
