namespace Blastrix;

/// <summary>Play-script commands for the finds in the ground, whose places differ from game to game.</summary>
static class FindCommands
{
    /// <summary>Moves the unit beside the highest find of a kind: an item that packs place, a unique find's item, or a rune.</summary>
    [PlayCommand("beside")]
    static IEnumerator Beside(ItemKeyProvider kind, float distance = 1.1f)
    {
        var place = PlacesOf(kind).DefaultIfEmpty(new(float.NaN)).MaxBy(place => place.Y);
        if (float.IsNaN(place.X)) throw new InvalidOperationException($"The map has no {kind.name} left.");
        var put = PlayScript.Parse($"put {place.X} {place.Y + distance} 0.5\nwait 1.5");
        put.Start();
        while (!put.IsOver) yield return null;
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
