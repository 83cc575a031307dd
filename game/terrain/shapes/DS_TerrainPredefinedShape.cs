namespace Blastrix;

/// <summary>A pit or tunnel that is cut by normal blasts, at one point or along a spline.</summary>
public class DS_TerrainPredefinedShape : DataSet
{
    const int FramesBetweenRepeats = 5, MinFramesPerStep = 4, MaxFramesPerStep = 6;

    public SceneObject? DamageBlueprint;
    /// <summary>They must be active before the first blast.</summary>
    public Actor[] WaitedTerrainTiles = [];
    /// <summary>If true, cuts the shape again if there is still rock at its test points.</summary>
    public bool MakeSureCutIsGenerated = true;
    /// <summary>If true, tests the position of the first blast instead of <see cref="CutTestPoints"/>.</summary>
    public bool TestMiddleOfCutOnly = true;
    public Transform[] CutTestPoints = [];
    public bool GenerateOnStart;
    public int GenerateOnStartDelayFrame = 90;
    public bool SingleExplosion;
    public float SingleExplosionRotation;
    public int RepeatCount = 2;
    public Spline? Spline;
    /// <summary>Factors for the radius at the spline's start and end.</summary>
    public Vector2 LengthRadiusMultiplier = Vector2.One;
    /// <summary>The distance between two blasts, in half radii.</summary>
    public float RepeatDistanceMultiplier = 1;
    public int TextureIndex = 2;
    public float Radius;

    /// <summary>Waits for the tiles, then requests the blasts in sequence.</summary>
    public IEnumerator Cut(Transform origin, int waitedFrame, Action<ExplosionSignalArgs> request)
    {
        while (!Array.TrueForAll(WaitedTerrainTiles, static tile => tile.IsRunning && tile.GetDataSet<DS_TerrainTile>().IsActive))
            yield return Wait.Frame;
        for (; waitedFrame > 0; waitedFrame--) yield return Wait.Frame;

        foreach (var (position, radius, rotation, pause) in SingleExplosion ? Repeats(origin.Position) : Steps(origin))
        {
            request(new(position, radius, TextureIndex, Color.White, rotation, null, shakeScreen: 0,
                damageBlueprint: DamageBlueprint, hapticVibrate: false, giveScore: false));
            for (var frame = 0; frame < pause; frame++) yield return Wait.Frame;
        }
    }

    /// <summary>Returns the holes that the blasts will cut.</summary>
    public IEnumerable<(Vector2 Center, float Radius)> Holes(Transform origin) =>
        (SingleExplosion ? Repeats(origin.Position) : Steps(origin)).Select(blast => (blast.Position.XY(), blast.Radius)).Distinct();

    IEnumerable<Blast> Repeats(Vector3 position) =>
        Enumerable.Repeat(new Blast(position, Radius, SingleExplosionRotation, FramesBetweenRepeats), RepeatCount);

    IEnumerable<Blast> Steps(Transform origin)
    {
        var step = Radius / 2 * RepeatDistanceMultiplier;
        if (Spline is null || step <= 0)
        {
            Log.Error($"The shape {origin.name} needs a spline, a radius and a spacing above 0.", origin);
            yield break;
        }
        var length = Spline.Length;
        for (var distance = 0f; distance < length; distance += step)
        {
            var scale = float.Lerp(LengthRadiusMultiplier.X, LengthRadiusMultiplier.Y, ((distance + step) / length).Clamp01());
            yield return new(Spline.PointAtDistance(distance), Radius * scale, Chance.Range(0f, 360f),
                Chance.Range(MinFramesPerStep, MaxFramesPerStep + 1));
        }
    }

    readonly record struct Blast(Vector3 Position, float Radius, float Rotation, int PauseFrames);
}

public class DS_TerrainPredefinedShapeActorPersistent : DS_CloudSaveFileContent
{
    public bool IsGenerated;
}
