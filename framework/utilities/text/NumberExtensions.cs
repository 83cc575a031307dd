using System.Globalization;

namespace Norvane;

/// <summary>Formats numbers for players: 1.23K if there is little room, 1.234.567 for scores.</summary>
public static class NumberExtensions
{
    /// <summary>Each suffix stands for a thousand times the previous one.</summary>
    enum NumberSuffix { P = 0, K = 1, M = 2, B = 3, T = 4, Q = 5 }

    public static readonly NumberFormatInfo ScoreNumberFormat = new() { NumberGroupSeparator = ".", NumberDecimalDigits = 0 };

    public static string FormatNumber(this long numberToFormat, int decimalPlaces = 2)
    {
        if (numberToFormat < 1000) return numberToFormat.ToString();

        var suffix = NumberSuffix.P;
        double size = 1;
        for (; suffix < NumberSuffix.Q && size * 1000 <= numberToFormat; suffix++) size *= 1000;

        return $"{Math.Round(numberToFormat / size, decimalPlaces)}{suffix}";
    }

    /// <summary>Returns a short form, or all digits.</summary>
    public static string FormatNumber(this int number, bool isShort, int decimalPlaces) =>
        isShort ? ((long)number).FormatNumber(decimalPlaces) : number.ToString();

    public static string FormatWithDotSeparator(this int score) => Math.Max(score, 0).ToString("N0", ScoreNumberFormat);

    public static string FormatWithDotSeparator(this float score) => score.RoundToInt().FormatWithDotSeparator();
}
