namespace Blastrix;

/// <summary>How the density changes with depth.</summary>
public enum TerrainSpawnedPlacementCurve
{
    Start7Mid1End2 = 0,
    Start1Mid9End0 = 1,
    Flat1 = 2,
}

/// <summary>The density curves for all placements.</summary>
public class TerrainSpawnedPlacementCurves : DataAsset
{
    const string ResourceName = "TerrainSpawnedPlacementCurves";

    static TerrainSpawnedPlacementCurves? _singleInstance;

    public AnimationCurve Start7Mid1End2 = new();
    public AnimationCurve Start1Mid9End0 = new();
    /// <summary>Maps a random number between −1 and 1 to a horizontal position between the left and the right end of the ground.</summary>
    public AnimationCurve HorizontalDensity = new();
    [Authored] AnimationCurve _flat1 = new(new Keyframe(0, 1));

    static TerrainSpawnedPlacementCurves() => Statics.OnReset(() => _singleInstance = null);

    public static TerrainSpawnedPlacementCurves SingleInstance => _singleInstance.IsAlive() ? _singleInstance
        : _singleInstance = Assets.Find<TerrainSpawnedPlacementCurves>(ResourceName)
        ?? throw new InvalidOperationException($"There is no {ResourceName} in the content.");

    public AnimationCurve GetCurve(TerrainSpawnedPlacementCurve curve) => curve switch
    {
        TerrainSpawnedPlacementCurve.Flat1 => _flat1,
        TerrainSpawnedPlacementCurve.Start1Mid9End0 => Start1Mid9End0,
        _ => Start7Mid1End2,
    };
}
