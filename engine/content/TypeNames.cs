using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>
/// The types that content files may name: those declared in the assemblies of the engine and the game, by their simple
/// name, nested ones also as <c>Outer.Inner</c>, generic ones closed as <c>Box&lt;int&gt;</c>. A type in a nested
/// namespace that shares its name with another is written with the namespace's last word, as <c>Inner.Type</c>.
/// </summary>
public sealed class TypeNames
{
    static readonly Dictionary<string, Type> _plain = new()
    {
        ["bool"] = typeof(bool), ["int"] = typeof(int), ["long"] = typeof(long), ["float"] = typeof(float),
        ["double"] = typeof(double), ["string"] = typeof(string),
        ["Vector2"] = typeof(Vector2), ["Vector3"] = typeof(Vector3), ["Vector4"] = typeof(Vector4), ["Quaternion"] = typeof(Quaternion),
    };

    static readonly ConcurrentDictionary<string, TypeNames> _cache = new();
    static readonly ConcurrentDictionary<Type, HashSet<string>> _aliases = new();

    readonly Dictionary<string, List<Type>> _byName = [];
    readonly ConcurrentDictionary<Type, Type[]> _implementations = new();
    readonly ConcurrentDictionary<(string Text, Type Wanted), Type> _resolved = new();

    public TypeNames(IEnumerable<Assembly> assemblies)
    {
        // Events may carry a sequence.
        Add(nameof(IEnumerable<>), typeof(IEnumerable<>));
        foreach (var loading in assemblies.Distinct().Select(assembly => Task.Run(assembly.GetTypes)).ToList())
            foreach (var type in loading.Result)
            {
                if (type.Name.StartsWith('<')) continue;
                All.Add(type);
                var name = SimpleName(type);
                Add(name, type);
                if (!type.IsNested && InnerNamespace(type) is { } inner) Add(inner + "." + name, type);
                for (var outer = type.DeclaringType; outer is not null; outer = outer.DeclaringType)
                    Add(name = SimpleName(outer) + "." + name, type);
            }
    }

    public List<Type> All { get; } = [];

    /// <summary>Returns the table for these assemblies, which is built once per process.</summary>
    internal static TypeNames Of(Assembly[] assemblies) =>
        _cache.GetOrAdd(string.Join(';', assemblies.Select(assembly => assembly.FullName)), _ => new(assemblies));

    /// <summary>Creates one instance of every class that implements <typeparamref name="T"/>.</summary>
    internal List<T> CreateAll<T>() =>
        [.. _implementations.GetOrAdd(typeof(T), face => [.. All.Where(type => !type.IsAbstract && face.IsAssignableFrom(type))])
            .Select(Factory.New).Cast<T>()];

    /// <summary>
    /// Reflects on the component types that the files name, which is most of what building a blueprint costs the first time. All others
    /// would take as much memory again.
    /// </summary>
    internal void ReadComponentTables(IEnumerable<ContentNode> files)
    {
        var texts = new HashSet<string>();
        foreach (var file in files) FindTexts(file, texts);
        foreach (var type in texts.SelectMany(text => Named(text, typeof(Component))))
        {
            CallbackTable.Of(type);
            foreach (var field in FieldTable.ArrayOf(type)) FieldTable.ArrayOf(field.Type);
        }
    }

    static void FindTexts(ContentNode node, HashSet<string> texts)
    {
        if (node.Kind == NodeKind.Text) texts.Add(node.AsText());
        if (node.Kind == NodeKind.List)
            foreach (var item in node.AsSpan()) FindTexts(item, texts);
        foreach (var (_, value) in node.MemberSpan) FindTexts(value, texts);
    }

    void Add(string name, Type type)
    {
        if (_byName.TryGetValue(name, out var known)) known.Add(type);
        else _byName[name] = [type];
    }

    static string? InnerNamespace(Type type) => type.Namespace?.LastIndexOf('.') is > 0 and var dot ? type.Namespace[(dot + 1)..] : null;

    public static string SimpleName(Type type)
    {
        var end = type.Name.IndexOf('`');
        return end < 0 ? type.Name : type.Name[..end];
    }

    /// <summary>A type as people write it: <c>Box&lt;int&gt;</c>.</summary>
    public static string Written(Type type)
    {
        foreach (var (name, known) in _plain)
            if (known == type) return name;
        if (type.IsArray) return Written(type.GetElementType()!) + "[]";
        var arguments = type.GetGenericArguments();
        return arguments.Length == 0 ? type.Name : $"{SimpleName(type)}<{string.Join(", ", arguments.Select(Written))}>";
    }

    /// <summary>What errors call an asset of the type.</summary>
    internal static string Kind(Type type) => type == typeof(SceneObject) ? "blueprint" : Written(type);

    /// <summary>Whether the type, one of its bases or one of its interfaces has that simple name.</summary>
    public static bool IsNamed(Type type, string name) => _aliases.GetOrAdd(type, static type =>
    {
        HashSet<string> names = [.. type.GetInterfaces().Select(SimpleName)];
        for (var at = type; at is not null; at = at.BaseType) names.Add(SimpleName(at));
        return names;
    }).Contains(name);

    /// <summary>Returns the non-generic types of that name that are assignable to the wanted type.</summary>
    public List<Type> Named(string name, Type wanted) =>
        _byName.TryGetValue(name, out var found)
            ? found.FindAll(type => wanted.IsAssignableFrom(type) && !type.ContainsGenericParameters) : [];

    /// <summary>Returns the one type of that name that is assignable to the wanted type; throws otherwise.</summary>
    public Type Find(string text, Type wanted, ContentNode node) =>
        _resolved.TryGetValue((text, wanted), out var known) ? known : _resolved[(text, wanted)] = Resolve(text, wanted, node);

    Type Resolve(string text, Type wanted, ContentNode node)
    {
        var fitting = Candidates(text, node).Where(type => wanted.IsAssignableFrom(type)).ToList();
        // A non-generic type wins over a generic one of the same name.
        if (fitting.Count > 1) fitting.RemoveAll(type => type.ContainsGenericParameters);
        if (fitting.Exists(type => InnerNamespace(type) is null)) fitting.RemoveAll(type => InnerNamespace(type) is not null);
        if (fitting.Count == 1) return fitting[0];
        if (fitting.Count > 1) throw node.Wrong($"Type \"{text}\" is ambiguous. Add the outer type, as in \"Outer.{text}\".");
        throw Candidates(text, node).Any() ? node.Wrong($"{text} is not a {Written(wanted)}.") : UnknownType(text, wanted, node);
    }

    /// <summary>Returns the class and the field for a name written as <c>Class.field</c>.</summary>
    internal (Type Class, AuthoredField Field) FindField(string name, ContentNode place)
    {
        var dot = name.LastIndexOf('.');
        if (dot < 0) throw place.Wrong($"\"{name}\" does not name a field. Write it as \"Class.field\".");
        var (className, fieldName) = (name[..dot], name[(dot + 1)..]);
        var classes = Candidates(className, place).ToList();
        if (classes.Count == 0) throw UnknownType(className, typeof(object), place);

        var owners = classes.FindAll(type => FieldTable.FindIgnoringCase(type, fieldName) is not null);
        // A generic class of the same name may only have inherited the field.
        if (owners.Find(type => !type.ContainsGenericParameters) is { } declaring) owners.RemoveAll(type => type.BaseType == declaring);
        return owners switch
        {
            [var only] => (only, FieldTable.FindIgnoringCase(only, fieldName)!),
            [] => throw ValueReader.UnknownField(classes[0], fieldName, place),
            _ => throw place.Wrong($"Type \"{className}\" is ambiguous. Add the outer type, as in \"Outer.{className}\"."),
        };
    }

    ContentException UnknownType(string name, Type wanted, ContentNode place) =>
        place.Wrong($"Unknown type \"{name}\".{Spelling.Hint(name, All.Where(wanted.IsAssignableFrom).Select(SimpleName))}");

    /// <summary>Returns all types of that name. Generic ones stay open unless the text gives their arguments.</summary>
    public IEnumerable<Type> Candidates(string text, ContentNode node)
    {
        text = text.Trim();
        if (_plain.TryGetValue(text, out var simple)) return [simple];
        var open = text.IndexOf('<');
        if (open < 0) return _byName.TryGetValue(text, out var found) ? found : [];
        if (!text.EndsWith('>')) throw node.Wrong($"Missing \">\" at the end of \"{text}\".");

        var arguments = Split(text[(open + 1)..^1]).Select(argument => Find(argument, typeof(object), node)).ToArray();
        return _byName.TryGetValue(text[..open], out var generic)
            ? generic.Where(type => type.IsGenericTypeDefinition && type.GetGenericArguments().Length == arguments.Length)
                .Select(type => Close(type, arguments)).OfType<Type>().ToList()
            : [];
    }

    static Type? Close(Type type, Type[] arguments)
    {
        try { return type.MakeGenericType(arguments); }
        catch (ArgumentException) { return null; }
    }

    static List<string> Split(string arguments)
    {
        var parts = new List<string>();
        int depth = 0, start = 0;
        for (var i = 0; i < arguments.Length; i++)
            if (arguments[i] == '<') depth++;
            else if (arguments[i] == '>') depth--;
            else if (arguments[i] == ',' && depth == 0)
            {
                parts.Add(arguments[start..i]);
                start = i + 1;
            }
        parts.Add(arguments[start..]);
        return parts;
    }
}
