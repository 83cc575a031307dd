using System.Globalization;

namespace Norvane;

/// <summary>
/// Formats numbers for players: 1.23M if there is little room. Labels display all other numbers in groups of three digits.
/// </summary>
public static class NumberExtensions
{
    /// <summary>Each suffix stands for a thousand times the previous one.</summary>
    enum NumberSuffix { P = 0, K = 1, M = 2, B = 3, T = 4, Q = 5 }

    static readonly NumberFormatInfo _groupedFormat = new() { NumberGroupSeparator = " ", NumberDecimalDigits = 0 };

    public static string FormatNumber(this long numberToFormat, int decimalPlaces = 2)
    {
        if (numberToFormat < 1000) return numberToFormat.ToString();

        var suffix = NumberSuffix.P;
        double size = 1;
        for (; suffix < NumberSuffix.Q && size * 1000 <= numberToFormat; suffix++) size *= 1000;

        var shown = Math.Round(numberToFormat / size, decimalPlaces);
        // 999,999 would be rounded to 1000K, which is 1M.
        if (shown >= 1000 && suffix < NumberSuffix.Q) (shown, suffix) = (shown / 1000, suffix + 1);
        return $"{shown}{suffix}";
    }

    /// <summary>Returns a short form, or all digits as in 1 234 567.</summary>
    public static string FormatNumber(this int number, bool isShort, int decimalPlaces) =>
        isShort ? ((long)number).FormatNumber(decimalPlaces) : number.ToString("N0", _groupedFormat);
}
