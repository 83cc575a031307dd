namespace Engine;

/// <summary>
/// Wires events in one place. Each channel names its key, its argument types, and the fields that raise it and listen to it;
/// key and address become the defaults of those fields.
/// </summary>
public static class SignalCatalogue
{
    /// <summary>The argument types by key. Channels with different arguments can share a key.</summary>
    static readonly Dictionary<string, List<Type[]>> _channels = [];

    /// <summary>
    /// The keys with a raiser or a reason to have none, and the channels that only listen: another file may raise theirs.
    /// </summary>
    static readonly HashSet<string> _raisedKeys = [];
    static readonly List<ContentNode> _listeners = [];

    static SignalCatalogue() => Statics.OnReset(() =>
    {
        _channels.Clear();
        _raisedKeys.Clear();
        _listeners.Clear();
    });

    /// <summary>The flags by which a channel explains why it lists no raiser.</summary>
    static readonly string[] _noRaiserReasons = ["raisedByBlueprint", "neverRaised"];

    /// <summary>The properties of a channel. All others are fields of its key.</summary>
    static readonly string[] _ownWords = ["key", "argument", "raised", "heard", .. _noRaiserReasons];

    /// <summary>
    /// Returns an error if the key's channels take other arguments than an event field of that type. A key without a channel takes any.
    /// </summary>
    public static IEnumerable<string> Mismatches(string key, Type field)
    {
        if (!_channels.TryGetValue(key, out var known) || known.Exists(carried => carried.SequenceEqual(field.GetGenericArguments())))
            return [];
        return [$"Channel \"{key}\" carries {string.Join(" or ", known.Select(Written))}, but the field is a {TypeNames.Written(field)}. Use another key."];
    }

    /// <summary>Reads the channels of one file, and calls <paramref name="makeKey"/> for each key.</summary>
    internal static void Read(ContentNode signals, ValueReader reader, Action<Type, string, ContentNode> makeKey)
    {
        foreach (var channel in signals.AsList())
            try { ReadChannel(channel, reader, makeKey); }
            catch (ContentException error) { reader.Report(error); }
    }

    /// <summary>Reports channels with listeners that are not raised in any file.</summary>
    internal static void CheckListeners(ValueReader reader)
    {
        foreach (var channel in _listeners)
            if (channel.Required("key") is var key && !_raisedKeys.Contains(key.AsText()))
                reader.Report(channel.Wrong(
                    $"Channel {key} is heard but never raised. Add \"raised\", or set one of {string.Join(", ", _noRaiserReasons)}."));
        _listeners.Clear();
    }

    static void ReadChannel(ContentNode channel, ValueReader reader, Action<Type, string, ContentNode> makeKey)
    {
        var key = channel.Required("key");
        var carried = Arguments(channel.Member("argument"), reader.Types);
        var reason = Array.Find(_noRaiserReasons, flag => channel.Member(flag)?.AsBool() ?? false);
        var (raised, heard) = (channel.Member("raised"), channel.Member("heard"));
        if (raised is null && heard is null)
            throw channel.Wrong($"Channel {key} has neither \"raised\" nor \"heard\". Add one, or remove the channel.");
        if (raised is null && reason is null) _listeners.Add(channel);
        else _raisedKeys.Add(key.AsText());
        if (raised is not null && reason == "neverRaised") throw channel.Wrong($"Channel {key} has a raiser. Remove \"{reason}\".");

        if (!_channels.TryGetValue(key.AsText(), out var known)) _channels[key.AsText()] = known = [];
        known.Add([.. carried]);

        Type? keyType = null;
        foreach (var group in new[] { raised, heard })
            foreach (var (name, address) in group?.Members ?? [])
                try
                {
                    var (owner, field) = reader.Types.FindField(name, address);
                    if (EventFieldIn(field.Type) is not { } eventField) throw address.Wrong($"{name} is not an event field.");
                    CheckArguments(name, eventField, carried, address);
                    keyType ??= FieldTable.Find(eventField, "key")!.Type;
                    var value = address.Kind == NodeKind.Record ? address.With("key", key)
                        : address.AsRecord(("key", key), ("address", address));
                    FieldDefaults.Add(owner, field.Name, value, reader);
                }
                catch (ContentException error) { reader.Report(error); }
        if (keyType is not null) makeKey(keyType, key.AsText(), KeyFields(channel, keyType));
    }

    /// <summary>Returns the channel's members that belong to its key, with the argument types if the key records them.</summary>
    static ContentNode KeyFields(ContentNode channel, Type keyType)
    {
        var fields = channel.Without(_ownWords);
        var place = 0;
        foreach (var argument in ArgumentNodes(channel.Member("argument")))
            if ($"arg{++place}Type" is var name && FieldTable.Find(keyType, name) is not null) fields = fields.With(name, argument);
        return fields;
    }

    /// <summary>Returns the type if it is an event field, or else the event field inlined in it.</summary>
    static Type? EventFieldIn(Type type) => FieldTable.Find(type, "key") is not null ? type
        : Array.Find(FieldTable.ArrayOf(type), part => part.IsInlined) is { } part ? EventFieldIn(part.Type) : null;

    static List<Type> Arguments(ContentNode? node, TypeNames types) =>
        [.. ArgumentNodes(node).Select(item => types.Find(item.AsText(), typeof(object), item))];

    static List<ContentNode> ArgumentNodes(ContentNode? node) => node switch
    {
        null => [],
        { Kind: NodeKind.List } => [.. node.AsList()],
        _ => [node],
    };

    static void CheckArguments(string name, Type field, List<Type> carried, ContentNode place)
    {
        if (field.ContainsGenericParameters || field.GetGenericArguments().SequenceEqual(carried)) return;
        throw place.Wrong($"{name} is a {TypeNames.Written(field)}, but the channel carries {Written(carried)}. Correct its \"argument\".");
    }

    static string Written(IReadOnlyList<Type> arguments) =>
        arguments.Count == 0 ? "nothing" : string.Join(", ", arguments.Select(TypeNames.Written));
}
