using System.Collections;
using System.Reflection;

namespace Norvane;

/// <summary>
/// Copies the state of one engine object to another. Plain objects and collections are deep-copied, engine objects are shared, and
/// delegates are skipped. Unlike the engine's cloning, it also copies fields that are not authored.
/// </summary>
public static class LazyCloner
{
    /// <summary>Overwrites the target's fields with copies of those that the type declares or inherits.</summary>
    public static void CopyEngineObject(EngineObject copied, EngineObject target, Type clonedType) =>
        CopyFields(copied, target, clonedType, new(ReferenceEqualityComparer.Instance));

    public static object CloneRecursively(object obj) => Clone(obj, new(ReferenceEqualityComparer.Instance));

    static void CopyFields(object from, object to, Type type, Dictionary<object, object> copies)
    {
        foreach (var field in type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
        {
            // Skip the fields of the engine's base classes: they hold the object's identity and lifecycle.
            if (typeof(Delegate).IsAssignableFrom(field.FieldType) || typeof(EngineObject).Assembly == field.DeclaringType!.Assembly)
                continue;

            var value = field.GetValue(from);
            if (!IsSimple(field.FieldType) && !typeof(EngineObject).IsAssignableFrom(field.FieldType))
            {
                try { value = Clone(value!, copies); }
                catch (Exception error) { throw new InvalidOperationException($"{field.Name} could not be cloned!", error); }
            }
            field.SetValue(to, value);
        }
    }

    /// <summary>Remembers the copies made so far, so that cycles terminate.</summary>
    static object Clone(object value, Dictionary<object, object> copies)
    {
        ArgumentNullException.ThrowIfNull(value);
        var type = value.GetType();
        if (value is EngineObject || IsSimple(type)) return value;
        if (copies.TryGetValue(value, out var known)) return known;

        var copy = copies[value] = value is Array array ? array.Clone() : Activator.CreateInstance(type, nonPublic: true)!;
        switch (value)
        {
            case Array or IList when ((IList)value).Count > 0:
                var (source, list) = ((IList)value, (IList)copy);
                // The first element's type decides whether the elements are shared or cloned.
                var isShared = IsSimple(source[0]!.GetType());
                for (var i = 0; i < source.Count; i++)
                {
                    var item = isShared ? source[i] : Clone(source[i]!, copies);
                    if (list.Count > i) list[i] = item;
                    else list.Add(item);
                }
                break;
            case IDictionary { Count: > 0 } entries:
                bool? isSharedValue = null;
                foreach (DictionaryEntry entry in entries)
                {
                    isSharedValue ??= IsSimple(entry.Value!.GetType());
                    ((IDictionary)copy).Add(entry.Key, isSharedValue.Value ? entry.Value : Clone(entry.Value!, copies));
                }
                break;
            case not (IList or IDictionary):
                CopyFields(value, copy, type, copies);
                break;
        }
        return copy;
    }

    static bool IsSimple(Type type) => type.IsPrimitive || type.IsEnum || type == typeof(string);
}
