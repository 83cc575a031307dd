/*
 * Owns a grid of GridObject cells built from authored sizes, and replaces it when the size
 * changes. OnInitializeData creates the first grid and has to run before the grid is read or
 * resized. Subclasses supply NewGrid, which picks the plane; MNF_GridSystem installs the kinds its
 * flags name, for an actor or globally.
 */
namespace Norvane;

/// <summary>A grid that can be resized: cells that are inside both the old and the new size keep their objects.</summary>
public abstract class DS_GridSystem<TGrid> : DataSet where TGrid : AGrid<GridObject>
{
    [Authored] int _width, _height;
    [Authored] Vector2 _cellSize;
    [Authored] Vector3 _origin;
    [Authored] bool _isCentered;
    TGrid _grid = null!;

    /// <summary>Raised after a resize, with the old and the new grid.</summary>
    public event Action<TGrid, TGrid>? onGridChanged;

    public TGrid Grid => _grid;
    /// <summary>
    /// Setting this leaves the present grid alone; the next CreateGrid or ResizeGrid uses it.
    /// </summary>
    public Vector2 CellSize { get => _cellSize; set => _cellSize = value; }
    public int Width => _width;
    public int Height => _height;
    public Vector3 Origin => _origin;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _grid = CreateGrid();
    }

    /// <summary>
    /// Returns a grid of fresh cells without storing it in _grid.
    /// </summary>
    public TGrid CreateGrid() => NewGrid(_width, _height, _cellSize, _isCentered, _origin, CreateGridObject);

    public GridObject CreateGridObject(AGrid<GridObject> grid, int x, int y) => new(grid, x, y);

    public GridObject? GetGridObject(int dim1, int dim2) => _grid.GetGridObject(dim1, dim2);

    public void ResizeGrid(int width, int height, Vector2 cellSize)
    {
        // Has to come first, as the other overload reads _cellSize.
        _cellSize = cellSize;
        ResizeGrid(width, height);
    }

    /// <summary>
    /// From 3 by 3 to 2 by 4, six cells move over with their actors, two are new, and the three of
    /// the dropped column lose their actors.
    /// </summary>
    public void ResizeGrid(int width, int height)
    {
        var old = _grid;
        // _grid must still be the old grid here, because the constructor calls
        // CreateOrMigrateGridObject for each cell and that looks there.
        var resized = NewGrid(width, height, _cellSize, _isCentered, _origin, CreateOrMigrateGridObject);
        // Moved cells still name the old grid. This has to finish before the next loop, which
        // takes a cell that is not on the new grid for a dropped one.
        for (var x = 0; x < width; x++)
            for (var y = 0; y < height; y++) resized.GetGridObject(x, y)!.SetGrid(resized);
        for (var x = 0; x < old.Width; x++)
            for (var y = 0; y < old.Height; y++)
                if (old.GetGridObject(x, y) is { } cell && cell.Grid != resized) cell.SetPlacedObject(null);

        (_width, _height, _grid) = (width, height, resized);
        // The fields are set by now, so listeners see the new size.
        onGridChanged?.Invoke(old, resized);
    }

    /// <summary>
    /// GetGridObject returns null outside the old grid, and only then is a cell made.
    /// </summary>
    public GridObject CreateOrMigrateGridObject(AGrid<GridObject> grid, int dim1, int dim2) =>
        _grid.GetGridObject(dim1, dim2) ?? new GridObject(grid, dim1, dim2);

    protected abstract TGrid NewGrid(int width, int height, Vector2 cellSize, bool isCentered, Vector3 origin,
        Func<AGrid<GridObject>, int, int, GridObject> createGridObject);
}

public class DS_GridXYSystem : DS_GridSystem<GridXY<GridObject>>
{
    public GridObject? GetGridObject(Vector2Int gridPosition) => Grid.GetGridObject(gridPosition);

    protected override GridXY<GridObject> NewGrid(int width, int height, Vector2 cellSize, bool isCentered, Vector3 origin,
        Func<AGrid<GridObject>, int, int, GridObject> createGridObject) =>
        new(width, height, cellSize, isCentered, origin, createGridObject);

    public static implicit operator GridXY<GridObject>(DS_GridXYSystem system) => system.Grid;
}

public class DS_GridXZSystem : DS_GridSystem<GridXZ<GridObject>>
{
    protected override GridXZ<GridObject> NewGrid(int width, int height, Vector2 cellSize, bool isCentered, Vector3 origin,
        Func<AGrid<GridObject>, int, int, GridObject> createGridObject) =>
        new(width, height, cellSize, isCentered, origin, createGridObject);

    public static implicit operator GridXZ<GridObject>(DS_GridXZSystem system) => system.Grid;
}

public class MNF_GridSystem : MBDataSetManifest
{
    [Authored] bool _isGlobal;
    [Authored] bool _isXZ;
    [Authored] DSInstaller<DS_GridXZSystem> _gridXZ = new();
    [Authored] bool _isXY;
    [Authored] DSInstaller<DS_GridXYSystem> _gridXY = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        // Both grids share this context; null stands for a global install.
        var context = _isGlobal ? null : actor;
        if (_isXZ) _gridXZ.InstallField(context);
        if (_isXY) _gridXY.InstallField(context);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => _isGlobal ? [_gridXZ, _gridXY] : [];
}
