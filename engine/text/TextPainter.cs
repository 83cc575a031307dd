namespace Engine;

/// <summary>Adds the characters of a layout to a mesh. They are aligned to whole pixels so that they are sharp.</summary>
static class TextPainter
{
    /// <summary>Above this font size in pixels, an offset by a quarter of a pixel is not visible.</summary>
    const float ShiftedUpTo = 40;

    /// <param name="outline">The width of the outline around all characters; 0 for none.</param>
    /// <param name="pixels">The number of pixels per unit.</param>
    public static void Paint(CanvasMesh mesh, TextLayout layout, Rect area, Alignment alignment, Color color, float outline,
        Color outlineColor, float pixels)
    {
        // Draw all outlines below all characters, so that none covers its neighbour.
        if (outline > 0) Paint(mesh, layout, area, alignment, outlineColor.WithAlpha(outlineColor.A * color.A),
            (int)MathF.Round(outline * pixels * 4), pixels);
        Paint(mesh, layout, area, alignment, color, 0, pixels);
    }

    static void Paint(CanvasMesh mesh, TextLayout layout, Rect area, Alignment alignment, Color color, int stroke, float pixels)
    {
        var top = area.Max.Y - (area.Height - layout.Size.Y) * alignment.Down();
        foreach (ref readonly var line in layout.Lines)
        {
            var start = area.X + (area.Width - line.Width) * alignment.X();
            var baseline = top - line.Ascent;
            top -= line.Height;
            foreach (ref readonly var letter in layout.LettersOf(line))
            {
                if (letter.Character is ' ' or TextLayout.NoBreakSpace) continue;
                var size = letter.Size * pixels;
                var place = (start + letter.X) * pixels;
                var quarters = size < ShiftedUpTo ? (int)MathF.Round(place * 4) : (int)MathF.Round(place) * 4;
                var picture = LetterAtlas.Get(letter.Face, letter.Character, Math.Max(4, (int)MathF.Round(size * 4)), stroke, quarters & 3);
                if (picture.Size.X == 0) continue;

                var corner = new Vector2(quarters >> 2, MathF.Round((baseline + letter.Y) * pixels)) + picture.Place;
                var tint = stroke == 0 && letter.Color is { } own ? own : (Color32)color;
                if (letter.Color is { } faded && stroke == 0) tint.A = (byte)(faded.A * color.A);
                if (letter.Alpha < 1) tint.A = (byte)(tint.A * letter.Alpha);
                mesh.AddQuad(new(corner / pixels, picture.Size / pixels), picture.Uv, tint);
            }
        }
    }
}
