using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;

namespace Engine;

/// <summary>Turns what a content file says into values of the fields' types. Whatever does not fit is an error with its place.</summary>
sealed class ValueReader(TypeNames types, List<string> errors)
{
    public TypeNames Types { get; } = types;

    /// <summary>Fills fields by name; an error in one does not keep the others from being read.</summary>
    public void Fill(object target, ContentNode record, Whereabouts here, params ReadOnlySpan<string> reserved)
    {
        var type = target.GetType();
        var members = Array.Exists(FieldTable.ArrayOf(type), field => field.IsPreset)
            ? record.Members.OrderBy(member => FieldTable.FindIgnoringCase(type, member.Key) is not { IsPreset: true })
            : record.Members.AsEnumerable();
        foreach (var (name, value) in members)
        {
            if (reserved.Contains(name)) continue;
            try { SetField(target, name, value, here); }
            catch (ContentException error) { Report(error); }
        }
    }

    /// <summary>Set once the content has been read; what goes wrong later, in a default, is logged.</summary>
    public bool IsDone { get; set; }

    public void Report(ContentException error) => Report(error.Message);

    public void Report(string error)
    {
        if (IsDone) Log.Error(error);
        else if (!errors.Contains(error)) errors.Add(error);
    }

    /// <summary>Runs a hook; its error counts as one of the content.</summary>
    public void Try(Action hook, EngineObject owner)
    {
        try { hook(); }
        catch (Exception error) { Report($"{owner}: {error.GetType().Name}: {error.Message}"); }
    }

    public void SetField(object target, string name, ContentNode value, Whereabouts here)
    {
        if (!TrySetField(target, name, value, here, FieldTable.Find) && !TrySetField(target, name, value, here, FieldTable.FindIgnoringCase))
            throw UnknownField(target.GetType(), name, value);
    }

    bool TrySetField(object target, string name, ContentNode value, Whereabouts here, Func<Type, string, AuthoredField?> find)
    {
        if (find(target.GetType(), name) is { } field)
        {
            var read = Read(field, value, field.Get(target), here);
            field.Set(target, read);
            (read as IPreset)?.ApplyTo(target);
            return true;
        }
        foreach (var part in FieldTable.ArrayOf(target.GetType()))
        {
            if (!part.IsInlined || part.Get(target) is not { } inner || !TrySetField(inner, name, value, here, find)) continue;
            part.Set(target, inner);
            return true;
        }
        return false;
    }

    /// <summary>Sets a value that lies deeper, by a path such as <c>stickyBomb.ExplodeDelay</c> or <c>points[2].x</c>.</summary>
    public void SetPath(object target, ReadOnlySpan<char> path, ContentNode value, Whereabouts here)
    {
        var dot = path.IndexOf('.');
        var step = (dot < 0 ? path : path[..dot]).ToString();
        var bracket = step.IndexOf('[');
        if (dot < 0 && bracket < 0)
        {
            SetField(target, step, value, here);
            return;
        }

        var name = bracket < 0 ? step : step[..bracket];
        var field = FieldTable.FindIgnoringCase(target.GetType(), name) ?? throw UnknownField(target.GetType(), name, value);
        var inner = field.Get(target);
        if (bracket >= 0)
        {
            if (inner is not IList list || !int.TryParse(step.AsSpan(bracket + 1).TrimEnd(']'), CultureInfo.InvariantCulture, out var index) || index < 0 || index >= list.Count)
                throw value.Wrong($"There is no {step} to set.");
            var itemType = inner.GetType().IsArray ? inner.GetType().GetElementType()! : inner.GetType().GetGenericArguments()[0];
            var item = list[index];
            if (dot < 0) item = Read(itemType, value, item, here);
            else SetPath(item ?? throw value.Wrong($"{step} is empty."), path[(dot + 1)..], value, here);
            list[index] = item;
        }
        else SetPath(inner ??= New(field.Type, value), path[(dot + 1)..], value, here);
        field.Set(target, inner);
    }

    public object? Read(AuthoredField field, ContentNode node, object? current, Whereabouts here) =>
        field.IsDrawOrder ? DrawOrders.Read(node) : Read(field.Type, node, current, here);

    /// <summary>Reads a value; what the record leaves out stays as it is in the current one.</summary>
    public object? Read(Type type, ContentNode node, object? current, Whereabouts here)
    {
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return node.Kind == NodeKind.Null ? null : Read(inner, node, current, here);
        if (node.Kind == NodeKind.Null)
            return type.IsValueType ? throw node.Wrong($"A {TypeNames.Written(type)} cannot be null.") : null;

        if (simple.TryGetValue(type, out var read)) return read(node);
        if (type.IsEnum) return node.AsEnum(type);
        if (OwnForm(type) is { } ownForm) return ownForm(node);
        if (typeof(Type).IsAssignableFrom(type)) return Types.Find(node.AsText(), typeof(object), node);
        if (typeof(EngineObject).IsAssignableFrom(type)) return References.Find(type, node, here);
        if (typeof(AssetReference).IsAssignableFrom(type)) return ReadReference(type, node);
        if (type.IsArray) return ReadArray(type.GetElementType()!, node, here);
        if (node.Kind == NodeKind.List) return ReadCollection(type, node, here);
        if (DictionaryShape(type) is { } shape && node.Member("type") is null) return ReadDictionary(type, shape, node, here);
        if (node.Kind == NodeKind.Text && (type.IsInterface || type == typeof(object) || type.IsAbstract)) return References.Find(type, node, here);
        if (type == typeof(object)) return Plain(node);
        if (node.Kind != NodeKind.Record && Array.Find(FieldTable.ArrayOf(type), field => field.IsBrief) is { } brief) node = node.AsRecord((brief.Name, node));
        if (node.Kind != NodeKind.Record) throw node.Wrong($"A {TypeNames.Written(type)} belongs here, written as a record, not {node}.");

        var made = node.Member("type") is { } named ? Types.Find(named.AsText(), type, named) : type;
        var record = current?.GetType() == made ? current : New(made, node);
        Fill(record, node, here, "type");
        return record;
    }

    /// <summary>A new value with the defaults of its type.</summary>
    static object New(Type type, ContentNode node)
    {
        if (type.IsAbstract || type.IsInterface)
            throw node.Wrong($"Say which {TypeNames.Written(type)} is meant: \"type\": \"…\".");
        if (typeof(EngineObject).IsAssignableFrom(type)) throw node.Wrong($"A {TypeNames.Written(type)} is named here, not written out.");
        if (typeof(Delegate).IsAssignableFrom(type)) throw node.Wrong("Code alone can set this field.");
        return FieldDefaults.Complete(Factory.New(type));
    }

    static AssetReference ReadReference(Type type, ContentNode node)
    {
        var reference = (AssetReference)Factory.New(type);
        reference.RuntimeKey = node.AsText();
        return Assets.Find(reference.AssetType, reference.RuntimeKey) is not null ? reference
            : throw node.Wrong($"There is no {TypeNames.Written(reference.AssetType)} {reference.RuntimeKey}.");
    }

    object ReadArray(Type itemType, ContentNode node, Whereabouts here)
    {
        var items = node.AsList();
        var array = Array.CreateInstance(itemType, items.Count);
        for (var i = 0; i < items.Count; i++)
            try { array.SetValue(Read(itemType, items[i], null, here), i); }
            catch (ContentException error) { Report(error); }
        return array;
    }

    object ReadCollection(Type type, ContentNode node, Whereabouts here)
    {
        var shape = ShapeOf(type, typeof(ICollection<>)) ?? ShapeOf(type, typeof(IEnumerable<>))
            ?? throw node.Wrong($"A {TypeNames.Written(type)} belongs here, not a list.");
        var itemType = shape.GetGenericArguments()[0];
        var made = type.IsInterface ? typeof(List<>).MakeGenericType(itemType) : type;
        if (!type.IsAssignableFrom(made)) throw node.Wrong($"A {TypeNames.Written(type)} cannot be written as a list.");

        var collection = Factory.New(made);
        var add = made.GetMethod("Add", [itemType]) ?? typeof(ICollection<>).MakeGenericType(itemType).GetMethod("Add")!;
        foreach (var item in node.AsList())
            try { add.Invoke(collection, [Read(itemType, item, null, here)]); }
            catch (ContentException error) { Report(error); }
        return collection;
    }

    object ReadDictionary(Type type, Type shape, ContentNode node, Whereabouts here)
    {
        var (keyType, valueType) = (shape.GetGenericArguments()[0], shape.GetGenericArguments()[1]);
        var made = type.IsInterface ? typeof(Dictionary<,>).MakeGenericType(keyType, valueType) : type;
        var dictionary = Factory.New(made);
        var set = shape.GetProperty("Item") ?? typeof(IDictionary<,>).MakeGenericType(keyType, valueType).GetProperty("Item")!;
        foreach (var (name, value) in node.Members)
            try { set.SetValue(dictionary, Read(valueType, value, null, here), [ReadKey(keyType, name, value, here)]); }
            catch (ContentException error) { Report(error); }
        return dictionary;
    }

    static object ReadKey(Type type, string name, ContentNode node, Whereabouts here)
    {
        if (type == typeof(string)) return name;
        if (type.IsEnum) return Enum.IsDefined(type, name) ? Enum.Parse(type, name) : throw node.Wrong($"{type.Name} has no {name}.");
        if (typeof(EngineObject).IsAssignableFrom(type) || type.IsInterface) return References.Find(type, name, node, here)!;
        try { return Convert.ChangeType(name, type, CultureInfo.InvariantCulture); }
        catch (Exception) { throw node.Wrong($"{name} is no {TypeNames.Written(type)}."); }
    }

    static Type? DictionaryShape(Type type) => ShapeOf(type, typeof(IDictionary<,>)) ?? ShapeOf(type, typeof(IReadOnlyDictionary<,>));

    static Type? ShapeOf(Type type, Type open)
    {
        if (type.IsGenericType && type.GetGenericTypeDefinition() == open) return type;
        foreach (var face in type.GetInterfaces())
            if (face.IsGenericType && face.GetGenericTypeDefinition() == open) return face;
        return null;
    }

    static object Plain(ContentNode node) => node.Kind switch
    {
        NodeKind.Bool => node.AsBool(),
        NodeKind.Number => int.TryParse(node.ToString(), CultureInfo.InvariantCulture, out var whole) ? whole : node.AsFloat(),
        _ => throw node.Wrong("Say which type is meant: \"type\": \"…\"."),
    };

    static readonly Dictionary<Type, Func<ContentNode, object>> simple = new()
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
        [typeof(char)] = node => node.AsText() is [var only] ? only : throw node.Wrong("One character belongs here."),
        [typeof(TimeSpan)] = node => Parsed<TimeSpan>(node),
        [typeof(DateTime)] = node => Parsed<DateTime>(node),
        [typeof(DateTimeOffset)] = node => Parsed<DateTimeOffset>(node),
        [typeof(Vector2)] = node => node.AsNumbers(2, 2) is var n ? new Vector2(n[0], n[1]) : default,
        [typeof(Vector3)] = node => Triple(node),
        [typeof(Vector4)] = node => node.AsNumbers(4, 4) is var n ? new Vector4(n[0], n[1], n[2], n[3]) : default,
        [typeof(Vector2Int)] = node => node.AsList() is [var x, var y] ? new Vector2Int(x.AsNumber<int>(), y.AsNumber<int>()) : throw node.Wrong("Two numbers belong here."),
        [typeof(Vector3Int)] = node => node.AsList() is [var x, var y, var z] ? new Vector3Int(x.AsNumber<int>(), y.AsNumber<int>(), z.AsNumber<int>()) : throw node.Wrong("Three numbers belong here."),
        [typeof(Quaternion)] = node => node.Kind == NodeKind.Number ? Rotations.AboutZ(node.AsFloat()) : Rotations.FromEuler(Triple(node)),
        [typeof(Rect)] = node => node.AsNumbers(4, 4) is var n ? new Rect(n[0], n[1], n[2], n[3]) : default,
        [typeof(Color)] = node => node.AsColor(),
        [typeof(Color32)] = node => (Color32)node.AsColor(),
    };

    static Vector3 Triple(ContentNode node)
    {
        var numbers = node.AsNumbers(2, 3);
        return new(numbers[0], numbers[1], numbers.Length > 2 ? numbers[2] : 0);
    }

    static T Parsed<T>(ContentNode node) where T : IParsable<T> =>
        T.TryParse(node.AsText(), CultureInfo.InvariantCulture, out var value) ? value : throw node.Wrong($"{node} is no {typeof(T).Name}.");

    static readonly ConcurrentDictionary<Type, Func<ContentNode, object>?> ownForms = new();

    static Func<ContentNode, object>? OwnForm(Type type) => ownForms.GetOrAdd(type, static type =>
    {
        if (!type.GetInterfaces().Any(face => face.IsGenericType && face.GetGenericTypeDefinition() == typeof(IContentValue<>) && face.GetGenericArguments()[0] == type)) return null;
        return typeof(ValueReader).GetMethod(nameof(ReadOwnForm), BindingFlags.Static | BindingFlags.NonPublic)!
            .MakeGenericMethod(type).CreateDelegate<Func<ContentNode, object>>();
    });

    static object ReadOwnForm<T>(ContentNode node) where T : IContentValue<T> => T.Read(node);

    static ContentException UnknownField(Type type, string name, ContentNode place) =>
        place.Wrong($"{TypeNames.Written(type)} has no field \"{name}\".{Spelling.Hint(name, FieldNames(type))}");

    static IEnumerable<string> FieldNames(Type type) =>
        FieldTable.ArrayOf(type).SelectMany(field => field.IsInlined ? FieldNames(field.Type) : [field.Name]);
}

/// <summary>Where in a tree a reference stands; its names are looked up from there outwards. Assets stand nowhere.</summary>
readonly record struct Whereabouts(SceneObject? Holder, SceneObject? Top);

/// <summary>Finds what a name in a content file refers to.</summary>
static class References
{
    public static object? Find(Type wanted, ContentNode node, Whereabouts here) => Find(wanted, node.AsText(), node, here);

    public static object? Find(Type wanted, string text, ContentNode node, Whereabouts here)
    {
        if (text.Length == 0) throw node.Wrong("A name belongs here; write null for none.");
        var isAsset = typeof(DataAsset).IsAssignableFrom(wanted);
        var inTree = here.Holder is null || isAsset ? null : Outwards(wanted, text, node, here);
        if (text[0] is '.' or '/') return inTree ?? throw NotFound(wanted, text, node);

        var assets = Assets.Matching(wanted, text);
        if (assets.Count > 1) throw node.Wrong($"Several assets are called {text}: {string.Join(", ", assets.Select(asset => asset.GetType().Name))}. Write the folder before the name.");
        if (inTree is not null && assets.Count > 0)
            throw node.Wrong($"{text} stands in this tree and is a blueprint too. Write ./{text} for the one here or the folder before the name for the other.");
        if (inTree is not null) return inTree;
        if (assets.Count > 0) return assets[0];
        return (here.Holder is null || isAsset ? null : Anywhere(wanted, text, node, here)) ?? throw NotFound(wanted, text, node);
    }

    static ContentException NotFound(Type wanted, string text, ContentNode node) => node.Wrong($"There is no {TypeNames.Written(wanted)} {text}.");

    // From the object itself up to the top of its tree, as names in code are found.
    static object? Outwards(Type wanted, string text, ContentNode node, Whereabouts here)
    {
        if (text[0] == '/') return Walk(here.Top!, text[1..], wanted, node);
        if (text[0] == '.') return Walk(here.Holder!, text, wanted, node);
        for (var at = here.Holder; at is not null; at = at.transform.Parent?.sceneObject)
        {
            if (Walk(at, text, wanted, node) is { } found) return found;
            if (at == here.Top) break;
        }
        return null;
    }

    static object? Anywhere(Type wanted, string text, ContentNode node, Whereabouts here)
    {
        var found = new HashSet<object>(ReferenceEqualityComparer.Instance);
        Search(here.Top!);
        if (found.Count > 1) throw node.Wrong($"{text} stands in this tree {found.Count} times; write the path that leads to it.");
        return found.FirstOrDefault();

        void Search(SceneObject at)
        {
            if (Walk(at, text, wanted, node) is { } match) found.Add(match);
            foreach (var child in at.transform.Children) Search(child.sceneObject);
        }
    }

    /// <summary>Follows a path such as <c>Look/Arm</c>, <c>../Body/SpriteRenderer</c> or <c>Collider#2</c>.</summary>
    static object? Walk(SceneObject from, string path, Type wanted, ContentNode node)
    {
        var at = from;
        Component? component = null;
        foreach (var step in path.Split('/'))
        {
            if (component is not null) return null;
            if (step is "." or "") continue;
            if (step == "..")
            {
                if (at.transform.Parent is not { } above) return null;
                at = above.sceneObject;
                continue;
            }
            if (ChildOf(at, step, node) is { } child) at = child;
            else if (ComponentOf(at, step) is { } found) component = found;
            else return null;
        }
        if (component is not null) return wanted.IsInstanceOfType(component) ? component : null;
        if (wanted.IsInstanceOfType(at)) return at;
        foreach (var candidate in at.ComponentList)
            if (wanted.IsInstanceOfType(candidate)) return candidate;
        return null;
    }

    public static SceneObject? ChildOf(SceneObject parent, string name, ContentNode node)
    {
        SceneObject? found = null;
        foreach (var child in parent.transform.Children)
        {
            if (child.name != name) continue;
            if (found is not null) throw node.Wrong($"{parent.name} has several children called {name}.");
            found = child.sceneObject;
        }
        return found;
    }

    /// <summary>The component of that type name; <c>#2</c> is the second one.</summary>
    public static Component? ComponentOf(SceneObject owner, string name)
    {
        var number = 1;
        if (name.IndexOf('#') is > 0 and var mark && int.TryParse(name.AsSpan(mark + 1), out number)) name = name[..mark];
        foreach (var component in owner.ComponentList)
            if (TypeNames.IsNamed(component.GetType(), name) && --number == 0) return component;
        return null;
    }
}
