namespace Engine.Tests;

/// <summary>The real window, looked at pixel by pixel.</summary>
public sealed class WindowTests
{
    [Fact]
    public void The_window_shows_sprites_where_the_camera_sees_them()
    {
        VirtualScreen.Require();
        var shot = Path.Combine(Path.GetTempPath(), $"window-{Guid.NewGuid():N}.png");
        try
        {
            using (var host = new WindowHost("Test", 621, 1344, PlayScript.Parse($"wait 2 frames\nscreenshot {shot}\nquit")))
            {
                var camera = new SceneObject("Camera").AddComponent<Camera>();
                camera.transform.Position = new(0, 0, -10);
                camera.FieldOfView = 90;
                camera.Background = new(0, 0, 1);

                var texture = new Texture(2, 2, filter: TextureFilter.Pixels);
                new Color32[] { new(255, 0, 0), new(0, 255, 0), new(255, 255, 255), new(0, 0, 0, 0) }.CopyTo(texture.Pixels);
                var renderer = new SceneObject("Square").AddComponent<SpriteRenderer>();
                renderer.Sprite = new Sprite(texture, pixelsPerUnit: 0.5f); // four units wide
                host.Run();
            }

            using var picture = SkiaSharp.SKBitmap.Decode(shot);
            var unit = 1344 / 20f;
            Assert.Equal("ff0000", At(-1, -1));
            Assert.Equal("00ff00", At(1, -1));
            Assert.Equal("ffffff", At(-1, 1));
            Assert.Equal("0000ff", At(1, 1)); // clear, so the background shows
            Assert.Equal("0000ff", At(0, 3));

            string At(float x, float y) => picture.GetPixel((int)(621 / 2f + x * unit), (int)(1344 / 2f - y * unit)).ToString()[3..];
        }
        finally { File.Delete(shot); }
    }
}
