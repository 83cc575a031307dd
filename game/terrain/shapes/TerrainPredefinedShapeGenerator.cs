namespace Blastrix;

/// <summary>Cuts a shape without an actor, and without saving that it was cut.</summary>
public class TerrainPredefinedShapeGenerator : Component
{
    [Authored] SceneObject? _damageBlueprint;
    [Authored] EventField<ExplosionSignalArgs> _explosion = new();
    [Authored] Actor[] _terrainTiles = [];
    [Authored] bool _singleExplosion;
    [Authored] int _repeatCount = 2;
    [Authored] Spline? _spline;
    [Authored] float _radius;
    [Authored] Vector2 _lengthRadiusMultiplier = Vector2.One;
    [Authored] int _textureIndex = 2;
    [Authored] float _repeatDistanceMultiplier = 1;
    [Authored] bool _generateOnEnable;
    [Authored] int _generateFrameDelay = 90;

    protected override void WhenEnabled()
    {
        if (_generateOnEnable) Generate(_generateFrameDelay);
    }

    public void Generate(Actor[] tiles)
    {
        _terrainTiles = tiles;
        Generate(TerrainPredefinedShapeActor.FramesAfterTiles);
    }

    public void Generate(int waitedFrame)
    {
        var right = transform.Right;
        var shape = new DS_TerrainPredefinedShape
        {
            DamageBlueprint = _damageBlueprint, WaitedTerrainTiles = _terrainTiles, TextureIndex = _textureIndex, Radius = _radius,
            SingleExplosion = _singleExplosion, RepeatCount = _repeatCount,
            SingleExplosionRotation = (float.RadiansToDegrees(MathF.Atan2(right.Y, right.X)) + 360) % 360,
            Spline = _spline, LengthRadiusMultiplier = _lengthRadiusMultiplier, RepeatDistanceMultiplier = _repeatDistanceMultiplier,
        };
        StartRoutine(shape.Cut(transform, waitedFrame, blast => _explosion.Raise(null, blast)));
    }
}
