using System.Runtime.Intrinsics;

namespace Engine;

/// <summary>
/// Finds the outline between rock and air in a block of samples, with as few vertices as possible while a ball still rolls smoothly. Rock
/// is on the left side of each line. A line that reaches the border of the block ends there; all others are loops.
/// </summary>
sealed class OutlineTracer
{
    /// <summary>The number of cells between samples along each side of a block. Must be a multiple of 16 below 64.</summary>
    public const int Size = 48;
    const int Side = Size + 1;

    /// <summary>The threshold between rock and air.</summary>
    const float Level = PixelField.SolidFrom - 0.5f;

    /// <summary>The maximum distance between a line and the real border of the pixels, in pixels.</summary>
    const float Looseness = 0.45f;

    // For each pair of adjacent samples that the line passes between: the next such pair.
    readonly int[] _next = new int[Side * Side * 2];
    readonly bool[] _isEntered = new bool[Side * Side * 2];
    readonly List<int> _crossings = [];
    readonly List<Vector2> _line = [], _simple = [];
    readonly Stack<(int From, int To)> _parts = new();

    /// <summary>The samples, row by row, with <see cref="Size"/> + 1 in each.</summary>
    public readonly byte[] Samples = new byte[Side * Side];
    public readonly float[] X = new float[Side], Y = new float[Side];

    public static int At(int column, int row) => row * Side + column;

    /// <summary>Traces this many columns and rows of cells, and passes each line to the callback.</summary>
    public void Trace(int columns, int rows, Action<IReadOnlyList<Vector2>, bool> found)
    {
        Array.Fill(_next, -1);
        Array.Clear(_isEntered);
        _crossings.Clear();
        for (var row = 0; row < rows; row++) MarkRow(row, columns);

        foreach (var start in _crossings)
            if (_next[start] >= 0 && !_isEntered[start]) Follow(start, false, found);
        foreach (var start in _crossings)
            if (_next[start] >= 0) Follow(start, true, found);
    }

    void MarkRow(int row, int columns)
    {
        var lower = row * Side;
        var upper = lower + Side;
        var (below, above) = (RockIn(lower), RockIn(upper));
        // Only cells whose corners differ contain a line.
        var crossed = (below ^ below >> 1 | above ^ above >> 1 | below ^ above) & (1UL << columns) - 1;
        for (; crossed != 0; crossed &= crossed - 1)
        {
            var column = BitOperations.TrailingZeroCount(crossed);
            // Counter-clockwise from the lower left.
            var corners = below >> column & 3 | (above >> column & 2) << 1 | (above >> column & 1) << 3;
            int down = (lower + column) * 2, up = (upper + column) * 2, west = down + 1, east = west + 2;
            switch (corners)
            {
                case 1: Link(down, west); break;
                case 2: Link(east, down); break;
                case 3: Link(east, west); break;
                case 4: Link(up, east); break;
                case 6: Link(up, down); break;
                case 7: Link(up, west); break;
                case 8: Link(west, up); break;
                case 9: Link(down, up); break;
                case 11: Link(east, up); break;
                case 12: Link(west, east); break;
                case 13: Link(down, east); break;
                case 14: Link(west, down); break;
                default:
                    var isJoined = Samples[lower + column] + Samples[lower + column + 1] + Samples[upper + column]
                        + Samples[upper + column + 1] >= 4 * Level;
                    if (corners == 5)
                    {
                        Link(down, isJoined ? east : west);
                        Link(up, isJoined ? west : east);
                    }
                    else
                    {
                        Link(east, isJoined ? up : down);
                        Link(west, isJoined ? down : up);
                    }
                    break;
            }
        }
    }

    /// <summary>Returns a bit for each sample of the row that starts there, which is set for rock.</summary>
    ulong RockIn(int first)
    {
        var bits = (ulong)(Samples[first + Size] >> 7) << Size;
        for (var i = 0; i < Size; i += Vector128<byte>.Count)
            bits |= (ulong)Vector128.Create(Samples, first + i).ExtractMostSignificantBits() << i;
        return bits;
    }

    void Link(int from, int to)
    {
        _next[from] = to;
        _isEntered[to] = true;
        _crossings.Add(from);
    }

    void Follow(int start, bool isLoop, Action<IReadOnlyList<Vector2>, bool> found)
    {
        _line.Clear();
        for (var at = start; ;)
        {
            _line.Add(PointOf(at));
            var following = _next[at];
            _next[at] = -1;
            if (following < 0) break;
            at = following;
        }
        // In a loop, the first point is repeated at the end.
        Simplify(isLoop);
        if (_simple.Count >= (isLoop ? 3 : 2)) found(_simple, isLoop);
    }

    Vector2 PointOf(int crossing)
    {
        var sample = crossing / 2;
        var (column, row) = (sample % Side, sample / Side);
        float here = Samples[sample];
        if (crossing % 2 == 0)
        {
            var share = (Level - here) / (Samples[sample + 1] - here);
            return new(X[column] + (X[column + 1] - X[column]) * share, Y[row]);
        }
        var rise = (Level - here) / (Samples[sample + Side] - here);
        return new(X[column], Y[row] + (Y[row + 1] - Y[row]) * rise);
    }

    /// <summary>Keeps the end points, and recursively the point that is farthest from the line between them.</summary>
    void Simplify(bool isLoop)
    {
        _simple.Clear();
        var last = _line.Count - 1;
        _simple.Add(_line[0]);
        if (isLoop)
        {
            var middle = Farthest(0, last, out _);
            Split(0, middle);
            Split(middle, last);
            _simple.RemoveAt(_simple.Count - 1);
        }
        else Split(0, last);
    }

    void Split(int from, int to)
    {
        _parts.Push((from, to));
        while (_parts.TryPop(out var part))
        {
            var middle = Farthest(part.From, part.To, out var distance);
            if (distance > Looseness)
            {
                _parts.Push((middle, part.To));
                _parts.Push((part.From, middle));
            }
            // Merge vertices that are closer than this.
            else if (Vector2.DistanceSquared(_simple[^1], _line[part.To]) > 0.01f) _simple.Add(_line[part.To]);
            else if (part.To == to && _simple.Count > 1) _simple[^1] = _line[to];
        }
    }

    int Farthest(int from, int to, out float distance)
    {
        var (a, along) = (_line[from], _line[to] - _line[from]);
        var length = along.Length();
        var (best, farthest) = (-1f, from);
        for (var i = from + 1; i < to; i++)
        {
            var away = _line[i] - a;
            var off = length > 1e-4f ? MathF.Abs(Convex.Cross(along, away)) / length : away.Length();
            if (off <= best) continue;
            best = off;
            farthest = i;
        }
        distance = best;
        return farthest;
    }
}
