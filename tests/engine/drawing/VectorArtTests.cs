using System.Numerics;

namespace Engine.Tests;

public sealed class VectorArtTests : IDisposable
{
    const string SoftDisc = """
        <svg xmlns="http://www.w3.org/2000/svg" viewBox="-50 -50 100 100">
          <defs><radialGradient id="g"><stop offset="0" stop-color="#ff8040"/><stop offset="1" stop-color="#ff8040" stop-opacity="0"/></radialGradient></defs>
          <circle r="40" fill="url(#g)"/>
        </svg>
        """;

    readonly string folder = Directory.CreateTempSubdirectory("art").FullName;
    string Cache => Path.Combine(folder, "cache");

    public void Dispose() => Directory.Delete(folder, recursive: true);

    VectorArt With(string name, string svg)
    {
        Directory.CreateDirectory(Path.Combine(folder, "art", "things"));
        File.WriteAllText(Path.Combine(folder, "art", "things", name + ".svg"), svg);
        return new VectorArt(Path.Combine(folder, "art"), Cache);
    }

    static string Square(string colour) =>
        $"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 10 10"><path fill="{colour}" d="M0 0H10V10H0Z"/></svg>""";

    [Theory]
    [InlineData("""viewBox="0 0 200 50" """, 2, .5f, 0, 1, 0)]                            // the view box is the size
    [InlineData("""viewBox="-25,-10,100,40" """, 1, .4f, .25f, .75f, 0)]                  // the drawing's origin is the pivot
    [InlineData("""viewBox="0 0 100 100" width="200" height="200" data-border="36" """, 2, 2, 0, 1, .72f)]
    [InlineData("id='a > b'\n  width = \"200\" height='50' viewBox='0 0 100 25'", 2, .5f, 0, 1, 0)]
    public void The_first_element_defines_size_pivot_and_border(
        string attributes, float width, float height, float pivotX, float pivotY, float border)
    {
        var frame = With("Thing", $"""<svg xmlns="http://www.w3.org/2000/svg" {attributes}/>""").Frame("Thing");

        Assert.Equal(new Vector2(width, height), frame.Size);
        Assert.Equal(new Vector2(pivotX, pivotY), frame.Pivot);
        Assert.Equal(border, frame.Border, 0.0001f);
    }

    [Fact]
    public void The_drawing_fills_the_wanted_pixels()
    {
        // A dot in the upper left corner, a tenth of the width, in a view box that starts left of and above zero.
        var art = With("Corner", """
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="-50 -20 100 40" width="50" height="20">
              <path fill="#00f" d="M-50 -20h10v10h-10z"/>
            </svg>
            """);

        var image = art.Rasterise("Corner", pixelsPerUnit: 200);
        Assert.Equal((100, 40, 100 * 40 * 4), (image.Width, image.Height, image.Rgba.Length));

        byte Alpha(int x, int y) => image.Rgba[(y * image.Width + x) * 4 + 3];
        Assert.Equal((255, 255, 0, 0), (Alpha(0, 0), Alpha(9, 9), Alpha(10, 0), Alpha(0, 10)));

        var stretched = art.Rasterise("Corner", 30, 30);
        Assert.Equal((30, 30), (stretched.Width, stretched.Height));
    }

    [Fact]
    public void Soft_edges_keep_their_colour_down_to_nothing()
    {
        var image = With("Disc", SoftDisc).Rasterise("Disc", 64, 64);

        Assert.Contains(Enumerable.Range(0, 64 * 64), i => image.Rgba[i * 4 + 3] is > 0 and < 8);
        for (var i = 0; i < image.Rgba.Length; i += 4)
        {
            Assert.InRange(image.Rgba[i], 253, 255);
            Assert.InRange(image.Rgba[i + 1], 126, 130);
            Assert.InRange(image.Rgba[i + 2], 62, 66);
        }
    }

    [Fact]
    public void A_stamp_darkens_also_where_it_does_not_cut()
    {
        var art = With("Stamp", """
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="-10 -10 40 20" data-stamp="true">
              <path fill="#fff" d="M-10 -10h20v20h-20z"/><path fill="#402040" d="M-10 -10h10v20h-10z"/>
              <path d="M10 -10h5v20h-5z"/>
            </svg>
            """);
        var frame = art.Frame("Stamp");
        Assert.Equal((new Vector2(.2f, .2f), new Vector2(.5f, .5f)), (frame.Size, frame.Pivot));

        // Its edges are soft, so look at the middle of each quarter.
        var row = art.Rasterise("Stamp", pixelsPerUnit: 100).Rgba.Chunk(4).Skip(20 * 10).Take(20).ToArray();
        Assert.Equal([[64, 32, 64, 255], [64, 32, 64, 0], [255, 255, 255, 0], [255, 255, 255, 0]], [row[2], row[7], row[12], row[17]]);
    }

    /// <summary>Each case is drawn on 4 × 1 pixels of a hundred units, and lists their RGBA colours from left to right.</summary>
    [Theory]
    [InlineData("""<g fill="#f00"><path d="M0 0h1v1h-1z"/><path fill="#0000ff88" d="M1 0h1v1h-1z"/></g>""", "ff0000ff 0000ff88 - -")]
    [InlineData("""<path id="a" d="M0 0h1v1h-1z"/><use href="#a" x="1" fill="#0f0"/><use href="#a" transform="translate(4 0) scale(-1 1)" fill="#fff"/>""",
        "000000ff 00ff00ff - ffffffff")]
    [InlineData("""<path d="M0 .5h4" stroke="#f00" stroke-dasharray="1"/>""", "ff0000ff - ff0000ff -")]
    // The overlapping shapes fade together.
    [InlineData("""<g opacity=".2"><rect width="2" height="1"/><rect x="1" width="2" height="1"/></g>""", "00000033 00000033 00000033 -")]
    [InlineData("""<clipPath id="c"><rect x="1" width="2" height="1"/></clipPath><g clip-path="url(#c)"><rect width="4" height="1"/></g>""",
        "- 000000ff 000000ff -")]
    [InlineData("""<mask id="m"><rect width="1" height="1" fill="#fff"/><rect x="1" width="1" height="1"/></mask><rect width="4" height="1" mask="url(#m)"/>""", "000000ff - - -")]
    [InlineData("""<pattern id="p" width="2" height="1" patternUnits="userSpaceOnUse"><rect width="1" height="1" fill="#f00"/></pattern><rect width="4" height="1" fill="url(#p)"/>""",
        "ff0000ff - ff0000ff -")]
    [InlineData("""<linearGradient id="g"><stop stop-color="#f00"/><stop offset=".5" stop-color="#f00"/><stop offset=".5" stop-color="#00f"/></linearGradient><rect width="4" height="1" fill="url(#g)"/>""",
        "ff0000ff ff0000ff 0000ffff 0000ffff")]
    public void Art_is_drawn_as_browsers_show_it(string drawing, string pixels)
    {
        var image = With("Thing", $"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 1"><!-- <a> -->{drawing}</svg>""")
            .Rasterise("Thing", 4, 1);

        var drawn = image.Rgba.Chunk(4).Select(pixel => pixel[3] == 0 ? "-" : Convert.ToHexStringLower(pixel));
        Assert.Equal(pixels, string.Join(" ", drawn));
    }

    [Theory]
    [InlineData("<text>Hello</text>", "<text>")]
    [InlineData("""<circle r="5" fill="url(#Glow)"/>""", "#Glow")]
    [InlineData("""<circle r="5" fill="red"/>""", "red")]
    [InlineData("""<circle r="wide"/>""", "wide")]
    [InlineData("""<circle r="5" filter="url(#blur)"/>""", "'filter' of <circle>")]
    [InlineData("<g><circle r='5'/>", "<g>")]
    [InlineData("""<g id="a"><use href="#a"/></g>""", "itself")]
    public void A_drawing_that_would_come_out_wrong_is_an_error(string drawing, string named)
    {
        var art = With("Thing", $"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 1">{drawing}</svg>""");

        var message = Assert.Throws<InvalidDataException>(() => art.Rasterise("Thing", 4, 4)).Message;
        Assert.Contains("Thing.svg", message);
        Assert.Contains(named, message);
    }

    [Fact]
    public void The_cache_answers_until_the_drawing_changes()
    {
        var red = With("Square", Square("#f00")).Rasterise("Square", 8, 8);
        var file = Assert.Single(Directory.GetFiles(Cache));
        var written = File.GetLastWriteTimeUtc(file);
        Assert.InRange(new FileInfo(file).Length, 1, red.Rgba.Length / 2);   // compressed

        Assert.Equal(red.Rgba, With("Square", Square("#f00")).Rasterise("Square", 8, 8).Rgba);
        Assert.Equal(written, File.GetLastWriteTimeUtc(file));

        Assert.Equal([0, 0, 255, 255], With("Square", Square("#00f")).Rasterise("Square", 8, 8).Rgba[..4]);
        Assert.Single(Directory.GetFiles(Cache));
    }

    [Theory]
    [InlineData("empty")]
    [InlineData("cut short")]
    [InlineData("one pixel changed")]
    public void A_damaged_cache_file_is_made_again(string damage)
    {
        var art = With("Disc", SoftDisc);
        var whole = art.Rasterise("Disc", 32, 32).Rgba;
        var file = Assert.Single(Directory.GetFiles(Cache));
        var bytes = File.ReadAllBytes(file);

        var damaged = damage switch { "empty" => [], "cut short" => bytes[..^100], _ => bytes.ToArray() };
        if (damaged.Length == bytes.Length) damaged[^60] ^= 0x10;
        File.WriteAllBytes(file, damaged);

        Assert.Equal(whole, art.Rasterise("Disc", 32, 32).Rgba);
        Assert.Equal(bytes, File.ReadAllBytes(file));
    }

    [Fact]
    public void Pictures_are_drawn_even_if_the_cache_cannot_be_written()
    {
        With("Square", Square("#f00"));
        File.WriteAllText(Cache, "a file where the folder should be");
        var reports = new List<string>();

        var image = new VectorArt(Path.Combine(folder, "art"), Cache, reports.Add).Rasterise("Square", 4, 4);

        Assert.Equal([255, 0, 0, 255], image.Rgba[..4]);
        Assert.Contains("Square", Assert.Single(reports));
    }

    [Fact]
    public void Many_threads_can_draw_the_same_and_other_pictures()
    {
        var art = With("Disc", SoftDisc);
        With("Square", Square("#0f0"));
        art = new VectorArt(Path.Combine(folder, "art"), Cache);
        var expected = new VectorArt(Path.Combine(folder, "art"), Path.Combine(folder, "other"));

        Parallel.For(0, 64, i =>
        {
            var (name, size) = (i % 2 == 0 ? "Disc" : "Square", 20 + i % 3);
            Assert.Equal(expected.Rasterise(name, size, size).Rgba, art.Rasterise(name, size, size).Rgba);
        });
    }

    [Fact]
    public void Errors_name_the_picture()
    {
        Assert.Contains("Nobody", Assert.Throws<FileNotFoundException>(() => With("Thing", SoftDisc).Frame("Nobody")).Message);
        Assert.Contains("Bad", Assert.Throws<InvalidDataException>(() => With("Bad", "<svg/>").Frame("Bad")).Message);
        Assert.Throws<ArgumentOutOfRangeException>(() => With("Thing", SoftDisc).Rasterise("Thing", 0, 10));

        Directory.CreateDirectory(Path.Combine(folder, "art", "more"));
        File.WriteAllText(Path.Combine(folder, "art", "more", "Thing.svg"), SoftDisc);
        using var game = new HeadlessHost();
        var errors =
            Assert.Throws<BrokenContentException>(() => Content.Load(ContentFile.AllIn(folder).Where(file => file.Name == "Thing"))).Errors;
        Assert.StartsWith("art/things/Thing.svg(1): Duplicate Texture \"Thing\", also defined in art/more/Thing.svg(1)",
            Assert.Single(errors));
    }
}
