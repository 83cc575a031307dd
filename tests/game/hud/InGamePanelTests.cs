using Engine;

namespace Blastrix.Tests;

/// <summary>The screen of a run with two presets that hide some of the same elements.</summary>
public class InGamePanelTests : Yard
{
    CoreActor screen = null!;
    readonly List<string> bars = [];

    void Start()
    {
        screen = Unit("""{ "type": "State_ControlInGamePanel" }""", """
            { "type": "ToggleableGroupManifest" },
            { "type": "MNF_InGamePanel", "inGamePanel": {
                "MinimizeRequests": [
                  { "RequestPreset": "BossFight", "MinimizeDependentActors": ["Count", "Home"], "MinimizeDependentSceneObjects": ["Depth"], "MinimizeDependentLockables": ["Bag"] } ],
                "TutorialMinimizeRequests": [
                  { "RequestPreset": "AllHidden", "MinimizeDependentActors": ["Count"], "MinimizeDependentSceneObjects": ["Depth"],
                    "MinimizeDependentToggleables": ["Home", "Map"], "MinimizeDependentLockables": ["Bag"] } ] } }
            """, """
            { "name": "Count", "components": ["CoreActor", "CoreManifest"] }, { "name": "Home", "components": ["CoreActor", "CoreManifest", "TarvosToggleableManifest"] },
            { "name": "Depth" }, { "name": "Unused", "active": false, "components": ["CoreActor", "CoreManifest"] },
            { "name": "Map", "components": [{ "type": "ToggleableActor", "setParentToUser": false }], "children": [{ "name": "Pin", "components": ["CoreActor", "CoreManifest"] }] },
            { "name": "Bag", "components": [{ "type": "CoreActor", "running": "Run" }, "CoreManifest", "MNF_InGameLockableElement"], "children": [
                { "name": "Run", "components": [{ "type": "SM_InGameLockableElement", "lockedState": "/Bag/Locked", "unlockedState": "/Bag/Free" }] },
                { "name": "Locked", "components": ["EmptyState"] }, { "name": "Free", "components": ["EmptyState"] }] }
            """, GameFile("signals/UnitStatus.json"), GameFile("signals/Panels.json"));
        EventRegistry.Register("HidePlayerBars", _ => bars.Add("hidden"));
        EventRegistry.Register("UnhidePlayerBars", _ => bars.Add("back"));
    }

    DS_InGamePanel Panel => screen.GetDataSet<DS_InGamePanel>();

    /// <summary>Returns which elements are running and visible, and whether the bag is locked.</summary>
    string State => string.Join(' ', screen.transform.Children
        .Where(part => part.sceneObject.ActiveSelf && part.name is "Count" or "Home" or "Depth" or "Map" or "Unused"
            && part.GetComponent<Actor>() is null or { IsRunning: true })
        .Where(part => part.GetComponent<ToggleableActor>()?.GetDataSet<DS_IToggleable>().IsOpeningOrOpened != false)
        .Select(part => part.name)
        .Append(screen.transform.Find("Bag/Locked")!.GetComponent<EmptyState>()!.IsRunning ? "locked" : "free"));

    [Fact]
    public void A_widget_stays_hidden_while_any_preset_hides_it()
    {
        Start();
        Assert.Equal("Count Home Depth Map free", State);
        Assert.False(screen.transform.Find("Map/Pin")!.GetComponent<CoreActor>()!.IsRunning); // the map handles this itself

        var (boss, lesson) = (screen.transform.Find("Count")!, screen.transform.Find("Depth")!);
        Panel.RegisterToMinimizeRequest(InGamePanelMinimizeRequestPreset.BossFight, boss);
        Panel.RegisterToMinimizeRequest(InGamePanelMinimizeRequestPreset.BossFight, boss);
        Panel.RegisterToMinimizeRequest(InGamePanelMinimizeRequestPreset.BossFight, lesson);
        Panel.RegisterToMinimizeRequest(InGamePanelMinimizeRequestPreset.InterLayer, lesson); // unknown here
        Assert.Equal("Map locked", State);
        Panel.RegisterToMinimizeRequest(InGamePanelMinimizeRequestPreset.AllHidden, lesson);
        Assert.Equal("locked", State);

        Panel.UnRegisterFromMinimizeRequest(InGamePanelMinimizeRequestPreset.BossFight, boss);
        Assert.Equal("locked", State);
        Panel.UnRegisterFromMinimizeRequest(InGamePanelMinimizeRequestPreset.BossFight, lesson);
        Assert.Equal("Home locked", State); // closed by the other one, but not stopped
        Panel.UnRegisterFromMinimizeRequest(InGamePanelMinimizeRequestPreset.AllHidden, lesson);
        Assert.Equal("Count Home Depth Map free", State);

        Panel.RegisterToMinimizeRequest(InGamePanelMinimizeRequestPreset.BossFight, boss);
        screen.StopIfNot();
        screen.BeginIfNot();
        Assert.Equal("Map locked", State);
    }

    [Fact]
    public void A_panel_in_the_middle_hides_the_bars_over_the_unit()
    {
        Start();
        var middle = screen.GetDataSet<ToggleableGroupDataSet>();
        middle.Opened = screen;
        middle.Opened = null;
        middle.Opened = screen;
        screen.StopIfNot();
        Assert.Equal(["hidden", "back", "hidden", "back"], bars);
    }

    [Fact]
    public void A_HUD_that_loads_later_applies_earlier_requests_to_minimize_it()
    {
        Unit("", "", "", ContentFile.FromText("Screen.json", """
            { "blueprint": {
                "components": ["ToggleableActor", { "type": "MNF_InGamePanel", "inGamePanel": { "JoystickImages": ["Stick"], "MinimizeRequests": [{ "RequestPreset": "AllHidden" }] } }],
                "children": [{ "name": "Stick", "rect": [0, 0, 9, 9], "components": ["Image"] }] } }
            """), ContentFile.FromText("Asker.json", """{ "blueprint": { "components": [{ "type": "InGamePanelMinimizeRequester", "minimizeRequestPreset": "AllHidden" }] } }"""));
        var asker = Objects.Clone(Assets.Find<SceneObject>("Asker")!);
        game.Frames();
        var late = Objects.Clone(Assets.Find<SceneObject>("Screen")!).GetComponent<ToggleableActor>()!;
        late.InitializeIfNot();
        game.Frames(2);
        Assert.Equal((true, false), Seen());
        asker.SetActive(false);
        Assert.Equal((false, true), Seen());
        asker.SetActive(true); // it already exists
        Objects.Clone(Assets.Find<SceneObject>("Asker")!).SetActive(false); // a second request is added and removed
        Assert.Equal((true, true), Seen());
        Objects.Destroy(late.sceneObject);
        game.Frames(2);
        asker.SetActive(false);

        (bool, bool) Seen() =>
            (late.GetDataSet<DS_InGamePanel>().MinimizeRequestList[0].IsMinimized, late.GetComponentInChildren<Image>()!.enabled);
    }
}
