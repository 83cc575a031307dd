/*
 * Builds a menu with tabs, nested pages, a link and a hovering button inside the started game, and
 * drives it by navigation requests and clicks. Requests go through Navigate, which sends a path of
 * page keys to the menu's running states. Their callbacks and the completion event write into one
 * shared list, and the tests compare it after letting time pass. Page states, the highlight and
 * the button are read directly from the objects.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Tabs, their pages and the navigation between them, in the real game.</summary>
public class TabMenuTests : GameStart
{
    /// <summary>
    /// Holds, in order, the key of each page reached, True or False at the end of a request, and
    /// "arrived" with the arguments from the completion event.
    /// </summary>
    readonly List<string> told = [];
    readonly Actor menu;

    /// <summary>
    /// Lobby and Market form the outer group, and Market has a group of its own with Offers and
    /// Bundles. Lobby has none, and the key Nowhere belongs to no page; the failing paths rely on
    /// both.
    /// </summary>
    public TabMenuTests()
    {
        Start(null,
            ContentFile.FromText("MenuKeys.json",
                """{ "list": "GenericKey", "assets": ["Lobby", "Market", "Offers", "Bundles", "Nowhere"] }"""),
            ContentFile.FromText("TestMenu.json", """
                { "blueprint": { "rect": "Fill",
                    "components": ["Canvas", { "type": "CoreActor", "beginOnEnabled": true, "running": "Run" },
                      { "type": "ToggleableGroupManifest", "toggleables": ["./Lobby", "./Market"] }],
                    "children": [
                      { "name": "Run", "components": ["MultiStateComponent", "ToggleableGroupControlState", "State_PanelNavigateRequestControler",
                          { "type": "State_RunTransientUsableActorList", "blueprintOrInstanceList": ["/LobbyTab", "/MarketTab"] }] },
                      { "name": "Lobby", "blueprint": "UiTabPage", "set": { "GOIDDefiner.id": "Lobby" } },
                      { "name": "Market", "blueprint": "UiTabPage", "set": { "GOIDDefiner.id": "Market" },
                        "components": [{ "type": "ToggleableGroupManifest", "toggleables": ["./Offers", "./Bundles"] }],
                        "children": [
                          { "name": "Working", "components": ["ToggleableGroupControlState"] },
                          { "name": "Offers", "blueprint": "UiTabPage", "set": { "GOIDDefiner.id": "Offers" } },
                          { "name": "Bundles", "blueprint": "UiTabPage", "set": { "GOIDDefiner.id": "Bundles" } } ] },
                      { "name": "Highlight", "blueprint": "UiTabHighlight", "set": {
                          "ACM_TabFooterDecoration.toggleSetups": [{ "PanelToggleActor": "LobbyTab" }, { "PanelToggleActor": "MarketTab" }] } },
                      { "name": "LobbyTab", "blueprint": "UiPanelTab", "set": { "SimplePanelToggleActor.panelToggle.TargetPanel": "/Lobby" } },
                      { "name": "MarketTab", "blueprint": "UiPanelTab", "rect": [600, 0, 500, 200],
                        "set": { "SimplePanelToggleActor.panelToggle.TargetPanel": "/Market" } },
                      { "name": "Link", "rect": "Fill", "children": [{ "name": "Sign" }], "components": ["Button",
                          { "type": "PanelNavigateButton", "button": ".", "navigationQueue": ["Market", "Bundles"], "navigateArgs": "gems",
                            "deActivateIfPanelLocked": true, "contentToDeactivate": "Sign" }] },
                      { "name": "Hovering", "blueprint": "UiWorldButton", "components": ["CoreActor"] } ] } }
                """));
        Until("GameModeStarted");
        // The menu is cloned after the game has released the player, and then gets a second to
        // open its first page.
        Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased, 5));
        menu = Objects.Clone(Assets.Find<SceneObject>("TestMenu")!).GetComponent<Actor>()!;
        EventRegistry<PanelNavigationRequest>.Register("NavigationCompleted", (_, request) => told.Add("arrived " + request.NavigateArgs));
        game.Seconds(1);
    }

    /// <summary>
    /// The class constraint also admits interfaces, which the world button test uses. A wrong path
    /// fails here with a null reference.
    /// </summary>
    T At<T>(string path) where T : class => menu.transform.Find(path)!.GetComponent<T>()!;
    DS_IToggleable Page(string path) => At<Actor>(path).GetDataSet<DS_IToggleable>();

    bool Navigate(string path)
    {
        var request = new PanelNavigationRequest(0.3f, "here", [.. path.Split(' ').Select(name => Assets.Find<GenericKey>(name)!)])
        {
            OnNavigatedToPanel = (key, _) => told.Add(key.ID),
            OnCompleted = arrived => told.Add(arrived.ToString()),
        };
        // The result says whether the request was accepted, not whether it arrived; it is false
        // while another one is under way.
        return AsyncEventOperationRegistry<PanelNavigationRequest>.TryStartSequenced("NavigateToPanel", null, request);
    }

    /// <summary>
    /// A wrong first key gets no answer at all, not even False. A wrong later key reports the pages
    /// reached before it, then False, and logs an error. The completion event follows True alone,
    /// so the failed paths have no "arrived".
    /// </summary>
    [Theory]
    [InlineData("Market Bundles", "Market, Bundles, True, arrived here", null)]
    [InlineData("Nowhere", "", null)]
    [InlineData("Market Nowhere", "Market, False", "Failed to open panel with key")]
    [InlineData("Lobby Offers", "Lobby, False", "does not contain a ToggleableGroupDataSet")]
    public void A_navigation_reports_its_progress_and_does_not_block_the_next_one(string path, string expected, string? error)
    {
        if (error is not null) ExpectError(error);
        Navigate(path);
        game.Seconds(2);
        Assert.Equal(expected, string.Join(", ", told));
        // Each outcome, the unanswered one included, must free the way for another request.
        Assert.True(Navigate("Lobby"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_interrupted_navigation_fails_and_does_not_block_the_next(bool byAnotherTab)
    {
        Navigate("Market Bundles");
        // Two frames are enough to start but not to reach Market, so the second request is refused
        // and leaves no trace in the list.
        game.Frames(2);
        Assert.False(Navigate("Lobby"));
        if (byAnotherTab) At<Button>("LobbyTab").Click();
        else menu.StopIfNot();
        game.Seconds(1);

        Assert.Equal(["False"], told);
        Assert.True(Page("Market").IsClosed);
        // Restarts the menu in the case that stopped it; after the click on the tab it is still
        // running and nothing happens.
        menu.BeginIfNot();
        Assert.True(Navigate("Lobby"));
    }

    [Fact]
    public void A_link_waits_for_its_lock_and_the_highlight_follows_it()
    {
        var locks = GlobalDataSets.GetDataSet<DS_BlastrixUIGlobal>();
        // The lock is on the last page of the link's path. The click must not even open Market on
        // the way, and the sign is hidden.
        locks.LockPanel("Bundles");
        At<Button>("Link").Click();
        Assert.False(At<Transform>("Link/Sign").sceneObject.ActiveSelf);
        Assert.True(Page("Market").IsClosed);

        locks.UnlockPanel("Bundles");
        At<Button>("Link").Click();
        game.Seconds(1);
        // The link makes its own request, without the callbacks from Navigate, so the list holds
        // the completion event alone.
        Assert.Equal(["arrived gems"], told);
        Assert.Equal(1, At<CanvasGroup>("Market/Bundles").Alpha);
        // MarketTab lies at 600 and is 500 wide, and the highlight takes over both, although the
        // navigation came from a link and not from the tab.
        Assert.Equal(600, At<RectTransform>("Highlight").LocalPosition.X, 0.01f);
        Assert.Equal(500, At<RectTransform>("Highlight").Size.X, 0.01f);
    }

    [Fact]
    public void A_world_button_stays_in_the_window_and_survives_its_target()
    {
        At<Actor>("Hovering").InitializeIfNot();
        var (button, look) = (At<IWorldTransformFollowingButton>("Hovering"), At<Transform>("Hovering/Look"));
        var target = new SceneObject("Far away");
        target.transform.Position = new Vector3(500, 0, 0);
        button.Activate(target.transform);
        // The target is far outside the view, so the look is held near the right edge, at 80 to 92
        // percent of the width. Activate places it at once, without a frame; later moves of the
        // target need one.
        Assert.InRange(look.Position.X / Screen.Width, 0.8f, 0.92f);
        foreach (var height in new[] { 500, -500 })
        {
            target.transform.Position = new Vector3(0, height, 0);
            game.Frames(1);
            Assert.InRange(look.Position.Y / Screen.Height, 0.05f, 0.85f);
        }

        // The target disappears while the button still follows it. Half a second of frames must
        // pass without an error before the button is put away.
        Objects.Destroy(target);
        game.Seconds(0.5f);
        button.Deactivate();
        game.Frames(2);
        // Deactivating hides the look with a delay: it is still there after two frames and gone
        // half a second later.
        Assert.True(look.sceneObject.ActiveSelf);
        game.Seconds(0.5f);
        Assert.False(look.sceneObject.ActiveSelf);
    }
}
