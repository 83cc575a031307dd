/*
 * Checks when the panels of a run are loaded and released, by moving the game between base and run
 * with events and asking the panel service what is prepared. The constructor adds small test
 * content, lets the first run begin and returns to the base, so a test starts from there. Add then
 * clones one of the state actors, which begins by itself, and SetOut and GoHome drive the change
 * of state. An actor or a blueprint override has to be in place before SetOut, because loading
 * begins with the run.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>The panels that are loaded and released with each run, in the real game.</summary>
public class RunPanelLoadingTests : GameStart
{
    /// <summary>
    /// Extra is a panel without any content. QuietHud can replace the HUD and has a single minimize
    /// request. Awaiting, Lazy and Hiding are actors that each run one state.
    /// </summary>
    public RunPanelLoadingTests()
    {
        Start(null,
            ContentFile.FromText("Extra.json", """{ "blueprint": { "rect": "Fill", "components": ["GOIDDefiner", "ToggleableActor"] } }"""),
            ContentFile.FromText("ExtraKey.json", """{ "list": "LoadablePanelKey", "assets": [{ "name": "Extra", "group": "Popups" }] }"""),
            ContentFile.FromText("QuietHud.json", """
                { "blueprint": { "rect": "Fill", "components": [{ "type": "GOIDDefiner", "id": "InGamePanel" }, "ToggleableActor",
                    { "type": "MNF_InGamePanel", "inGamePanel": { "MinimizeRequests": [{ "RequestPreset": "AllHidden" }] } }] } }
                """),
            Running("Awaiting",
                """{ "type": "State_GamePlayStateLoadablePanelLoad", "loadedPanel": "Extra", "awaitPlayerReleased": true }"""),
            Running("Lazy", """{ "type": "State_GamePlayStateLoadablePanelLoad", "loadedPanel": "Extra", "loadDelay": 2 }"""),
            Running("Hiding",
                """{ "type": "State_HideInGamePanelRequestWhenAvailable", "inGamePanelKey": "InGamePanel", "requested": "AllHidden" }"""));
        Until("GameModeStarted");
        Reach(BlastrixGameState.Release);
        GoHome();
    }

    static IToggleableProvideService Panels => GlobalServices.GetService<IToggleableProvideService>();
    /// <summary>
    /// Filters a fixed list, so the names come in this order whatever the order of loading, and an
    /// empty string means that none of the four is prepared.
    /// </summary>
    static string Loaded =>
        string.Join(' ', new[] { "InGamePanel", "RunInventory", "HaulPanel", "Extra" }.Where(Panels.IsToggleablePrepared));

    /// <summary>
    /// The actor begins when it is enabled, without a frame's delay, so cloning it is enough to
    /// start the state.
    /// </summary>
    static ContentFile Running(string name, string state) => ContentFile.FromText($"{name}.json", $$"""
        { "blueprint": { "components": [{ "type": "CoreActor", "beginOnEnabled": true, "onEnableBeginDelayedFrame": 0, "running": "." }, {{state}}] } }
        """);

    static SceneObject Add(string name) => Objects.Clone(Assets.Find<SceneObject>(name)!);

    /// <summary>
    /// Lets the game run for up to 5 seconds and fails with the name of the state if it is not
    /// reached.
    /// </summary>
    void Reach(BlastrixGameState state) =>
        Assert.True(game.Until(() => BrixGameStateProvider.GameState == state, 5), $"{state} never comes.");

    void SetOut()
    {
        EventRegistry.Raise("RequestRelease");
        Reach(BlastrixGameState.Release);
    }

    void GoHome()
    {
        EventRegistry.Raise("RequestRebase");
        Reach(BlastrixGameState.Base);
    }

    [Fact]
    public void The_HUD_is_loaded_for_every_run_and_released_at_home()
    {
        Add("Lazy");
        // The short run ends before Lazy's delay of 2 seconds is over. The long one after it shows
        // that a load given up halfway does not spoil the next.
        foreach (var isLong in new[] { true, false, true })
        {
            SetOut();
            Assert.Equal("InGamePanel", Loaded);
            Assert.True(Panels.GetToggleableIfPrepared("InGamePanel", out var screen)
                && screen.GetDataSet<DS_IToggleable>().IsOpeningOrOpened);
            if (isLong)
            {
                game.Seconds(2.5f);
                Assert.Equal("InGamePanel RunInventory Extra", Loaded);
            }
            GoHome();
            // Longer than the delay, so an Extra still on its way from the short run would turn up
            // here.
            game.Seconds(2.5f);
            Assert.Equal("", Loaded);
        }
    }

    [Fact]
    public void A_run_can_wait_for_a_further_panel()
    {
        Add("Awaiting");
        SetOut();
        // No time passes after the release, so Extra must have been loaded before the player was
        // let out.
        Assert.Contains("Extra", Loaded);
    }

    [Theory]
    [InlineData("InGamePanel")]
    [InlineData("Extra")]
    [InlineData("HaulPanel")]
    public void A_panel_that_fails_to_load_holds_neither_the_way_out_nor_the_way_home(string id)
    {
        Add("Awaiting");
        // No blueprint is called Missing, so loading this panel fails while the others load as
        // usual.
        Panels.OverrideBlueprint(id, new("Missing"));
        SetOut();
        var haul = GlobalDataSets.GetDataSet<IInventory>("CollectedItems");
        // Copper is carried only in the HaulPanel case. It must still be there afterwards,
        // although the panel for it could not be loaded.
        if (id == "HaulPanel") haul.SetItemCount(Item("Copper").Key, 3, true);
        GoHome();

        Assert.Equal(id == "HaulPanel" ? 3 : 0, haul.TotalItemCount);
        ExpectError("no SceneObject Missing");
        ExpectError($"{id} failed to load");
    }

    [Fact]
    public void A_screen_that_loads_later_is_minimized_until_the_state_ends()
    {
        Panels.OverrideBlueprint("InGamePanel", new("QuietHud"));
        // The state starts while there is no HUD yet, so it has to keep its request until the
        // panel is loaded.
        var hiding = Add("Hiding");
        SetOut();
        Assert.True(Panels.GetToggleableIfPrepared("InGamePanel", out var screen));
        var request = screen.GetDataSet<DS_InGamePanel>().MinimizeRequestList[0];
        Assert.True(request.IsMinimized);
        // Destroying the actor ends its state, which must take the request back.
        Objects.DestroyNow(hiding);
        Assert.False(request.IsMinimized);
    }
}
