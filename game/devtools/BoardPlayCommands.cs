namespace Blastrix;

/// <summary>Play commands for the board games.</summary>
static class BoardPlayCommands
{
    /// <summary>Clicks the cells of the open board like a good player, and starts again until it has won.</summary>
    [PlayCommand("beat-yeti")]
    static IEnumerator BeatYeti()
    {
        while (!OnScreen.FindShowing("Won/Done").Any())
        {
            if (FindButton("Again") is { } again) again.Click();
            else if (FindMove() is { } cell) cell.Button.Click();
            yield return Wait.RealSeconds(0.1f);
        }
    }

    static Button? FindButton(string name) =>
        OnScreen.FindShowing(name).FirstOrDefault(button => OnScreen.ObstacleToPressing(button) is null)?.GetComponent<Button>();

    /// <summary>Returns null while it is the opponent's turn.</summary>
    static TicTacToeCell? FindMove()
    {
        var cells = Objects.FindAll<TicTacToeCell>();
        if (cells.Count == 0 || cells.Count(cell => cell.State != TicTacToeBoard.Empty) % 2 != 0) return null;
        // The board chooses moves for the opponent, so swap the sides.
        var game = Objects.FindFirst<TicTacToeController>()!;
        var swapped = new TicTacToeBoard(game.GridSizeX, game.GridSizeY, game.WinConditionCount);
        foreach (var cell in cells)
            swapped[cell.X, cell.Y] = cell.State switch
            {
                TicTacToeBoard.Player => TicTacToeBoard.Ai,
                TicTacToeBoard.Ai => TicTacToeBoard.Player,
                _ => TicTacToeBoard.Empty,
            };
        return swapped.GetBestMove(difficulty: 10) is { } move ? cells.Find(cell => (cell.X, cell.Y) == (move.X, move.Y)) : null;
    }

    /// <summary>Solves the open gear puzzle, beginning with the block that the tutorial shows.</summary>
    [PlayCommand("solve-gears")]
    static IEnumerator SolveGears()
    {
        var puzzle = Objects.FindFirst<GearMatchController>()!;
        while (puzzle.Tutorial is { IsComplete: false })
        {
            foreach (var block in Objects.FindAll<Block>()) puzzle.TryMoveBlock(block);
            yield return Wait.Frame;
        }
        yield return Wait.RealSeconds(0.3f);

        var blocks = Objects.FindAll<Block>();
        var solution = GearSolver.Solve(puzzle.GridSize, (x, y) =>
            BlockAt(x, y) is { isEmpty: false } block ? block.isGear ? GearGrid.Gear : GearGrid.Plain : GearGrid.Empty);
        foreach (var step in solution!)
        {
            puzzle.TryMoveBlock(BlockAt(step.X, step.Y));
            yield return Wait.RealSeconds(0.3f);
        }

        Block BlockAt(int x, int y) => blocks.Find(block => (block.x, block.y) == (x, y))!;
    }
}
