/*
 * Works out which callbacks a component type overrides, as flags that each component stores on
 * construction. A cache miss makes Read combine the base type's flags, found recursively, with
 * those for the type's own overrides and its listener interfaces.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>The callbacks that a component type overrides. Others are never called.</summary>
[Flags]
internal enum Callbacks
{
    None = 0,
    Created = 1,
    Enabled = 2,
    Started = 4,
    Ticked = 8,
    FixedTicked = 16,
    LateTicked = 32,
    Disabled = 64,
    Destroyed = 128,
    Paused = 256,
    Focused = 512,
    Quitting = 1024,
    /// <summary>Set if the type implements <see cref="ITriggerListener"/>.</summary>
    Triggers = 2048,
    /// <summary>Set if the type implements <see cref="IContactListener"/>.</summary>
    Contacts = 4096,
}

static class CallbackTable
{
    const string Prefix = "When";
    const MethodAttributes Kind = MethodAttributes.Virtual | MethodAttributes.NewSlot;

    /// <summary>
    /// Maps method names to flags, such as WhenTicked to 8, so an enum member and its method in
    /// Component must be renamed together.
    /// </summary>
    static readonly Dictionary<string, Callbacks> _names =
        Enum.GetValues<Callbacks>().Where(callback => callback is not (Callbacks.None or Callbacks.Triggers or Callbacks.Contacts))
        .ToDictionary(callback => Prefix + callback);
    /// <summary>
    /// The entry for Component ends the recursion in Read and keeps its own empty virtual methods
    /// from counting.
    /// </summary>
    static readonly ConcurrentDictionary<Type, Callbacks> _table = new() { [typeof(Component)] = Callbacks.None };

    public static Callbacks Of(Type type) => _table.TryGetValue(type, out var known) ? known : _table.GetOrAdd(type, Read);

    static Callbacks Read(Type type)
    {
        var found = Of(type.BaseType!);
        foreach (var handle in MethodTable.DeclaredBy(type, out var reader))
        {
            var method = reader.GetMethodDefinition(handle);
            // An override is Virtual without NewSlot; a newly declared virtual method has both and
            // is skipped. Unknown names give None, which adds nothing.
            if ((method.Attributes & Kind) == MethodAttributes.Virtual && reader.StringComparer.StartsWith(method.Name, Prefix))
                found |= _names.GetValueOrDefault(reader.GetString(method.Name));
        }
        if (typeof(ITriggerListener).IsAssignableFrom(type)) found |= Callbacks.Triggers;
        if (typeof(IContactListener).IsAssignableFrom(type)) found |= Callbacks.Contacts;
        return found;
    }
}
