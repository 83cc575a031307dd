/*
 * Turns the nodes of content files into typed values and stores them in fields found through
 * FieldTable. Fill goes through a record's members, SetField finds the field for each, and Read
 * picks a conversion by the field's type; for a nested record Read calls Fill again, so the
 * recursion follows the nesting in the file. A conversion fails by throwing a ContentException,
 * which is caught at the nearest member, list item or dictionary entry and reported, so its
 * neighbours are still read. References found on the way are marked in the shared ContentSources.
 * What reflection learns about a type is cached in static tables.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;

namespace Engine;

/// <summary>Converts the nodes of content files to field values, and collects the errors.</summary>
sealed class ValueReader(TypeNames types, ContentSources sources, List<string> errors)
{
    public TypeNames Types { get; } = types;

    /// <summary>Sets the fields that a record names, presets first. An error in one field does not stop the others.</summary>
    public void Fill(object target, ContentNode record, Whereabouts here, params ReadOnlySpan<string> reserved)
    {
        var type = target.GetType();
        // A preset writes to its target when it is set, so presets get a pass of their own. Fields
        // written out in the record come second and win over the preset, wherever they stand in
        // the record. Types without presets skip the extra pass.
        var hasPresets = Array.Exists(FieldTable.ArrayOf(type), static field => field.IsPreset);
        if (hasPresets)
            foreach (var (name, value) in record.MemberSpan)
                if (!reserved.Contains(name) && IsPreset(type, name)) SetOrReport(target, name, value, here);
        foreach (var (name, value) in record.MemberSpan)
            if (!reserved.Contains(name) && !(hasPresets && IsPreset(type, name))) SetOrReport(target, name, value, here);
    }

    /// <summary>
    /// Ignores case, as SetField does in its second attempt, so a preset written in another case
    /// still belongs to the first pass.
    /// </summary>
    static bool IsPreset(Type type, string name) => FieldTable.FindIgnoringCase(type, name) is { IsPreset: true };

    void SetOrReport(object target, string name, ContentNode value, Whereabouts here)
    {
        try { SetField(target, name, value, here); }
        catch (ContentException error) { Report(error); }
    }

    /// <summary>Set when loading has ended. Later errors, from defaults and from trees that are built on demand, go to the log.</summary>
    public bool IsDone { get; set; }

    public void Report(ContentException error) => Report(error.Message);

    public void Report(string error)
    {
        // During loading a message is kept only once, because the same node is read again for each
        // tree that includes its blueprint.
        if (IsDone) Log.Error(error);
        else if (!errors.Contains(error)) errors.Add(error);
    }

    /// <summary>Runs the work and reports its content error instead of throwing it.</summary>
    public void Guarded(Action work)
    {
        // Only content errors are caught. Any other exception passes through to the caller.
        try { work(); }
        catch (ContentException error) { Report(error); }
    }

    /// <summary>Runs a load hook and reports any exception as an error of its owner.</summary>
    public void RunHook<T>(Action<T> hook, T owner) where T : EngineObject
    {
        // A hook can throw any type of exception, so this catches them all, unlike Guarded.
        // TreeBuilder then goes on with the next component.
        try { hook(owner); }
        catch (Exception error) { Report($"{Content.PlaceOf(owner)}: {owner} threw {error.GetType().Name}: {error.Message}"); }
    }

    public void SetField(object target, string name, ContentNode value, Whereabouts here)
    {
        // The exact name is tried on the target and its inlined fields before case is ignored
        // anywhere. An exact match inside an inlined field thus wins over a match on the target
        // itself that differs in case.
        if (!TrySetField(target, name, value, here, FieldTable.Find)
            && !TrySetField(target, name, value, here, FieldTable.FindIgnoringCase))
            throw UnknownField(target.GetType(), name, value);
    }

    bool TrySetField(object target, string name, ContentNode value, Whereabouts here, Func<Type, string, AuthoredField?> find)
    {
        if (find(target.GetType(), name) is { } field)
        {
            // With null as the current value, Read starts a record from the defaults of its type.
            // Otherwise the record changes just the members it names and keeps the others.
            var current = field.IsReplacedWhole ? null : field.Get(target);
            var read = Read(field, value, current, here);
            // Needed after a merge too: Get returns a struct as a boxed copy, and the change is in
            // that copy. A preset is applied to the target only after it is stored.
            field.Set(target, read);
            (read as IPreset)?.ApplyTo(target);
            return true;
        }
        // The target has no such field itself, so look in its inlined fields, depth first. The
        // first one that takes the name ends the search, and those that are null are passed over.
        foreach (var part in FieldTable.ArrayOf(target.GetType()))
        {
            if (!part.IsInlined || part.Get(target) is not { } inner || !TrySetField(inner, name, value, here, find)) continue;
            // Puts the part back, because an inlined struct was changed in a boxed copy.
            part.Set(target, inner);
            return true;
        }
        return false;
    }

    /// <summary>Sets a nested value by a path such as <c>stickyBomb.ExplodeDelay</c> or <c>points[2].x</c>.</summary>
    public void SetPath(object target, ReadOnlySpan<char> path, ContentNode value, Whereabouts here)
    {
        // For "points[2].x" the dot is at 9, so the step is "points[2]"; the bracket at 6 gives
        // the name "points" and the index 2. The rest, "x", is then set on that item by a further
        // call.
        var dot = path.IndexOf('.');
        var step = (dot < 0 ? path : path[..dot]).ToString();
        var bracket = step.IndexOf('[');
        if (dot < 0 && bracket < 0)
        {
            // The last step goes through SetField, so inlined fields and presets work at the end
            // of a path as they do in a record.
            SetField(target, step, value, here);
            return;
        }

        var name = bracket < 0 ? step : step[..bracket];
        var field = FieldTable.FindIgnoringCase(target.GetType(), name) ?? throw UnknownField(target.GetType(), name, value);
        var inner = field.Get(target);
        if (bracket >= 0)
        {
            // The index must be that of an existing item, as a path cannot lengthen a list. A step
            // takes one index: "grid[1][0]" leaves "1][0" to parse, which fails.
            if (inner is not IList list || !int.TryParse(step.AsSpan(bracket + 1).TrimEnd(']'), CultureInfo.InvariantCulture,
                out var index) || index < 0 || index >= list.Count)
                throw value.Wrong($"Cannot set \"{step}\": there is no such list item.");
            // The list's element type decides how the value is read, not the type of the present
            // item, which may be null.
            var itemType = inner.GetType().IsArray ? inner.GetType().GetElementType()! : inner.GetType().GetGenericArguments()[0];
            var item = list[index];
            if (dot < 0) item = Read(itemType, value, item, here);
            else SetPath(item ?? throw value.Wrong($"Cannot set a field of \"{step}\", which is null."), path[(dot + 1)..], value, here);
            // A struct item was taken out as a boxed copy, so it has to be put back to keep the
            // change.
            list[index] = item;
        }
        else SetPath(inner ??= New(field.Type, value), path[(dot + 1)..], value, here);
        // Stores the object that New made for a null field, or the boxed copy of a changed struct.
        // As the calls return, each level is written back into the one around it.
        field.Set(target, inner);
    }

    /// <summary>
    /// Draw orders have a notation of their own, which the field's type alone does not tell, so the
    /// field is asked first.
    /// </summary>
    public object? Read(AuthoredField field, ContentNode node, object? current, Whereabouts here) =>
        field.IsDrawOrder ? DrawOrders.Read(node) : Read(field.Type, node, current, here);

    /// <summary>Reads a value. A record is merged into the current value; anything else replaces it.</summary>
    public object? Read(Type type, ContentNode node, object? current, Whereabouts here)
    {
        // The order of these tests matters, from exact types to general ones. Null is kept from
        // the simple readers: it falls through to the tests below, which allow it for nullable and
        // reference types and refuse it for other value types.
        if (node.Kind != NodeKind.Null && _simple.TryGetValue(type, out var read)) return read(node);
        // A boxed nullable has the type of its inner value, so the current value can be passed on
        // and merged as it is.
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return node.Kind == NodeKind.Null ? null : Read(inner, node, current, here);
        if (node.Kind == NodeKind.Null)
            return type.IsValueType ? throw node.Wrong($"A {TypeNames.Written(type)} cannot be null.") : null;

        if (type.IsEnum) return node.AsEnum(type);
        // Comes before the tests for lists, dictionaries and records, so a type with its own form
        // receives the node in whichever of these shapes it was written.
        if (OwnForm(type) is { } ownForm) return ownForm(node);
        if (typeof(Type).IsAssignableFrom(type)) return Types.Find(node.AsText(), typeof(object), node);
        if (typeof(EngineObject).IsAssignableFrom(type)) return Refer(type, node.AsText(), node, here);
        if (typeof(AssetReference).IsAssignableFrom(type)) return ReadReference(type, node);
        if (type.IsArray) return ReadArray(type.GetElementType()!, node, here);
        if (node.Kind == NodeKind.List) return ReadCollection(type, node, here);
        // With a "type" member, the record is not taken as keys and values but as an object of the
        // named type, further down.
        if (DictionaryShape(type) is { } shape && node.Member("type") is null) return ReadDictionary(type, shape, node, here);
        if (node.Kind == NodeKind.Text && (type.IsInterface || type == typeof(object) || type.IsAbstract))
            return Refer(type, node.AsText(), node, here);
        if (type == typeof(object)) return Plain(node);
        // A single value stands for a record with just the brief field. If that field is Amount, 5
        // is read as { Amount: 5 }. Lists do not get this far, as they were read as collections
        // above.
        if (node.Kind != NodeKind.Record && Array.Find(FieldTable.ArrayOf(type), field => field.IsBrief) is { } brief)
            node = node.AsRecord((brief.Name, node));
        if (node.Kind != NodeKind.Record) throw node.Wrong($"Expected a {TypeNames.Written(type)} written as a record, found {node}.");

        // Without a "type", the record means the declared type itself, even if the current value
        // is of a derived one.
        var made = node.Member("type") is { } named ? Types.Find(named.AsText(), type, named) : type;
        // Merges only if the types are exactly the same. Otherwise a new object begins with its
        // defaults and takes nothing from the old one.
        var record = current?.GetType() == made ? current : New(made, node);
        Fill(record, node, here, "type");
        return record;
    }

    /// <summary>
    /// Finds what a name refers to and marks it as referenced. A component counts with its object,
    /// so one that sits on the top object itself is not marked either.
    /// </summary>
    object? Refer(Type type, string name, ContentNode node, Whereabouts here)
    {
        var found = References.Find(type, name, node, here);
        // A blueprint that refers to its own root is not thereby used by others.
        if (found is EngineObject thing && thing != here.Top && (thing is not Component part || part.sceneObject != here.Top))
            sources.MarkAsReferenced(thing);
        return found;
    }

    /// <summary>Creates a value with the defaults of its type.</summary>
    static object New(Type type, ContentNode node)
    {
        // These checks turn what the factory cannot make into an error at the node. An engine
        // object can get here when a path leads through a null field, or when the record for an
        // interface field names a component as its "type".
        if (type.IsAbstract || type.IsInterface)
            throw node.Wrong($"{TypeNames.Written(type)} is abstract. Add a \"type\".");
        if (typeof(EngineObject).IsAssignableFrom(type))
            throw node.Wrong($"Expected the name of a {TypeNames.Written(type)}; it cannot be written inline.");
        if (typeof(Delegate).IsAssignableFrom(type)) throw node.Wrong("This field can only be set in code.");
        return FieldDefaults.Complete(Factory.New(type));
    }

    AssetReference ReadReference(Type type, ContentNode node)
    {
        // The instance is made first because it is what tells the asset type to search for. It
        // keeps just the key; the asset is looked up here so that a wrong key is an error at this
        // node and not at first use.
        var reference = (AssetReference)Factory.New(type);
        reference.RuntimeKey = node.AsText();
        var asset = Assets.Find(reference.AssetType, reference.RuntimeKey);
        sources.MarkAsReferenced(asset ?? throw References.NotFound(reference.AssetType, reference.RuntimeKey, node));
        return reference;
    }

    object ReadArray(Type itemType, ContentNode node, Whereabouts here)
    {
        var items = ItemsOf(node, itemType, here);
        var array = Array.CreateInstance(itemType, items.Length);
        for (var i = 0; i < items.Length; i++)
            try { array.SetValue(Read(itemType, items[i], null, here), i); }
            catch (ContentException error) { Report(error); }
        return array;
    }

    object ReadCollection(Type type, ContentNode node, Whereabouts here)
    {
        // Reflection runs once per type. A type that cannot be written as a list throws here,
        // before anything is cached.
        if (!_collectionForms.TryGetValue(type, out var form)) _collectionForms[type] = form = CollectionFormOf(type, node);
        var collection = Factory.New(form.Made);
        // The collection is always new, and its items are read without a current value. Unlike in
        // an array, an item that fails is left out and the later ones move up: [a, c].
        foreach (var item in ItemsOf(node, form.Item, here))
            try
            {
                var value = Read(form.Item, item, null, here);
                if (form.Add is null) ((IList)collection).Add(value);
                else form.Add.Invoke(collection, [value]);
            }
            catch (ContentException error) { Report(error); }
        return collection;
    }

    /// <summary>
    /// Returns the items of a list. <c>"Look/Tabs/*"</c> is replaced by all children of <c>Look/Tabs</c> that the list can contain.
    /// </summary>
    static ReadOnlySpan<ContentNode> ItemsOf(ContentNode list, Type itemType, Whereabouts here)
    {
        var items = Slots.ItemsOf(list);
        if (here.Holder is null || !typeof(EngineObject).IsAssignableFrom(itemType) || !HasFamily(items)) return items;

        var all = new List<ContentNode>();
        foreach (var item in items)
        {
            if (!IsFamily(item)) all.Add(item);
            else
            {
                var parent = item.AsText()[..^2];
                foreach (var child in ((SceneObject)References.Find(typeof(SceneObject), parent, item, here)!).transform.Children)
                    if (itemType == typeof(SceneObject) || child.sceneObject.GetComponent(itemType) is not null)
                        all.Add(item.WithText($"{parent}/{child.sceneObject.name}"));
            }
        }
        return all.ToArray();
    }

    static bool HasFamily(ReadOnlySpan<ContentNode> items)
    {
        foreach (var item in items)
            if (IsFamily(item)) return true;
        return false;
    }

    static bool IsFamily(ContentNode item) => item.Kind == NodeKind.Text && item.AsText().EndsWith("/*", StringComparison.Ordinal);

    /// <param name="Add">Null for a plain list, which is filled without reflection.</param>
    sealed record CollectionForm(Type Made, Type Item, MethodInfo? Add);

    static readonly ConcurrentDictionary<Type, CollectionForm> _collectionForms = new();

    static CollectionForm CollectionFormOf(Type type, ContentNode node)
    {
        // ICollection is asked first, and IEnumerable serves types that can only be enumerated.
        // The shape found gives the item type.
        var shape = ShapeOf(type, typeof(ICollection<>)) ?? ShapeOf(type, typeof(IEnumerable<>))
            ?? throw node.Wrong($"Expected a {TypeNames.Written(type)}, found a list.");
        var itemType = shape.GetGenericArguments()[0];
        // An interface is made as a List, and the next check refuses those that a List does not
        // implement: IReadOnlyList<int> passes, ISet<int> does not.
        var made = type.IsInterface ? typeof(List<>).MakeGenericType(itemType) : type;
        if (!type.IsAssignableFrom(made)) throw node.Wrong($"A {TypeNames.Written(type)} cannot be written as a list.");
        if (made.IsGenericType && made.GetGenericTypeDefinition() == typeof(List<>)) return new(made, itemType, null);
        // A class may implement ICollection's Add only explicitly, as LinkedList<T> does.
        // GetMethod then finds no public Add, and the interface's own method is used.
        return new(made, itemType, made.GetMethod("Add", [itemType]) ?? typeof(ICollection<>).MakeGenericType(itemType).GetMethod("Add")!);
    }

    object ReadDictionary(Type type, Type shape, ContentNode node, Whereabouts here)
    {
        var (keyType, valueType) = (shape.GetGenericArguments()[0], shape.GetGenericArguments()[1]);
        var made = type.IsInterface ? typeof(Dictionary<,>).MakeGenericType(keyType, valueType) : type;
        var dictionary = Factory.New(made);
        var set = shape.GetProperty("Item") ?? typeof(IDictionary<,>).MakeGenericType(keyType, valueType).GetProperty("Item")!;
        // The value is read before its key, and if either fails the entry is left out. Setting by
        // index lets a later entry replace an earlier one in a Dictionary when their keys convert
        // to the same value, as "1" and "01" do for int.
        foreach (var (name, value) in node.Members)
            try { set.SetValue(dictionary, Read(valueType, value, null, here), [ReadKey(keyType, name, value, here)]); }
            catch (ContentException error) { Report(error); }
        return dictionary;
    }

    object ReadKey(Type type, string name, ContentNode node, Whereabouts here)
    {
        if (type == typeof(string)) return name;
        // IsDefined compares a text with the names alone, in exact case. A number such as "2",
        // which Parse would accept, is therefore refused.
        if (type.IsEnum)
            return Enum.IsDefined(type, name) ? Enum.Parse(type, name)
                : throw node.Wrong($"Unknown {type.Name} \"{name}\".{Spelling.Hint(name, Enum.GetNames(type))}");
        if (typeof(EngineObject).IsAssignableFrom(type) || type.IsInterface) return Refer(type, name, node, here)!;
        // Bad format, overflow and types without a conversion all become one content error. For a
        // byte key, "300" ends here.
        try { return Convert.ChangeType(name, type, CultureInfo.InvariantCulture); }
        catch (Exception) { throw node.Wrong($"Expected a {TypeNames.Written(type)} as the key, found \"{name}\"."); }
    }

    static readonly ConcurrentDictionary<Type, Type?> _dictionaryShapes = new();

    /// <summary>
    /// Read asks this for many types that are not dictionaries, so the answer null is cached as
    /// well.
    /// </summary>
    static Type? DictionaryShape(Type type) =>
        _dictionaryShapes.GetOrAdd(type,
            static type => ShapeOf(type, typeof(IDictionary<,>)) ?? ShapeOf(type, typeof(IReadOnlyDictionary<,>)));

    static Type? ShapeOf(Type type, Type open)
    {
        // GetInterfaces does not include the type itself, so an interface such as
        // IDictionary<string, int> has to be compared first.
        if (type.IsGenericType && type.GetGenericTypeDefinition() == open) return type;
        foreach (var face in type.GetInterfaces())
            if (face.IsGenericType && face.GetGenericTypeDefinition() == open) return face;
        return null;
    }

    /// <summary>
    /// With no type to go by, a number becomes an int if it parses as one, otherwise a float: 7 is
    /// an int, 7.5 a float.
    /// </summary>
    static object Plain(ContentNode node) => node.Kind switch
    {
        NodeKind.Bool => node.AsBool(),
        NodeKind.Number => int.TryParse(node.ToString(), CultureInfo.InvariantCulture, out var whole) ? whole : node.AsFloat(),
        _ => throw node.Wrong("This field takes any type. Add a \"type\"."),
    };

    /// <summary>
    /// Readers for exact types, whose results replace the current value whole. "is var n" always
    /// matches and only names the numbers, so its default branch is never taken. A Quaternion is
    /// written as one number, the angle about z, or as two or three Euler angles.
    /// </summary>
    static readonly Dictionary<Type, Func<ContentNode, object>> _simple = new()
    {
        [typeof(string)] = node => node.AsText(),
        [typeof(bool)] = node => node.AsBool(),
        [typeof(int)] = node => node.AsNumber<int>(),
        [typeof(uint)] = node => node.AsNumber<uint>(),
        [typeof(long)] = node => node.AsNumber<long>(),
        [typeof(ulong)] = node => node.AsNumber<ulong>(),
        [typeof(short)] = node => node.AsNumber<short>(),
        [typeof(ushort)] = node => node.AsNumber<ushort>(),
        [typeof(byte)] = node => node.AsNumber<byte>(),
        [typeof(sbyte)] = node => node.AsNumber<sbyte>(),
        [typeof(decimal)] = node => node.AsNumber<decimal>(),
        [typeof(float)] = node => node.AsFloat(),
        [typeof(double)] = node => node.AsDouble(),
        [typeof(char)] = node => node.AsText() is [var only] ? only : throw node.Wrong("Expected one character."),
        [typeof(TimeSpan)] = node => Parsed<TimeSpan>(node),
        [typeof(DateTime)] = node => Parsed<DateTime>(node),
        [typeof(DateTimeOffset)] = node => Parsed<DateTimeOffset>(node),
        [typeof(Vector2)] = node => node.AsNumbers(2, 2) is var n ? new Vector2(n[0], n[1]) : default,
        [typeof(Vector3)] = node => Triple(node),
        [typeof(Vector4)] = node => node.AsNumbers(4, 4) is var n ? new Vector4(n[0], n[1], n[2], n[3]) : default,
        [typeof(Vector2Int)] = node => node.AsList() is [var x, var y] ? new Vector2Int(x.AsNumber<int>(), y.AsNumber<int>())
            : throw node.Wrong("Expected 2 numbers."),
        [typeof(Vector3Int)] = node => node.AsList() is [var x, var y, var z]
            ? new Vector3Int(x.AsNumber<int>(), y.AsNumber<int>(), z.AsNumber<int>())
            : throw node.Wrong("Expected 3 numbers."),
        [typeof(Quaternion)] = node => node.Kind == NodeKind.Number ? Rotations.AboutZ(node.AsFloat()) : Rotations.FromEuler(Triple(node)),
        [typeof(Rect)] = node => node.AsNumbers(4, 4) is var n ? new Rect(n[0], n[1], n[2], n[3]) : default,
        [typeof(Color)] = node => node.AsColor(),
        [typeof(Color32)] = node => (Color32)node.AsColor(),
    };

    static Vector3 Triple(ContentNode node)
    {
        var numbers = node.AsNumbers(2, 3);
        // Two numbers leave z at 0: [3, 4] becomes (3, 4, 0).
        return new(numbers[0], numbers[1], numbers.Length > 2 ? numbers[2] : 0);
    }

    /// <summary>
    /// Uses the invariant culture, so a file reads the same whatever the machine's language
    /// settings.
    /// </summary>
    static T Parsed<T>(ContentNode node) where T : IParsable<T> =>
        T.TryParse(node.AsText(), CultureInfo.InvariantCulture, out var value) ? value
            : throw node.Wrong($"Expected a {typeof(T).Name}, found {node}.");

    static readonly ConcurrentDictionary<Type, Func<ContentNode, object>?> _ownForms = new();

    static Func<ContentNode, object>? OwnForm(Type type) => _ownForms.GetOrAdd(type, static type =>
    {
        // The interface must name the type itself. A class that merely inherits IContentValue of
        // its base does not count, since that Read would return the base type.
        if (!type.GetInterfaces()
            .Any(face => face.IsGenericType && face.GetGenericTypeDefinition() == typeof(IContentValue<>)
            && face.GetGenericArguments()[0] == type)) return null;
        // The delegate is built once per type, so later values are read without reflection. The
        // method is found by name and must stay static and non-public to match these flags.
        return typeof(ValueReader).GetMethod(nameof(ReadOwnForm), BindingFlags.Static | BindingFlags.NonPublic)!
            .MakeGenericMethod(type).CreateDelegate<Func<ContentNode, object>>();
    });

    /// <summary>
    /// A static interface method can be called only through a type parameter, hence the generic
    /// method. Returning object boxes structs, which gives all types the same delegate type.
    /// </summary>
    static object ReadOwnForm<T>(ContentNode node) where T : IContentValue<T> => T.Read(node);

    public static ContentException UnknownField(Type type, string name, ContentNode place) =>
        place.Wrong($"{TypeNames.Written(type)} has no field \"{name}\".{Spelling.Hint(name, FieldNames(type))}");

    /// <summary>
    /// An inlined field is replaced by the names inside it, because those are what a record may
    /// write directly. The hint then suggests names that TrySetField can find.
    /// </summary>
    static IEnumerable<string> FieldNames(Type type) =>
        FieldTable.ArrayOf(type).SelectMany(field => field.IsInlined ? FieldNames(field.Type) : [field.Name]);
}
