using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>Which callbacks a component type overrides; nobody else is ever called.</summary>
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
    /// <summary>Not overridden but implemented: <see cref="ITriggerListener"/>.</summary>
    Triggers = 2048,
    /// <summary>Likewise <see cref="IContactListener"/>.</summary>
    Contacts = 4096,
}

static class CallbackTable
{
    static readonly ConcurrentDictionary<Type, Callbacks> table = new();

    public static Callbacks Of(Type type) => table.TryGetValue(type, out var known) ? known : table.GetOrAdd(type, Read);

    static Callbacks Read(Type type)
    {
        var found = Callbacks.None;
        foreach (var callback in Enum.GetValues<Callbacks>())
        {
            if (callback is Callbacks.None or Callbacks.Triggers or Callbacks.Contacts) continue;
            var method = type.GetMethod("When" + callback, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public);
            if (method is not null && method.DeclaringType != typeof(Component)) found |= callback;
        }
        if (typeof(ITriggerListener).IsAssignableFrom(type)) found |= Callbacks.Triggers;
        if (typeof(IContactListener).IsAssignableFrom(type)) found |= Callbacks.Contacts;
        return found;
    }
}
