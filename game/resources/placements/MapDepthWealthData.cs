/*
 * Measures how much ore a map has at each depth and what it is worth. Measure runs the placements,
 * sorts the positions into intervals of equal depth for three layers, and derives the curves from
 * these tables, which the query methods then read. OfLoadedMap does this for the active map.
 * Depths are positive and grow downwards, whereas positions have a negative Y. The map's pressure
 * curve decides how deep the tables go, and can also be searched from pressure back to depth.
 */
namespace Blastrix;

public enum WealthSampleType { IgnoreCollectRate = 0, ConsiderCollectRate = 1 }

/// <summary>
/// The value of a map's ore by depth, for balancing prices. Main ore is distributed evenly, overlay ore is in veins and shapes, and buried
/// ore requires the sonar.
/// </summary>
public class MapDepthWealthData : DataAsset
{
    public AnimationCurve MainMineCountCurve = new(), OverlayMineCountCurve = new(), BuriedMineCountCurve = new();
    public AnimationCurve MainMineWealthCurve = new(), OverlayMineWealthCurve = new(), BuriedMineWealthCurve = new();
    public AnimationCurve MainMineWealthCurve_Cumulative = new(), OverlayMineWealthCurve_Cumulative = new(),
        BuriedMineWealthCurve_Cumulative = new();
    /// <summary>By depth, the share of the ore that a player is expected to collect.</summary>
    public AnimationCurve DepthCollectRate = new(), DepthCollectRateOfBuried = new();
    public AnimationCurve MainMineWealthCurve_CumulativeWithCollectRate = new(), OverlayMineWealthCurve_CumulativeWithCollectRate = new(),
        BuriedMineWealthCurve_CumulativeWithCollectRate = new();
    public SOContext_Map TargetedMap;
    [RunTime] public PressureDepthData? PressureDepthData;
    /// <summary>
    /// The depth of one table entry. The queries divide by it to find an entry, so it must be above
    /// 0, and after a change the tables must be measured again.
    /// </summary>
    public int SampleInterval = 30;
    /// <summary>
    /// Entry i covers the depths from i * SampleInterval to (i + 1) * SampleInterval. Measure gives
    /// the three lists the same length, because they all end with the pressure curve.
    /// </summary>
    public List<MapIntervalWealthData> MainWealthData = [], OverlayWealthData = [], BuriedWealthData = [];

    public event Action? OnUpdated;

    public AnimationCurve DepthPressureCurve => TargetedMap.MapItem.PressureCurve;
    List<MapIntervalWealthData>[] Layers => [MainWealthData, OverlayWealthData, BuriedWealthData];

    /// <summary>Returns the loaded map's asset with updated values.</summary>
    public static MapDepthWealthData OfLoadedMap()
    {
        // Single throws unless exactly one asset belongs to the active map.
        var wealth = Assets.FindAll<MapDepthWealthData>().Single(data => data.TargetedMap == DS_MapLoad.GlobalSingle.ActiveMap);
        wealth.Measure(Objects.FindAll<MNF_TerrainSpawnedResourcePlacementBase>()
            .SelectMany(manifest => manifest.GetActiveResourcePlacements()).SelectMany(placements => placements.ActiveResourcePlacements));
        return wealth;
    }

    public int GetWealthInInterval(Vector2Int interval, WealthSampleType sampleType)
    {
        // The last entry may only touch the interval, which adds 0. With entries of 30, the
        // interval 15 to 60 takes entries 0 to 2: half of the first, all of the second and nothing
        // of the third.
        var (first, last) = (interval.X / SampleInterval, interval.Y / SampleInterval);
        return Layers.SelectMany(layer => layer.Take(last + 1).Skip(first)).Sum(entry => entry.GetWealthInInterval(interval, sampleType));
    }

    /// <summary>
    /// Below the last interval, the last entry answers with its final total. Each layer needs at
    /// least one entry, otherwise the index would be -1.
    /// </summary>
    public int GetCumulativeWealthInDepth(int depth, WealthSampleType sampleType) =>
        Layers.Sum(layer => layer[Math.Min(depth / SampleInterval, layer.Count - 1)].GetCumulativeWealthAtDepth(depth, sampleType));

    /// <summary>Fills the tables and curves from one random result of the map's placements.</summary>
    public void Measure(IEnumerable<ITerrainSpawnedItemPlacement> placements)
    {
        PressureDepthData = new(DepthPressureCurve);
        var ore = placements.Where(placement => placement.KeyPlacement.TryGetDataSet<SellAbleItemDataset>(out _)).ToArray();
        // The three filters do not overlap: buried ore goes to the buried layer whatever its
        // placement type, and the rest is split by type. The tables must be filled before CurvesOf
        // reads them.
        MainWealthData = Tabulate(ore.Where(placement => placement is MineResourcePlacementCurve { IsBuried: false }), DepthCollectRate);
        OverlayWealthData = Tabulate(ore.Where(placement => placement is not MineResourcePlacementCurve and { IsBuried: false }),
            DepthCollectRate);
        BuriedWealthData = Tabulate(ore.Where(placement => placement.IsBuried), DepthCollectRateOfBuried);

        (MainMineCountCurve, OverlayMineCountCurve, BuriedMineCountCurve) = CurvesOf(entry => entry.MineCount);
        (MainMineWealthCurve, OverlayMineWealthCurve, BuriedMineWealthCurve) = CurvesOf(entry => entry.Wealth);
        (MainMineWealthCurve_Cumulative, OverlayMineWealthCurve_Cumulative, BuriedMineWealthCurve_Cumulative) =
            CurvesOf(entry => entry.CumulativeWealthAtEnd);
        (MainMineWealthCurve_CumulativeWithCollectRate, OverlayMineWealthCurve_CumulativeWithCollectRate,
            BuriedMineWealthCurve_CumulativeWithCollectRate) = CurvesOf(entry => entry.CumulativeWithCollectRateWealthAtEnd);
        OnUpdated?.Invoke();
    }

    List<MapIntervalWealthData> Tabulate(IEnumerable<ITerrainSpawnedItemPlacement> placements, AnimationCurve collectRate)
    {
        // The depth is truncated and then divided as a whole number, so with entries of 30 a piece
        // at Y -45.7 has index 1.
        var prices = (
            from placement in placements
            let price = placement.KeyPlacement.GetDataSet<SellAbleItemDataset>().GetPrice(1, 1)
            from position in Simulation.Isolate(placement.ID, placement.CalculatePositions)
            select (Index: (int)-position.Y / SampleInterval, Price: price)).ToLookup(piece => piece.Index, piece => piece.Price);

        var entries = new List<MapIntervalWealthData>();
        var (total, collected) = (0, 0);
        // The last entry can reach past the curve's end: with a last key at 100 and entries of 30,
        // it covers 90 to 120. Ore below that is not counted.
        for (var top = 0; top < DepthPressureCurve[^1].Time; top += SampleInterval)
        {
            // A lookup returns an empty sequence for a missing index, so intervals without ore get
            // zeros.
            var pieces = prices[entries.Count];
            var wealth = pieces.Sum();
            // Initializers run in written order, so the start with collect rate must stay above
            // the end, which increases the same total. The rate is taken at the middle of the
            // interval, such as 45 for 30 to 60.
            entries.Add(new()
            {
                Interval = new(top, top + SampleInterval),
                MineCount = pieces.Count(),
                Wealth = wealth,
                CumulativeWealthAtEnd = total += wealth,
                CumulativeWithCollectRateWealthAtStart = collected,
                CumulativeWithCollectRateWealthAtEnd = collected += (wealth * collectRate.Evaluate(top + SampleInterval / 2f)).RoundToInt(),
            });
        }
        return entries;
    }

    (AnimationCurve Main, AnimationCurve Overlay, AnimationCurve Buried) CurvesOf(Func<MapIntervalWealthData, int> value)
    {
        return (CurveOf(MainWealthData), CurveOf(OverlayWealthData), CurveOf(BuriedWealthData));

        AnimationCurve CurveOf(List<MapIntervalWealthData> layer) =>
            new([.. layer.Select(entry => new Keyframe(entry.Interval.Y, value(entry)))]);
    }
}

/// <summary>The ore of one layer between two depths.</summary>
[Serializable]
public class MapIntervalWealthData
{
    /// <summary>The start and end depth.</summary>
    public Vector2Int Interval;
    public int MineCount;
    public int Wealth;
    public int CumulativeWealthAtEnd;
    public int CumulativeWithCollectRateWealthAtStart, CumulativeWithCollectRateWealthAtEnd;

    public int CumulativeWealthAtStart => CumulativeWealthAtEnd - Wealth;
    public int WealthWithCollectRate => CumulativeWithCollectRateWealthAtEnd - CumulativeWithCollectRateWealthAtStart;

    public int GetWealthInInterval(Vector2Int checkedInterval, WealthSampleType wealthSampleType)
    {
        var (start, end) = CumulativeWealth(wealthSampleType);
        // An enclosed entry returns its whole value; a partial one assumes evenly spread ore and
        // drops the fraction. An entry from 30 to 60 worth 100 overlaps the interval 50 to 100 by
        // 10 and gives 33.
        if (Interval.X >= checkedInterval.X && Interval.Y <= checkedInterval.Y) return end - start;
        var overlap = Math.Min(checkedInterval.Y, Interval.Y) - Math.Max(checkedInterval.X, Interval.X);
        return overlap < 0 ? 0 : (int)((float)overlap / (Interval.Y - Interval.X) * (end - start));
    }

    public int GetCumulativeWealthAtDepth(int depth, WealthSampleType wealthSampleType)
    {
        var (start, end) = CumulativeWealth(wealthSampleType);
        if (depth < Interval.X) return 0;
        if (depth > Interval.Y) return end;
        // Interpolates between the totals: at depth 45, halfway from 30 to 60, totals of 200 and
        // 300 give 250.
        return ((end - start) * ((float)(depth - Interval.X) / (Interval.Y - Interval.X)) + start).RoundToInt();
    }

    (int Start, int End) CumulativeWealth(WealthSampleType wealthSampleType) => wealthSampleType switch
    {
        WealthSampleType.IgnoreCollectRate => (CumulativeWealthAtStart, CumulativeWealthAtEnd),
        WealthSampleType.ConsiderCollectRate => (CumulativeWithCollectRateWealthAtStart, CumulativeWithCollectRateWealthAtEnd),
        _ => throw new ArgumentOutOfRangeException(nameof(wealthSampleType)),
    };
}

/// <summary>A map's pressure curve as straight lines between its keys.</summary>
public class PressureDepthData(AnimationCurve depthPressureCurve)
{
    readonly List<DepthIncrementRange> _depthRanges =
    [
        .. depthPressureCurve.Keys.ToArray().Zip(depthPressureCurve.Keys.ToArray().Skip(1),
            (start, end) => new DepthIncrementRange(start.Time.RoundToInt(), end.Time.RoundToInt(), start.Value, end.Value)),
    ];

    public float MaxPressure => _depthRanges.Count > 0 ? _depthRanges[^1].PressureEnd : 0;

    /// <summary>Returns the maximum depth if the map never has this pressure.</summary>
    public float GetDepthAtPressure(float pressure)
    {
        // Find returns the first match, so the shallowest one, or null if there is none.
        if (_depthRanges.Find(range => range.PressureStart <= pressure && pressure <= range.PressureEnd) is not { } found)
            return _depthRanges[^1].DepthEnd;
        var rise = found.PressureEnd - found.PressureStart;
        // A flat range would divide by zero, so its start is used. Otherwise pressure 3 in a range
        // from 2 to 4 gives the depth halfway.
        return rise == 0 ? found.DepthStart : float.Lerp(found.DepthStart, found.DepthEnd, (pressure - found.PressureStart) / rise);
    }
}

public record DepthIncrementRange(int DepthStart, int DepthEnd, float PressureStart, float PressureEnd);
