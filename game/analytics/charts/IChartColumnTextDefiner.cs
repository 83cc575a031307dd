namespace Blastrix;

/// <summary>Makes the label of a chart's column out of its number.</summary>
public interface IChartColumnTextDefiner
{
    string GetText(int offset);
}

public interface IChartColumnTextDefiner<T> : IChartColumnTextDefiner
{
    void Initialize(T extraParameter);
}

/// <summary>The number, short if it is large, and a text behind it.</summary>
public class TextChartDefiner : IChartColumnTextDefiner<string>
{
    [Authored] string? _suffix;

    public void Initialize(string extraParameter2) => _suffix = extraParameter2;
    public string GetText(int offset) => ((long)offset).FormatNumber(2) + _suffix;
}
