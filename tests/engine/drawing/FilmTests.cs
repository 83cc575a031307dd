/*
 * Checks that a picture holding frames of 48 × 27 in a column is loaded as a VideoClip. Save draws
 * a WebP file into a temporary folder, and the tests load that folder through ContentFile.AllIn,
 * so real files are read and decoded.
 */
using SkiaSharp;

namespace Engine.Tests;

public sealed class FilmTests : IDisposable
{
    /// <summary>
    /// A folder of its own for each test case, since the whole folder is loaded and later deleted.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("films").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void A_column_of_pictures_plays_from_the_top()
    {
        SKColor[] colors = [SKColors.Red, SKColors.Lime, SKColors.Blue];
        Save(48, 81, (canvas, paint) =>
        {
            for (var i = 0; i < 3; i++)
            {
                paint.Color = colors[i];
                canvas.DrawRect(0, i * 27, 48, 27, paint);
            }
        });
        Content.Load(ContentFile.AllIn(folder));
        var film = Assets.Find<VideoClip>("Film")!;
        // Looks at the middle of each frame, away from the borders where neighbouring colours
        // meet. A pixel that fits no colour is returned as text, so a failure shows its value.
        Assert.Equal(["red", "green", "blue"], film.Frames.Select(frame =>
        {
            var (x, y) = ((int)frame.Rect.Center.X, (int)frame.Rect.Center.Y);
            var pixel = frame.Texture[x, y];
            return pixel.R > 200 ? "red" : pixel.G > 200 ? "green" : pixel.B > 200 ? "blue" : $"{pixel}";
        }));
    }

    [Fact]
    public void A_column_of_another_height_is_an_error()
    {
        // 80 is not a multiple of 27, so the column cannot be divided into whole frames.
        Save(48, 80, (_, _) => { });
        var error = Assert.Throws<BrokenContentException>(() => Content.Load(ContentFile.AllIn(folder)));
        Assert.Contains("48 × 27", error.Message);
    }

    void Save(int width, int height, Action<SKCanvas, SKPaint> draw)
    {
        using var bitmap = new SKBitmap(width, height);
        using var canvas = new SKCanvas(bitmap);
        using var paint = new SKPaint();
        draw(canvas, paint);
        using var data = bitmap.Encode(SKEncodedImageFormat.Webp, 100);
        // The file name supplies the asset name "Film" that the first test looks up.
        File.WriteAllBytes(Path.Combine(folder, "Film.webp"), data.ToArray());
    }
}
