using System.Globalization;

namespace Listen;

/// <summary>A value in the table. Outliers are marked.</summary>
readonly record struct Cell(string Text, bool IsOutlier = false)
{
    public static implicit operator Cell(string text) => new(text);

    public static Cell Of(float value, bool isOutlier = false) => new(value.ToString("0.0", CultureInfo.InvariantCulture), isOutlier);

    /// <summary>Parses the result of <see cref="ToString"/>.</summary>
    public static Cell Parse(string text) => new(text[..^1], text.EndsWith('!'));

    public override string ToString() => IsOutlier ? $"{Text}!" : $"{Text} ";
}

/// <summary>Formats rows of cells as a table. The first and the last column contain names, the others numbers.</summary>
sealed class Table(params string[] heads)
{
    readonly List<Cell[]> rows = [[.. heads.Select(head => new Cell(head))]];

    public bool IsEmpty => rows.Count == 1;

    public void Add(params Cell[] row) => rows.Add(row);

    public override string ToString()
    {
        var widths = heads.Select((_, column) => rows.Max(row => row[column].ToString().Length)).ToArray();
        return string.Concat(rows.Select(row => string.Join(' ', row.Select(Aligned)).TrimEnd() + Environment.NewLine));

        string Aligned(Cell cell, int column) =>
            column == 0 ? cell.ToString().PadRight(widths[column])
                : column == heads.Length - 1 ? $" {cell}" : cell.ToString().PadLeft(widths[column]);
    }
}
