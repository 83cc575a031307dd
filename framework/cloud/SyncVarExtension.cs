using System.Text.Json;

namespace Norvane;

/// <summary>
/// Converts values from the cloud to the type of a variable. Whole numbers arrive as 64-bit integers, fractions as doubles, and anything
/// may arrive as text. These methods never throw: if a value cannot be converted, they return false and the default of the type.
/// </summary>
public static class SyncVarExtension
{
    public static bool TryConvertToBool(object? value, out bool result)
    {
        result = value is true;
        return value is bool || value is string text && bool.TryParse(text, out result);
    }

    public static bool TryConvertToInt(object? value, out int result)
    {
        if (value is string text) return int.TryParse(text, out result);
        var converted = TryConvertToLong(value, out var wide);
        result = unchecked((int)wide);
        return converted;
    }

    public static bool TryConvertToLong(object? value, out long result)
    {
        result = value switch
        {
            int number => number,
            long number => number,
            ulong number => unchecked((long)number),
            float number => (long)number,
            double number => (long)number,
            _ => 0,
        };
        return value is int or long or ulong or float or double || value is string text && long.TryParse(text, out result);
    }

    public static bool TryConvertToFloat(object? value, out float result)
    {
        if (value is string text) return float.TryParse(text, out result);
        var converted = TryConvertToDouble(value, out var wide);
        result = (float)wide;
        return converted;
    }

    public static bool TryConvertToDouble(object? value, out double result)
    {
        result = value switch
        {
            int number => number,
            long number => number,
            ulong number => number,
            float number => number,
            double number => number,
            _ => 0,
        };
        return value is int or long or ulong or float or double || value is string text && double.TryParse(text, out result);
    }

    public static bool TryConvertTo<T>(object? value, [MaybeNullWhen(false)] out T result)
    {
        if (value is T already)
        {
            result = already;
            return true;
        }
        (var converted, object? found) = Convert(value, typeof(T));
        result = converted ? (T?)found : default;
        return converted;
    }

    static (bool, object?) Convert(object? value, Type type)
    {
        if (value is null) return default;
        if (type.IsEnum)
            return value is int or long or ulong or short or ushort or byte or sbyte or uint or Enum ? (true, Enum.ToObject(type, value))
                : default;
        if (type == typeof(int)) return (TryConvertToInt(value, out var number), number);
        if (type == typeof(long)) return (TryConvertToLong(value, out var wide), wide);
        if (type == typeof(float)) return (TryConvertToFloat(value, out var fraction), fraction);
        if (type == typeof(double)) return (TryConvertToDouble(value, out var precise), precise);
        if (type == typeof(bool)) return (TryConvertToBool(value, out var flag), flag);
        if (type == typeof(string)) return (true, value.ToString());
        if (value is not string json) return default;
        try { return JsonSerializer.Deserialize(json, type) is { } read ? (true, read) : default; }
        catch (Exception error) when (error is JsonException or NotSupportedException) { return default; }
    }
}
