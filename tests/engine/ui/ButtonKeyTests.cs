namespace Engine.Tests;

public sealed class ButtonKeyTests : IDisposable
{
    readonly HeadlessHost game = new();
    readonly Transform canvas = Ui.Canvas().transform;
    readonly List<string> clicked = [];

    public void Dispose() => game.Dispose();

    Button Add(string name, Key key, float x, Transform? parent = null)
    {
        var button = Ui.Button(parent ?? canvas, name, x, 0);
        button.Key = key;
        button.Clicked += () => clicked.Add(name);
        return button;
    }

    [Theory]
    [InlineData("usable", "Upper")]
    [InlineData("inactive", "Lower")]
    [InlineData("closing", "Lower")]    // while it fades out, its panel does not block presses
    [InlineData("grey", "")]            // the key must not click a button of another panel
    [InlineData("covered", "")]         // by a dialog without that key
    [InlineData("writing", "")]
    public void A_key_presses_the_topmost_button_that_has_it(string upperIs, string expected)
    {
        Add("Lower", Key.Enter, -500);
        var panel = Ui.Add<CanvasGroup>(canvas, "Panel", 0, 0, 0, 0);
        var upper = Add("Upper", Key.Enter, 500, panel.transform);
        Ui.Add<Image>(upper.transform, "Icon", 0, 0, 80, 80);
        Add("Other", Key.Escape, 0);
        upper.sceneObject.SetActive(upperIs != "inactive");
        upper.IsInteractable = upperIs != "grey";
        panel.BlocksInput = upperIs != "closing";
        if (upperIs == "covered") Ui.Add<Image>(canvas, "Dimmer", 0, 0, 9000, 9000).TakesPresses = true;
        Keyboard.SetWriting(upperIs == "writing");

        game.Play("tap Enter");

        Assert.Equal(expected, string.Join(' ', clicked));
    }

    [Theory]
    [InlineData(0, "tap Enter", true)]
    [InlineData(2, "tap Enter / wait 0.3 / tap Enter / wait 0.3 / tap Enter", false)]
    [InlineData(2, "tap Enter / wait 0.3 / tap Enter / wait 0.6 / tap Enter", true)]
    [InlineData(2, "tap Enter / wait 0.3 / tap Enter / wait 0.3 / tap Enter / wait 0.3 / tap Enter", true)] // continuing to press works
    public void Quick_presses_that_close_panels_do_not_run_on_into_a_button_that_wants_a_pause(int panels, string presses, bool isPressed)
    {
        Add("Behind", Key.Enter, -500).KeyPause = 0.5f;
        for (var i = 0; i < panels; i++)
        {
            var panel = Add("Panel", Key.Enter, 500);
            panel.Clicked += () => panel.sceneObject.SetActive(false);
        }

        game.Play(presses.Replace(" / ", "\n"));

        Assert.Equal(isPressed, clicked.Contains("Behind"));
    }

    [Theory]
    [InlineData("tap Enter", 0.3f)]
    [InlineData("tap Enter", 0.7f)]
    [InlineData("tap Enter", 1.5f)]
    [InlineData("click Behind", 0.3f)] // all buttons are in the same place
    [InlineData("click Behind", 1.5f)]
    public void Repeated_presses_that_close_panels_do_not_click_a_button_behind_them(string press, float rhythm)
    {
        Add("Behind", Key.Enter, 0).FreshLook = 0.5f;
        for (var i = 0; i < 3; i++)
        {
            var panel = Add("Panel", Key.Enter, 0);
            panel.Clicked += () => panel.sceneObject.SetActive(false);
        }
        void Press(int times)
        {
            for (var i = 0; i < times; i++) game.Play($"{press}\nwait {rhythm}");
        }

        Press(4);
        Assert.Equal(["Panel", "Panel", "Panel"], clicked);
        game.Play($"wait {Math.Clamp(rhythm * 1.3f, 0.7f, 1.8f) + 0.05f - rhythm}\n{press}"); // the player has seen it
        Assert.Equal("Behind", clicked[^1]);

        clicked.Clear();
        Add("Panel", Key.Enter, 0).Clicked += () => Objects.Destroy(Objects.FindAll<Button>()[^1].sceneObject);
        Press(1 + (int)(10 / rhythm) + 1); // whoever continues to press means the button
        Assert.Contains("Behind", clicked);
    }

    [Theory]
    [InlineData("tap Enter")]
    [InlineData("click Great")]
    public void The_last_panel_of_a_series_only_ignores_presses_until_it_was_visible_for_a_moment(string press)
    {
        var great = Add("Great", Key.Enter, 0);
        (great.FreshLook, great.IsInSeries) = (0.5f, true);
        var panel = Add("Panel", Key.Enter, 0);
        panel.Clicked += () => panel.sceneObject.SetActive(false);
        game.Play($"{press}\nwait 0.4\n{press}");
        Assert.Equal(["Panel"], clicked);
        game.Play($"wait 0.4\n{press}");
        Assert.Equal(["Panel", "Great"], clicked);
    }

    [Theory]
    [InlineData(Key.Enter, "wait 0.3 / tap Enter", false)]
    [InlineData(Key.Enter, "wait 0.3 / tap Enter / wait 0.3", true)] // as soon as the button looks awake
    [InlineData(Key.Enter, "wait 0.1 / tap Enter / wait 0.2 / tap Enter / wait 0.5", false)] // impatient presses for the panel
    [InlineData(Key.Enter, "wait 0.6 / tap Enter", true)]
    [InlineData(Key.Escape, "wait 0.3 / tap Enter", true)]
    public void A_single_press_clicks_a_button_that_wants_a_fresh_look_even_if_it_comes_too_early(Key closes, string presses,
        bool isPressed)
    {
        var behind = Add("Behind", Key.Enter, 0);
        behind.FreshLook = 0.5f;
        var image = behind.GetComponent<Image>()!;
        var panel = Add("Panel", closes, 0);
        game.Play($"tap {closes}\nwait 2"); // the panel takes two seconds to close
        panel.sceneObject.SetActive(false);
        game.Frames(2);
        Assert.Equal(closes == Key.Enter, image.Tint != Color.White); // it looks asleep
        game.Play(presses.Replace(" / ", "\n"));
        Assert.Equal(isPressed, clicked.Contains("Behind"));
    }

    [Theory]
    [InlineData("tap U / wait 0.5", 1)]
    [InlineData("tap U / wait 1.5", 0)]
    [InlineData("tap U / wait 0.2 / tap X / wait 0.2", 0)] // the player has changed their mind
    public void A_button_can_remember_a_press_of_its_key_for_a_moment(string presses, int expected)
    {
        var button = Add("Late", Key.U, 0);
        button.RemembersKey = 1;
        button.sceneObject.SetActive(false);
        game.Play(presses.Replace(" / ", "\n"));
        button.sceneObject.SetActive(true);
        game.Play("wait 0.5");
        Assert.Equal(expected, clicked.Count);
    }

    [Theory]
    [InlineData(0, "First")]
    [InlineData(600, "Last")] // both are out of view, but the key stays in the list
    public void In_a_list_the_key_prefers_a_button_that_is_in_view(float firstX, string expected)
    {
        Add("Below", Key.Enter, -1500);
        var list = Ui.Add<Mask>(canvas, "List", 0, 0, 600, 600).transform;
        Add("First", Key.Enter, firstX, list);
        Add("Last", Key.Enter, 1200, list);

        game.Play("tap Enter");

        Assert.Equal([expected], clicked);
    }

    [Fact]
    public void In_a_scroll_list_the_first_button_in_view_has_the_key_and_shows_it()
    {
        var list = Ui.Add<Mask>(canvas, "List", 0, 0, 600, 600).transform;
        list.sceneObject.AddComponent<ScrollList>().Content =
            Ui.Add<ListKeyCaps>(list, "Content", 0, 0, 600, 600).transform as RectTransform;
        var caps = new[] { -1200f, -200, 200 }.Select(x =>
        {
            var button = Add($"{x}", Key.Enter, x, list.GetChild(0));
            var cap = Ui.Add<KeyCap>(button.transform, "Key", 0, 0, 50, 50);
            cap.Label = Ui.Add<Label>(cap.transform, "Name", 0, 0, 50, 50);
            cap.Show(button.Key);
            return button.KeyCap = cap;
        }).ToArray();

        game.Play("tap Enter");
        Assert.Equal(["-200"], clicked);
        Assert.Equal([false, true, false], caps.Select(cap => cap.sceneObject.ActiveSelf));

        caps[1].Show(Key.None);   // as while the tutorial's hand shows the key
        game.Frames();
        Assert.DoesNotContain(caps, cap => cap.sceneObject.ActiveSelf);
    }

    [Fact]
    public void One_press_is_one_click_even_if_it_uncovers_another_button()
    {
        Add("Lower", Key.Enter, 0);
        var upper = Add("Upper", Key.Enter, 0);
        upper.Clicked += () => upper.sceneObject.SetActive(false);

        game.Play("down Enter\nwait 1");
        Assert.Equal(["Upper"], clicked);
        game.Play("up Enter\ntap KeypadEnter");
        Assert.Equal(["Upper", "Lower"], clicked);
    }

    [Fact]
    public void A_button_stays_down_while_either_of_its_keys_does()
    {
        var button = Add("Close", Key.Escape, 0);
        button.OtherKey = Key.Tab;

        game.Play("down Tab");
        Assert.True(button.IsPressed);
        game.Play("up Tab");
        Assert.False(button.IsPressed);
        game.Play("down LeftAlt\ntap Tab");
        Assert.Single(clicked);
    }

    [Fact]
    public void Steering_and_fire_keys_do_not_click_what_covers_the_play_area()
    {
        Add("Card", Key.None, 0);
        game.Play("tap Space\ntap W");
        Assert.Empty(clicked);
    }

    [Fact]
    public void A_usable_button_rises_and_brightens_under_the_mouse()
    {
        var button = Add("Play", Key.None, 0);
        var image = button.GetComponent<Image>()!;

        game.Play("down W\nmove Play");   // also while the other hand steers
        Assert.True(button.Depth < 0);
        Assert.NotSame(Material.Plain, image.DrawnMaterial);

        button.IsInteractable = false;
        game.Frames();
        Assert.Equal(0, button.Depth);
        Assert.Same(Material.Plain, image.DrawnMaterial);
    }
}
