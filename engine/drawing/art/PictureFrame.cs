using System.Numerics;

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
/// <param name="ShaderScale">
/// For a picture that shaders lay over the ground: how many times larger than itself they show it at most. With that, from
/// <c>data-shader-scale</c>, it is no finer than the window can show it. 0 if it is not known.
/// </param>
public readonly record struct PictureFrame(Vector2 Size, Vector2 Pivot, float Border, bool IsStamp, float Density, float ShaderScale = 0)
{
    public const float ArtUnitsPerWorldUnit = 100;
    public const float DefaultDensity = 120;

    /// <summary>Reads the frame off the first element; the drawing itself is not parsed.</summary>
    internal static PictureFrame Read(byte[] svg, string path)
    {
        try { return Read(svg); }
        catch (InvalidDataException error) { throw new InvalidDataException($"The picture {path} is faulty: {error.Message}", error); }
    }

    static PictureFrame Read(ReadOnlySpan<byte> svg)
    {
        var file = SvgElement.ReadFirst(svg);
        var box = SvgElement.ToNumbers(file["viewBox"] ?? "");
        if (box.Length != 4) throw new InvalidDataException("It has no view box of four numbers.");

        var (origin, drawn) = (new Vector2(box[0], box[1]), new Vector2(box[2], box[3]));
        if (drawn.X <= 0 || drawn.Y <= 0) throw new InvalidDataException("Its view box is empty.");

        var size = new Vector2(file.Number("width", drawn.X), file.Number("height", drawn.Y));
        var border = file.Number("data-border") * size.X / drawn.X;

        var isStamp = file["data-stamp"] == "true";
        if (isStamp) (size.X, drawn.X) = (size.X / 2, drawn.X / 2);

        var density = file.Number("data-density", DefaultDensity);
        if (density <= 0) throw new InvalidDataException("Its data-density must be above 0.");

        return new PictureFrame(
            size / ArtUnitsPerWorldUnit,
            new Vector2(-origin.X / drawn.X, 1 + origin.Y / drawn.Y),
            border / ArtUnitsPerWorldUnit,
            isStamp,
            density,
            file.Number("data-shader-scale"));
    }
}
