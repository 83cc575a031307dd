using Engine;

namespace Blastrix.Tests;

/// <summary>A unit with a row of bars above it, each named by its priority and duration.</summary>
public class UnitStatusTests : Yard
{
    readonly CoreActor unit;
    readonly State_PlayerUpperBarsControl row;

    public UnitStatusTests()
    {
        unit = Unit("""{ "type": "State_PlayerUpperBarsControl", "upperBarParent": "/Row", "playerUpperBars": ["/Row/1", "/Row/2", "/Row/3", "/Row/5 for 2", "/Row/6 for 1"] }""", "",
            $$"""{ "name": "Row", "children": [{{string.Join(',', new[] { "1", "2", "3", "5 for 2", "6 for 1" }.Select(Bar))}}] }""",
            GameFile("signals/Panels.json"), GameFile("signals/UnitStatus.json"));
        row = unit.GetComponentInChildren<State_PlayerUpperBarsControl>()!;

        static string Bar(string name) => $$"""
            { "name": "{{name}}", "components": [
                { "type": "QAToggleableActor", "toggleableData": { "quickAnimComponent": ".", "toggleObject": "Look", "datasetsContainer": "." } }, "QuickAnimComponent",
                { "type": "MNF_InGameProgressBar", "Priority": {{name[0]}}, "MaxDuration": {{(name.Length > 1 ? name[^1] : '0')}} } ], "children": [{ "name": "Look" }] }
            """;
    }

    string Shown => string.Join(" and ",
        unit.transform.Find("Row")!.Children.Where(bar => bar.Find("Look")!.sceneObject.ActiveSelf).Select(bar => bar.name));

    [Theory]
    // Plus requests a bar, minus hides it, and a dot waits for a second. The second text is what is shown after each step.
    [InlineData("+1 -1", "1|")]
    [InlineData("+3 +2 +1 +2 -3 -1 -2", "3|3|3|3|1|2|")]          // the waiting bar with the lowest priority comes next
    [InlineData("+3 +1 -1 -3", "3|3|3|")]
    [InlineData("+1 +5 . . +3 -3", "1|5 for 2|5 for 2||3|")]      // a bar that was replaced must be requested again
    [InlineData("+5 . +5 . .", "5 for 2|5 for 2|5 for 2|5 for 2|")]
    [InlineData("+6 +5 +2 . -2 .", "6 for 1|6 for 1|6 for 1|2|5 for 2|")]
    public void The_most_important_bar_is_shown_and_then_the_others_from_the_least_important(string steps, string shown)
    {
        foreach (var (step, expected) in steps.Split(' ').Zip(shown.Split('|')))
        {
            if (step == ".") game.Seconds(1.02f);
            else
            {
                var bar = unit.transform.Find("Row")!.Children.Single(bar => bar.name[0] == step[1]).GetComponent<IActor>()!;
                EventRegistry<IActor>.Raise(unit, step[0] == '+' ? "ShowUpperBar" : "HideUpperBar", bar);
            }
            Assert.Equal(expected, Shown);
        }
    }

    [Fact]
    public void A_zone_can_hide_the_status_row_at_its_depths()
    {
        new SceneObject("Level").AddComponent<AmbrelGameModeBehaviourController>();
        var zone = new SceneObject("Zone");
        zone.transform.Position = new(0, -125, 0);
        zone.transform.LocalScale = new(10, 50, 1);
        var hiding = zone.AddComponent<PlayerStatusInfoModificationZone>();
        game.Frames();
        Assert.Equal(1, RowAt(-110));   // the level has not started
        hiding.OnGameModeGreet(false);
        hiding.OnGameModeGreet(true);
        Assert.Equal((1f, 0f, 0f, 1f), (RowAt(-99), RowAt(-100), RowAt(-150), RowAt(-151)));
        zone.SetActive(false);
        Assert.Equal(1, RowAt(-110));

        float RowAt(float y)
        {
            unit.transform.Position = new(0, y, 0);
            game.Seconds(0.6f);
            return unit.transform.Find("Row")!.LocalScale.X;
        }
    }
}

public class UnitTextTests : UnitYard
{
    string Shown => unit.transform.Find("Text")!.Children.SingleOrDefault(text => text.sceneObject.ActiveSelf)?.name ?? "";

    [Fact]
    public void The_player_is_told_when_bombs_or_cargo_room_run_out()
    {
        Load("""{ "type": "State_PlayerUpperBarsControl", "upperBarParent": "/Text", "playerUpperBars": ["/Text"] },""", "", """
            { "name": "Text",
              "components": ["MNF_InGameProgressBar", "QuickAnimComponent",
                { "type": "Actor_PlayerUpperText", "toggleableData": { "quickAnimComponent": ".", "datasetsContainer": "." }, "cargo": { "address": "ContextUser", "key": "Health" },
                  "outOfBombText": "Bombs", "cargoText": "Cargo", "outOfEnergyText": "Energy", "upgradeNeededText": "Upgrade" }],
              "children": [{ "name": "Bombs" }, { "name": "Cargo" }, { "name": "Energy" }, { "name": "Upgrade" }] },
            """, "", new[] { "Panels", "UnitStatus" }.Select(
                file => new ContentFile($"signals/{file}.json", Path.Combine(Folders.Content, $"signals/{file}.json"))).ToArray());
        inventory.SetItemCount(Item("Blast"), 1, false);
        Begin();
        Assert.Equal("", Shown);
        Set("Health", 6);
        game.Frames(2);
        Assert.Equal("", Shown);
        Set("Health", 4);
        game.Frames(2);
        Assert.Equal("Cargo", Shown);
        Assert.True(unit.transform.Find("Text")!.GetComponent<Actor_PlayerUpperText>()!.GetDataSet<DS_IToggleable>().IsOpened);

        // The last default bomb, if the player cannot buy another one: immediately.
        inventory.SetItemCount(Item("Blast"), 0, false);
        game.Frames(2);
        Assert.Equal("Bombs", Shown);
        unit.AddTag("FreeBlasts");
        game.Frames(2);
        Assert.Equal("Cargo", Shown);
        unit.RemoveTag("FreeBlasts");
        game.Frames(2);
        Assert.Equal("Bombs", Shown);
        inventory.SetItemCount(Item("Currency"), 30, false);
        Set("Health", 100);
        game.Frames(2);
        Assert.Equal("", Shown);

        // A special bomb, after a delay in which the player could select another one.
        inventory.SetItemCount(Item("Currency"), 0, false);
        Data.SelectedBombKey = Item("Sticky");
        game.Seconds(2.9f);
        Assert.Equal("", Shown);
        game.Seconds(0.2f);
        Assert.Equal("Bombs", Shown);
        Data.SelectedBombKey = Item("Chain"); // which is never used up
        game.Frames(2);
        Assert.Equal("", Shown);

        // Back to the default bomb, of which there is none left, but which a boost makes free.
        unit.AddTag("FreeBlasts");
        Data.SelectedBombKey = Item("Blast");
        game.Seconds(3.2f);
        Assert.Equal("", Shown);
        Assert.Empty(errors);
    }
}
