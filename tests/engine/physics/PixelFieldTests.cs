/*
 * Checks the pixel field behind destructible sprites: how it is built from a sprite, how stamps
 * cut it, which emptied pixels it reports, and how it maps to world positions. Most tests make a
 * small field with one pixel per unit through Sprite, cut it with CutMinRGB and compare the pixels
 * or the picture that Rows makes of them. Indices run from the bottom left, row by row upwards.
 */
namespace Engine.Tests;

public class PixelFieldTests
{
    static DestructibleRenderer Sprite(int width = 4, int height = 4, Action<DestructibleRenderer>? set = null)
    {
        var made = new SceneObject("sprite");
        made.AddComponent<SpriteRenderer>().Sprite = new Sprite(new Texture(width, height), 1);
        var sprite = made.AddComponent<DestructibleRenderer>();
        sprite.PixelsPerUnit = 2; // one pixel per unit
        // The settings are applied before the field is built, so that they are in force from the
        // start.
        set?.Invoke(sprite);
        sprite.RebuildFast(0);
        return sprite;
    }

    /// <summary>
    /// The colours form a single row that is stretched over the size, so one colour fills the whole
    /// rectangle.
    /// </summary>
    static PaintRequest Stamp(Vector2 center, Vector2 size, params Color[] shape) =>
        new(PaintRequest.StampMatrix(center, size, 0), [.. shape.Select(color => (Color32)color)], new(shape.Length, 1), Color.White);

    [Fact]
    public void A_shape_is_solid_where_its_sprite_is_and_follows_a_new_one()
    {
        using var game = new HeadlessHost();
        var shape = new SceneObject("shape").AddComponent<DestructibleShape>();
        shape.transform.Position = new(10, 0, 0);
        shape.Shape = HalfSolid(0);
        Assert.False(shape.IsReady);

        shape.Rebuild();
        // The two pixels cover X from 9 to 10 and from 10 to 11, so the points lie in the middle
        // of each.
        Assert.True(shape.IsSolidAt(new(9.5f, 0)));
        Assert.False(shape.IsSolidAt(new(10.5f, 0)));

        // Once built, the field follows a new sprite without another call of Rebuild.
        shape.Shape = HalfSolid(1);
        Assert.False(shape.IsSolidAt(new(9.5f, 0)));
        Assert.True(shape.IsSolidAt(new(10.5f, 0)));

        shape.Shape = null;
        Assert.False(shape.IsReady);

        static Sprite HalfSolid(int side)
        {
            var pixels = new Color32[2];
            // The other pixel keeps the default value, with alpha 0, and so is a hole.
            pixels[side] = new(255, 255, 255);
            return new(Texture.Over(pixels, 2, 1, "half", TextureFilter.Pixels), 1);
        }
    }

    [Theory]
    // old pixel, stamp, range, mode, new pixel
    [InlineData("c8c8c8ff", "ffffffff", 0, PixelMode.Smooth, "c8c8c800")] // full white pixel: removed, with its colour kept
    [InlineData("c8c8c8ff", "64646480", 0, PixelMode.Smooth, "6464647f")] // half-transparent grey stamp: darker, and half removed
    [InlineData("c8c8c800", "00000080", 0, PixelMode.Smooth, "c8c8c800")] // empty pixels don't change
    [InlineData("c8c8c8ff", "6464647f", 0, PixelMode.Binary, "646464ff")]
    [InlineData("c8c8c8ff", "64646480", 0, PixelMode.Binary, "64646400")]
    [InlineData("c8c8c8f0", "646464ff", 64, PixelMode.Smooth, "646464b5")] // 15 / 64 of the stamp
    [InlineData("c8c8c8fa", "646464ff", 64, PixelMode.Smooth, "c8c8c8e7")] // 5 / 64, which is too little to darken it
    public void A_stamp_takes_alpha_and_leaves_the_darker_colour(string old, string stamp, int range, PixelMode mode, string expected)
    {
        using var game = new HeadlessHost();
        var sprite = Sprite(1, 1, sprite => (sprite.SolidRange, sprite.PixelMode) = (range, mode));
        sprite.Field!.Pixels[0] = Color.Parse(old);
        sprite.CutMinRGB([Stamp(default, Vector2.One, Color.Parse(stamp))]);
        // In binary mode the alpha left over decides: 255 - 127 = 128 becomes 255, while 255 - 128
        // = 127 becomes 0. With a range of 64, an old alpha of 240 is 15 below full, so 255 × 15 /
        // 64, cut to 59, is taken and 181 (b5) stays. From 250, 19 is taken and 231 (e7) stays.
        Assert.Equal(Color.Parse(expected), (Color)sprite.Field.Pixels[0]);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // with other shades than those of the stamp
    public void Long_rows_are_cut_like_single_pixels(bool hasShades)
    {
        using var game = new HeadlessHost();
        // The width is no multiple of 4, 8 or 16, so a row that is handled in blocks of such a
        // size leaves a rest.
        const int width = 21, height = 3;
        var random = new Random(1);
        // Alpha is 0, 127 or 254, which gives empty, less than half solid and solid pixels. The
        // fixed seed repeats the same ones in each run.
        Color32 Any() => new((byte)random.Next(256), (byte)random.Next(256), (byte)random.Next(256), (byte)(random.Next(3) * 127));
        var sprite = Sprite(width, height, sprite => sprite.MonitorsPixels = true);
        List<int> emptied = [], expectedEmptied = [];
        sprite.PixelsModified += emptied.AddRange;
        var pixels = sprite.Field!.Pixels;
        var stamp = new Color32[pixels.Length];
        Color32[]? shades = hasShades
            ? [.. Enumerable.Range(0, 256).Select(shade => new Color32((byte)(255 - shade), (byte)(shade / 2), 7, 9))] : null;
        var expected = new Color32[pixels.Length];
        for (var i = 0; i < pixels.Length; i++)
        {
            var (old, cut) = (pixels[i] = Any(), Any());
            stamp[i] = cut;
            // The stamp's red picks the shade, whose alpha of 9 is ignored in favour of the
            // stamp's. A red of 100 gives (155, 50, 7).
            if (shades?[cut.R] is { } shade) cut = new(shade.R, shade.G, shade.B, cut.A);
            expected[i] = old.A == 0 ? old
                : new(Math.Min(old.R, cut.R), Math.Min(old.G, cut.G), Math.Min(old.B, cut.B), (byte)Math.Max(0, old.A - cut.A));
            // A pixel counts as emptied when it falls below 128: 254 - 127 = 127 does, while an
            // old 127 was not solid before.
            if (old.A >= 128 && expected[i].A < 128) expectedEmptied.Add(i);
        }
        sprite.CutMinRGB([new(PaintRequest.StampMatrix(default, new(width, height), 0), stamp, new(width, height), Color.White, shades)]);
        Assert.Equal(expected, pixels);
        // The order counts too: the indices have to come in ascending order.
        Assert.Equal(expectedEmptied, emptied);
    }

    [Theory]
    [InlineData(0, "..##..####")] // disabled
    [InlineData(1, "..##..####")] // thicker than that
    [InlineData(2, "......####")]
    [InlineData(4, "......####")] // the rock continues beyond the field
    public void Holes_that_nearly_meet_leave_no_sliver(int thinWall, string expected)
    {
        using var game = new HeadlessHost();
        // The stamps clear columns 0 to 1 and 4 to 5, which leaves a wall of two pixels in columns
        // 2 and 3. It has to go from a thin wall of 2 on.
        var sprite = Sprite(10, 8, sprite => (sprite.ThinWall, sprite.MonitorsPixels) = (thinWall, true));
        var emptied = new HashSet<int>();
        // Add returns false for a pixel that is already in the set, so reporting one twice fails.
        sprite.PixelsModified += list => Assert.All(list, pixel => Assert.True(emptied.Add(pixel)));
        Color all = new(1, 1, 1);
        sprite.CutMinRGB([Stamp(new(-4, 0), new(2, 8), all)]);
        sprite.CutMinRGB([Stamp(new(0, 0), new(2, 8), all)]);
        Assert.All(Rows(sprite), row => Assert.Equal(expected, row));
        // The pixels of the removed sliver must be reported as well: 6 columns of 8 make 48,
        // against 32 when it stays.
        Assert.Equal(8 * expected.Count(pixel => pixel == '.'), emptied.Count);
    }

    [Fact]
    public void Blunt_teeth_stay_while_needles_and_crumbs_go()
    {
        using var game = new HeadlessHost();
        var sprite = Sprite(17, 10, sprite => sprite.ThinWall = 3);
        string[] before =
        [
            ".................",
            "..........##.....",
            "..........##.....",
            "..........##.....",
            "..........##.....",
            "..........##.....",
            "..##......##.....",
            "..##......##..##.",
            ".####.....##.....",
            "#################",
        ];
        // The text has its top row first and the field its bottom row, so the rows are flipped.
        // Pixel 0 comes from the first character of the last line.
        for (var i = 0; i < 170; i++) sprite.Field!.Pixels[i].A = before[9 - i / 17][i % 17] == '#' ? (byte)255 : (byte)0;
        // This takes about 3 of 255 alpha and so empties nothing by itself. It makes the cut cover
        // the whole field, and what vanishes was removed for being thin.
        sprite.CutMinRGB([Stamp(default, new(17, 10), new Color(1, 1, 1, 0.01f))]);
        // The short tooth stays although it is 2 wide and the limit is 3. The tall needle of the
        // same width goes down to the ground, and so does the loose crumb.
        string[] expected = [.. Enumerable.Repeat(new string('.', 17), 6), "..##.............", "..##.............", ".####............",
            new('#', 17)];
        Assert.Equal(expected, Rows(sprite));
    }

    /// <summary>
    /// The rows are reversed so that the top one comes first, as in the expected texts.
    /// </summary>
    static string[] Rows(DestructibleSprite sprite) =>
        [.. sprite.Field!.Pixels.Select(pixel => pixel.A < PixelField.SolidFrom ? '.' : '#').Chunk(sprite.Field.Width).Reverse()
            .Select(row => new string(row))];

    [Fact]
    public void Emptied_pixels_are_reported_once_for_all_stamps_of_a_batch()
    {
        using var game = new HeadlessHost();
        var sprite = Sprite(set: sprite => sprite.MonitorsPixels = true);
        var reports = new List<int[]>();
        sprite.PixelsModified += list => reports.Add([.. list]);
        Color all = new(1, 1, 1);
        sprite.CutMinRGB([Stamp(new(-1, -1), new(2, 2), all), Stamp(new(0, -1), new(2, 2), all), Stamp(new(50, 0), Vector2.One, all)]);
        // The first stamp empties 0, 1, 4 and 5. The second covers 1, 2, 5 and 6, of which 2 and 6
        // are new, and the third misses the field. That leaves 10 of 16 solid.
        Assert.Equal([0, 1, 4, 5, 2, 6], Assert.Single(reports));
        Assert.Equal(10, sprite.Field!.SolidCount);
        // Pixel 6 is column 2 in row 1, and whole pixel coordinates map to the centre of the
        // pixel.
        Assert.Equal(new(0.5f, -0.5f, 0), Vector3.Transform(new(6 % 4, 6 / 4, 0), sprite.PixelToWorld));
        // Outside the field alpha is 0, as in a hole.
        Assert.Equal((0, 255, 0), (sprite.AlphaAt(new(0.5f, -0.5f)), sprite.AlphaAt(new(0.5f, 0.5f)), sprite.AlphaAt(new(9, 9))));

        sprite.IsIndestructible = true;
        sprite.CutMinRGB([Stamp(default, new(9, 9), all)]);
        // Clear works on an indestructible sprite too. The cut after it finds no field, so neither
        // this one nor the one before adds a report.
        sprite.Clear();
        sprite.IsIndestructible = false;
        sprite.CutMinRGB([Stamp(default, new(9, 9), all)]);
        Assert.Single(reports);
        Assert.False(sprite.IsReady);
    }

    [Fact]
    public void A_field_measures_what_its_renderer_covers_and_follows_it()
    {
        using var game = new HeadlessHost();
        var sprite = Sprite(3, 5);
        sprite.PixelsPerUnit = 45;
        sprite.transform.Position = new(10, -20, 0);
        // Half of 45 pixels per unit gives 67.5 × 112.5, rounded up to 68 × 113, and the argument
        // 1 halves that again. OriginalSolidCount still counts at the size before this halving.
        sprite.RebuildFast(1);
        Assert.Equal((34, 57), (sprite.Field!.Width, sprite.Field.Height)); // 68 × 113, halved
        Assert.Equal(68 * 113, sprite.OriginalSolidCount);
        Assert.True(sprite.IsSolidAt(new(11.4f, -22.4f)));
        sprite.transform.Position = default;
        // The same field is asked through the new transform, without a rebuild.
        Assert.False(sprite.IsSolidAt(new(11.4f, -22.4f)));

        var picture = sprite.GetComponent<SpriteRenderer>()!;
        picture.Sprite!.Texture.Pixels.Fill(new(9, 9, 9));
        picture.Sprite.Texture[0, 0] = new(0, 0, 0, 0);
        sprite.Rebuild();
        // The cleared texel is the bottom left one, around (-1, -2).
        Assert.Equal((0, 255), (sprite.AlphaAt(new(-1, -2)), sprite.AlphaAt(new(0, -2))));
        // The sprite is dark grey now, but the field starts out white: it takes over the alpha and
        // not the colour.
        Assert.Equal(new Color32(255, 255, 255), sprite.Field.Pixels[^1]);
    }

    [Fact]
    public void The_texture_may_go_while_the_field_stays()
    {
        using var game = new HeadlessHost();
        var sprite = Sprite();
        sprite.CutMinRGB([Stamp(new(-1, -1), new(2, 2), new Color(1, 1, 1)),
            Stamp(new(1, 1), new(1, 2), new Color(0.4f, 0.4f, 0.4f, 0.2f))]);
        // The old texture is kept here to see that it is destroyed, and not just dropped by the
        // sprite.
        var old = sprite.AlphaTexture;
        Assert.True(old.IsAlive());
        Color32[] before = [.. sprite.Field!.Pixels];
        sprite.DestroyAlphaTexture();
        Assert.True(!old.IsAlive() && !sprite.AlphaTexture.IsAlive() && sprite.IsReady);
        Assert.Equal(before, sprite.Field.Pixels);

        // Also with coloured pixels.
        sprite.Field.Pixels[5] = before[5] = new(10, 20, 30);
        sprite.DestroyAlphaTexture();
        Assert.Equal(before, sprite.Field.Pixels);

        // It is restored as soon as it is drawn.
        game.Frames();
        var values = new PropertySet();
        sprite.GetComponent<SpriteRenderer>()!.GetProperties(values);
        Assert.Equal(sprite.AlphaTexture, values.GetTexture("_FieldTex"));
        // The restored texture shows the field as it was cut: the corner of the first stamp is
        // empty and the opposite one is whole.
        Assert.Equal((0, 255), (sprite.AlphaTexture![0, 0].A, sprite.AlphaTexture[3, 3].A));
    }
}
