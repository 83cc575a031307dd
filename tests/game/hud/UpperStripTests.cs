/*
 * Builds the strip as a single unit from inline blueprints, without the whole game, and checks
 * which bar it shows. Start creates the strip with its cargo gauge, a health bar and four plain
 * bars, and the tests then raise events or change attributes and read Shown and the labels. Bars
 * share one place and take turns by priority and duration, with bar 0 as the default when no other
 * is due. The energy bar is tested on a unit of its own, with its own inventory and item keys.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>The upper strip of the run's screen, with bars that are named by their priority and duration.</summary>
public class UpperStripTests : Yard
{
    CoreActor strip = null!;

    /// <summary>
    /// The stage decides whether the strip shows anything, and with Completed it does. The
    /// attribute with the key Cargo starts at 100 of 100, the one without a key is the health and
    /// starts at 80 of 100.
    /// </summary>
    void Start(string stage = "Completed") => strip = Unit(
        """
        "State_InGameUpperDisplays",
        { "type": "State_InGameUpperCargo", "cargoAttribute": { "key": "Cargo" } }
        """,
        $$"""
        { "type": "MNF_TutorialGlobal", "tutorialPersistentDataset": { "installGlobal": true, "initialTutorialStage": { "value": "{{stage}}" } } },
        { "type": "AttributeHandleManifest", "useSuperClass": true, "superClass": { "Key": "Cargo", "current": 100, "max": 100 } },
        { "type": "AttributeHandleManifest", "useSuperClass": true, "superClass": { "current": 80, "max": 100 } },
        { "type": "MNF_InGameUpperContainer", "DefaultProgressBar": "Bars/0", "CargoProgressor": "Gauge", "FullIcon": "Full", "CargoCountText": "Count", "CargoIcons": ["I0", "I1", "I2", "I3", "I4"] },
        { "type": "ToggleableGroupManifest", "toggleables": ["Bars/0", "Bars/1 for 2", "Bars/2 for 3", "Bars/4 for 1", "Bars/Health"] }
        """,
        $$"""
        { "name": "Gauge", "components": ["Progressor"] }, { "name": "Full" }, { "name": "Count", "rect": [0, 0, 9, 9], "components": ["Label"] },
        { "name": "I0" }, { "name": "I1" }, { "name": "I2" }, { "name": "I3" }, { "name": "I4" },
        { "name": "Bars", "children": [{{string.Join(',', new[] { "0", "1 for 2", "2 for 3", "4 for 1" }.Select(name => Bar(name)))}},
          {{Bar("Health", """, "running": "Working" """, """, "Progressors": ["Fill"], "AdditionalTexts": ["Number"] """, """
            , { "name": "Fill", "components": ["Progressor"] }, { "name": "Number", "rect": [0, 0, 9, 9], "components": ["Label"] },
            { "name": "Working", "components": [{ "type": "State_InGameUIHPBar", "attribute": { "address": "FinalUser" }, "handle": { "address": "FinalUser" } }] }
            """)}}] }
        """,
        GameFile("signals/Panels.json"), GameFile("signals/UnitStatus.json"),
        ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Cargo"] }"""));

    /// <summary>
    /// Reads the numbers from the name: the first digit is the priority and the last one the
    /// duration, so "2 for 3" has priority 2 for 3 seconds. The name "0" gets duration 0, and
    /// Health, which has no digits, gets priority 3 and duration 0.
    /// </summary>
    static string Bar(string name, string actor = "", string data = "", string children = "") => $$"""
        { "name": "{{name}}", "components": [
            { "type": "ToggleableActor", "setParentToUser": false, "toggleableData": { "toggleObject": "Look" } {{actor}} }, "GOIDDefiner",
            { "type": "MNF_InGameProgressBar", "Priority": {{(char.IsDigit(name[0]) ? name[0] : '3')}}, "MaxDuration": {{(name.Length > 1 && char.IsDigit(name[^1]) ? name[^1] : '0')}} {{data}} } ],
          "children": [{ "name": "Look" } {{children}}] }
        """;

    Transform Find(string path) => strip.transform.Find(path)!;
    /// <summary>
    /// A bar counts only if both it and its Look are active. Two at once would be joined by "and"
    /// and match no expected text.
    /// </summary>
    string Shown => string.Join(" and ",
        Find("Bars").Children.Where(bar => bar.sceneObject.ActiveSelf && bar.Find("Look")!.sceneObject.ActiveSelf).Select(bar => bar.name));

    /// <summary>
    /// A higher number replaces the current bar at once, a lower one waits, and among those waiting
    /// the lowest comes first. In "+4 +2 +1 +2", bar 4 shows for 1 second, then bar 1 for 2 and bar
    /// 2 for 3, after which bar 0 returns. Asking for bar 2 twice gives it only one turn. Hiding a
    /// waiting bar drops it without touching the one on show.
    /// </summary>
    [Theory]
    // Plus requests a bar, minus hides it, and a dot waits for a second. The second text is what is shown after each step.
    [InlineData("+2 . . .", "2 for 3|2 for 3|2 for 3|0")]
    [InlineData("+2 +1 . . . . .", "2 for 3|2 for 3|2 for 3|2 for 3|1 for 2|1 for 2|0")]
    // The least important one first.
    [InlineData("+4 +2 +1 +2 . . . . . .", "4 for 1|4 for 1|4 for 1|4 for 1|1 for 2|1 for 2|2 for 3|2 for 3|2 for 3|0")]
    [InlineData("+2 -1 -2", "2 for 3|2 for 3|0")]
    // A bar that was replaced must be requested again.
    [InlineData("+2 . +4 .", "2 for 3|2 for 3|4 for 1|0")]
    public void Bars_take_turns_in_the_strip(string steps, string shown)
    {
        Start();
        Assert.Equal("0", Shown);
        foreach (var (step, expected) in steps.Split(' ').Zip(shown.Split('|')))
        {
            // Slightly more than a second, so that after three dots, at 3.06 seconds, a bar of 3
            // seconds is surely over.
            if (step == ".") game.Seconds(1.02f);
            else
            {
                var bar = Find("Bars").Children.Single(bar => bar.name[0] == step[1]).GetComponent<IActor>()!;
                EventRegistry<IActor>.Raise(strip, step[0] == '+' ? "ShowUpperBar" : "HideUpperBar", bar);
            }
            Assert.Equal(expected, Shown);
        }
        // Stopping the strip hides even the default bar.
        strip.StopIfNot();
        Assert.Equal("", Shown);
    }

    [Fact]
    public void The_bars_are_hidden_during_the_first_tutorials()
    {
        Start("Rebase");
        Assert.Equal("", Shown);
        strip.StopIfNot();
    }

    [Fact]
    public void The_health_comes_up_when_the_unit_is_hurt()
    {
        Start();
        var health = strip.GetDataSet<INumericAttribute>();
        // Up from 80, so this is healing and must not bring up the bar.
        health.Current = 90;
        Assert.Equal("0", Shown);
        // The label shows a whole number, 41.6 as 42, while the progress bar keeps the exact share
        // of 0.416.
        health.Current = 41.6f;
        Assert.Equal(("Health", "42"), (Shown, Number));
        Assert.Equal(0.416f, Find("Bars/Health/Fill").GetComponent<Progressor>()!.TargetValue, 0.001f);
        health.Current = 70; // healing changes nothing until the next hit
        Assert.Equal("42", Number);
        health.Current = 30;
        Assert.Equal("30", Number);
    }

    string Number => Find("Bars/Health/Number").GetComponent<Label>()!.Text;

    /// <summary>
    /// The type of the Shell item below. Its "fuel" entry fills _fuel, through which the energy bar
    /// learns which items are the cell and the joker.
    /// </summary>
    class Skin : ItemKeyProviderDataSetContext
    {
        [Authored] DSInstaller<DS_BlastrixSkinFuelHandler> _fuel = new();
        public override IDataSetInstaller[] GetInstallers() => [_fuel];
    }

    [Fact]
    public void The_energy_bar_shows_the_cells_that_are_left()
    {
        var cells = new InventoryData();
        // The inventory has to be global before the unit is built, since the bar is given only the
        // keys of the cells and finds their counts there.
        GlobalDataSets.SetDataSet(new InventoryRepresentationKeeper());
        GlobalDataSets.SetDataSet(cells);
        var bar = Unit("""
            { "type": "State_InGameEnergyBar", "infiniteEnergy": ["/Endless"], "finiteEnergy": ["/Fill"], "cellsParent": "/Cells", "infiniteEnergyKey": "Endless", "progressor": "/Fill", "cellCountTexts": ["/Number"] }
            """, """
            { "type": "AttributeHandleManifest", "useSuperClass": true }, "TarvosToggleableManifest", { "type": "BrixItemKeyManifest", "value": "Shell" },
            { "type": "MNF_BlastrixBoost", "boosts": [{ "BoostKey": "Endless" }] }
            """, $$"""
            { "name": "Endless" }, { "name": "Fill", "components": ["Progressor"] }, { "name": "Number", "rect": [0, 0, 9, 9], "components": ["Label"] },
            { "name": "Cells", "children": [{{string.Join(',', Enumerable.Repeat("""{ "name": "Place", "children": [{ "name": "Cell" }] }""", 5))}}] }
            """,
            ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Kind", "Endless"] }"""),
            ContentFile.FromText("cells.json", """
                { "list": "ItemContext_Currency", "assets": [{ "name": "Cell", "keywords": [{ "Key": "Kind", "StringValue": "Cell" }] }, { "name": "Joker", "keywords": [{ "Key": "Kind", "StringValue": "Joker" }] }] }
                """),
            ContentFile.FromText("Shell.json", """{ "type": "Skin", "keywords": [{ "Key": "Kind", "StringValue": "Shell" }], "fuel": { "FuelCellKey": "Cell", "JokerCell": "Joker" } }"""),
            ContentFile.FromText("items.json", """{ "type": "ItemRepresentationList", "pairs": ["Shell"] }"""));
        cells.SetItemCount("Kind=Cell", 2, false);
        cells.SetItemCount("Kind=Joker", 1, false);
        // Uses energy while the bar is closed. The label must stay empty and all five cells
        // visible until it is opened.
        bar.GetDataSet<IAttributeModificationHandler>().RequestHandle(new(-40, bar, bar, bar));
        Assert.Equal(("", 5), Seen()); // while closed, it is not updated
        bar.GetDataSet<DS_IToggleable>().OpenIfNot(default);
        // Two cells and one joker count together, which gives 3 of the 5 places.
        Assert.Equal(("3/5", 3), Seen());
        Assert.Equal(0.6f, bar.transform.Find("Fill")!.GetComponent<Progressor>()!.TargetValue, 0.001f);

        var boost = new BoostInstanceData();
        // While the boost with the key Endless is active, its sign takes the place of the fill.
        // Removing the same instance brings the fill back.
        bar.GetDataSet<IBoostContainer>().Boosts[0].AddActiveBoost(boost);
        Assert.Equal((true, false),
            (bar.transform.Find("Endless")!.sceneObject.ActiveSelf, bar.transform.Find("Fill")!.sceneObject.ActiveSelf));
        bar.GetDataSet<IBoostContainer>().Boosts[0].RemoveActiveBoost(boost);
        Assert.Equal((false, true),
            (bar.transform.Find("Endless")!.sceneObject.ActiveSelf, bar.transform.Find("Fill")!.sceneObject.ActiveSelf));

        (string, int) Seen() => (bar.transform.Find("Number")!.GetComponent<Label>()!.Text,
            bar.transform.Find("Cells")!.Children.Count(place => place.GetChild(0).sceneObject.ActiveSelf));
    }

    /// <summary>
    /// Cargo holds the free space, so the fill is (100 - free) / 100, and 49.5 free gives 0.505.
    /// The icons run backwards from I4 when empty to I0 when full. I2 still holds at exactly half,
    /// and I1 follows just above it. With 3 left the gauge already counts as full.
    /// </summary>
    [Theory]
    [InlineData(100, 0, "I4", "0")]
    [InlineData(50, 0.5f, "I2", "50")]
    [InlineData(49.5f, 0.505f, "I1", "50")]
    [InlineData(3, 0.97f, "I0", "full")]
    [InlineData(0, 1, "I0", "full")]
    public void The_gauge_shows_how_much_the_unit_carries(float free, float fill, string icon, string count)
    {
        Start();
        strip.GetDataSet<NumericAttributeDataSet>("Cargo").Current = free;
        Assert.Equal(fill, Find("Gauge").GetComponent<Progressor>()!.TargetValue, 0.001f);
        Assert.Equal([icon],
            strip.transform.Children.Where(part => part.name[0] == 'I' && part.sceneObject.ActiveSelf).Select(part => part.name));
        // The word full in the test data is no label text. It says that the Full sign is shown
        // instead of the count.
        Assert.Equal((count == "full", count != "full"), (Find("Full").sceneObject.ActiveSelf, Find("Count").sceneObject.ActiveSelf));
        if (count != "full") Assert.Equal(count, Find("Count").GetComponent<Label>()!.Text);
    }
}
