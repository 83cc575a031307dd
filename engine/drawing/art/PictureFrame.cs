using System.Numerics;

namespace Engine;

/// <summary>
/// The size and origin of a picture. 100 art units are 1 world unit, and 1 art unit is 1 unit of the UI canvas. The view box can have any
/// convenient scale: if the file has a width and height, they are the size in art units; otherwise the view box is.
/// </summary>
/// <param name="Size">Width and height in world units.</param>
/// <param name="Pivot">The origin of the drawing as a share of the size, from the lower left. Parts rotate around it.</param>
/// <param name="Border">The width of the corners that a sliced sprite does not stretch, in world units; 0 for all other pictures.</param>
/// <param name="IsStamp">
/// Whether the picture is a stamp for the ground. Its drawing has two squares side by side: the left one has the colours that darken the
/// ground, with white for no change, and the right one the shape that is cut out. This way, a stamp can also darken the ground where it
/// doesn't cut.
/// </param>
/// <param name="Density">
/// Pixels per world unit. <c>data-density</c> raises it for art that is seen large and lowers it for soft backdrops.
/// </param>
/// <param name="ShaderScale">
/// For a picture that shaders draw over the ground: the largest factor by which they enlarge it, from <c>data-shader-scale</c>. The picture
/// then gets no more pixels than are visible. 0 if unknown.
/// </param>
/// <param name="IsSoft">
/// Whether the picture is only a gradient, from <c>data-soft</c>. It looks the same without mipmaps, which software takes long to choose
/// from.
/// </param>
public readonly record struct PictureFrame(
    Vector2 Size, Vector2 Pivot, float Border, bool IsStamp, float Density, float ShaderScale = 0, bool IsSoft = false)
{
    public const float ArtUnitsPerWorldUnit = 100;
    public const float DefaultDensity = 120;

    /// <summary>Reads the frame from the first element, without parsing the drawing.</summary>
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
            file.Number("data-shader-scale"),
            file["data-soft"] == "true");
    }
}
