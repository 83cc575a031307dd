namespace Engine;

/// <summary>
/// A picture with four bytes per pixel: red, green, blue and alpha, row by row from the top. The colours are not premultiplied. Transparent
/// pixels have the colour of the nearest visible one, so that filtering and mipmaps don't show a line around soft edges.
/// </summary>
public sealed record PixelImage(int Width, int Height, byte[] Rgba);
