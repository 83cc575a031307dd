namespace Engine.Tests;

/// <summary>Uses the gallery in a real window. Set GALLERY to a folder to save the screenshots.</summary>
public sealed class GalleryTests : IDisposable
{
    readonly string folder = Environment.GetEnvironmentVariable("GALLERY") ?? Directory.CreateTempSubdirectory("gallery").FullName;

    public void Dispose()
    {
        if (Environment.GetEnvironmentVariable("GALLERY") is null) Directory.Delete(folder, recursive: true);
    }

    [Theory]
    [InlineData("narrow", 1280, 960)]
    [InlineData("wide", 1600, 900)]
    public void Every_widget_is_visible_and_reacts_to_clicks(string shape, int width, int height)
    {
        VirtualScreen.Require();
        var script = PlayScript.Parse($"""
            wait 3 frames
            screenshot {folder}/{shape}-1.png
            click Sound switch
            press Volume
            move Green 0.1
            release
            click Name
            type Ada
            press Buy Blast bomb
            wait 3 frames
            screenshot {folder}/{shape}-2.png
            release
            click Buy Cargo
            press Row 3
            move Row 1 0.2
            release
            wait 0.5
            click Row 5
            move Green
            wait 2 frames
            screenshot {folder}/{shape}-3.png
            darken
            click Name
            wait 5 frames
            screenshot {folder}/{shape}-4.png
            quit
            """);
        using var host = new WindowHost("Gallery", width, height, script);
        var gallery = new Gallery();
        PlayScript.AddCommand("darken", _ => gallery.Darkness.SetActive(true));
        host.Run();

        Assert.Equal(["sound True", "volume 0.7", "name Ada", "bought Blast bomb", "row 5"],
            gallery.Heard.Where((line, i) => !line.StartsWith("volume") || !gallery.Heard[i + 1].StartsWith("volume")));

        Assert.Equal(10, gallery.Arrived.Count);

        // A greyscale gem.
        var gem = At(1, 234, 1238);
        Assert.Equal((gem[..2], gem[..2]), (gem[2..4], gem[4..]));

        // The button is grey while it cannot be paid and sinks when it can be; the hole shows the bright background.
        Assert.Equal(("ff5a3d", "8d87a3"), (At(1, -450, 470), At(1, 130, 470)));
        Assert.Equal("fff4dd", At(2, -450, 520));
        Assert.StartsWith("2", At(1, -450, 520)); // the outline colour, slightly different where the outline is thin
        Assert.NotEqual(At(1, -450, 540), At(4, -450, 540));
        Assert.StartsWith("f", At(4, -290, 546));

        string At(int picture, float x, float y)
        {
            using var pixels = SkiaSharp.SKBitmap.Decode($"{folder}/{shape}-{picture}.png");
            var scale = height / 2688f;
            return pixels.GetPixel((int)(width / 2f + x * scale), (int)(height / 2f - y * scale)).ToString()[3..];
        }
    }
}
