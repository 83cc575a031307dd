using System.Reflection;

namespace Engine;

/// <summary>
/// The types that content files may name: those declared in the assemblies of the engine and the game, by their simple
/// name, nested ones also as <c>Outer.Inner</c>, generic ones closed as <c>Box&lt;int&gt;</c>.
/// </summary>
public sealed class TypeNames
{
    static readonly Dictionary<string, Type> plain = new()
    {
        ["bool"] = typeof(bool), ["int"] = typeof(int), ["long"] = typeof(long), ["float"] = typeof(float),
        ["double"] = typeof(double), ["string"] = typeof(string),
        ["Vector2"] = typeof(Vector2), ["Vector3"] = typeof(Vector3), ["Vector4"] = typeof(Vector4), ["Quaternion"] = typeof(Quaternion),
    };

    readonly Dictionary<string, List<Type>> byName = [];

    public TypeNames(IEnumerable<Assembly> assemblies)
    {
        foreach (var assembly in assemblies.Distinct())
            foreach (var type in assembly.GetTypes())
            {
                if (type.Name.StartsWith('<')) continue;
                All.Add(type);
                var name = SimpleName(type);
                Add(name, type);
                for (var outer = type.DeclaringType; outer is not null; outer = outer.DeclaringType)
                    Add(name = SimpleName(outer) + "." + name, type);
            }
    }

    public List<Type> All { get; } = [];

    void Add(string name, Type type)
    {
        if (byName.TryGetValue(name, out var known)) known.Add(type);
        else byName[name] = [type];
    }

    public static string SimpleName(Type type)
    {
        var end = type.Name.IndexOf('`');
        return end < 0 ? type.Name : type.Name[..end];
    }

    /// <summary>A type as people write it: <c>Box&lt;int&gt;</c>.</summary>
    public static string Written(Type type)
    {
        foreach (var (name, known) in plain)
            if (known == type) return name;
        if (type.IsArray) return Written(type.GetElementType()!) + "[]";
        var arguments = type.GetGenericArguments();
        return arguments.Length == 0 ? type.Name : $"{SimpleName(type)}<{string.Join(", ", arguments.Select(Written))}>";
    }

    /// <summary>Whether the type, one of its bases or one of its interfaces bears the simple name.</summary>
    public static bool IsNamed(Type type, string name)
    {
        for (var at = type; at is not null; at = at.BaseType)
            if (SimpleName(at) == name) return true;
        foreach (var face in type.GetInterfaces())
            if (SimpleName(face) == name) return true;
        return false;
    }

    /// <summary>The plain types of that name which fit where they are wanted.</summary>
    public List<Type> Named(string name, Type wanted) =>
        byName.TryGetValue(name, out var found) ? found.FindAll(type => wanted.IsAssignableFrom(type) && !type.ContainsGenericParameters) : [];

    /// <summary>The one type of that name which fits where it is wanted.</summary>
    public Type Find(string text, Type wanted, ContentNode node)
    {
        var fitting = Candidates(text, node).Where(type => wanted.IsAssignableFrom(type)).ToList();
        // A plain type may have a generic namesake.
        if (fitting.Count > 1) fitting.RemoveAll(type => type.ContainsGenericParameters);
        if (fitting.Count == 1) return fitting[0];
        if (fitting.Count > 1) throw node.Wrong($"There are several types named {text}; write the outer type before it, as in Outer.{text}.");
        throw node.Wrong(Candidates(text, node).Any() ? $"{text} is no {Written(wanted)}." : $"There is no type {text}.");
    }

    /// <summary>Every declared type of that name, generic ones open unless the text closes them.</summary>
    public IEnumerable<Type> Candidates(string text, ContentNode node)
    {
        text = text.Trim();
        if (plain.TryGetValue(text, out var simple)) return [simple];
        var open = text.IndexOf('<');
        if (open < 0) return byName.TryGetValue(text, out var found) ? found : [];
        if (!text.EndsWith('>')) throw node.Wrong($"{text} lacks its closing >.");

        var arguments = Split(text[(open + 1)..^1]).Select(argument => Find(argument, typeof(object), node)).ToArray();
        return byName.TryGetValue(text[..open], out var generic)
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
