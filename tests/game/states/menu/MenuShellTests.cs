using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public sealed class MenuShellTests : MenuGame
{
    static readonly ContentFile[] shed =
    [
        ContentFile.FromText("ShedKeys.json", """{ "list": "GenericKey", "assets": ["Shed"] }"""),
        ContentFile.FromText("ShedPage.json", """{ "blueprint": { "extends": "MenuPage", "set": { "GOIDDefiner.id": "Shed" } } }"""),
        ContentFile.FromText("ShedTab.json", """
            { "blueprint": { "extends": "MenuTab", "set": { "MNF_MenuTabButton.TargetPanelKey": "Shed", "Button.key": "Z" } } }
            """),
    ];

    static string OpenPage => Menu.GetDataSet<ToggleableGroupDataSet>().OpenedOrOpening!.ActorID;
    static bool IsBlurred => Assets.Find<PassList>("WorldPasses")!.Find(MenuBlurController.BlurFeatureName)!.IsActive;
    static bool IsLoaded(string panel) => GlobalServices.GetService<IToggleableProvideService>().IsToggleablePrepared(panel);

    /// <summary>Adds the page "Shed" to the menu and returns its tab.</summary>
    static Actor AddShed()
    {
        Menu.GetDataSet<ToggleableGroupDataSet>()
            .AddToggleable(Objects.Clone(Assets.Find<SceneObject>("ShedPage")!, InMenu("Pages").transform));
        var tab = Objects.Clone(Assets.Find<SceneObject>("ShedTab")!, InMenu("Tabs").transform).GetComponent<Actor>()!;
        tab.sceneObject.name = "ShedTab";
        tab.UserActor = Menu;
        tab.InitializeIfNot();
        tab.BeginIfNot();
        return tab;
    }

    [Fact]
    public void A_button_with_only_an_icon_shows_its_name_under_the_mouse()
    {
        StartAtBase();
        Play("until Dig\nwait 1\nmove Corner/Settings\nwait 0.1");
        Assert.Single(OnScreen.FindShowing("\"Settings\""));
        Play("move Dig\nwait 0.1");
        Assert.Empty(OnScreen.FindShowing("\"Settings\""));
    }

    [Fact]
    public void A_click_on_the_name_that_slides_out_opens_the_feature_too()
    {
        Start();
        Play("state Release\nruns 9\ninterstitial-seen\nwait 1\npush GoHome\nstate Base\nuntil RemoveAds\nwait 1");
        Play("move RemoveAds\nwait 0.5\nmove RemoveAds/Name/Content/Text\nwait 0.5\npress RemoveAds/Name/Content/Text\nwait 0.3\nrelease\nuntil RemoveAdsPanel");
    }

    [Fact]
    public void The_base_page_does_not_peek_out_from_behind_a_panel()
    {
        StartAtBase();
        var page = InMenu("Pages/ReleasePanel/Look").GetComponent<CanvasGroup>()!;
        Play("until Dig\nwait 1\npush Corner/Settings\nuntil Rows/Sound\nwait 0.5");
        Assert.Equal(0, page.Alpha);
        Play("tap Escape\nuntil gone Rows/Sound\nwait 0.5");
        Assert.Equal(1, page.Alpha);
    }

    [Fact]
    public void A_page_opens_and_closes_by_mouse_and_by_keys_and_blurs_the_world_meanwhile()
    {
        StartAtBase(shed);
        var switcher = AddShed().GetComponent<BlastrixSwitchButtonAnimation>()!;
        foreach (var (open, close) in new[] { ("push ShedTab", "push Close"), ("tap Z", "tap Escape"), ("push ShedTab", "push DigTab") })
        {
            Play($"{open}\nwait 0.6\ntap Enter\nwait 0.2"); // Enter must not reach the Dig button
            Assert.Equal("Shed", OpenPage);
            Assert.True(switcher.IsActive && IsBlurred);
            Assert.Equal(0.35f, Drawing.RenderScale, 0.001f);

            var quality = Drawing.Settings.RenderScale *= 0.9f;
            Play($"{close}\nuntil Dig\nwait 0.7");
            Assert.Equal("ReleasePanel", OpenPage);
            Assert.False(switcher.IsActive || IsBlurred);
            Assert.Equal(quality, Drawing.RenderScale);
        }

        MenuBlurController.RequestBlur("one");
        MenuBlurController.RequestBlur("other");
        MenuBlurController.RequestBlur("other");
        MenuBlurController.RemoveBlur("other");
        MenuBlurController.RemoveBlur("unknown");
        Assert.True(IsBlurred);
        MenuBlurController.RemoveBlur("one");
        Assert.False(IsBlurred);
    }

    [Fact]
    public void A_tab_stays_locked_until_every_requester_lets_go_and_then_shows_its_news()
    {
        StartAtBase(shed);
        var actor = AddShed();
        var tab = actor.GetDataSet<DS_MenuTabButton>();
        bool Shows(string part) => actor.transform.Find(part)!.sceneObject.IsActive;
        List<bool> changes = [];
        tab.onIsLockedChanged += changes.Add;

        tab.RegisterForLock(actor);
        tab.RegisterForLock(actor);
        tab.RegisterForLock(Menu);
        tab.RegisterForNewContent(actor);
        tab.UnRegisterForLock(Menu);
        Play("tap Z\npush ShedTab/Locked\nwait 0.1");
        Assert.Equal("ReleasePanel", OpenPage);
        Assert.NotEqual(Vector3.One, actor.transform.Find("Padlock")!.LocalScale);
        Assert.False(Shows("News/Badge"));

        tab.UnRegisterForLock(actor);
        tab.UnRegisterForLock(actor);
        Assert.Equal([true, false], changes);
        Assert.True(Shows("News/Badge"));
        Assert.False(Shows("Padlock") || Shows("Locked"));
        tab.UnRegisterForNewContent(actor);
        Assert.False(Shows("News/Badge"));
    }

    [Fact]
    public void A_feature_popup_closes_once_and_gives_the_icon_back()
    {
        StartAtBase();
        var icon = InMenu("Tabs/DigTab/Face/Icon").GetComponent<Image>()!;
        var home = icon.Rect.AnchoredPosition;
        var popup = Menu.GetDataSet<DS_MenuPanel>().MapsOpenedPopup;
        var closings = 0;
        popup.GetComponent<MenuItemUnlockedPopup>()!.Show(icon.Rect, () => closings++);
        game.Seconds(0.5f);
        Assert.Equal(0, icon.Color.A);
        Assert.NotEqual(home, icon.Rect.AnchoredPosition);

        Play("tap Enter\nwait 0.1\ntap Enter\nwait 1.5");
        Assert.Equal(1, closings);
        Assert.False(popup.ActiveSelf);
        Assert.Equal(Color.White, icon.Color);
        Assert.Equal(0, Vector2.Distance(home, icon.Rect.AnchoredPosition), 0.01f);
        Assert.Equal(BlastrixGameState.Base, BrixGameStateProvider.GameState);

        popup.GetComponent<MenuItemUnlockedPopup>()!.Show(icon.Rect, null);
        game.Seconds(0.5f);
        popup.SetActive(false); // as when the player goes on to another page
        Assert.Equal((home, Color.White), (icon.Rect.AnchoredPosition, icon.Color));

        icon.Color = default; // as on a button whose pictures are below it
        popup.GetComponent<MenuItemUnlockedPopup>()!.Show(icon.Rect, () => closings++);
        Play("wait 2\ntap Enter\nwait 1.5");
        Assert.Equal((2, 0, true), (closings, icon.Color.A, icon.sceneObject.IsActive));
    }

    [Fact]
    public void The_menu_steps_aside_until_the_last_hide_request_ends_and_is_unloaded_during_a_run()
    {
        StartAtBase();
        var menu = Menu.GetDataSet<DS_MenuPanel>();
        var top = menu.MenuTopDisplay.GetDataSet<DS_IToggleable>();
        foreach (var seconds in new[] { 0.5f, 1.5f })
        {
            var delegation = new DelegationClass();
            delegation.Register(new TimerDelegation(seconds));
            delegation.BeginDelegation();
            EventRegistry<DelegationClass>.Raise("HideMenu", delegation);
        }
        Play("wait 0.8\ntap Enter\nwait 0.2");
        Assert.True(top.IsClosed);
        Assert.Equal(BlastrixGameState.Base, BrixGameStateProvider.GameState);
        game.Seconds(1);
        Assert.True(top.IsOpened);

        Dig();
        Assert.All(["MenuPanel", "UpgradePanel", "MoreCoinsPanel"], panel => Assert.False(IsLoaded(panel), panel));
        GoHome();
        // Home again before the panels have been released.
        Play("push Dig\nstate Release\nraise RequestRebase\nstate Base\npush Dig\nstate Release");
    }

    [Fact]
    public void A_menu_panel_that_cannot_be_loaded_does_not_keep_the_screen_dark()
    {
        Start();
        Play("state Release\nwait 1");
        ExpectError("failed to load");
        GlobalServices.GetService<IToggleableProvideService>().OverrideBlueprint("MenuPanel", new("UiIcon"));
        Play("push GoHome\nstate Base");
    }
}
