using System.Text.RegularExpressions;
using Engine;

namespace Blastrix.Tests;

public class ContentTests
{
    [Fact]
    public void All_content_loads_and_nothing_is_left_out()
    {
        using var game = new HeadlessHost();
        GameContent.Check();
    }

    [Fact]
    public void Every_picture_can_be_drawn()
    {
        var cache = Directory.CreateTempSubdirectory("pictures");
        var art = new VectorArt(Path.Combine(Folders.Content, "art"), cache.FullName);
        Parallel.ForEach(art.Names, name => art.Rasterise(name, 8, 8));
        cache.Delete(recursive: true);
    }

    [Theory]
    [InlineData("Blastrix.json", "\"activateSound\": \"[^\"]*\",?", "Missing required field \"activateSound\"")]
    [InlineData("Ruby.json", "\"SpawnedSceneObject\": \"[^\"]*\",?", "Missing required field \"SpawnedSceneObject\"")]
    [InlineData("DynamiteLauncher.json", "\"BasePhysicsManifest\",", "needs a BasePhysicsDataSet")]
    public void An_omission_is_reported_with_its_file_and_line(string fileName, string removed, string message)
    {
        using var game = new HeadlessHost();
        var file = GameContent.Files.First(file => Path.GetFileName(file.Path) == fileName && Regex.IsMatch(file.Text, removed));
        var changed = ContentFile.FromText(file.Path, Regex.Replace(file.Text, removed, ""));

        var error = Assert.Throws<BrokenContentException>(() => GameContent.Check(changed));
        Assert.Matches($@"^{file.Path}\(\d+\): .*{message}", error.Errors[0]);
    }
}
