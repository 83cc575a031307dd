namespace Engine;

/// <summary>
/// Wires events from one place: each channel names its key, what it carries, and the fields that raise and hear it. What
/// the catalogue says becomes the default of these fields.
/// </summary>
public static class SignalCatalogue
{
    /// <summary>What each key carries; channels that carry different things can share one.</summary>
    static readonly Dictionary<string, List<Type[]>> channels = [];

    static SignalCatalogue() => Statics.OnReset(channels.Clear);

    /// <summary>The words of a channel; all others are fields of its key.</summary>
    static readonly string[] ownWords = ["key", "argument", "raised", "heard", "raiserToCome"];

    /// <summary>Whether there is a channel of that key for fields with these type arguments; a key that no channel names may carry anything.</summary>
    public static bool MayCarry(string key, Type[] arguments) =>
        !channels.TryGetValue(key, out var known) || known.Exists(carried => carried.AsSpan().SequenceEqual(arguments));

    /// <summary>Reads the channels of one feature. The maker makes the key asset where no file has done so.</summary>
    internal static void Read(ContentNode signals, ValueReader reader, Action<Type, string, ContentNode> makeKey)
    {
        foreach (var channel in signals.AsList())
            try { ReadChannel(channel, reader, makeKey); }
            catch (ContentException error) { reader.Report(error); }
    }

    static void ReadChannel(ContentNode channel, ValueReader reader, Action<Type, string, ContentNode> makeKey)
    {
        var key = channel.Required("key");
        var carried = Arguments(channel.Member("argument"), reader.Types);
        var isToCome = channel.Member("raiserToCome")?.AsBool() ?? false;
        var (raised, heard) = (channel.Member("raised"), channel.Member("heard"));
        if (raised is null && heard is null) throw channel.Wrong($"Nobody raises or hears {key.AsText()}.");
        if (raised is null && !isToCome) throw channel.Wrong($"{key.AsText()} is heard but never raised; say \"raiserToCome\": true while its raiser is not built yet.");
        if (raised is not null && isToCome) throw channel.Wrong($"{key.AsText()} has a raiser by now, so \"raiserToCome\" must go.");

        if (!channels.TryGetValue(key.AsText(), out var known)) channels[key.AsText()] = known = [];
        known.Add([.. carried]);

        Type? keyType = null;
        foreach (var group in new[] { raised, heard })
            foreach (var (name, address) in group?.Members ?? [])
                try
                {
                    var (owner, field) = Content.FindField(reader.Types, name, address);
                    if (EventFieldIn(field.Type) is not { } eventField) throw address.Wrong($"{name} is no event field.");
                    CheckArguments(name, eventField, carried, address);
                    keyType ??= FieldTable.Find(eventField, "key")!.Type;
                    var value = address.Kind == NodeKind.Record ? address.With("key", key) : address.AsRecord(("key", key), ("address", address));
                    if (!FieldDefaults.Add(owner, field.Name, value, reader)) throw address.Wrong($"{name} has a default already.");
                }
                catch (ContentException error) { reader.Report(error); }
        if (keyType is not null) makeKey(keyType, key.AsText(), channel.Without(ownWords));
    }

    /// <summary>The event field that the type is, or holds as if its words were the type's own.</summary>
    static Type? EventFieldIn(Type type) => FieldTable.Find(type, "key") is not null ? type
        : Array.Find(FieldTable.ArrayOf(type), part => part.IsInlined) is { } part ? EventFieldIn(part.Type) : null;

    static List<Type> Arguments(ContentNode? node, TypeNames types) => node switch
    {
        null => [],
        { Kind: NodeKind.List } => [.. node.AsList().Select(item => types.Find(item.AsText(), typeof(object), item))],
        _ => [types.Find(node.AsText(), typeof(object), node)],
    };

    static void CheckArguments(string name, Type field, List<Type> carried, ContentNode place)
    {
        if (field.ContainsGenericParameters || field.GetGenericArguments().SequenceEqual(carried)) return;
        var said = carried.Count == 0 ? "carries nothing" : $"carries {string.Join(", ", carried.Select(TypeNames.Written))}";
        throw place.Wrong($"{name} is of the type {TypeNames.Written(field)}, but the channel {said}.");
    }
}
