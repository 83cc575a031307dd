namespace Norvane;

/// <summary>A rectangle of cells on a plane, each with an object of its own.</summary>
public abstract class AGrid<T>
{
    protected readonly int _width, _height;
    protected readonly Vector2 _cellSize;
    /// <summary>The position of cell (0, 0), or of the grid's centre if the grid is centred.</summary>
    protected readonly Vector3 _originPosition;
    protected readonly bool _isCentered;
    readonly T[,] _gridArray;

    protected AGrid(int width, int height, Vector2 cellSize, bool isCentered, Vector3 originPosition,
        Func<AGrid<T>, int, int, T> createGridObject)
    {
        (_width, _height, _cellSize, _isCentered, _originPosition) = (width, height, cellSize, isCentered, originPosition);
        _gridArray = new T[width, height];
        for (var dim1 = 0; dim1 < width; dim1++)
            for (var dim2 = 0; dim2 < height; dim2++)
                _gridArray[dim1, dim2] = createGridObject(this, dim1, dim2);
    }

    public event EventHandler<OnGridObjectChangedEventArgs>? OnGridObjectChanged;

    public int Width => _width;
    public int Height => _height;
    public Vector2 CellSize => _cellSize;
    public bool IsCentered => _isCentered;

    /// <summary>Returns the first corner of a cell. The cell may lie outside the grid.</summary>
    public abstract Vector3 GetPosition(int dim1, int dim2);
    public abstract void GetDimensions(Vector3 position, out int dim1, out int dim2);

    public void SetGridObject(int dim1, int dim2, T value)
    {
        if (!Contains(dim1, dim2)) return;
        _gridArray[dim1, dim2] = value;
        TriggerGridObjectChanged(dim1, dim2);
    }

    public void SetGridObject(Vector3 position, T value)
    {
        GetDimensions(position, out var dim1, out var dim2);
        SetGridObject(dim1, dim2, value);
    }

    public void TriggerGridObjectChanged(int dim1, int dim2) => OnGridObjectChanged?.Invoke(this, new() { dim1 = dim1, dim2 = dim2 });

    /// <summary>Returns the default value for a cell outside the grid.</summary>
    public T? GetGridObject(int dim1, int dim2) => Contains(dim1, dim2) ? _gridArray[dim1, dim2] : default;
    public T? GetGridObject(Vector2Int gridPosition) => GetGridObject(gridPosition.X, gridPosition.Y);

    public T? GetGridObject(Vector3 position)
    {
        GetDimensions(position, out var dim1, out var dim2);
        return GetGridObject(dim1, dim2);
    }

    /// <summary>Returns the nearest position inside the grid.</summary>
    public Vector2Int ValidateGridPosition(Vector2Int gridPosition) =>
        new(Math.Clamp(gridPosition.X, 0, _width - 1), Math.Clamp(gridPosition.Y, 0, _height - 1));

    protected Vector2 Offset(int dim1, int dim2) =>
        new Vector2(dim1, dim2) - (_isCentered ? new Vector2(_width, _height) * 0.5f : default);

    /// <summary>
    /// Half the size of a centred grid counts in position units here, so this only reverses <see cref="Offset"/> for cells of size 1.
    /// </summary>
    protected (int Dim1, int Dim2) CellAt(float along1, float along2)
    {
        if (_isCentered) (along1, along2) = (along1 + _width * 0.5f, along2 + _height * 0.5f);
        return ((int)MathF.Floor(along1 / _cellSize.X), (int)MathF.Floor(along2 / _cellSize.Y));
    }

    bool Contains(int dim1, int dim2) => dim1 >= 0 && dim2 >= 0 && dim1 < _width && dim2 < _height;

    public class OnGridObjectChangedEventArgs : System.EventArgs
    {
        public int dim1, dim2;
    }
}

/// <summary>An upright grid: columns along x, rows along y.</summary>
public class GridXY<T>(int width, int height, Vector2 cellSize, bool isCentered, Vector3 originPosition,
    Func<AGrid<T>, int, int, T> createGridObject)
    : AGrid<T>(width, height, cellSize, isCentered, originPosition, createGridObject)
{
    public override Vector3 GetPosition(int dim1, int dim2) => _originPosition + (_cellSize * Offset(dim1, dim2)).XYZ();

    public override void GetDimensions(Vector3 position, out int dim1, out int dim2) =>
        (dim1, dim2) = CellAt(position.X - _originPosition.X, position.Y - _originPosition.Y);
}

/// <summary>A grid on the ground: along x and z.</summary>
public class GridXZ<T>(int width, int height, Vector2 cellSize, bool isCentered, Vector3 originPosition,
    Func<AGrid<T>, int, int, T> createGridObject)
    : AGrid<T>(width, height, cellSize, isCentered, originPosition, createGridObject)
{
    public override Vector3 GetPosition(int dim1, int dim2)
    {
        var offset = _cellSize * Offset(dim1, dim2);
        return _originPosition + new Vector3(offset.X, 0, offset.Y);
    }

    public override void GetDimensions(Vector3 position, out int dim1, out int dim2) =>
        (dim1, dim2) = CellAt(position.X - _originPosition.X, position.Z - _originPosition.Z);
}

/// <summary>A cell: the actor that stands on it, and that actor's slot.</summary>
public class GridObject(AGrid<GridObject> grid, int dim1, int dim2)
{
    AGrid<GridObject> _grid = grid;

    public event Action<AGrid<GridObject>, AGrid<GridObject>>? onGridChanged;

    /// <summary>For listeners that track the placed actor.</summary>
#pragma warning disable CS0067 // for features that place actors themselves
    public event Action<IActor?, IActor?>? onPlacedObjectChanged;
#pragma warning restore CS0067

    public AGrid<GridObject> Grid => _grid;
    public int Dim1 => dim1;
    public int Dim2 => dim2;
    public Vector2Int GridPosition { get; } = new(dim1, dim2);
    public IActor? Actor { get; set; }
    public DS_GridSlot? GridSlot { get; set; }

    public void SetGrid(AGrid<GridObject> grid)
    {
        if (ReferenceEquals(_grid, grid)) return;
        var old = _grid;
        _grid = grid;
        onGridChanged?.Invoke(old, grid);
    }

    public void SetPlacedObject(IActor? actor) => Actor = actor;
    public IActor? GetPlacedObject() => Actor;
    public bool CanBuild() => Actor is null;

    public void ClearPlacedObject()
    {
        Actor = null;
        _grid.TriggerGridObjectChanged(dim1, dim2);
    }

    public override string ToString() => $"GridObject ({dim1}, {dim2})";
}
