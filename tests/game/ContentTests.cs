/*
 * Loads the game's real content and checks that it is complete, that its pictures can be drawn,
 * and that typical mistakes are reported. The tests for mistakes take one content file, spoil its
 * text in memory and pass it to GameContent.Check, where it replaces the file with the same path.
 * They then compare the resulting error with the expected message. Content is loaded only while a
 * HeadlessHost exists.
 */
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
        // A new, empty cache, so that no picture from an earlier run can stand in for one that is
        // drawn now.
        var cache = Directory.CreateTempSubdirectory("pictures");
        var art = new VectorArt(Path.Combine(Folders.Content, "art"), cache.FullName);
        Parallel.ForEach(art.Names, name => art.Rasterise(name, 8, 8));
        cache.Delete(recursive: true);
    }

    /// <summary>
    /// The second argument is a regular expression. It takes the comma after the entry along, so
    /// that the rest stays valid JSON.
    /// </summary>
    [Theory]
    [InlineData("Blastrix.json", "\"activateSound\": \"[^\"]*\",?", "Missing required field \"activateSound\"")]
    [InlineData("Ruby.json", "\"StableMaterial\": \"[^\"]*\",?", "Missing required field \"StableMaterial\"")]
    [InlineData("DynamiteLauncher.json", "\"BasePhysicsManifest\",", "needs a BasePhysicsDataSet")]
    public void An_omission_is_reported_with_its_file_and_line(string fileName, string removed, string message)
    {
        using var game = new HeadlessHost();
        // The text must match as well as the name. If nothing does, First throws, so an outdated
        // case can't pass unnoticed.
        var file = GameContent.Files.First(file => Path.GetFileName(file.Path) == fileName && Regex.IsMatch(file.Text, removed));
        var changed = ContentFile.FromText(file.Path, Regex.Replace(file.Text, removed, ""));

        var error = Assert.Throws<BrokenContentException>(() => GameContent.Check(changed));
        // The message has to begin with the file's path and a line number in brackets; the number
        // itself is left open.
        Assert.Matches($@"^{file.Path}\(\d+\): .*{message}", error.Errors[0]);
    }

    /// <summary>
    /// These are plain replacements. Some errors name another file than the changed one: with
    /// Sunstone gone from ForestOre.json, the report points to Sunstone.json.
    /// </summary>
    [Theory]
    [InlineData("MoonOre.json", "\"id\": 1002", "\"id\": 1000", "The placements of Moonstone and Moonstone have the same ID 1000")]
    [InlineData("Iridium.json", "\"StringValue\": \"Iridium\"", "\"StringValue\": \"Ruby\"", "has the same keywords as")]
    [InlineData("ForestOre.json", "\"Sunstone\"", "\"Malachite\"", "Sunstone.json(1): Sunstone lies on no map")]
    [InlineData("MapOres.json", "\"Ruby\", ", "", "Ruby.json(1): Ruby is in the book, but on no map's list")]
    [InlineData("Ruby.json", ", \"sprite\": \"Ruby\"", "", "Ruby.json(1): Ruby has no icon")]
    [InlineData("Ruby.json", "\"GivenItems\": [{ \"ItemKey\": \"Coin\", \"count\": 26 }]", "", "Ruby.json(1): Ruby has no price")]
    public void A_mistake_with_an_ore_is_reported(string fileName, string right, string wrong, string message)
    {
        using var game = new HeadlessHost();
        var file = GameContent.Files.First(file => Path.GetFileName(file.Path) == fileName);
        // If the text to replace doesn't occur, the content stays intact, no exception comes and
        // the test fails.
        var changed = ContentFile.FromText(file.Path, file.Text.Replace(right, wrong));
        // Single also requires that one mistake doesn't cause further errors.
        Assert.Contains(message, Assert.Single(Assert.Throws<BrokenContentException>(() => GameContent.Check(changed)).Errors));
    }
}
