/*
 * Checks how items from several feature files are merged into the lists of one shared blueprint.
 * Load puts Main.json, which has three slots, in front of the files of the test; those name a slot
 * under "joins" and give each item a place number. The first test clones the merged blueprint and
 * reads the resulting order, the second expects mistakes to be reported in the file of the
 * feature.
 */
namespace Engine.Tests;

/// <summary>Shared objects with slots, to which features add items from their own files.</summary>
public class SlotTests : IDisposable
{
    readonly HeadlessHost game = new();
    public void Dispose() => game.Dispose();

    class Service : Component { public string Title = ""; }
    /// <summary>
    /// GetComponents&lt;Service&gt; returns this type too, so its items can be ordered among those
    /// of the base type.
    /// </summary>
    class OtherService : Service;
    class Tab : Component;
    class Menu : Component { public Tab[] Tabs = []; public List<string> Songs = []; }

    const string main = """
        { "blueprint": {
            "components": [
              { "type": "Menu", "Tabs": ["Bar/*"], "Songs": ["first", { "slot": "Songs" }, "last"] },
              { "slot": "Services" },
              { "type": "Service", "Title": "last" } ],
            "children": [{ "name": "Bar", "children": [{ "name": "Dig", "components": ["Tab"] }, { "name": "Line" }, { "slot": "Tabs" }] }] } }
        """;

    static void Load(params (string Path, string Text)[] files) => Content.Load(
        [ContentFile.FromText("Main.json", main), .. files.Select(file => ContentFile.FromText(file.Path, file.Text))],
        typeof(SlotTests).Assembly);

    /// <summary>
    /// Places count as numbers, so 5 comes before 20, though as text it would come after. At place
    /// 20 both files have an item: attic comes before wheel by name, even though wheel is loaded
    /// first.
    /// </summary>
    [Fact]
    public void Features_join_in_the_order_of_their_places_and_equal_ones_by_name()
    {
        Load(("wheel/Joins.json", """
            { "joins": {
                "Services": { "20": { "type": "Service", "Title": "wheel" }, "5": { "type": "Service", "Title": "spokes" } },
                "Tabs": { "30": { "name": "Wheel", "components": ["Tab"] } } } }
            """),
            ("attic/Joins.json", """
            { "joins": {
                "Services": { "20": { "type": "OtherService", "Title": "attic" } },
                "Songs": { "1": "creak" },
                "Tabs": { "30": { "name": "Attic", "components": ["Tab"] } } } }
            """));

        var made = Objects.Clone(Assets.Find<SceneObject>("Main")!);
        // Joined items take the position of the slot in the list, so "last", written after it,
        // stays at the end.
        Assert.Equal(["spokes", "attic", "wheel", "last"], made.GetComponents<Service>().Select(service => service.Title));
        var menu = made.GetComponent<Menu>()!;
        // Attic and Wheel appear in the menu although they are joined under Bar, so the path must
        // be resolved after the slots are filled.
        Assert.Equal(["Dig", "Attic", "Wheel"], menu.Tabs.Select(tab => tab.sceneObject.name));
        Assert.Equal(["first", "creak", "last"], menu.Songs);
    }

    [Theory]
    [InlineData("""{ "Tabs": { "first": "Tab" } }""", 2, "\"first\" in slot \"Tabs\" is not a whole number")]
    [InlineData("""{ "Tabs": ["Tab"] }""", 2, "Expected the items of slot \"Tabs\" by their places")]
    [InlineData("""{ "Services": { "1": "Srevice" } }""", 2, "Unknown type \"Srevice\". Did you mean \"Service\"?")]
    [InlineData("{ \"Services\": {\n \"1\": { \"type\": \"Service\",\n \"Titel\": \"x\" } } }", 4, "has no field \"Titel\"")]
    [InlineData("""{ "Tbas": { "1": "Tab" } }""", 2, "No list has a slot \"Tbas\". Did you mean \"Tabs\"?")]
    public void A_mistake_is_reported_in_the_feature_s_file(string joins, int line, string message)
    {
        // Loading and checking are both inside, so a mistake may be found in either step; the test
        // fixes just the message and the place.
        var error = Assert.Throws<BrokenContentException>(() =>
        {
            Load(("wheel/Joins.json", $$"""
                { "joins":
                  {{joins}} }
                """));
            Content.CheckOmissions();
        });
        Assert.Contains(message, Assert.Single(error.Errors));
        Assert.StartsWith($"wheel/Joins.json({line}): ", error.Errors[0]);
    }
}
