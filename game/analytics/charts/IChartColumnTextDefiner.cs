namespace Blastrix;

/// <summary>Converts the number of a chart's column to its label.</summary>
public interface IChartColumnTextDefiner
{
    string GetText(int offset);
}

public interface IChartColumnTextDefiner<T> : IChartColumnTextDefiner
{
    void Initialize(T extraParameter);
}

/// <summary>The number, shortened if it is large, followed by a text.</summary>
public class TextChartDefiner : IChartColumnTextDefiner<string>
{
    [Authored] string? _suffix;

    public void Initialize(string extraParameter2) => _suffix = extraParameter2;
    public string GetText(int offset) => ((long)offset).FormatNumber(2) + _suffix;
}
