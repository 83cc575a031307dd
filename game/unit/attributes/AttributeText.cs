namespace Blastrix;

/// <summary>Formats the values of attributes and abilities for panels.</summary>
public static class AttributeText
{
    /// <summary>Uses at most one decimal, and none above 100.</summary>
    public static string Format(float value) => WithOneDecimal(value > 100 ? MathF.Round(value) : value);

    public static string WithOneDecimal(float value) => value.ToString("F1").Replace(".0", "");
}
