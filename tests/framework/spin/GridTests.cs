/*
 * Checks the grid's conversion between cells and positions, its change events, and what a resize
 * keeps. The first two tests build a bare GridXY through Grid, and the last goes through
 * DS_GridXYSystem and hands its grid to a spin panel.
 */
using Engine;

namespace Norvane.Tests;

public class GridTests
{
    static GridXY<GridObject> Grid(bool isCentered, float size = 100) =>
        new(3, 3, new(size), isCentered, default, (grid, x, y) => new(grid, x, y));

    [Fact]
    public void Cells_are_where_their_grid_says()
    {
        // A position is the lower corner of a cell. A centered grid is shifted by half its width,
        // 3 * 100 / 2 = 150, so cell 2 starts at 200 - 150 = 50.
        Assert.Equal((new(-150, -150, 0), new(50, 50, 0)), (Grid(true).GetPosition(0, 0), Grid(true).GetPosition(2, 2)));
        Assert.Equal((default, new(200, 200, 0)), (Grid(false).GetPosition(0, 0), Grid(false).GetPosition(2, 2)));
        // Rounds down and not toward zero, so -1 falls into cell -1 and can be told from cell 0.
        // Nothing is clamped here, unlike in ValidateGridPosition.
        Grid(false).GetDimensions(new(250, -1, 0), out var x, out var y);
        Assert.Equal((2, -1), (x, y));
        Grid(true, 1).GetDimensions(new(-0.2f, 1.2f, 0), out x, out y);
        // With the shift of 1.5 the point becomes (1.3, 2.7), which lies in cell (1, 2).
        Assert.Equal((1, 2), (x, y));
        Assert.Equal(new(0, 2), Grid(true).ValidateGridPosition(new(-3, 9)));
    }

    [Fact]
    public void Cells_outside_the_grid_are_null()
    {
        var grid = Grid(false);
        var changes = 0;
        grid.OnGridObjectChanged += (_, _) => changes++;
        foreach (var (x, y) in new[] { (-1, 0), (3, 0), (0, 3) })
        {
            Assert.Null(grid.GetGridObject(x, y));
            grid.SetGridObject(x, y, new(grid, x, y));
        }
        Assert.Equal(0, changes);
        // A change made on a cell is passed on to the event of its grid.
        grid.GetGridObject(1, 1)!.ClearPlacedObject();
        Assert.Equal(1, changes);
    }

    [Fact]
    public void Cells_survive_a_resize_if_they_are_inside_both_sizes()
    {
        var system = new DS_GridXYSystem();
        system.InitializeData(null);
        system.ResizeGrid(3, 3, new(345, 280));
        var panel = new DS_SpinPanel();
        panel.ConfigureData(system.Grid);
        Assert.Equal(15, panel.SpawnAnchoredPositions.Count); // a row above and one below are included

        var kept = system.GetGridObject(2, 2)!;
        var (resizes, moves) = (0, 0);
        // Subscribed after the first resize, so just the second one is counted.
        system.onGridChanged += (_, _) => resizes++;
        kept.onGridChanged += (_, _) => moves++;
        system.ResizeGrid(5, 3);
        panel.ConfigureData(system.Grid);
        Assert.Same(kept, system.GetGridObject(2, 2));
        // Five columns with 3 + 2 rows give 25 positions.
        Assert.Equal((1, 1, 25), (resizes, moves, panel.SpawnAnchoredPositions.Count));
        system.ResizeGrid(2, 2);
        Assert.Null(system.GetGridObject(2, 2));
    }
}
