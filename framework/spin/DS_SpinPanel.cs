namespace Norvane;

/// <summary>A text that slides in and out on a spin machine.</summary>
public interface ISpinMachineDisplay
{
    bool IsActive { get; set; }
}

/// <summary>The measures of a spin machine with a certain number of cells.</summary>
public struct GridDimension
{
    public Vector2Int Dimensions;
    public Vector2 CellSize;
    public float ContainerHeight;
}

/// <summary>The parts of a spin machine's panel, and where its cells are.</summary>
public class DS_SpinPanel : DataSet
{
    /// <summary>The parent of slots and prizes.</summary>
    public RectTransform SpawnContainer;
    public SceneObject DisplayBlueprint;
    public SceneObject GridBlueprint;
    /// <summary>
    /// All of these only react while the machine is ready. List every button that leaves the panel under the close buttons.
    /// </summary>
    public List<Button> SpinButtons = [], SpecialSpinButtons = [], CloseButtons = [];
    public List<GridDimension> GridDimensions = [];
    /// <summary>Two of each take turns, so that a new count slides in while the old one slides out.</summary>
    public List<SpinMachineTextDisplay> FreeSpinDisplays = [], PaidSpinDisplays = [];
    public bool SetGridSizeToSpinDisplay;
    AGrid<GridObject> _grid = null!;

    public ISpinMachineDisplay? ActiveDisplay { get; set; }
    /// <summary>The centres of all cells, with one more row below and above the grid.</summary>
    public Dictionary<Vector2Int, Vector2> SpawnAnchoredPositions { get; } = [];
    public AGrid<GridObject> Grid => _grid;

    public void ConfigureData(AGrid<GridObject> grid)
    {
        _grid = grid;
        SpawnAnchoredPositions.Clear();
        for (var x = 0; x < grid.Width; x++)
            for (var y = -1; y <= grid.Height; y++) SpawnAnchoredPositions.Add(new(x, y), GetAnchoredPositionOfGrid(x, y, grid));
    }

    public Vector2 GetAnchoredPositionOfGrid(int x, int y) => GetAnchoredPositionOfGrid(x, y, _grid);
    public Vector2 GetAnchoredPositionOfGrid(int x, int y, AGrid<GridObject> grid) => grid.GetPosition(x, y).XY() + grid.CellSize * 0.5f;
    public Vector2 GetTopMostAnchoredPosition(int x) => GetTopMostAnchoredPosition(x, _grid);
    public Vector2 GetTopMostAnchoredPosition(int x, AGrid<GridObject> grid) => SpawnAnchoredPositions[new(x, grid.Height)];
}

public class MNF_SpinPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_SpinPanel> _spin = new();

    public override void OnInstallManifestData(IActor? actor) => _spin.InstallField(actor);
}
