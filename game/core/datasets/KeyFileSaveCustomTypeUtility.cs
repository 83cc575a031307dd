using System.Globalization;
using System.Text.Json;

namespace Blastrix;

/// <summary>Writes and reads a vector for a save file: as two properties, or as the shorter text "x:y".</summary>
public static class KeyFileSaveCustomTypeUtility
{
    /// <summary>Halves round to the even neighbour.</summary>
    public static float ToDecimal(float value, int decimals) => (float)Math.Round(value, decimals);

    public static string FloatToString(float value, int decimals) => ToDecimal(value, decimals).ToString(CultureInfo.InvariantCulture);

    public static string GetVector2StringToWrite(Vector2 vector, int decimals) =>
        $"{FloatToString(vector.X, decimals)}:{FloatToString(vector.Y, decimals)}";

    /// <summary>Accepts decimal commas. A single number is y, an empty text the zero vector. Throws if a number cannot be parsed.</summary>
    public static Vector2 ReadVector2Custom(string? text)
    {
        if (string.IsNullOrEmpty(text)) return Vector2.Zero;
        var numbers = Array.ConvertAll(text.Replace(',', '.').Split(':'), number => float.Parse(number, CultureInfo.InvariantCulture));
        return new(numbers.Length > 1 ? numbers[^2] : 0, numbers[^1]);
    }

    public static void WriteVector2(Vector2 vector, Utf8JsonWriter writer)
    {
        writer.WriteNumber("x", vector.X);
        writer.WriteNumber("y", vector.Y);
    }

    /// <summary>Reads the next two properties whatever their names are.</summary>
    public static Vector2 ReadVector2(ref Utf8JsonReader reader) => new(ReadProperty(ref reader), ReadProperty(ref reader));

    static float ReadProperty(ref Utf8JsonReader reader)
    {
        reader.Read(); // skip its name
        reader.Read();
        return reader.GetSingle();
    }
}
