namespace Norvane;

/// <summary>
/// The cells of a comma-separated text by row and column. The first row contains the column names. Every comma separates two cells, and
/// spaces around a cell are removed.
/// </summary>
public class Table(int columnCount, int maxRowCount)
{
    public readonly Dictionary<Vector2, string> Map = [];
    public readonly int ColumnCount = columnCount;
    public readonly int MaxRowCount = maxRowCount;

    public static Table Read(string text)
    {
        var rows = text.Split('\n');
        var table = new Table(rows[0].Split(',').Length, rows.Length);
        for (var row = 0; row < rows.Length; row++)
        {
            var cells = rows[row].Split(',');
            for (var column = 0; column < cells.Length; column++) table.Map[new(row, column)] = cells[column].Trim();
        }
        return table;
    }

    /// <summary>
    /// Returns the columns of several tables. Columns with the same name are combined. A missing cell becomes an empty one, so that rows
    /// stay aligned.
    /// </summary>
    public static List<ColumnToValuesInfo> ReadColumns(IEnumerable<TextAsset> textAssets)
    {
        var columns = new List<ColumnToValuesInfo>();
        var rowsBefore = 0;
        foreach (var table in textAssets.Select(asset => Read(asset.Text)))
        {
            for (var column = 0; column < table.ColumnCount; column++)
            {
                var name = table.Map[new(0, column)];
                if (name == "") continue;
                var info = columns.Find(known => known.ColumnName == name);
                if (info is null) columns.Add(info = new() { ColumnName = name });
                if (info.ColumnData.Count > rowsBefore) continue;

                while (info.ColumnData.Count < rowsBefore) info.ColumnData.Add("");
                for (var row = 1; row < table.MaxRowCount; row++) info.ColumnData.Add(table.Map.GetValueOrDefault(new(row, column), ""));
            }
            rowsBefore += table.MaxRowCount - 1;
        }
        return columns;
    }

    /// <summary>Returns key and value of each row that has a key.</summary>
    public static IEnumerable<StringStringPair> PairsOf(List<ColumnToValuesInfo> columns, string keyColumn, string valueColumn)
    {
        var keys = columns.Find(column => column.ColumnName == keyColumn)?.ColumnData ?? [];
        var values = columns.Find(column => column.ColumnName == valueColumn)?.ColumnData ?? [];
        for (var row = 0; row < keys.Count; row++)
            if (keys[row] != "") yield return new() { Key = keys[row], Value = row < values.Count ? values[row] : "" };
    }
}

/// <summary>The cells of one column, in order.</summary>
public class ColumnToValuesInfo
{
    public string ColumnName = "";
    public List<string> ColumnData = [];
}

public struct StringStringPair
{
    public string Key;
    public string Value;
}

/// <summary>Counts by name.</summary>
public class StringIntDictionary : Dictionary<string, int>;
