/*
 * Decides which fields of a type go into a save file, and puts back the rest after loading. Of
 * filters the type's field table and caches the result. Complete walks the loaded and the authored
 * object side by side, takes unsaved fields from the authored one, and descends into nested
 * objects, dictionaries and lists.
 */
using System.Collections.Concurrent;

namespace Norvane;

/// <summary>Marks an authored field that is not saved.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class BinarySerializerNonSerializedAttribute : Attribute;

/// <summary>
/// Selects the fields of a type that are saved: the authored ones, except references to engine objects, which are part of the content.
/// </summary>
public static class SaveFields
{
    static readonly ConcurrentDictionary<Type, AuthoredField[]> _tables = new();

    public static IReadOnlyList<AuthoredField> Of(Type type) =>
        _tables.GetOrAdd(type, static type => [.. FieldTable.Of(type).Where(IsSaved)]);

    /// <summary>
    /// Fills in what a save file does not contain, such as icons, keys and other assets, from the original object. Includes nested objects,
    /// lists and dictionaries.
    /// </summary>
    public static void Complete(object loaded, object authored)
    {
        if (ReferenceEquals(loaded, authored) || loaded.GetType() != authored.GetType()) return;
        Complete(loaded, authored, 0);
    }

    static void Complete(object loaded, object authored, int depth)
    {
        // The limit also ends the walk if objects refer back to each other.
        if (depth > SaveTypes.MaxDepth) return;
        var saved = Of(loaded.GetType());
        foreach (var field in FieldTable.Of(loaded.GetType()))
        {
            if (field.Get(authored) is not { } original) continue;
            if (!saved.Contains(field)) field.Set(loaded, original);
            else if (field.Get(loaded) is not { } value)
            {
                // A saved field that is null stays null, as that may be the saved state. An engine
                // object can still turn up here if the field is declared with a more general type,
                // since IsSaved checks the declared type.
                if (original is EngineObject) field.Set(loaded, original);
            }
            else if (NeedsCompletion(value, original))
            {
                CompleteValue(value, original, depth + 1);
                // A struct was completed in its boxed copy, so it has to be written back.
                if (value.GetType().IsValueType) field.Set(loaded, value);
            }
        }
    }

    static void CompleteValue(object loaded, object authored, int depth)
    {
        switch (loaded, authored)
        {
            // Stays ahead of the list case, because a type such as OrderedDictionary is both and
            // must be matched by key.
            case (IDictionary values, IDictionary originals):
                // The keys are copied first, since assigning a value can invalidate a running
                // enumeration.
                foreach (var key in new ArrayList(values.Keys))
                    if (originals.Contains(key)) values[key] = Completed(values[key], originals[key], depth);
                break;
            case (IList values, IList originals):
                // Items are paired by index: with three loaded and two authored items, the third
                // stays as loaded.
                for (var i = 0; i < values.Count && i < originals.Count; i++) values[i] = Completed(values[i], originals[i], depth);
                break;
            default:
                Complete(loaded, authored, depth);
                break;
        }
    }

    static object? Completed(object? value, object? original, int depth)
    {
        if (value is null) return original as EngineObject;
        if (original is not null && NeedsCompletion(value, original)) CompleteValue(value, original, depth + 1);
        return value;
    }

    /// <summary>
    /// Types must match exactly. Strings, primitives and enums have no fields to fill in.
    /// </summary>
    static bool NeedsCompletion(object value, object original) =>
        value.GetType() == original.GetType() && value is not string && !value.GetType().IsPrimitive && !value.GetType().IsEnum;

    static bool IsSaved(AuthoredField field) =>
        !field.Info.IsDefined(typeof(NonSerializedAttribute), false) &&
        !field.Info.IsDefined(typeof(BinarySerializerNonSerializedAttribute), false) &&
        !IsEngineObject(field.Type) &&
        !IsEngineObjectCollection(field.Type);

    static bool IsEngineObject(Type type) => typeof(EngineObject).IsAssignableFrom(type);

    /// <summary>
    /// One engine type among the generic arguments is enough, so a dictionary from strings to
    /// engine objects is left out entirely.
    /// </summary>
    internal static bool IsEngineObjectCollection(Type type) =>
        type.IsArray ? IsEngineObject(type.GetElementType()!)
            : type.IsConstructedGenericType && type.GetGenericArguments().Any(IsEngineObject);
}
