using System.Buffers;
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using System.Runtime.Serialization;
using System.Text.Json;

namespace Norvane;

/// <summary>
/// Serializes values to the JSON of save files and back. A field whose value has the wrong type, or is null although that is not allowed,
/// keeps its default. The other fields of the object are still read.
/// </summary>
static class SaveJson
{
    internal const string TypeName = "$type", TypedValue = "$value";

    static readonly JsonDocumentOptions _reading = new() { MaxDepth = 1000 };
    /// <summary>They grow to the size of the largest save, so there are only as many as threads that write at the same time.</summary>
    static readonly ConcurrentBag<(ArrayBufferWriter<byte> Output, Utf8JsonWriter Json)> _writers = [];

    static readonly Dictionary<Type, (Func<object, SaveStep> Write, Func<JsonElement, object> Read)> _scalars = new()
    {
        [typeof(bool)] = (value => SaveStep.Of((bool)value), json => json.GetBoolean()),
        [typeof(byte)] = (value => SaveStep.Of((byte)value), json => json.GetByte()),
        [typeof(sbyte)] = (value => SaveStep.Of((sbyte)value), json => json.GetSByte()),
        [typeof(short)] = (value => SaveStep.Of((short)value), json => json.GetInt16()),
        [typeof(ushort)] = (value => SaveStep.Of((ushort)value), json => json.GetUInt16()),
        [typeof(int)] = (value => SaveStep.Of((int)value), json => json.GetInt32()),
        [typeof(uint)] = (value => SaveStep.Of((uint)value), json => json.GetUInt32()),
        [typeof(long)] = (value => SaveStep.Of((long)value), json => json.GetInt64()),
        [typeof(ulong)] = (value => SaveStep.Of((ulong)value), json => json.GetUInt64()),
        [typeof(float)] = (value => SaveStep.Of((float)value),
        json => json.ValueKind == JsonValueKind.String ? float.Parse(json.GetString()!, CultureInfo.InvariantCulture) : json.GetSingle()),
        [typeof(double)] = (value => SaveStep.Of((double)value),
        json => json.ValueKind == JsonValueKind.String ? double.Parse(json.GetString()!, CultureInfo.InvariantCulture) : json.GetDouble()),
        [typeof(decimal)] = (value => SaveStep.Of((decimal)value), json => json.GetDecimal()),
        [typeof(char)] = (value => SaveStep.Of((char)value), json => (char)json.GetUInt16()),
        [typeof(string)] = (value => SaveStep.Of((string)value), json => json.GetString()!),
        [typeof(DateTime)] = (value => SaveStep.Of((DateTime)value),
        json => DateTime.Parse(json.GetString()!, CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind)),
        [typeof(TimeSpan)] = (value => SaveStep.Of(((TimeSpan)value).Ticks), json => new TimeSpan(json.GetInt64())),
    };

    public static byte[] Write(object? value) => Write(value, static json => json.ToArray());

    /// <summary>Returns the function's result for the serialized text. The text is only valid during the call.</summary>
    /// <param name="value">Can also be the image of a value.</param>
    public static T Write<T>(object? value, Func<ReadOnlySpan<byte>, T> use)
    {
        if (!_writers.TryTake(out var writer))
        {
            var output = new ArrayBufferWriter<byte>(4096);
            writer = (output, new(output, new() { SkipValidation = true, MaxDepth = _reading.MaxDepth }));
        }
        writer.Output.ResetWrittenCount();
        writer.Json.Reset(); // otherwise, a comma would separate the value from the last one
        if (value is SaveImage image) image.Write(writer.Json);
        else SaveImage.Write(writer.Json, value);
        writer.Json.Flush();
        var result = use(writer.Output.WrittenSpan);
        _writers.Add(writer);
        return result;
    }

    /// <summary>Returns null if values of the type consist of several others.</summary>
    public static Func<object, SaveStep>? StepOf(Type type) => _scalars.TryGetValue(type, out var scalar) ? scalar.Write : null;

    public static object? Read(ReadOnlyMemory<byte> json, Type type) => Read(json, type, out _);

    /// <param name="misfits">The number of values that were skipped because they have the wrong type.</param>
    public static object? Read(ReadOnlyMemory<byte> json, Type type, out int misfits)
    {
        using var document = JsonDocument.Parse(json, _reading);
        misfits = 0;
        return ReadValue(document.RootElement, type, null, ref misfits);
    }

    static object? ReadValue(JsonElement json, Type expected, NullabilityInfo? declared, ref int misfits)
    {
        if (json.ValueKind == JsonValueKind.Null) return null;
        if (json.ValueKind == JsonValueKind.Object && json.TryGetProperty(TypeName, out var name)
            && json.TryGetProperty(TypedValue, out var inner))
        {
            var named = BinarySerializer.FindType(name.GetString()!, name.GetString()!);
            if (!expected.IsAssignableFrom(named)) throw new InvalidDataException($"A {named.Name} is no {expected.Name}.");
            (json, expected) = (inner, named);
        }
        expected = Nullable.GetUnderlyingType(expected) ?? expected;

        if (_scalars.TryGetValue(expected, out var scalar)) return scalar.Read(json);
        if (expected.IsEnum) return Enum.Parse(expected, json.GetString()!);

        var shape = SaveShape.Of(expected);
        var element = declared?.ElementType ?? declared?.GenericTypeArguments.LastOrDefault();
        if (element?.Type != shape.Element) element = null;
        switch (shape.Kind)
        {
            case SaveKind.Array:
                var array = Array.CreateInstance(shape.Element!, json.GetArrayLength());
                var place = 0;
                foreach (var item in json.EnumerateArray())
                {
                    if (TryRead(item, shape.Element!, element, expected, ref misfits, out var value)) array.SetValue(value, place);
                    place++;
                }
                return array;

            case SaveKind.Dictionary:
                var dictionary = (IDictionary)shape.Make();
                foreach (var pair in json.EnumerateArray())
                    if (pair is { ValueKind: JsonValueKind.Array } && pair.GetArrayLength() == 2 &&
                        TryRead(pair[0], shape.Key!, null, expected, ref misfits, out var key) && key is not null &&
                        TryRead(pair[1], shape.Element!, element, expected, ref misfits, out var value)
                        && (value is not null || KeepsNull(shape.Element!, element)))
                        dictionary[key] = value;
                return dictionary;

            case SaveKind.List or SaveKind.HashSet:
                var collection = shape.Make();
                foreach (var item in json.EnumerateArray())
                    if (TryRead(item, shape.Element!, element, expected, ref misfits, out var value)
                        && (value is not null || KeepsNull(shape.Element!, element)))
                        shape.Add(collection, value);
                return collection;

            default:
                var made = shape.Make();
                foreach (var property in json.EnumerateObject())
                    if (shape.FieldNamed(property.Name) is var (field, nullability, isNullable) &&
                        TryRead(property.Value, field.Type, nullability, expected, ref misfits, out var value)
                        && (value is not null || isNullable))
                        field.Set(made, value);
                return made;
        }
    }

    // In a collection of an interface type, an asset is written as null and filled in again by its index.
    static bool KeepsNull(Type element, NullabilityInfo? declared) =>
        element.IsInterface || element == typeof(object) || Nullable.GetUnderlyingType(element) is not null ||
        declared is { ReadState: NullabilityState.Nullable };

    static bool TryRead(JsonElement json, Type type, NullabilityInfo? declared, Type owner, ref int misfits, out object? value)
    {
        try
        {
            value = ReadValue(json, type, declared, ref misfits);
            return true;
        }
        catch (Exception error) when (error is FormatException or InvalidOperationException or InvalidDataException
            or SerializationException or ArgumentException or OverflowException or InvalidCastException)
        {
            Log.Warning($"A saved {type.Name} in {owner.Name} no longer fits and is left out: {error.Message}");
            misfits++;
            value = null;
            return false;
        }
    }
}
