/*
 * Searches breadth-first through board states, each a bit mask of the gear cells plus the empty
 * cell. Solve reads the start state through cellAt, then swaps the empty cell with each cell from
 * NeighborsOf until IsSolved accepts a state. StepsTo walks back through cameFrom to list the
 * moves.
 */
namespace Blastrix;

/// <summary>
/// Finds the shortest solution of a gear puzzle from a gear beside its lower left cell to one beside its upper right cell.
/// </summary>
public static class GearSolver
{
    /// <summary>Returns the cells whose blocks must be moved, or null if there is no solution.</summary>
    public static List<Vector2Int>? Solve(int size, Func<int, int, int> cellAt)
    {
        var (gears, empty) = (0, 0);
        // Cells are numbered x + y * size and serve as bit positions in an int, so size can be at
        // most 5.
        for (var cell = 0; cell < size * size; cell++)
        {
            var kind = cellAt(cell % size, cell / size);
            if (kind == GearGrid.Gear) gears |= 1 << cell;
            else if (kind == GearGrid.Empty) empty = cell;
        }

        var start = (gears, empty);
        Dictionary<(int Gears, int Empty), (int Gears, int Empty)> cameFrom = new() { [start] = start };
        for (Queue<(int Gears, int Empty)> open = new([start]); open.TryDequeue(out var state);)
        {
            if (IsSolved(state.Gears, size)) return StepsTo(state);
            foreach (var cell in NeighborsOf(state.Empty, size))
            {
                // A moved gear takes the old empty cell: with a gear in 5 and the empty cell at 4,
                // mask 32 becomes 16.
                var moved = (state.Gears >> cell & 1) == 0 ? state.Gears : state.Gears & ~(1 << cell) | 1 << state.Empty;
                // The first arrival at a state is a shortest one, so later arrivals are dropped.
                if (cameFrom.TryAdd((moved, cell), state)) open.Enqueue((moved, cell));
            }
        }
        return null;

        List<Vector2Int> StepsTo((int Gears, int Empty) state)
        {
            List<Vector2Int> steps = [];
            // The moved block stood where the empty cell is now. A start that is already solved
            // gives an empty list, not null.
            for (; state != start; state = cameFrom[state]) steps.Insert(0, new(state.Empty % size, state.Empty / size));
            return steps;
        }
    }

    static bool IsSolved(int gears, int size)
    {
        // With no gear in cell 0 this is 0, the loop is skipped and the result is false.
        var reached = gears & 1;
        for (var before = 0; before != reached;)
        {
            before = reached;
            for (var cell = 0; cell < size * size; cell++)
                if ((before >> cell & 1) != 0)
                    foreach (var next in NeighborsOf(cell, size)) reached |= gears & 1 << next;
        }
        return (reached >> size * size - 1 & 1) != 0;
    }

    static IEnumerable<int> NeighborsOf(int cell, int size)
    {
        if (cell % size > 0) yield return cell - 1;
        if (cell % size < size - 1) yield return cell + 1;
        if (cell / size > 0) yield return cell - size;
        if (cell / size < size - 1) yield return cell + size;
    }
}
