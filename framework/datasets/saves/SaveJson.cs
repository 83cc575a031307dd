/*
 * Turns values into JSON bytes and builds objects from such bytes, guided by runtime types.
 * Writing borrows a buffer and its writer from a shared pool, lets SaveImage fill it and passes
 * the bytes to a callback. Reading moves one Utf8JsonReader forward: ReadValue handles the value
 * at hand and calls TryRead for the parts of collections and objects. Both start on a value's
 * first token and must leave the reader on its last one, because the loops around them then step
 * to the next item. TryRead logs, counts and skips a value that does not fit.
 */
using System.Buffers;
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using System.Runtime.Serialization;
using System.Text;
using System.Text.Json;

namespace Norvane;

/// <summary>
/// Serializes values to the JSON of save files and back. A field whose value has the wrong type, or is null although that is not allowed,
/// keeps its default. The other fields of the object are still read.
/// </summary>
static class SaveJson
{
    /// <summary>
    /// A value can be wrapped as {"$type": name, "$value": value}. The type name must come first,
    /// since IsTyped only looks at the first property.
    /// </summary>
    internal const string TypeName = "$type", TypedValue = "$value";

    static readonly byte[] _typeName = Encoding.UTF8.GetBytes(TypeName);
    /// <summary>
    /// The default limit of a reader is 64 levels. Writers get the same limit as readers, so
    /// nothing can be written that is too deep to be read again.
    /// </summary>
    static readonly JsonReaderOptions _reading = new() { MaxDepth = 1000 };
    /// <summary>They grow to the size of the largest save, so there are only as many as threads that write at the same time.</summary>
    static readonly ConcurrentBag<(ArrayBufferWriter<byte> Output, Utf8JsonWriter Json)> _writers = [];

    /// <summary>
    /// Func cannot pass the reader by reference, and a scalar has to be read from the caller's own
    /// reader.
    /// </summary>
    delegate object ScalarReader(ref Utf8JsonReader json);

    /// <summary>
    /// Looked up by exact type. A float or double may be a string, because SaveStep writes NaN and
    /// the infinities as text. A char is stored as its number, so 'A' becomes 65, and a TimeSpan as
    /// its ticks. A number out of range, such as 300 for a byte, throws a FormatException, which
    /// TryRead treats as a misfit.
    /// </summary>
    static readonly Dictionary<Type, (Func<object, SaveStep> Write, ScalarReader Read)> _scalars = new()
    {
        [typeof(bool)] = (value => SaveStep.Of((bool)value), (ref json) => json.GetBoolean()),
        [typeof(byte)] = (value => SaveStep.Of((byte)value), (ref json) => json.GetByte()),
        [typeof(sbyte)] = (value => SaveStep.Of((sbyte)value), (ref json) => json.GetSByte()),
        [typeof(short)] = (value => SaveStep.Of((short)value), (ref json) => json.GetInt16()),
        [typeof(ushort)] = (value => SaveStep.Of((ushort)value), (ref json) => json.GetUInt16()),
        [typeof(int)] = (value => SaveStep.Of((int)value), (ref json) => json.GetInt32()),
        [typeof(uint)] = (value => SaveStep.Of((uint)value), (ref json) => json.GetUInt32()),
        [typeof(long)] = (value => SaveStep.Of((long)value), (ref json) => json.GetInt64()),
        [typeof(ulong)] = (value => SaveStep.Of((ulong)value), (ref json) => json.GetUInt64()),
        [typeof(float)] = (value => SaveStep.Of((float)value),
        (ref json) => json.TokenType != JsonTokenType.String ? json.GetSingle()
            : float.Parse(json.GetString()!, CultureInfo.InvariantCulture)),
        [typeof(double)] = (value => SaveStep.Of((double)value),
        (ref json) => json.TokenType != JsonTokenType.String ? json.GetDouble()
            : double.Parse(json.GetString()!, CultureInfo.InvariantCulture)),
        [typeof(decimal)] = (value => SaveStep.Of((decimal)value), (ref json) => json.GetDecimal()),
        [typeof(char)] = (value => SaveStep.Of((char)value), (ref json) => (char)json.GetUInt16()),
        [typeof(string)] = (value => SaveStep.Of((string)value), (ref json) => json.GetString()!),
        [typeof(DateTime)] = (value => SaveStep.Of((DateTime)value),
        (ref json) => DateTime.Parse(json.GetString()!, CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind)),
        [typeof(TimeSpan)] = (value => SaveStep.Of(((TimeSpan)value).Ticks), (ref json) => new TimeSpan(json.GetInt64())),
    };

    /// <summary>
    /// Copies the text, because the buffer is reused after the call.
    /// </summary>
    public static byte[] Write(object? value) => Write(value, static json => json.ToArray());

    /// <summary>Returns the function's result for the serialized text. The text is only valid during the call.</summary>
    /// <param name="value">Can also be the image of a value.</param>
    public static T Write<T>(object? value, Func<ReadOnlySpan<byte>, T> use)
    {
        if (!_writers.TryTake(out var writer))
        {
            var output = new ArrayBufferWriter<byte>(4096);
            // Without validation, the writer does not notice misplaced values or brackets, so the
            // steps themselves must be in a valid order.
            writer = (output, new(output, new() { SkipValidation = true, MaxDepth = _reading.MaxDepth }));
        }
        writer.Output.ResetWrittenCount();
        writer.Json.Reset(); // otherwise, a comma would separate the value from the last one
        if (value is SaveImage image) image.Write(writer.Json);
        else SaveImage.Write(writer.Json, value);
        // Until this, the last bytes are still in the writer and missing from WrittenSpan.
        writer.Json.Flush();
        var result = use(writer.Output.WrittenSpan);
        // Must come after the callback: once the writer is back in the pool, another thread can
        // overwrite the text. If anything above throws, the writer is dropped instead of being
        // reused half-written.
        _writers.Add(writer);
        return result;
    }

    /// <summary>Returns null if values of the type consist of several others.</summary>
    public static Func<object, SaveStep>? StepOf(Type type) => _scalars.TryGetValue(type, out var scalar) ? scalar.Write : null;

    public static object? Read(ReadOnlyMemory<byte> json, Type type) => Read(json, type, out _);

    /// <param name="misfits">The number of values that were skipped because they have the wrong type.</param>
    public static object? Read(ReadOnlyMemory<byte> json, Type type, out int misfits)
    {
        misfits = 0;
        var reader = new Utf8JsonReader(json.Span, _reading);
        reader.Read();
        // Not called through TryRead, so if the outermost value itself does not fit, the exception
        // reaches the caller. Only misfits inside it are counted.
        var value = ReadValue(ref reader, type, null, ref misfits);
        reader.Read(); // throws if anything follows
        return value;
    }

    /// <summary>Reads the value that starts at the current token, up to its last one.</summary>
    static object? ReadValue(ref Utf8JsonReader json, Type expected, NullabilityInfo? declared, ref int misfits)
    {
        // Null is accepted for any type here, even int. The caller decides whether to keep it,
        // drop it or replace it with a default.
        if (json.TokenType == JsonTokenType.Null) return null;
        if (_scalars.TryGetValue(expected, out var scalar)) return scalar.Read(ref json);
        if (Nullable.GetUnderlyingType(expected) is { } type) return ReadValue(ref json, type, declared, ref misfits);
        // Checked before the enum and the shape, because the named type may need a different
        // branch than the expected one.
        if (json.TokenType == JsonTokenType.StartObject && IsTyped(json)) return ReadTyped(ref json, expected, declared, ref misfits);
        // A number token or an unknown name throws, which makes the value a misfit.
        if (expected.IsEnum) return Enum.Parse(expected, json.GetString()!);

        var shape = SaveShape.Of(expected);
        // Finds out whether the elements may be null. For a dictionary, the last type argument is
        // that of the values: in Dictionary<string, Ship?> it is Ship?.
        var element = declared?.ElementType ?? (declared is { GenericTypeArguments: [.., var last] } ? last : null);
        // The last type argument need not be the element type, for example in a class with type
        // parameters of its own. Its nullability would then be wrong for the elements.
        if (element?.Type != shape.Element) element = null;
        // Dictionaries are arrays too, made of pairs such as [["iron", 5], ["coal", 2]], so keys
        // need not be strings.
        Expect(json, shape.Kind == SaveKind.Object ? JsonTokenType.StartObject : JsonTokenType.StartArray);
        switch (shape.Kind)
        {
            case SaveKind.Array:
                var items = new ArrayList();
                while (NextItem(ref json))
                {
                    // The result is ignored on purpose: a misfit adds null, so later items keep
                    // their index. As an int[], [1, "x", 3] becomes 1, 0, 3.
                    TryRead(ref json, shape.Element!, element, expected, ref misfits, out var value);
                    items.Add(value);
                }
                var array = Array.CreateInstance(shape.Element!, items.Count);
                for (var i = 0; i < items.Count; i++) array.SetValue(items[i], i); // unlike copying, this replaces null with the default
                return array;

            case SaveKind.Dictionary:
                var dictionary = (IDictionary)shape.Make();
                // If a key occurs twice, the last pair wins.
                while (NextItem(ref json))
                    if (TryReadPair(ref json, shape, element, expected, ref misfits, out var key, out var value)) dictionary[key] = value;
                return dictionary;

            case SaveKind.List or SaveKind.HashSet:
                var collection = shape.Make();
                // Unlike in an array, a misfit leaves no gap: as a List<int>, [1, "x", 3] becomes
                // 1, 3. A null that the element type does not allow is dropped as well, but not
                // counted as a misfit.
                while (NextItem(ref json))
                    if (TryRead(ref json, shape.Element!, element, expected, ref misfits, out var value)
                        && (value is not null || KeepsNull(shape.Element!, element)))
                        shape.Add(collection, value);
                return collection;

            default:
                var made = shape.Make();
                for (var next = 0; json.Read() && json.TokenType != JsonTokenType.EndObject;)
                {
                    // The field must be found while the reader is still on the property name; the
                    // next Read moves on to the value.
                    var found = shape.FieldOf(json, ref next);
                    json.Read();
                    // A property without a matching field is passed over with everything in it,
                    // and is not counted as a misfit.
                    if (found is not var (field, nullability, isNullable)) json.Skip();
                    else if (TryRead(ref json, field.Type, nullability, expected, ref misfits, out var value)
                        && (value is not null || isNullable))
                        field.Set(made, value);
                }
                return made;
        }
    }

    /// <summary>
    /// Only correct if the previous item was read to its end. Otherwise, the end of a nested array
    /// would be taken for the end of this one.
    /// </summary>
    static bool NextItem(ref Utf8JsonReader json) => json.Read() && json.TokenType != JsonTokenType.EndArray;

    /// <summary>
    /// TryRead catches this exception, so a wrong kind of container costs only that value.
    /// </summary>
    static void Expect(in Utf8JsonReader json, JsonTokenType token)
    {
        if (json.TokenType != token) throw new InvalidDataException($"There is a {json.TokenType} instead of a {token}.");
    }

    // The reader is a copy, so the caller's one stays at the start of the object.
    static bool IsTyped(Utf8JsonReader json) =>
        json.Read() && json.TokenType == JsonTokenType.PropertyName && json.ValueTextEquals(_typeName);

    static object? ReadTyped(ref Utf8JsonReader json, Type expected, NullabilityInfo? declared, ref int misfits)
    {
        json.Read(); // "$type"
        json.Read();
        var name = json.GetString()!;
        var named = BinarySerializer.FindType(name, name);
        // Checked before the value is read, so no object is built that the field or collection
        // could not hold.
        if (!expected.IsAssignableFrom(named)) throw new InvalidDataException($"A {named.Name} is no {expected.Name}.");
        json.Read(); // "$value"
        Expect(json, JsonTokenType.PropertyName);
        json.Read();
        var value = ReadValue(ref json, named, declared, ref misfits);
        // Moves past the inner value to the end of the wrapper, where the caller expects the
        // reader.
        json.Read();
        Expect(json, JsonTokenType.EndObject);
        return value;
    }

    // In a collection of an interface type, an asset is written as null and filled in again by its index.
    static bool KeepsNull(Type element, NullabilityInfo? declared) =>
        element.IsInterface || element == typeof(object) || Nullable.GetUnderlyingType(element) is not null ||
        declared is { ReadState: NullabilityState.Nullable };

    static bool TryReadPair(ref Utf8JsonReader json, SaveShape shape, NullabilityInfo? element, Type owner, ref int misfits,
        [NotNullWhen(true)] out object? key, out object? value)
    {
        (key, value) = (null, null);
        if (json.TokenType != JsonTokenType.StartArray)
        {
            json.Skip();
            return false;
        }
        // A start token and its end token report the same depth. If the key in ["x", [1, 2]] does
        // not fit, reading stops early; the loop below then passes the inner end, which is one
        // level deeper, and halts at the pair's own.
        var depth = json.CurrentDepth;
        var isRead = NextItem(ref json) && TryRead(ref json, shape.Key!, null, owner, ref misfits, out key) && key is not null
            && NextItem(ref json) && TryRead(ref json, shape.Element!, element, owner, ref misfits, out value)
            && (value is not null || KeepsNull(shape.Element!, element));
        while (json.TokenType != JsonTokenType.EndArray || json.CurrentDepth > depth) json.Read();
        return isRead;
    }

    static bool TryRead(ref Utf8JsonReader json, Type type, NullabilityInfo? declared, Type owner, ref int misfits, out object? value)
    {
        // A copy of the reader's position, because ReadValue may fail anywhere inside the value.
        var start = json;
        // Since parts are read through here as well, the innermost misfit is caught first and the
        // object around it survives. A JsonException is not caught: after broken syntax there is
        // no reliable place to continue.
        try
        {
            value = ReadValue(ref json, type, declared, ref misfits);
            return true;
        }
        catch (Exception error) when (error is FormatException or InvalidOperationException or InvalidDataException
            or SerializationException or ArgumentException or OverflowException or InvalidCastException)
        {
            Log.Warning($"A saved {type.Name} in {owner.Name} no longer fits and is left out: {error.Message}");
            misfits++;
            value = null;
            // Going back to the first token lets Skip pass over the whole value, so the reader
            // ends where it would after a success.
            json = start;
            json.Skip();
            return false;
        }
    }
}
