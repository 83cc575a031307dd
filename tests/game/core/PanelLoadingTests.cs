/*
 * Tests the services that load a panel when it is asked for and drop it when it is no longer
 * needed. Panels ties a request to a requester object, ByState ties it to game states, and
 * PanelHold manages a panel for one requester. Callbacks and the status changes of Plain and Shop
 * go into told in the order in which they happen, and Told returns and clears that record. Loading
 * takes some frames, so the tests let the game run between a first request and its check.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>Loading panels on demand in the real game, with test panels that extend the common base.</summary>
public class PanelLoadingTests : GameStart
{
    readonly List<string> told = [];
    /// <summary>
    /// Two independent requesters. A release that passes one of them does not end the request of
    /// the other.
    /// </summary>
    readonly SceneObject first, second;

    public PanelLoadingTests()
    {
        // WinterShop carries the ID Shop, which lets it serve as an override for that panel.
        // Unknown is a key with no panel behind it, for a load that does not finish.
        Start(null,
            ContentFile.FromText("Shop.json", """{ "blueprint": { "extends": "LoadablePanel" } }"""),
            ContentFile.FromText("WinterShop.json",
                """{ "blueprint": { "extends": "LoadablePanel", "set": { "GOIDDefiner.id": "Shop" } } }"""),
            ContentFile.FromText("Plain.json", """
                { "blueprint": { "rect": "Fill", "components": ["GOIDDefiner", "ToggleableActor"] } }
                """),
            ContentFile.FromText("TestPanelKeys.json", """
                { "list": "LoadablePanelKey", "assets": [{ "name": "Shop", "group": "Menus" }, { "name": "Plain", "group": "Popups" },
                    { "name": "Unknown", "type": "GenericKey" }] }
                """),
            ContentFile.FromText("Opener.json", """
                { "blueprint": { "rect": "Fill", "children": [
                    { "name": "Direct", "rect": "Fill", "components": ["Button",
                        { "type": "ProvideAndOpenToggleableButton", "providerType": "Direct", "panelKey": "Plain", "delayBeforeOpen": 0.5 }] },
                    { "name": "ByState", "rect": "Fill", "components": ["Button", { "type": "ProvideAndOpenToggleableButton", "panelKey": "Plain" }] },
                    { "name": "ByService", "rect": "Fill", "components": ["Button", { "type": "CoreActor", "beginOnEnabled": true, "running": "." },
                        { "type": "ACS_PanelPrepareAndRelease", "panelKey": "Plain", "releasePanelEvent": { "key": "HideUI", "address": "Global" } },
                        { "type": "State_Button_ProvideAndOpenToggleable", "getButtonFromDataset": false, "button": ".",
                          "providerType": "PanelPrepareAndReleaseService", "panelKey": "Plain" }] },
                    { "name": "Locked", "rect": "Fill", "components": ["Button",
                        { "type": "DeActivateObjectIfPanelLocked", "panelKey": "Shop", "contentsToDeactivate": ["Sign"], "buttonsToDisable": ["."] }],
                      "children": [{ "name": "Sign" }] } ] } }
                """));
        Until("GameModeStarted");
        Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased, 5));
        (first, second) = (new("First"), new("Second"));
        // Subscribing after the start and filtering by ID keeps other panels of the game out of
        // the record.
        Panels.OnToggleablePreparedStatusChanged += (id, isPrepared) =>
        {
            if (id is "Plain" or "Shop") told.Add((isPrepared ? "+" : "-") + id);
        };
    }

    static IToggleableProvideService Panels => GlobalServices.GetService<IToggleableProvideService>();
    static IGameStateDependentPanelProvideService ByState => GlobalServices.GetService<IGameStateDependentPanelProvideService>();
    static GenericKey Key(string name) => Assets.Find<GenericKey>(name)!;
    /// <summary>
    /// Gives null as long as the panel is not loaded, which includes the time of the load.
    /// </summary>
    static IActor? Loaded(string id) => Panels.GetToggleableIfPrepared(id, out var panel) ? panel : null;
    /// <summary>
    /// Already true while the panel is opening, so a test need not wait until it is fully open.
    /// </summary>
    static bool IsOpen(string id) => Loaded(id)?.GetDataSet<DS_IToggleable>().IsOpeningOrOpened ?? false;
    /// <summary>
    /// The clone brings all four children, and the button of the named one is returned. The others
    /// stay alive when a test destroys that button, so they must not be holding the panel.
    /// </summary>
    static Button Opener(string name) => Objects.Clone(Assets.Find<SceneObject>("Opener")!).transform.Find(name)!.GetComponent<Button>()!;

    void TellFirst(IActor? panel) => told.Add("first");
    void TellSecond(IActor? panel) => told.Add("second");

    string Told()
    {
        var text = string.Join(' ', told);
        told.Clear();
        return text;
    }

    /// <summary>
    /// Two requests lead to a single load. Their callbacks come in the order of the requests, and
    /// before the status event.
    /// </summary>
    [Fact]
    public void Requesters_share_one_panel_until_the_last_one_releases_it()
    {
        Panels.PrepareToggleable("Plain", first, TellFirst);
        Panels.PrepareToggleable("Plain", second, TellSecond);
        game.Frames(2);
        Assert.Equal("first second +Plain", Told());

        var panel = Loaded("Plain")!;
        // The panel is already there, so the callback comes during the call, without a frame in
        // between. The two releases after it add nothing to the record, since second still holds
        // the panel.
        Panels.PrepareToggleable("Plain", first, TellFirst);
        Panels.ReleaseToggleable("Plain", first, TellFirst);
        Panels.ReleaseToggleable("Plain", first, TellFirst);
        Assert.Equal("first", Told());

        Panels.ReleaseToggleable("Plain", second, TellSecond);
        game.Frames(1);
        Assert.Equal("-Plain", Told());
        Assert.False(panel.IsAlive());
        // The blueprint has to be let go as well, not just the panel made from it.
        Assert.Equal(0, Assets.HoldersOf(Assets.Find<SceneObject>("Plain")!));
    }

    /// <summary>
    /// If nobody is left when the load ends, even the status event stays away. If another requester
    /// has joined, the load serves that one alone.
    /// </summary>
    [Theory]
    [InlineData(false, "")]
    [InlineData(true, "second +Plain")]
    public void A_requester_that_leaves_during_the_load_is_not_called(bool anotherComes, string expected)
    {
        Panels.PrepareToggleable("Plain", first, TellFirst);
        Panels.ReleaseToggleable("Plain", first, TellFirst);
        if (anotherComes) Panels.PrepareToggleable("Plain", second, TellSecond);
        game.Frames(2);
        Assert.Equal(expected, Told());
    }

    [Fact]
    public void A_panel_destroyed_from_outside_is_loaded_anew()
    {
        Panels.PrepareToggleable("Shop", first, null);
        game.Frames(2);
        ToggleableRequestProvider.OpenToggleable("Shop");
        // This goes round the release, so the service has to notice the loss by itself. It reports
        // -Shop, and the next request loads the panel again although first has not let go.
        Objects.DestroyNow(Loaded("Shop")!.sceneObject);
        Assert.Null(Loaded("Shop"));

        Panels.PrepareToggleable("Shop", second, TellSecond);
        game.Frames(2);
        Assert.Equal("+Shop -Shop second +Shop", Told());
        ToggleableRequestProvider.OpenToggleable("Shop");
        Assert.True(IsOpen("Shop"));
    }

    [Fact]
    public void A_released_panel_stays_until_it_has_closed_and_an_override_until_the_panel_goes()
    {
        var winter = first.AddComponent<State_OverrideToggleableProviderBlueprint>();
        // The fields are set by name and the state is entered and left by hand, so it works here
        // without a running actor.
        foreach (var (field, value) in new (string, object)[] { ("panelKey", Key("Shop")),
            ("blueprint", new AssetReference<SceneObject>("WinterShop")) })
            FieldTable.Find(winter.GetType(), field)!.Set(winter, value);
        winter.CheckoutEnter(null!);
        Panels.PrepareToggleable("Shop", first, _ => ToggleableRequestProvider.OpenToggleable("Shop"));
        game.Seconds(0.5f);
        // The request and the override both end here, but the open panel stays as it is until it
        // is closed.
        Panels.ReleaseToggleable("Shop", first, null);
        winter.CheckoutExit();
        Assert.Equal("WinterShop", Loaded("Shop")!.name);
        // Refused with an error because an instance exists. Had it been accepted, the last load of
        // this test would have used Plain.
        Panels.OverrideBlueprint("Shop", new("Plain"));
        ExpectError("while instance is active");

        ToggleableRequestProvider.CloseToggleable("Shop");
        Assert.NotNull(Loaded("Shop"));
        game.Seconds(0.5f);
        Assert.Null(Loaded("Shop"));

        // An override during the load only affects the next one.
        Panels.PrepareToggleable("Shop", first, null);
        Panels.OverrideBlueprint("Shop", new("WinterShop"));
        game.Frames(2);
        Assert.Equal("Shop", Loaded("Shop")!.name);
    }

    /// <summary>
    /// The three cases are a blueprint that does not exist, one that carries another ID, and a key
    /// for which nothing loads. The last needs the longer wait, as the hold gives up only after a
    /// time limit, which lies within 4 s. In all three, onDone is called once, so whoever waits for
    /// the panel can go on.
    /// </summary>
    [Theory]
    [InlineData("Shop", "Missing", "failed to load")]
    [InlineData("Shop", "Plain", "not an actor with that ID")]
    [InlineData("Unknown", null, "did not load in time")]
    public void A_panel_that_cannot_be_shown_is_logged_and_skipped(string id, string? blueprint, string error)
    {
        if (blueprint == "Missing") ExpectError("no SceneObject Missing");
        if (blueprint is not null) Panels.OverrideBlueprint(id, new(blueprint));
        var (hold, done) = (new PanelHold(first), 0);
        hold.Show(Key(id), onDone: () => done++);
        game.Seconds(blueprint is null ? 4 : 0.1f);
        Assert.Equal(1, done);
        ExpectError(error);

        // The same hold has to work again after a failure. In the case of Unknown, Shop has no
        // override, and removing it must do no harm.
        Panels.RemoveOverride("Shop");
        hold.Show(Key("Shop"));
        game.Frames(4);
        Assert.True(IsOpen("Shop"));
    }

    [Fact]
    public void A_hold_can_show_its_panel_again_as_it_closes_and_a_release_takes_it_off_the_screen()
    {
        var hold = new PanelHold(first);
        // The second Show is called from the onDone of the first, as the panel closes. The hold
        // keeps the panel for it, so there is no -Shop between first and second.
        hold.Show(Key("Shop"), TellFirst, () => hold.Show(Key("Shop"), TellSecond, () => told.Add("done")));
        game.Seconds(0.5f);
        ToggleableRequestProvider.CloseToggleable("Shop");
        game.Seconds(0.5f);
        Assert.Equal("+Shop first second", Told());
        Assert.True(IsOpen("Shop"));

        // A release closes the open panel and unloads it without calling onDone: the record has no
        // done.
        hold.Release();
        game.Seconds(0.5f);
        Assert.Equal("-Shop", Told());
    }

    [Fact]
    public void A_hold_can_prepare_a_loaded_panel_again_and_keeps_it()
    {
        var hold = new PanelHold(first);
        // The second round asks for a panel that is already loaded. Each wait of 4 s is long
        // enough for the time limit of a load to pass, and that must not cost the hold its panel.
        for (var i = 0; i < 2; i++)
        {
            hold.Prepare(Key("Shop"));
            game.Seconds(4);
            Assert.NotNull(hold.Panel);
        }
        Assert.Equal("+Shop", Told());
    }

    [Fact]
    public void A_panel_tied_to_game_states_goes_with_the_first_state_that_is_not_listed()
    {
        // This request lists no game state, and the next one lists PreBase and also asks for the
        // panel to be opened. The list counts for the panel as a whole: PreBase keeps it without a
        // cancellation here, and Base, which neither request lists, cancels it during the
        // assignment.
        ByState.PreparePanel(Key("Plain"), TellFirst, _ => told.Add("cancelled"), false);
        ByState.PreparePanel(Key("Plain"), TellSecond, null, true, BlastrixGameState.PreBase);
        game.Frames(3);
        Assert.Equal("first second +Plain", Told());
        Assert.True(IsOpen("Plain"));

        DS_BlastrixGameState.GlobalSingle.GameState = BlastrixGameState.PreBase;
        Assert.Equal("", Told());
        DS_BlastrixGameState.GlobalSingle.GameState = BlastrixGameState.Base;
        Assert.Equal("cancelled -Plain", Told());

        // If it is cancelled while loading, the next caller is called back once.
        ByState.PreparePanel(Key("Plain"), TellFirst, null, false);
        // No frame has passed since the request, so it is cancelled in the middle of the load and
        // TellFirst is not called.
        DS_BlastrixGameState.GlobalSingle.GameState = BlastrixGameState.Release;
        ByState.PreparePanel(Key("Plain"), TellSecond, null, false);
        game.Frames(2);
        Assert.Equal("second +Plain", Told());
    }

    /// <summary>
    /// The direct button has a delay of 0.5 s: its panel is still closed after 0.4 s and open after
    /// 0.6 s. The other two have no delay set and open within 0.2 s.
    /// </summary>
    [Theory]
    [InlineData("Direct", 0.4f, false)]
    [InlineData("ByState", 0, true)]      // kept until the game state changes
    [InlineData("ByService", 0, false)]
    public void A_button_loads_and_opens_its_panel(string kind, float wait, bool outlastsButton)
    {
        var button = Opener(kind);
        game.Frames(4);
        button.Click();
        game.Seconds(wait);
        Assert.False(IsOpen("Plain"));
        game.Seconds(0.2f);
        Assert.True(IsOpen("Plain"));

        // Direct and ByService let the panel go while their button is being destroyed, without
        // waiting for a frame.
        Objects.DestroyNow(button.sceneObject);
        Assert.Equal(outlastsButton, Loaded("Plain") is not null);
    }

    /// <summary>
    /// A lock is on or off and does not add up. Locking by text and then by key raises one event,
    /// the first unlock frees the panel, and the second raises nothing.
    /// </summary>
    [Fact]
    public void A_lock_counts_once_and_hides_what_leads_to_the_panel()
    {
        var locks = DS_BlastrixUIGlobal.GlobalSingle;
        locks.onPanelLocked += id => told.Add("locked");
        locks.onPanelLockReleased += id => told.Add("released");
        locks.LockPanel("Shop");
        locks.LockPanel(Key("Shop"));
        // This object is made after the panel was locked, so it has to read the present state and
        // cannot rely on the event alone.
        var sign = Opener("Locked").transform.Find("Sign")!.sceneObject;
        Assert.False(sign.ActiveSelf);
        Assert.True(locks.IsAnyPanelLocked(["Plain", "Shop"]));

        locks.UnlockPanel("Shop");
        locks.UnlockPanel("Shop");
        Assert.True(sign.ActiveSelf);
        Assert.Equal("locked released", Told());
    }
}
