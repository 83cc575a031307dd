/*
 * Writes an object graph to a byte array and rebuilds it. SerializeToBytes writes a header and
 * calls WriteValue, which tries the primitives, then the engine types, and then picks a writer by
 * the SaveShape of the type; collections and objects call WriteValue again for their contents.
 * DeserializeFromBytes reads the header, and ReadValue picks the matching reader by type code.
 * Each reader must take the parts in the order in which its writer put them, since nothing in the
 * data marks them. The read version and the depth are kept per thread, and the entry methods reset
 * what they use.
 */
using System.Runtime.Serialization;
using System.Text;

namespace Norvane;

/// <summary>
/// Converts a value to a self-describing binary format: each value has a type code, and the name of its type if the code is not specific
/// enough.
/// </summary>
public static partial class BinarySerializer
{
    /// <summary>
    /// No type code has this value, so a first byte of 255 can only be the start of a header.
    /// </summary>
    internal const byte BLOB_VERSION_MARKER = 255;

    /// <summary>
    /// Lets ReadCollectionType decide whether the data contains the names of collection classes.
    /// </summary>
    [ThreadStatic] static int _currentReadVersion;
    /// <summary>
    /// Counts the nested values in progress. An exception skips the decrement, so both entry
    /// methods start again at 0.
    /// </summary>
    [ThreadStatic] static int _depth;

    internal static class TypeCode
    {
        /// <summary>
        /// These numbers are part of the stored data, so changing one makes existing data
        /// unreadable or gives it another meaning. A new kind needs a free number, a writer and a
        /// case in ReadValue.
        /// </summary>
        public const byte Null = 0, Boolean = 1, Byte = 2, SByte = 3, Int16 = 4, UInt16 = 5, Int32 = 6, UInt32 = 7, Int64 = 8, UInt64 = 9,
            Single = 10, Double = 11, Char = 12, String = 13, Decimal = 14, Enum = 15, DateTime = 16,
            Vector2 = 20, Vector3 = 21, Vector4 = 22, Vector2Int = 23, Vector3Int = 24, Quaternion = 25, Color = 26, Color32 = 27,
            Rect = 28, Bounds = 29,
            Array = 40, List = 41, Dictionary = 42, HashSet = 43, Object = 50;
    }

    internal static byte[] SerializeToBytes(object? value)
    {
        var buffer = new MemoryStream();
        using var writer = new BinaryWriter(buffer, Encoding.UTF8);
        writer.Write(BLOB_VERSION_MARKER);
        writer.Write(VERSION);
        _depth = 0;
        WriteValue(writer, value);
        writer.Flush();
        return buffer.ToArray();
    }

    internal static T DeserializeFromBytes<T>(byte[] bytes)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes), Encoding.UTF8);
        _currentReadVersion = 1;
        // Without the marker, the byte just read is the type code of the value itself, so the
        // position goes back to 0 and the version stays 1.
        if (reader.ReadByte() == BLOB_VERSION_MARKER) _currentReadVersion = reader.ReadInt32();
        else reader.BaseStream.Position = 0;
        _depth = 0;
        SaveTypes.Declare(typeof(T));
        // The cast needs the exact type: a stored Int32 cannot be loaded as long. A stored null is
        // returned as null for a class, but throws for a value type such as int.
        return (T)ReadValue(reader)!;
    }

    static void WriteValue(BinaryWriter writer, object? value)
    {
        // Writing null instead of skipping the value keeps the announced counts right: if the
        // second of three array items is an engine object, the array still loads with three items,
        // and the second is null.
        if (value is null or EngineObject or Delegate)
        {
            writer.Write(TypeCode.Null);
            return;
        }
        var type = value.GetType();
        // Simple values return before the depth is counted, so only collections and objects use up
        // MaxDepth.
        if (TryWritePrimitive(writer, value, type) || TryWriteEngineType(writer, value)) return;

        // An object that contains itself would otherwise recurse until the stack overflows, which
        // no caller can catch, unlike this exception.
        if (++_depth > SaveTypes.MaxDepth)
            throw new SerializationException($"A {type.Name} is nested too deeply to be saved. It may contain itself.");
        var shape = SaveShape.Of(type);
        switch (shape.Kind)
        {
            case SaveKind.Array: WriteArray(writer, (Array)value, shape); break;
            case SaveKind.List: WriteList(writer, (IList)value, shape); break;
            case SaveKind.Dictionary: WriteDictionary(writer, (IDictionary)value, shape); break;
            case SaveKind.HashSet: WriteHashSet(writer, (IEnumerable)value, shape); break;
            default: WriteObject(writer, value, shape); break;
        }
        _depth--;
    }

    static bool TryWritePrimitive(BinaryWriter writer, object value, Type type)
    {
        switch (value)
        {
            // The type name is stored because the bare number would load as an integer. The number
            // is widened to 64 bits whatever the underlying type is, so ReadEnum needs to know
            // only one size.
            case Enum:
                writer.Write(TypeCode.Enum);
                WriteTypeName(writer, type);
                writer.Write(Convert.ToInt64(value));
                return true;
            case bool flag: writer.Write(TypeCode.Boolean); writer.Write(flag); return true;
            case byte number: writer.Write(TypeCode.Byte); writer.Write(number); return true;
            case sbyte number: writer.Write(TypeCode.SByte); writer.Write(number); return true;
            case short number: writer.Write(TypeCode.Int16); writer.Write(number); return true;
            case ushort number: writer.Write(TypeCode.UInt16); writer.Write(number); return true;
            case int number: writer.Write(TypeCode.Int32); writer.Write(number); return true;
            case uint number: writer.Write(TypeCode.UInt32); writer.Write(number); return true;
            case long number: writer.Write(TypeCode.Int64); writer.Write(number); return true;
            case ulong number: writer.Write(TypeCode.UInt64); writer.Write(number); return true;
            case float number: writer.Write(TypeCode.Single); writer.Write(number); return true;
            case double number: writer.Write(TypeCode.Double); writer.Write(number); return true;
            case char letter: writer.Write(TypeCode.Char); writer.Write(letter); return true;
            case string text: writer.Write(TypeCode.String); writer.Write(text); return true;
            case decimal number: writer.Write(TypeCode.Decimal); writer.Write(number); return true;
            // ToBinary keeps the Kind along with the ticks, so a UTC time does not load as a local
            // one.
            case DateTime time: writer.Write(TypeCode.DateTime); writer.Write(time.ToBinary()); return true;
            default: return false;
        }
    }

    static bool TryWriteEngineType(BinaryWriter writer, object value)
    {
        switch (value)
        {
            case Vector2 v: Floats(TypeCode.Vector2, v.X, v.Y); return true;
            case Vector3 v: Floats(TypeCode.Vector3, v.X, v.Y, v.Z); return true;
            case Vector4 v: Floats(TypeCode.Vector4, v.X, v.Y, v.Z, v.W); return true;
            case Vector2Int v: Integers(TypeCode.Vector2Int, v.X, v.Y); return true;
            case Vector3Int v: Integers(TypeCode.Vector3Int, v.X, v.Y, v.Z); return true;
            case Quaternion q: Floats(TypeCode.Quaternion, q.X, q.Y, q.Z, q.W); return true;
            case Color c: Floats(TypeCode.Color, c.R, c.G, c.B, c.A); return true;
            case Color32 c: writer.Write([TypeCode.Color32, c.R, c.G, c.B, c.A]); return true;
            case Rect r: Floats(TypeCode.Rect, r.X, r.Y, r.Width, r.Height); return true;
            // The size is stored whole, and ReadBounds halves it for the constructor: a size of
            // (2, 4, 6) is passed on as (1, 2, 3).
            case Bounds { Center: var c, Size: var s }: Floats(TypeCode.Bounds, c.X, c.Y, c.Z, s.X, s.Y, s.Z); return true;
            default: return false;
        }

        void Floats(byte code, params ReadOnlySpan<float> parts)
        {
            writer.Write(code);
            foreach (var part in parts) writer.Write(part);
        }

        void Integers(byte code, params ReadOnlySpan<int> parts)
        {
            writer.Write(code);
            foreach (var part in parts) writer.Write(part);
        }
    }

    static void WriteArray(BinaryWriter writer, Array array, SaveShape shape)
    {
        writer.Write(TypeCode.Array);
        // The items carry type codes of their own, but an empty array, or one that holds only
        // nulls, would lose its element type without this name.
        WriteTypeName(writer, shape.Element!);
        writer.Write(array.Length);
        foreach (var item in array) WriteValue(writer, item);
    }

    static void WriteList(BinaryWriter writer, IList list, SaveShape shape)
    {
        writer.Write(TypeCode.List);
        WriteTypeName(writer, shape.Element!);
        // With the class of the list, ReadList can restore a derived class. The element type
        // before it is enough to build a plain List if that class is gone.
        WriteTypeName(writer, list.GetType());
        writer.Write(list.Count);
        foreach (var item in list) WriteValue(writer, item);
    }

    static void WriteDictionary(BinaryWriter writer, IDictionary dictionary, SaveShape shape)
    {
        writer.Write(TypeCode.Dictionary);
        WriteTypeName(writer, shape.Key!);
        WriteTypeName(writer, shape.Element!);
        WriteTypeName(writer, dictionary.GetType());
        writer.Write(dictionary.Count);
        foreach (DictionaryEntry entry in dictionary)
        {
            WriteValue(writer, entry.Key);
            WriteValue(writer, entry.Value);
        }
    }

    static void WriteHashSet(BinaryWriter writer, IEnumerable set, SaveShape shape)
    {
        writer.Write(TypeCode.HashSet);
        WriteTypeName(writer, shape.Element!);
        WriteTypeName(writer, set.GetType());
        // The set is only known as an IEnumerable here, which has no count, yet the count must
        // precede the items.
        var items = set.Cast<object?>().ToList();
        writer.Write(items.Count);
        foreach (var item in items) WriteValue(writer, item);
    }

    static void WriteObject(BinaryWriter writer, object value, SaveShape shape)
    {
        // An interface field can contain an engine object, which must not be stored.
        var fields = shape.Fields.Select(field => (field.Info.Name, Value: field.Get(value)))
            .Where(field => field.Value is not EngineObject).ToList();
        writer.Write(TypeCode.Object);
        WriteTypeName(writer, value.GetType());
        // The count is taken after the engine objects have been dropped, because ReadObject reads
        // exactly this many pairs. Each value goes with its field's name, so the order of the
        // fields may change between saving and loading.
        writer.Write(fields.Count);
        foreach (var (name, content) in fields)
        {
            writer.Write(name);
            WriteValue(writer, content);
        }
    }

    static object? ReadValue(BinaryReader reader)
    {
        // Simple values count here as well, so the contents of a collection that WriteValue
        // accepted at MaxDepth lie one level deeper. The doubled limit leaves room for them.
        if (++_depth > SaveTypes.MaxDepth * 2) throw new SerializationException("The values are nested too deeply.");
        var code = reader.ReadByte();
        // An unknown code has to throw: nothing tells how many bytes its value takes, so the
        // reader could not find the next one.
        object? value = code switch
        {
            TypeCode.Null => null,
            TypeCode.Boolean => reader.ReadBoolean(),
            TypeCode.Byte => reader.ReadByte(),
            TypeCode.SByte => reader.ReadSByte(),
            TypeCode.Int16 => reader.ReadInt16(),
            TypeCode.UInt16 => reader.ReadUInt16(),
            TypeCode.Int32 => reader.ReadInt32(),
            TypeCode.UInt32 => reader.ReadUInt32(),
            TypeCode.Int64 => reader.ReadInt64(),
            TypeCode.UInt64 => reader.ReadUInt64(),
            TypeCode.Single => reader.ReadSingle(),
            TypeCode.Double => reader.ReadDouble(),
            TypeCode.Char => reader.ReadChar(),
            TypeCode.String => reader.ReadString(),
            TypeCode.Decimal => reader.ReadDecimal(),
            TypeCode.Enum => ReadEnum(reader),
            TypeCode.DateTime => DateTime.FromBinary(reader.ReadInt64()),
            TypeCode.Vector2 => ReadVector2(reader),
            TypeCode.Vector3 => ReadVector3(reader),
            TypeCode.Vector4 => ReadVector4(reader),
            TypeCode.Vector2Int => ReadVector2Int(reader),
            TypeCode.Vector3Int => ReadVector3Int(reader),
            TypeCode.Quaternion => ReadQuaternion(reader),
            TypeCode.Color => ReadColor(reader),
            TypeCode.Color32 => ReadColor32(reader),
            TypeCode.Rect => ReadRect(reader),
            TypeCode.Bounds => ReadBounds(reader),
            TypeCode.Array => ReadArray(reader),
            TypeCode.List => ReadList(reader),
            TypeCode.Dictionary => ReadDictionary(reader),
            TypeCode.HashSet => ReadHashSet(reader),
            TypeCode.Object => ReadObject(reader),
            _ => throw new SerializationException($"Unknown type code: {code}"),
        };
        _depth--;
        return value;
    }

    /// <summary>
    /// The name is read before the number because arguments are evaluated from left to right. The
    /// readers below rely on the same order for their parts. A number that no member of the enum
    /// has is accepted too.
    /// </summary>
    static object ReadEnum(BinaryReader reader) => Enum.ToObject(ReadTypeName(reader), reader.ReadInt64());
    static Vector2 ReadVector2(BinaryReader reader) => new(reader.ReadSingle(), reader.ReadSingle());
    static Vector3 ReadVector3(BinaryReader reader) => new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());
    static Vector4 ReadVector4(BinaryReader reader) =>
        new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());
    static Vector2Int ReadVector2Int(BinaryReader reader) => new(reader.ReadInt32(), reader.ReadInt32());
    static Vector3Int ReadVector3Int(BinaryReader reader) => new(reader.ReadInt32(), reader.ReadInt32(), reader.ReadInt32());
    static Quaternion ReadQuaternion(BinaryReader reader) =>
        new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());
    static Color ReadColor(BinaryReader reader) => new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());
    static Color32 ReadColor32(BinaryReader reader) => new(reader.ReadByte(), reader.ReadByte(), reader.ReadByte(), reader.ReadByte());
    static Rect ReadRect(BinaryReader reader) => new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());
    static Bounds ReadBounds(BinaryReader reader) => new(ReadVector3(reader), ReadVector3(reader) * 0.5f);

    static Array ReadArray(BinaryReader reader)
    {
        var element = ReadTypeName(reader);
        var array = Array.CreateInstance(element, ReadCount(reader));
        for (var i = 0; i < array.Length; i++) array.SetValue(ReadValue(reader), i);
        return array;
    }

    static IList ReadList(BinaryReader reader)
    {
        var plain = typeof(List<>).MakeGenericType(ReadTypeName(reader));
        var list = (IList)MakeCollection(ReadCollectionType(reader), plain, typeof(IList));
        for (var count = ReadCount(reader); count > 0; count--) list.Add(ReadValue(reader));
        return list;
    }

    static IDictionary ReadDictionary(BinaryReader reader)
    {
        var plain = typeof(Dictionary<,>).MakeGenericType(ReadTypeName(reader), ReadTypeName(reader));
        var dictionary = (IDictionary)MakeCollection(ReadCollectionType(reader), plain, typeof(IDictionary));
        // The key is read before the value, as WriteDictionary wrote them. A plain Dictionary
        // throws if a key occurs twice.
        for (var count = ReadCount(reader); count > 0; count--) dictionary.Add(ReadValue(reader)!, ReadValue(reader));
        return dictionary;
    }

    static object ReadHashSet(BinaryReader reader)
    {
        var plain = typeof(HashSet<>).MakeGenericType(ReadTypeName(reader));
        // HashSet has no non-generic interface for adding items. The stored class must therefore
        // derive from the HashSet of this element type, and the items go in through the Add of its
        // SaveShape.
        var set = MakeCollection(ReadCollectionType(reader), plain, plain);
        var shape = SaveShape.Of(set.GetType());
        for (var count = ReadCount(reader); count > 0; count--) shape.Add(set, ReadValue(reader));
        return set;
    }

    /// <summary>
    /// Returns the concrete class of a collection; null if it no longer exists, or if the format is too old to contain it.
    /// </summary>
    static Type? ReadCollectionType(BinaryReader reader)
    {
        // Older data has no name here, and reading one would swallow the count and the items as
        // text.
        if (_currentReadVersion < 2) return null;
        // ReadTypeName has consumed both strings before it throws, so the reader already stands at
        // the count, and reading goes on with the plain collection.
        try { return ReadTypeName(reader); }
        catch (SerializationException) { return null; }
    }

    static object MakeCollection(Type? concrete, Type plain, Type contract)
    {
        // The stored class is used only if it fits the contract, is declared and has a public
        // constructor without parameters. In all other cases, and if creating it fails, the plain
        // collection takes its place.
        if (concrete is not null && concrete != plain && contract.IsAssignableFrom(concrete) && SaveTypes.IsDeclared(concrete)
            && concrete.GetConstructor([]) is not null)
            try { return SaveTypes.Make(concrete); }
            catch (Exception) { /* the plain collection holds the same items */ }
        return Activator.CreateInstance(plain)!;
    }

    static object ReadObject(BinaryReader reader)
    {
        var type = ReadTypeName(reader);
        object made;
        try { made = SaveTypes.Make(type); }
        catch (Exception error)
        {
            throw new SerializationException($"Cannot create instance of type '{type.FullName}': {error.Message}", error);
        }

        var fields = GetSerializableFields(type);
        // A field that the data does not mention keeps what SaveTypes.Make gave it.
        for (var count = ReadCount(reader); count > 0; count--)
        {
            var name = reader.ReadString();
            // The value is read even if no field has this name any more, because the next name
            // only starts behind it.
            var value = ReadValue(reader);
            var field = fields.FirstOrDefault(field => field.Info.Name == name);
            // A value that no longer fits costs only this field, and the rest of the object still
            // loads.
            try { field?.Set(made, value); }
            catch (Exception error) { Log.Warning($"[BinarySerializer] Failed to set field '{name}': {error.Message}"); }
        }
        return made;
    }

    /// <summary>Reads a count and limits it to the remaining bytes, because every item needs at least one.</summary>
    static int ReadCount(BinaryReader reader)
    {
        var count = reader.ReadInt32();
        // With 4 bytes left, a count of 4 passes, as four nulls take one byte each, and a count of
        // 5 throws before memory is reserved for the items.
        var left = reader.BaseStream.Length - reader.BaseStream.Position;
        return count <= left ? count : throw new EndOfStreamException($"{count} items are announced, but only {left} bytes are left.");
    }
}
