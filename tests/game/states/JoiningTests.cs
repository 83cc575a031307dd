using Engine;

namespace Blastrix.Tests;

public class JoiningTests : GameStart
{
    /// <summary>All files of a feature with a global data set, a widget of a run and a page of the menu with its tab.</summary>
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
        ContentFile.FromText($"{name}/{name}Page.json", $$"""{ "blueprint": { "extends": "MenuPage", "set": { "GOIDDefiner.id": "{{name}}Page" } } }"""),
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
}
