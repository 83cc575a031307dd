namespace Blastrix;

/// <summary>The marks on a board for several in a row, and the opponent's choice of a move, which looks one move ahead.</summary>
public class TicTacToeBoard(int sizeX, int sizeY, int winConditionCount)
{
    public const int Empty = 0, Player = 1, Ai = 2;

    const int WinScore = 1_000_000, BlockScore = 500_000;
    const int HighestRandomDifficulty = 2, HighestNoisyDifficulty = 9, NoiseStep = 50;
    static readonly Vector2Int[] Directions = [new(1, 0), new(0, 1), new(1, 1), new(1, -1)];

    readonly int[,] _marks = new int[sizeX, sizeY];

    public int this[int x, int y] { get => _marks[x, y]; set => _marks[x, y] = value; }

    public bool IsBoardFull => GetAvailableMoves().Count == 0;

    static int GetOpponent(int side) => side == Player ? Ai : Player;

    bool IsValid(int x, int y) => x >= 0 && x < sizeX && y >= 0 && y < sizeY;
    bool Holds(int x, int y, int mark) => IsValid(x, y) && _marks[x, y] == mark;

    public List<Vector2Int> GetAvailableMoves()
    {
        List<Vector2Int> moves = [];
        for (var x = 0; x < sizeX; x++)
            for (var y = 0; y < sizeY; y++)
                if (_marks[x, y] == Empty) moves.Add(new(x, y));
        return moves;
    }

    /// <summary>
    /// Up to difficulty 2, the move is random. From there to 9, less and less chance is added to the scores; from 10 on, there is none.
    /// Returns null if the board is full.
    /// </summary>
    public Vector2Int? GetBestMove(int difficulty)
    {
        var moves = GetAvailableMoves();
        if (moves.Count == 0) return null;
        if (difficulty <= HighestRandomDifficulty) return moves[Chance.Range(0, moves.Count)];

        Vector2Int? best = null;
        var bestScore = int.MinValue;
        foreach (var move in moves)
        {
            var score = EvaluateMove(move.X, move.Y);
            if (difficulty <= HighestNoisyDifficulty) score += Chance.Range(0, NoiseStep * (HighestNoisyDifficulty + 1 - difficulty));
            if (score <= bestScore) continue;
            (best, bestScore) = (move, score);
        }
        return best;
    }

    /// <summary>Rates an empty cell for the opponent: for its own lines, and for the player's that it would block.</summary>
    public int EvaluateMove(int x, int y)
    {
        _marks[x, y] = Ai;
        var score = CheckWin(x, y) ? WinScore : Directions.Sum(direction => ScoreLineForAI(AnalyzeLine(x, y, direction)));
        if (score < WinScore)
        {
            _marks[x, y] = Player;
            score = CheckWin(x, y) ? BlockScore : score + Directions.Sum(direction => ScoreLineForBlocking(AnalyzeLine(x, y, direction)));
        }
        _marks[x, y] = Empty;
        return score is WinScore or BlockScore ? score : score + GetPositionalScore(x, y);
    }

    LineInfo AnalyzeLine(int x, int y, Vector2Int direction)
    {
        var (before, isOpenStart, roomBefore) = Follow(x, y, -direction.X, -direction.Y);
        var (after, isOpenEnd, roomAfter) = Follow(x, y, direction.X, direction.Y);
        var count = 1 + before + after;
        return new(count, isOpenStart, isOpenEnd, count + roomBefore + roomAfter);
    }

    /// <summary>
    /// Follows the marks of the side at this cell. The room behind them goes up to the opponent's next mark, without the first empty cell.
    /// </summary>
    (int Count, bool IsOpen, int Room) Follow(int x, int y, int dx, int dy)
    {
        var side = _marks[x, y];
        var count = 0;
        for ((x, y) = (x + dx, y + dy); Holds(x, y, side); (x, y) = (x + dx, y + dy)) count++;
        if (!Holds(x, y, Empty)) return (count, false, 0);

        var room = -1;
        for (; IsValid(x, y) && _marks[x, y] != GetOpponent(side); (x, y) = (x + dx, y + dy)) room++;
        return (count, true, room);
    }

    int ScoreLineForAI(LineInfo line)
    {
        if (line.PotentialLength < winConditionCount) return 0;
        if (line.OpenEnds >= 1 && line.Count >= winConditionCount - 1) return 100_000;
        if (line.Count >= winConditionCount - 2) return line.OpenEnds switch { 1 => 1_000, 2 => 10_000, _ => 10 * line.Count };
        if (line.OpenEnds == 2 && line.Count >= winConditionCount - 3) return 500;
        return 10 * line.Count * (line.OpenEnds + 1);
    }

    int ScoreLineForBlocking(LineInfo line)
    {
        if (line.PotentialLength < winConditionCount) return 0;
        if (line.OpenEnds >= 1 && line.Count >= winConditionCount - 1) return line.OpenEnds == 2 ? 200_000 : 80_000;
        if (line.Count >= winConditionCount - 2) return line.OpenEnds switch { 1 => 5_000, 2 => 50_000, _ => 8 * line.Count };
        if (line.OpenEnds == 2 && line.Count >= winConditionCount - 3) return 2_000;
        return 8 * line.Count * (line.OpenEnds + 1);
    }

    /// <summary>Cells near the centre are better.</summary>
    int GetPositionalScore(int x, int y)
    {
        var (centreX, centreY) = (sizeX / 2, sizeY / 2);
        return 5 * (centreX + centreY - Math.Abs(x - centreX) - Math.Abs(y - centreY));
    }

    /// <summary>Whether the mark at this cell is part of a line that wins.</summary>
    public bool CheckWin(int x, int y) => Array.Exists(Directions, direction => CheckLine(x, y, direction, null));

    /// <summary>
    /// Like <see cref="CheckWin"/>, and lists the whole line. If several lines win at once, only the first one is listed.
    /// </summary>
    public bool CheckWinAndCollect(int x, int y, List<Vector2Int> winningCells)
    {
        winningCells.Clear();
        return Array.Exists(Directions, direction => CheckLine(x, y, direction, winningCells));
    }

    bool CheckLine(int x, int y, Vector2Int direction, List<Vector2Int>? outCells)
    {
        var side = _marks[x, y];
        while (Holds(x - direction.X, y - direction.Y, side)) (x, y) = (x - direction.X, y - direction.Y);
        var count = 0;
        while (Holds(x + count * direction.X, y + count * direction.Y, side)) count++;
        if (count < winConditionCount) return false;
        for (var i = 0; i < count; i++) outCells?.Add(new(x + i * direction.X, y + i * direction.Y));
        return true;
    }

    /// <summary>Finds the marks in all lines of either side that a single further mark would complete.</summary>
    public HashSet<Vector2Int> FindThreats()
    {
        HashSet<Vector2Int> threats = [];
        foreach (var direction in Directions)
            for (var x = 0; x < sizeX; x++)
                for (var y = 0; y < sizeY; y++)
                    if (IsThreat(x, y, direction))
                        for (var i = 0; i < winConditionCount; i++)
                        {
                            var cell = new Vector2Int(x + i * direction.X, y + i * direction.Y);
                            if (_marks[cell.X, cell.Y] != Empty) threats.Add(cell);
                        }
        return threats;
    }

    bool IsThreat(int x, int y, Vector2Int direction)
    {
        if (!IsValid(x + (winConditionCount - 1) * direction.X, y + (winConditionCount - 1) * direction.Y)) return false;
        var (players, ais) = (0, 0);
        for (var i = 0; i < winConditionCount; i++)
        {
            var mark = _marks[x + i * direction.X, y + i * direction.Y];
            if (mark == Player) players++;
            else if (mark == Ai) ais++;
        }
        return (players, ais) == (winConditionCount - 1, 0) || (players, ais) == (0, winConditionCount - 1);
    }

    /// <summary>A side's line through a cell.</summary>
    /// <param name="Count">The marks in the unbroken line.</param>
    /// <param name="OpenStart">Whether the cell before the line is empty.</param>
    /// <param name="OpenEnd">Whether the cell behind the line is empty.</param>
    /// <param name="PotentialLength">How long the line can become.</param>
    readonly record struct LineInfo(int Count, bool OpenStart, bool OpenEnd, int PotentialLength)
    {
        public int OpenEnds => (OpenStart ? 1 : 0) + (OpenEnd ? 1 : 0);
    }
}
