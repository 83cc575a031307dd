using System.Globalization;
using System.Text;

namespace Engine;

/// <summary>
/// An element of an SVG file with its children. Text is ignored, because the game's pictures don't use it. An XML reader would take 4 MB
/// and slow down each start.
/// </summary>
sealed class SvgElement(string name, Dictionary<string, string> attributes)
{
    public string Name => name;
    public IEnumerable<string> Attributes => attributes.Keys;
    public List<SvgElement> Children { get; } = [];

    public string? this[string attribute] => attributes.GetValueOrDefault(attribute);

    public float Number(string attribute, float other = 0) => attributes.TryGetValue(attribute, out var text) ? ToNumber(text) : other;

    public static float ToNumber(string text) => float.TryParse(text, CultureInfo.InvariantCulture, out var number)
        ? number
        : throw new InvalidDataException($"'{text}' is not a number.");

    public static float[] ToNumbers(string text) =>
        Array.ConvertAll(text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries), ToNumber);

    /// <summary>Reads a whole file and returns the root element.</summary>
    public static SvgElement Read(ReadOnlySpan<byte> svg)
    {
        var open = new Stack<SvgElement>();
        while (svg.IndexOf((byte)'<') is >= 0 and var start)
        {
            svg = svg[(start + 1)..];
            if (svg.StartsWith("!--"u8)) svg = After(svg, "-->"u8);
            else if (svg.StartsWith("?"u8) || svg.StartsWith("!"u8)) svg = After(svg, ">"u8);
            else if (svg.StartsWith("/"u8))
            {
                var name = Encoding.UTF8.GetString(svg[1..svg.IndexOf((byte)'>')]).Trim();
                if (!open.TryPop(out var closed)) throw new InvalidDataException($"</{name}> closes nothing.");
                if (closed.Name != name) throw new InvalidDataException($"<{closed.Name}> is closed by </{name}>.");
                if (open.Count == 0) return closed;
            }
            else
            {
                var element = ReadTag(ref svg, out var isClosed);
                if (open.TryPeek(out var parent)) parent.Children.Add(element);
                if (!isClosed) open.Push(element);
                else if (open.Count == 0) return element;
            }
        }
        throw new InvalidDataException(open.TryPeek(out var unclosed) ? $"<{unclosed.Name}> is never closed." : "It has no elements.");
    }

    /// <summary>Reads the root element without its children.</summary>
    public static SvgElement ReadFirst(ReadOnlySpan<byte> svg)
    {
        svg = After(svg, "<svg"u8, keepsIt: true)[1..];
        return ReadTag(ref svg, out _);
    }

    /// <summary>Reads a tag from after its &lt; up to and including its &gt;.</summary>
    static SvgElement ReadTag(ref ReadOnlySpan<byte> rest, out bool isClosed)
    {
        var end = rest.IndexOfAny(" \t\r\n/>"u8);
        var name = Encoding.UTF8.GetString(rest[..Math.Max(end, 0)]);
        var attributes = new Dictionary<string, string>();
        while (end >= 0)
        {
            rest = rest[end..].TrimStart(" \t\r\n"u8);
            isClosed = rest.StartsWith("/>"u8);
            if (isClosed || rest.StartsWith(">"u8))
            {
                rest = rest[(isClosed ? 2 : 1)..];
                return new(name, attributes);
            }
            if (rest.IndexOf((byte)'=') is not (> 0 and var equals)) break;
            var key = Encoding.UTF8.GetString(rest[..equals]).Trim();
            rest = rest[(equals + 1)..].TrimStart(" \t\r\n"u8);
            var length = rest.IsEmpty ? -1 : rest[1..].IndexOf(rest[0]);
            if (length < 0) break;
            attributes[key] = Encoding.UTF8.GetString(rest.Slice(1, length));
            end = length + 2;
        }
        throw new InvalidDataException($"The tag of <{name}> is cut short.");
    }

    static ReadOnlySpan<byte> After(ReadOnlySpan<byte> text, ReadOnlySpan<byte> mark, bool keepsIt = false) =>
        text.IndexOf(mark) is >= 0 and var at
            ? text[(at + (keepsIt ? 0 : mark.Length))..]
            : throw new InvalidDataException($"'{Encoding.UTF8.GetString(mark)}' is missing.");
}
