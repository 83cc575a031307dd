namespace Blastrix;

/// <summary>A shape to be filled with objects.</summary>
public interface ISpawnShape
{
    /// <summary>Its centre.</summary>
    Vector2 Position { get; set; }
    /// <summary>Width and height before the rotation.</summary>
    Vector2 Size { get; set; }
    /// <summary>In degrees.</summary>
    float Rotation { get; set; }
    float Area { get; }

    /// <summary>Adds random points with the given density per square unit, but at least one.</summary>
    void FillWithRandomPoints(List<Vector2> points, float density);
    bool IsPointInside(Vector2 point);
}

/// <summary>Base class for shapes that can be rotated.</summary>
public abstract class TurnedShape : ISpawnShape
{
    [Authored] Vector2 _position;
    [Authored] Vector2 _size;
    [Authored] float _rotation;

    public Vector2 Position { get => _position; set => _position = value; }
    public Vector2 Size { get => _size; set => _size = value; }
    public float Rotation { get => _rotation; set => _rotation = value; }
    public abstract float Area { get; }

    public void FillWithRandomPoints(List<Vector2> points, float density)
    {
        for (var left = SpawnShapes.CountIn(Area, density); left > 0; left--)
            points.Add(_position + DrawPoint().Rotate(_rotation));
    }

    public bool IsPointInside(Vector2 point) => Holds((point - _position).Rotate(-_rotation));

    /// <summary>Returns a random point of the shape, without position and rotation.</summary>
    protected abstract Vector2 DrawPoint();
    protected abstract bool Holds(Vector2 point);
}

public class EllipseData : TurnedShape
{
    public EllipseData() { }
    public EllipseData(Vector2 position, Vector2 size, float rotation) => (Position, Size, Rotation) = (position, size, rotation);

    public override float Area => Size.X / 2 * (Size.Y / 2) * MathF.PI;

    protected override Vector2 DrawPoint()
    {
        var angle = Chance.Range(0, MathF.Tau);
        // The square root distributes the points evenly; without it there would be more in the middle.
        var reach = MathF.Sqrt(Chance.Range(0f, 1f));
        return new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * reach * Size / 2;
    }

    protected override bool Holds(Vector2 point) => (point / (Size / 2)).LengthSquared() <= 1;
}

public class RotatedRectData : TurnedShape
{
    public RotatedRectData() { }
    public RotatedRectData(Vector2 position, Vector2 size, float rotation) => (Position, Size, Rotation) = (position, size, rotation);

    public override float Area => Size.X * Size.Y;

    protected override Vector2 DrawPoint() => SpawnShapes.DrawIn(Size);
    protected override bool Holds(Vector2 point) => MathF.Abs(point.X) <= Size.X / 2 && MathF.Abs(point.Y) <= Size.Y / 2;
}

/// <summary>A grid whose cells contain the same number of objects. It cannot be rotated.</summary>
public class GridRectData : ISpawnShape
{
    [Authored] Vector2 _position;
    /// <summary>Columns and rows.</summary>
    [Authored] Vector2Int _dimensions;
    /// <summary>The size of one cell.</summary>
    [Authored] Vector2 _gridSize;

    public Vector2 Position { get => _position; set => _position = value; }
    /// <summary>Calculated from the cells. Setting it does nothing.</summary>
    public Vector2 Size { get => _gridSize * _dimensions; set { } }
    public float Rotation { get; set; }
    public float Area => Size.X * Size.Y;

    /// <summary>Goes column by column from the left, and from top to bottom.</summary>
    public void FillWithRandomPoints(List<Vector2> points, float density)
    {
        var countInCell = SpawnShapes.CountIn(_gridSize.X * _gridSize.Y, density);
        var first = _position + new Vector2(_gridSize.X - Size.X, Size.Y - _gridSize.Y) / 2;
        for (var column = 0; column < _dimensions.X; column++)
            for (var row = 0; row < _dimensions.Y; row++)
                for (var i = 0; i < countInCell; i++)
                    points.Add(first + _gridSize * new Vector2(column, -row) + SpawnShapes.DrawIn(_gridSize));
    }

    public bool IsPointInside(Vector2 point)
    {
        var away = Vector2.Abs(point - _position);
        return away.X <= Size.X / 2 && away.Y <= Size.Y / 2;
    }
}

static class SpawnShapes
{
    public static int CountIn(float area, float density) => Math.Max(1, (int)MathF.Ceiling(area * density));

    /// <summary>Returns a random point of a rectangle around the origin.</summary>
    public static Vector2 DrawIn(Vector2 size) => new(Chance.Range(-size.X / 2, size.X / 2), Chance.Range(-size.Y / 2, size.Y / 2));
}
