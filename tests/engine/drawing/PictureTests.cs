namespace Engine.Tests;

/// <summary>Requirements for all pictures of the game.</summary>
public sealed class PictureTests : IDisposable
{
    readonly string cache = Directory.CreateTempSubdirectory("pictures").FullName;
    readonly string folder = ArtFolder();
    readonly VectorArt art;

    public PictureTests() => art = new VectorArt(folder, cache);

    public void Dispose() => Directory.Delete(cache, recursive: true);

    [Fact]
    public void Every_picture_shows_something_and_holds_no_text()
    {
        var faults = new List<string>();
        foreach (var path in Directory.EnumerateFiles(folder, "*.svg", SearchOption.AllDirectories))
        {
            var name = Path.GetFileNameWithoutExtension(path);
            if (File.ReadAllText(path).Contains("<text")) faults.Add($"{name} holds text");

            var pixels = art.Rasterise(name, 24, 24).Rgba;
            var onlyDarkens = art.Frame(name).IsStamp;
            if (!pixels.Chunk(4).Any(pixel => pixel[3] > 2 || onlyDarkens && pixel[0] < 200)) faults.Add($"{name} is empty");
        }
        Assert.Empty(faults);
    }

    [Fact]
    public void Ground_pictures_can_be_tiled_without_a_seam()
    {
        const int size = 400;
        foreach (var path in Directory.EnumerateFiles(Path.Combine(folder, "ground"), "*.svg"))
        {
            var name = Path.GetFileNameWithoutExtension(path);
            var pixels = art.Rasterise(name, size, size).Rgba;

            Assert.True(Enumerable.Range(0, size * size).All(i => pixels[i * 4 + 3] == 255), $"{name} has a hole");

            // At a seam, neighbouring lines would differ far more than anywhere else.
            double Step(int line, bool column) => Enumerable.Range(0, size).Average(i =>
            {
                var (a, b) = column
                    ? (i * size + line, i * size + (line + 1) % size)
                    : (line * size + i, (line + 1) % size * size + i);
                return Math.Abs(pixels[a * 4] - pixels[b * 4]) + Math.Abs(pixels[a * 4 + 1] - pixels[b * 4 + 1]);
            });
            // Ground with grass, transitions between kinds of ground, and the pipe are only seamless horizontally.
            var isBand = name.StartsWith("Grassy", StringComparison.Ordinal) || name.Contains("Over", StringComparison.Ordinal)
                || name == "PipeWall";
            foreach (var column in isBand ? [true] : new[] { true, false })
            {
                var usual = Enumerable.Range(0, size - 1).Max(line => Step(line, column));
                Assert.True(Step(size - 1, column) <= usual, $"{name} shows a seam");
            }
        }
    }

    internal static string ArtFolder()
    {
        for (var at = new DirectoryInfo(AppContext.BaseDirectory); at != null; at = at.Parent)
            if (File.Exists(Path.Combine(at.FullName, "Blastrix.slnx")))
                return Path.Combine(at.FullName, "content", "art");
        throw new DirectoryNotFoundException("The tests run outside the project's folder.");
    }
}
