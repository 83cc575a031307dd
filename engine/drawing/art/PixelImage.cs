namespace Engine;

/// <summary>
/// A picture as pixels: four bytes each, red, green, blue and alpha, row by row from the top.
/// Colours are not multiplied by alpha, and transparent pixels carry the colour of the nearest visible one,
/// so that filtering and smaller copies of the texture never pull a dark or light line around a soft edge.
/// </summary>
public sealed record PixelImage(int Width, int Height, byte[] Rgba);
