using System.Globalization;
using System.Numerics;
using System.Text;

namespace Engine;

/// <summary>
/// How large a picture is and where its origin lies.
/// 100 art units are 1 world unit, and 1 art unit is 1 unit of the UI canvas. The view box may be drawn at any
/// convenient scale: where the file gives width and height, those are the art units; without them the view box is.
/// </summary>
/// <param name="Size">Width and height in world units.</param>
/// <param name="Pivot">The origin of the drawing as a share of the size, from the lower left; a part turns about it.</param>
/// <param name="Border">Width of the corners that a sliced sprite keeps unstretched, in world units; 0 for all others.</param>
/// <param name="IsStamp">
/// Whether the picture is a stamp for the ground. Its drawing holds two squares side by side: the left one is the
/// colour that darkens the ground, white where nothing changes, and what stands in the right one is cut out.
/// Only so can a stamp darken where it doesn't cut.
/// </param>
/// <param name="Density">Pixels per world unit. <c>data-density</c> raises it for art that is seen large and lowers it for soft backdrops.</param>
public readonly record struct PictureFrame(Vector2 Size, Vector2 Pivot, float Border, bool IsStamp, float Density)
{
    public const float ArtUnitsPerWorldUnit = 100;
    public const float DefaultDensity = 120;

    /// <summary>Reads the frame off the first element; the drawing itself is not parsed.</summary>
    internal static PictureFrame Read(byte[] svg, string path)
    {
        var attributes = AttributesOf(svg);
        var box = attributes.GetValueOrDefault("viewBox", "").Split([' ', ','], StringSplitOptions.RemoveEmptyEntries);
        if (box.Length != 4) throw new InvalidDataException($"The picture {path} has no view box of four numbers.");

        var origin = new Vector2(Number(box[0]), Number(box[1]));
        var drawn = new Vector2(Number(box[2]), Number(box[3]));
        if (drawn.X <= 0 || drawn.Y <= 0) throw new InvalidDataException($"The view box of the picture {path} is empty.");

        var size = new Vector2(
            attributes.GetValueOrDefault("width") is { } width ? Number(width) : drawn.X,
            attributes.GetValueOrDefault("height") is { } height ? Number(height) : drawn.Y);
        var border = attributes.GetValueOrDefault("data-border") is { } corner ? Number(corner) * size.X / drawn.X : 0;

        var isStamp = attributes.GetValueOrDefault("data-stamp") == "true";
        if (isStamp) (size.X, drawn.X) = (size.X / 2, drawn.X / 2);

        var density = attributes.GetValueOrDefault("data-density") is { } pixels ? Number(pixels) : DefaultDensity;
        if (density <= 0) throw new InvalidDataException($"The data-density of the picture {path} must be above 0.");

        return new PictureFrame(
            size / ArtUnitsPerWorldUnit,
            new Vector2(-origin.X / drawn.X, 1 + origin.Y / drawn.Y),
            border / ArtUnitsPerWorldUnit,
            isStamp,
            density);

        float Number(string text) => float.TryParse(text, CultureInfo.InvariantCulture, out var number)
            ? number
            : throw new InvalidDataException($"'{text}' in the first line of the picture {path} is not a number.");
    }

    /// <summary>The attributes of the first element. An XML reader would take 4 MB for them, and more time at each start.</summary>
    static Dictionary<string, string> AttributesOf(ReadOnlySpan<byte> svg)
    {
        var found = new Dictionary<string, string>();
        var start = svg.IndexOf("<svg"u8);
        var rest = start < 0 ? default : svg[(start + "<svg".Length)..];
        while (rest.IndexOfAny((byte)'=', (byte)'>') is >= 0 and var end && rest[end] == '=')
        {
            var name = Encoding.UTF8.GetString(rest[..end]).Trim();
            rest = rest[(end + 1)..].TrimStart(" \t\r\n"u8);
            var length = rest.IsEmpty ? -1 : rest[1..].IndexOf(rest[0]);
            if (length < 0) break;
            found[name] = Encoding.UTF8.GetString(rest.Slice(1, length));
            rest = rest[(length + 2)..];
        }
        return found;
    }
}
