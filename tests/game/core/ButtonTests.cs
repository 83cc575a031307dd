using Engine;

namespace Blastrix.Tests;

/// <summary>What buttons do for panels, variables and each other.</summary>
public class ButtonTests : Yard
{
    static Button Find(CoreActor unit, string path) => unit.transform.Find(path)!.GetComponent<Button>()!;

    [Fact]
    public void A_switch_shows_its_variable_and_flips_it()
    {
        var unit = Unit(
            """
            { "type": "EnSwitchButtonControlState" },
            { "type": "EnBoolVariableSM", "trueState": "/On/State", "falseState": "/Off/State" }
            """.Replace("/State", "/EmptyState"),
            """
            { "type": "MNF_ButtonVariable", "value": "Switch" },
            { "type": "MNF_SwitchButton", "switchButtonDataset": { "DataSet": { "SceneObjects_ON": ["On"], "SceneObject_OFF": ["Off"] } } },
            """,
            """{ "name": "Switch", "components": ["Button"] }, { "name": "On", "components": ["EmptyState"] }, { "name": "Off", "components": ["EmptyState"] }""");
        var isOn = unit.GetDataSet<IVar<bool>>();
        string Seen() => string.Join(' ', new[] { "On", "Off" }.Where(name => unit.transform.Find(name)!.sceneObject.ActiveSelf))
            + string.Concat(new[] { "On", "Off" }.Where(name => unit.transform.Find(name)!.GetComponent<EmptyState>()!.IsRunning).Select(name => "+" + name));

        Assert.Equal("Off+Off", Seen());
        Find(unit, "Switch").Click();
        Assert.Equal((true, "On+On"), (isOn.Value, Seen()));
        isOn.Value = false;
        Assert.Equal("Off+Off", Seen());
        unit.StopIfNot();
        Find(unit, "Switch").Click();
        Assert.False(isOn.Value);
    }

    [Theory]
    [InlineData(0, "click", false)]
    [InlineData(0.5f, "click 0.4", true)]
    [InlineData(0.5f, "click 0.6", false)]
    [InlineData(0.5f, "click 0.4 click 0.4", true)]   // the second click starts the wait anew
    [InlineData(0.5f, "click stop 0.6", true)]
    public void A_panel_closes_by_its_button_also_while_the_game_stands_still(float delay, string steps, bool staysOpen)
    {
        var unit = Unit(
            components: $$"""{ "type": "TarvosToggleableManifest", "status": "Opened" }, { "type": "ACM_CloseToggleablePanelButton", "useGroup": false, "button": "Close", "delayBeforeClose": {{delay}} },""",
            children: """{ "name": "Close", "components": ["Button"] }""");
        Clock.Scale = 0;
        foreach (var step in steps.Split(' '))
            if (step == "click") Find(unit, "Close").Click();
            else if (step == "stop") unit.GetComponent<ACM_CloseToggleablePanelButton>()!.enabled = false;
            else game.Seconds(float.Parse(step, System.Globalization.CultureInfo.InvariantCulture));
        Assert.Equal(staysOpen, unit.GetDataSet<DS_IToggleable>().IsOpeningOrOpened);
    }

    [Fact]
    public void A_tab_asks_for_its_panel_and_follows_it()
    {
        var requests = new List<string>();
        var unit = Unit(children: """
            { "name": "Panel", "components": [{ "type": "ToggleableActor" }] },
            { "name": "Tab", "components": ["Button", "Animator", { "type": "SimplePanelToggleActor",
                "openRequest": { "key": "Open", "address": "Global" },
                "panelToggle": { "TargetPanel": "/Panel", "Button": ".", "Animator": ".", "DeactivateOnUserPanelClosed": true, "SwitchParentOnToggle": true, "ToggleParent_ON": "/Front", "ToggleParent_OFF": "/Back" } }] },
            { "name": "Front" }, { "name": "Back" }
            """, components: """{ "type": "TarvosToggleableManifest", "status": "Opened" },""",
            others: [ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Open"] }""")]);
        EventRegistry<ToggleableRequestArgs>.Register("Open", (_, request) => requests.Add(request.MainID));
        var tab = unit.GetComponentInChildren<SimplePanelToggleActor>()!;
        var panel = unit.GetComponentInChildren<ToggleableActor>()!;
        string Look() => tab.transform.Parent!.name + tab.Animator.GetBool("Toggled");

        tab.UserActor = unit;
        tab.InitializeIfNot();
        tab.BeginIfNot();
        panel.InitializeIfNot();
        panel.BeginIfNot(); // it is there later than the tab
        Assert.Equal("BackFalse", Look());
        tab.Button.Click();
        Assert.Equal(("Panel", "BackFalse"), (Assert.Single(requests), Look()));
        panel.TestOpen();
        Assert.Equal("FrontTrue", Look());
        unit.GetDataSet<DS_IToggleable>().CloseIfNot(default);
        Assert.Equal("BackFalse", Look());
    }
}
