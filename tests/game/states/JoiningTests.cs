/*
 * Adds content to the game purely through files that join shared lists, and checks that it shows
 * up in play. The first test gives two invented features a variable, a widget, a page and a tab
 * each, and visits them with a script. The second fills a column of the base with entries and
 * watches which of them appear as runs are played and buttons go away.
 */
using Engine;

namespace Blastrix.Tests;

public class JoiningTests : GameStart
{
    /// <summary>Returns all files of a feature with a global data set, a widget for runs, and a menu page with its tab.</summary>
    static ContentFile[] Feature(string name) =>
    [
        ContentFile.FromText($"{name}/Joins.json", $$"""
            { "joins": {
                "GlobalData": { "900": { "type": "IntVarManifest", "variables": [{ "Key": "{{name}}Visits", "installGlobal": true }] } },
                "RunWidgets": { "900": { "name": "{{name}}Widget", "blueprint": "UiPill", "set": { "Count/Label.text": "{{name}}" } } },
                "MenuPages": { "900": { "blueprint": "{{name}}Page" } },
                "MenuTabs": { "900": { "blueprint": "{{name}}Tab" } } } }
            """),
        ContentFile.FromText($"{name}/Keys.json", $$"""{ "list": "GenericKey", "assets": ["{{name}}Visits", "{{name}}Page"] }"""),
        ContentFile.FromText($"{name}/{name}Page.json",
            $$"""{ "blueprint": { "extends": "MenuPage", "set": { "GOIDDefiner.id": "{{name}}Page" } } }"""),
        ContentFile.FromText($"{name}/{name}Tab.json", $$"""
            { "blueprint": { "extends": "MenuTab", "set": { "MNF_MenuTabButton.TargetPanelKey": "{{name}}Page", "Text/Label.text": "{{name}}" } } }
            """),
    ];

    [Fact]
    public void Two_features_join_the_game_without_touching_a_shared_file()
    {
        Start(null, [.. Feature("Fair"), .. Feature("Circus")]);
        Until("ApplicationPrepared");
        foreach (var name in new[] { "Fair", "Circus" })
            Assert.NotNull(GlobalDataSets.GetDataSet<IntVar>(Assets.Find<GenericKey>($"{name}Visits")!.ID));

        // The widgets have to appear in the same run. At the base, each tab must open its own
        // page, and the last tab leads back to the Dig button.
        Play("""
            state Release
            until FairWidget
            until CircusWidget
            push GoHome
            state Base
            push CircusTab
            until CircusPage
            push FairTab
            until FairPage
            push DigTab
            until Dig
            """);
    }

    [Fact]
    public void A_column_of_the_base_shows_the_entries_that_have_something_to_show()
    {
        // The extra text is pasted in front of the children, so it has to end with a comma. The
        // active flag is JSON text, not a C# bool.
        static string Entry(string name, string more = "", string active = "true") => $$"""
            { "name": "{{name}}", "blueprint": "BaseEntry", {{more}}
              "children": [{ "name": "Spot", "children": [{ "name": "{{name}}Button", "blueprint": "BaseButton", "active": {{active}} }] }] }
            """;
        // The numbers decide the order and are deliberately not sorted here: -1 for Empty, 0 for
        // Expert, then 1 to 5. Empty has an inactive button, and Expert has to wait for two runs.
        Start(null, ContentFile.FromText("fair/Joins.json", $$"""
            { "joins": { "BaseRight": {
                "4": {{Entry("Fourth")}}, "5": {{Entry("Fifth")}}, "1": {{Entry("First")}}, "-1": {{Entry("Empty", active: "false")}},
                "0": {{Entry("Expert", more: "\"set\": { \"EdgeColumnEntry.afterRuns\": 2 },")}}, "2": {{Entry("Second")}}, "3": {{Entry("Third")}} } } }
            """));
        Play("state Release\npush GoHome\nstate Base\nuntil FirstButton\nuntil FourthButton");
        // One run has been played, so Expert is still missing, and Empty stays away because it has
        // nothing to show.
        Assert.Equal("First Second Third Fourth Fifth", Shown());

        Play("runs 2\nwait 0.2");
        Assert.Equal("Expert First Second Third Fourth Fifth", Shown());

        // The others stay where the player may be about to click.
        var fourth = OnScreen.Find("FourthButton").Single();
        var place = fourth.Position;
        // Hides a button above the fourth one. Its entry drops out of the list, but the fourth
        // must keep its exact position.
        OnScreen.Find("SecondButton").Single().sceneObject.SetActive(false);
        game.Frames(3);
        Assert.Equal(("Expert First Third Fourth Fifth", place), (Shown(), fourth.Position));
    }

    /// <summary>
    /// The names come out in the order of this list, not in that of the screen. The result tells
    /// which buttons are showing, not where.
    /// </summary>
    static string Shown() => string.Join(' ', new[] { "Empty", "Expert", "First", "Second", "Third", "Fourth", "Fifth" }
        .Where(name => OnScreen.FindShowing($"{name}Button").Any()));
}
