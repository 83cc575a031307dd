/*
 * Checks which references content may leave empty and how loading reports files it cannot use.
 * Omissions are found in two steps: Content.Load must succeed first, then Content.CheckOmissions
 * throws if a required reference is still null. The other two tests expect Content.Load itself to
 * throw. Line breaks inside the JSON texts are deliberate, since the expected messages contain
 * line numbers.
 */
namespace Engine.Tests;

public class OmissionTests : IDisposable
{
    readonly HeadlessHost game = new();
    public void Dispose() => game.Dispose();

    /// <summary>
    /// Shell is required because its type is not nullable; null! merely quiets the compiler, and
    /// the field stays null until content sets it.
    /// </summary>
    class Ammo : DataAsset { public SceneObject Shell = null!; }
    /// <summary>
    /// Held stays null in the cases that pass, so a field declared with a bare type parameter is
    /// not demanded.
    /// </summary>
    class Slot<T> { public T Held = default!; }
    class Barrel { public Ammo Ammo = null!; }

    /// <summary>
    /// Of these fields Muzzle alone must be set by content: Sight is nullable, Target is exempted
    /// by its attribute, and an empty Barrels list is complete. Items in that list are checked in
    /// turn, as the last case of the first test shows.
    /// </summary>
    class Cannon : Component
    {
        public Transform Muzzle = null!;
        public Transform? Sight;
        [MayBeOmitted] public Transform Target = null!;
        public Slot<Transform> Slot = new();
        public List<Barrel> Barrels = [];
    }

    const string bare = "{ \"blueprint\": {\n \"components\": [\"Cannon\"] } }";
    const string complete = """{ "blueprint": { "extends": "A", "set": { "Cannon.Muzzle": "." } } }""";
    const string incomplete = "{ \"blueprint\": {\n\n \"extends\": \"A\" } }";
    const string missingMuzzle = "A.json(2): A/Cannon: Missing required field \"Muzzle\"";

    /// <summary>
    /// The files are named A.json, B.json and C.json by their position, and a null expectation
    /// means that the check must pass. So A may lack its Muzzle when it is abstract or when B
    /// extends and completes it. If B leaves it empty as well, the error names B first and then A,
    /// where the component was written.
    /// </summary>
    [Theory]
    [InlineData(missingMuzzle, bare)]
    [InlineData(null, """{ "blueprint": { "abstract": true, "components": ["Cannon"] } }""")]
    [InlineData(null, bare, complete)]
    [InlineData("B.json(3): B/Cannon, from A.json(2): Missing", bare, incomplete)]
    [InlineData("A.json(2): Gun/Cannon, placed in B.json(1): Missing", bare, """{ "scene": [{ "blueprint": "A", "name": "Gun" }] }""")]
    // A base that is also used directly must be complete, and is where the error is reported.
    [InlineData(missingMuzzle, bare, incomplete, """{ "type": "Ammo", "Shell": "A" }""")]
    [InlineData("A.json(1): A/Ammo: Missing required field \"Shell\"", """{ "type": "Ammo" }""")]
    [InlineData(null, """{ "type": "Ammo" }""", """{ "extends": "A", "Shell": "C" }""", """{ "blueprint": {} }""")]
    [InlineData("A/Cannon.Barrels: Missing required field \"Ammo\"",
        """{ "blueprint": { "components": [{ "type": "Cannon", "muzzle": ".", "barrels": [{}] }] } }""")]
    public void A_required_reference_must_be_set_except_in_a_base(string? expected, params string[] files)
    {
        Content.Load(files.Select((text, i) => ContentFile.FromText($"{(char)('A' + i)}.json", text)), typeof(OmissionTests).Assembly);

        // Assert.Single also demands that one omission is reported once, though both a base and
        // its heir have it.
        if (expected is null) Content.CheckOmissions();
        else Assert.Contains(expected, Assert.Single(Assert.Throws<BrokenContentException>(Content.CheckOmissions).Errors));
    }

    /// <summary>
    /// Ammo refers to Shell, which cannot exist when its file is unreadable. That follow-up error
    /// must not appear, and README.md must cause none despite its extension.
    /// </summary>
    [Theory]
    [InlineData("Shell.json", "{ \"blueprint\": {\n \"tag\": \"a\" \"layer\": \"b\" } }", "Shell.json(2): Invalid JSON")]
    [InlineData("Shell.jsonc", """{ "blueprint": {} }""", "Shell.jsonc(1): Unknown file extension \".jsonc\"")]
    [InlineData("sounds/Shell.jsonc", "{}", "sounds/Shell.jsonc(1): Unknown file extension")]
    public void An_unreadable_file_is_the_only_error(string path, string text, string expected)
    {
        var error = Assert.Throws<BrokenContentException>(() => Content.Load([
            ContentFile.FromText(path, text),
            ContentFile.FromText("README.md", "Notes"),
            ContentFile.FromText("Ammo.json", """{ "type": "Ammo", "Shell": "Shell" }""")], typeof(OmissionTests).Assembly));
        Assert.StartsWith(expected, Assert.Single(error.Errors));
    }

    [Fact]
    public void A_duplicate_name_is_reported_with_both_files()
    {
        var error = Assert.Throws<BrokenContentException>(() => Content.Load([
            ContentFile.FromText("enemies/Launcher.json", "// Theirs\n{ \"blueprint\": {} }"),
            ContentFile.FromText("unit/Launcher.json", """{ "blueprint": {} }""")]));
        Assert.Equal(
            "unit/Launcher.json(1): Duplicate blueprint \"Launcher\", also defined in enemies/Launcher.json(2). Rename one of them.",
            Assert.Single(error.Errors));
    }
}
