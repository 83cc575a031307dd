namespace Blastrix;

/// <summary>Cuts a shape without an actor, and without remembering that it has.</summary>
public class TerrainPredefinedShapeGenerator : Component
{
    [Authored] SceneObject? damageBlueprint;
    [Authored] EventField<ExplosionSignalArgs> explosion = new();
    [Authored] Actor[] terrainTiles = [];
    [Authored] bool singleExplosion;
    [Authored] int repeatCount = 2;
    [Authored] Spline? spline;
    [Authored] float radius;
    [Authored] Vector2 lengthRadiusMultiplier = Vector2.One;
    [Authored] int textureIndex = 2;
    [Authored] float repeatDistanceMultiplier = 1;
    [Authored] bool generateOnEnable;
    [Authored] int generateFrameDelay = 90;

    protected override void WhenEnabled()
    {
        if (generateOnEnable) Generate(generateFrameDelay);
    }

    public void Generate(Actor[] tiles)
    {
        terrainTiles = tiles;
        Generate(TerrainPredefinedShapeActor.FramesAfterTiles);
    }

    public void Generate(int waitedFrame)
    {
        var right = transform.Right;
        var shape = new DS_TerrainPredefinedShape
        {
            DamageBlueprint = damageBlueprint, WaitedTerrainTiles = terrainTiles, TextureIndex = textureIndex, Radius = radius,
            SingleExplosion = singleExplosion, RepeatCount = repeatCount,
            SingleExplosionRotation = (float.RadiansToDegrees(MathF.Atan2(right.Y, right.X)) + 360) % 360,
            Spline = spline, LengthRadiusMultiplier = lengthRadiusMultiplier, RepeatDistanceMultiplier = repeatDistanceMultiplier,
        };
        StartRoutine(shape.Cut(transform, waitedFrame, blast => explosion.Raise(null, blast)));
    }
}
