/*
 * Derives a colour from another by replacing only the channels that are given, and supplies three
 * fixed dark shades.
 */
namespace Norvane;

public static class KColorExtensions
{
    public static Color With(this Color colour, float? r = null, float? g = null, float? b = null, float? a = null) =>
        new(r ?? colour.R, g ?? colour.G, b ?? colour.B, a ?? colour.A);
}

public static class ColorUtil
{
    public static Color DarkGreen => new(0, 0.5f, 0);
    public static Color DarkBlue => new(0, 0, 0.6f);
    public static Color DarkRed => new(0.6f, 0, 0);
}
