using System.Collections;
using System.Globalization;
using System.Reflection;

namespace Engine;

/// <summary>
/// Makes a static method available as a command in play scripts. Its parameters can be strings, numbers, enums and assets, which are
/// written by name. If it returns a bool, it is called every frame until it returns true or the script times out. If it returns an <see
/// cref="IEnumerator"/>, one step is run per frame. If the last parameter is called <c>text</c>, it gets the rest of the line.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class PlayCommandAttribute(string name) : Attribute
{
    public string Name => name;
}

/// <summary>Finds the methods with a <see cref="PlayCommandAttribute"/> and converts a script's words to their arguments.</summary>
static class PlayCommands
{
    static readonly Lazy<Dictionary<string, MethodInfo>> _methods = new(() => (
        from assembly in AppDomain.CurrentDomain.GetAssemblies()
        where !assembly.IsDynamic && assembly.GetReferencedAssemblies().Any(used => used.Name == nameof(Engine))
        from method in MethodTable.MarkedWith<PlayCommandAttribute>(assembly)
        select method).ToDictionary(method => method.GetCustomAttribute<PlayCommandAttribute>()!.Name));

    /// <summary>Returns a function that runs the command and returns whether it has finished.</summary>
    public static Func<bool> Bind(string name, string[] words)
    {
        if (!_methods.Value.TryGetValue(name, out var method))
            throw new FormatException("there is no such command, or it takes other words.");
        var parameters = method.GetParameters();
        if (words.Length > parameters.Length && parameters is [.., { Name: "text" }])
            words = [.. words[..(parameters.Length - 1)], string.Join(' ', words[(parameters.Length - 1)..])];
        if (words.Length > parameters.Length || words.Length < parameters.Count(parameter => !parameter.IsOptional))
            throw new FormatException($"write it as: {name} {string.Join(' ', parameters.Select(Usage))}");

        object?[] arguments =
            [.. parameters.Select((parameter, i) => i < words.Length ? Parse(words[i], parameter.ParameterType) : parameter.DefaultValue)];
        if (method.ReturnType != typeof(IEnumerator)) return () => Call() is not false;
        var steps = (IEnumerator)Call()!;
        return () => !steps.MoveNext();

        object? Call() => method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, arguments, null);
    }

    static string Usage(ParameterInfo parameter) => parameter.IsOptional ? $"[{parameter.Name}]" : parameter.Name!;

    static object Parse(string word, Type type)
    {
        if (type.IsAssignableTo(typeof(EngineObject)))
            return Assets.Find(type, word) ?? throw new FormatException($"there is no {type.Name} called {word}.");
        if (!type.IsEnum) return Convert.ChangeType(word, type, CultureInfo.InvariantCulture);
        return Enum.TryParse(type, word, ignoreCase: true, out var value) ? value
            : throw new FormatException($"{word} is none of {string.Join(", ", Enum.GetNames(type))}.");
    }
}
