using System.Globalization;

namespace Engine;

/// <summary>The colours that content names in <c>"colors"</c> files.</summary>
public static class Palette
{
    internal static readonly NamedValues<Color> Names = new("colour");

    static Palette() => Statics.OnReset(Names.Clear);

    /// <summary>Returns the colour of that name; throws if there is none.</summary>
    public static Color Get(string name) => Names.Get(name);

    /// <summary>Reads <c>"#rrggbb"</c>, <c>"#rrggbbaa"</c>, <c>"Night"</c>, or with an opacity <c>"Night 90%"</c>.</summary>
    internal static Color Read(ContentNode node)
    {
        var text = node.AsText();
        if (text.StartsWith('#'))
            return Color.TryParse(text, out var color) ? color
                : throw node.Wrong($"{node} is not a colour. Write \"#rrggbb\" or \"#rrggbbaa\".");
        if (text.Split(' ') is not [var name, var opacity]) return Names.Find(text, node);

        return opacity.EndsWith('%') && float.TryParse(opacity[..^1], CultureInfo.InvariantCulture, out var percent)
            && percent is >= 0 and <= 100
            ? Names.Find(name, node).WithAlpha(percent / 100)
            : throw node.Wrong($"Invalid opacity in {node}. Write it as in \"{name} 50%\".");
    }
}

/// <summary>The drawing orders that content names in <c>"orders"</c> files. A higher order is drawn in front.</summary>
public static class DrawOrders
{
    internal static readonly NamedValues<int> Names = new("drawing order");

    static DrawOrders() => Statics.OnReset(Names.Clear);

    /// <summary>Returns the order of that name; throws if there is none.</summary>
    public static int Get(string name) => Names.Get(name);

    /// <summary>Reads a number, <c>"Unit"</c>, or with an offset <c>"Unit+1"</c>.</summary>
    internal static int Read(ContentNode node)
    {
        if (node.Kind != NodeKind.Text) return node.AsNumber<int>();
        var text = node.AsText();
        var sign = text.AsSpan().IndexOfAny('+', '-');
        if (sign < 0) return Names.Find(text, node);

        return int.TryParse(text.AsSpan(sign), CultureInfo.InvariantCulture, out var offset)
            ? Names.Find(text[..sign], node) + offset
            : throw node.Wrong($"Invalid offset in {node}. Write it as in \"{text[..sign]}+1\".");
    }
}

/// <summary>Marks an authored <c>int</c> that content may write as a name from <see cref="DrawOrders"/>.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class DrawOrderAttribute : Attribute;

/// <summary>A table of named constants, which any number of content files add to.</summary>
sealed class NamedValues<T>(string kind)
{
    readonly Dictionary<string, (T Value, ContentNode Definition)> _entries = [];

    public void Clear() => _entries.Clear();

    public void Define(string name, T value, ContentNode definition)
    {
        if (name.Length == 0 || !name.All(char.IsLetterOrDigit))
            throw definition.Wrong($"The name of a {kind} may only have letters and digits.");
        if (_entries.TryGetValue(name, out var first))
            throw definition.Wrong($"Duplicate {kind} \"{name}\", also defined in {first.Definition.Place}. Rename one of them.");
        _entries[name] = (value, definition);
    }

    public T Get(string name) =>
        _entries.TryGetValue(name, out var entry) ? entry.Value : throw new KeyNotFoundException($"Unknown {kind} \"{name}\".");

    public T Find(string name, ContentNode use) =>
        _entries.TryGetValue(name, out var entry) ? entry.Value
            : throw use.Wrong($"Unknown {kind} \"{name}\".{Spelling.Hint(name, _entries.Keys)}");
}
