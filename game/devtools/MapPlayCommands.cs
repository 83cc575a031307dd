namespace Blastrix;

static class MapPlayCommands
{
    /// <summary>Loads a map, even a locked one, and starts a run there: on the surface, or in a hollow at the given position.</summary>
    [PlayCommand("map")]
    internal static IEnumerator BeginRunOn(ItemKeyProvider map, float x = 0, float y = 0)
    {
        while (!IsIn(BlastrixGameState.Base) && !IsIn(BlastrixGameState.Release)) yield return null;
        if (DS_MapLoad.GlobalSingle.ActiveMap != map)
            AsyncEventOperationRegistry<MapRequestArgs>.TryStartSequenced("ChangeMap", null, new(map));
        while (DS_MapLoad.GlobalSingle.ActiveMap != map) yield return null;
        while (!IsIn(BlastrixGameState.Release))
        {
            if (IsIn(BlastrixGameState.Base)) EventRegistry.Raise("RequestRelease");
            yield return null;
        }
        if (y == 0) yield break;
        for (var steps = GamePlayCommands.PutUnit(x, y); steps.MoveNext();) yield return null;
    }

    /// <summary>Logs the value of the ore in each tile of the loaded map, and the pressure there.</summary>
    [PlayCommand("wealth")]
    static void LogWealth()
    {
        const int TileHeight = 42;
        var wealth = MapDepthWealthData.OfLoadedMap();
        for (var top = 0; top < wealth.DepthPressureCurve[^1].Time; top += TileHeight)
            Log.Info($"Depth {top}, pressure {wealth.DepthPressureCurve.Evaluate(top):0}: "
                + $"{wealth.GetWealthInInterval(new(top, top + TileHeight), WealthSampleType.ConsiderCollectRate)} coins to collect.");
    }

    internal static bool IsIn(BlastrixGameState state) => BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive()
        && BrixGameStateProvider.GameState == state;
}
