/*
 * Fills a shape with random objects at a given density. The base class moves the shape into place
 * and lets it draw its own points, while the derived classes only supply the shape object. Each
 * calculation changes that object's Position, so an earlier value is lost.
 */
namespace Blastrix;

/// <summary>Base class for placements that distribute objects over a shape at the top of the range.</summary>
public abstract class ShapeMineResourcePlacementBase : MineResourcePlacement
{
    [Authored] bool _randomXPos = true;
    [Authored] float _xPos;
    [Authored] float _density;

    public bool RandomXPos { get => _randomXPos; set => _randomXPos = value; }
    public float XPos { get => _xPos; set => _xPos = value; }
    /// <summary>Objects per square unit.</summary>
    public float Density { get => _density; set => _density = value; }

    public abstract ISpawnShape SpawnShapePublic { get; }

    public override float Range
    {
        get => SpawnShapePublic.Size.Y;
        // Makes the shape square. A GridRectData ignores this, because its size comes from its
        // cells.
        set => SpawnShapePublic.Size = new(value, value);
    }

    public override List<Vector2> CalculatePositions()
    {
        var shape = SpawnShapePublic;
        // With a bound of 25 and a width of 10, room is 15, so an unrotated shape reaches at most
        // 20 to either side.
        var room = HorizontalBoundWidth - shape.Size.X;
        // Position is the centre, so half the range is subtracted to put the upper edge at Top.
        shape.Position = new(_randomXPos ? Chance.Range(-room, room) : _xPos, Top - Range * 0.5f);
        var positions = new List<Vector2>();
        shape.FillWithRandomPoints(positions, _density);
        return positions;
    }
}

public class ShapeMineResourcePlacementGeneric : ShapeMineResourcePlacementBase
{
    public ISpawnShape SpawnShape;

    public override ISpawnShape SpawnShapePublic => SpawnShape;
}

public class ShapeMineResourcePlacementGrid : ShapeMineResourcePlacementBase
{
    public GridRectData SpawnShape = new();

    public override ISpawnShape SpawnShapePublic => SpawnShape;
}

public class ShapeMineResourcePlacementRect : ShapeMineResourcePlacementBase
{
    public RotatedRectData SpawnShape = new();

    public override ISpawnShape SpawnShapePublic => SpawnShape;
    public RotatedRectData SpawnShapeRect => SpawnShape;
}
