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
    [InlineData("tap Enter", false)]
    [InlineData("click Behind", false)] // all buttons are in the same place
    [InlineData("click Behind", true)]
    public void Presses_do_not_run_on_into_the_next_button_before_the_player_has_seen_it(string press, bool isInList)
    {
        var place = isInList ? Ui.Add<Mask>(canvas, "List", 0, 0, 600, 600).sceneObject.AddComponent<ScrollList>().transform : canvas;
        Add("Behind", Key.Enter, 0, place);
        for (var i = 0; i < 2; i++)
        {
            var panel = Add("Panel", Key.Enter, 0, place);
            panel.Clicked += () => panel.sceneObject.SetActive(false);
        }
        game.Play($"move Behind\nwait 1\n{press}\nwait 0.2\n{press}\nwait 0.2\n{press}");
        Assert.Equal(["Panel"], clicked);
        game.Play($"wait 0.5\n{press}\nwait 0.2\n{press}");
        Assert.Equal(["Panel", "Panel"], clicked);
        game.Play(string.Concat(Enumerable.Repeat($"wait 0.2\n{press}\n", 7)));   // who doesn't stop gets on too
        Assert.Equal(["Panel", "Panel", "Behind"], clicked.Take(3));
    }

    [Theory]
    [InlineData("tap Enter", false)]
    [InlineData("click Sell", false)]
    [InlineData("tap Y", true)]             // no other button had that key
    [InlineData("move 100 100\nwait 2 frames\nclick Yes", true)] // the player has aimed at it
    public void A_press_that_was_meant_for_a_button_does_not_answer_the_panel_that_covers_it_just_then(string press, bool answers)
    {
        Add("Sell", Key.Enter, 0);
        game.Play("move Sell\nwait 1");
        var yes = Add("Yes", Key.Enter, 0);
        yes.OtherKey = Key.Y;
        game.Play($"wait 0.1\n{press}");
        Assert.Equal(answers ? ["Yes"] : [], clicked);
    }

    [Theory]
    [InlineData("tap Space")]
    [InlineData("click 100 100")]
    public void Who_hammers_the_fire_key_presses_no_button_that_takes_the_place_of_the_world(string press)
    {
        var world = Ui.Add<Image>(canvas, "World", 0, 0, 9000, 9000);
        world.TakesPresses = true;
        world.sceneObject.AddComponent<PlayArea>();
        var hammering = string.Concat(Enumerable.Repeat($"{press}\nwait 0.2\n", 6));
        game.Play($"move 100 100\nwait 1\n{hammering}");

        world.sceneObject.SetActive(false);   // as on the way home
        game.Play(hammering);
        Ui.Button(canvas, "Dig", 0, 0, 9000, 9000).Clicked += () => clicked.Add("Dig");
        canvas.Find("Dig")!.GetComponent<Button>()!.Key = Key.Space;
        game.Play(hammering);
        Assert.Empty(clicked);

        game.Play($"wait 1.2\n{press}");
        Assert.Equal(["Dig"], clicked);
    }

    [Theory]
    [InlineData("tap Space", Key.Space, true)]
    [InlineData("click 100 100", Key.Space, true)]
    [InlineData("click 100 100", Key.Space, false)]
    [InlineData("tap Space\nwait 0.1\ntap Enter", Key.Enter, true)]
    [InlineData("tap Space\nwait 0.1\ntap Enter", Key.Enter, false)]
    public void Who_hammers_a_panel_away_neither_fires_nor_digs_before_a_pause(string press, Key key, bool isWorldBehind)
    {
        var behind = Ui.Add<Image>(canvas, "Behind", 0, 0, 9000, 9000);
        behind.TakesPresses = true;
        var shots = behind.sceneObject.AddComponent<Shots>();
        if (isWorldBehind) behind.sceneObject.AddComponent<PlayArea>();
        else behind.sceneObject.AddComponent<Button>().Key = Key.Space;
        var panel = Ui.Button(canvas, "Panel", 0, 0, 9000, 9000);
        panel.Key = key;
        panel.Clicked += () => panel.sceneObject.SetActive(false);
        game.Play($"move 100 100\nwait 1\n{string.Concat(Enumerable.Repeat($"{press}\nwait 0.2\n", 6))}");
        Assert.False(panel.sceneObject.IsActive);
        Assert.Equal(0, shots.Count);

        game.Play($"wait 1.2\n{press}");
        Assert.Equal(1, shots.Count);
    }

    [Fact]
    public void Who_answers_with_Enter_and_then_fires_is_only_held_back_for_a_moment()
    {
        var world = Ui.Add<Image>(canvas, "World", 0, 0, 9000, 9000);
        world.TakesPresses = true;
        world.sceneObject.AddComponent<PlayArea>();
        var shots = world.sceneObject.AddComponent<Shots>();
        var start = Ui.Button(canvas, "Start", 0, 0, 9000, 9000);
        start.Key = Key.Enter;
        start.Clicked += () => start.sceneObject.SetActive(false);
        game.Play("wait 1\ntap Enter\nwait 0.2\ntap Space");
        Assert.Equal(0, shots.Count);    // whoever presses both keys in turn
        game.Play(string.Concat(Enumerable.Repeat("wait 0.3\ntap Space\n", 4)));
        Assert.Equal(4, shots.Count);
    }

    [Fact]
    public void A_panel_that_opens_while_the_player_fires_takes_the_clicks_after_a_moment()
    {
        var world = Ui.Add<Image>(canvas, "World", 0, 0, 9000, 9000);
        world.TakesPresses = true;
        world.sceneObject.AddComponent<PlayArea>();
        game.Play("move 100 100\nwait 1\nclick 100 100\nwait 0.2");
        Ui.Button(canvas, "Dialogue", 0, 0, 9000, 9000).Clicked += () => clicked.Add("Dialogue");
        game.Play(string.Concat(Enumerable.Repeat("click 100 100\nwait 0.2\n", 6)));
        Assert.Empty(clicked);
        game.Play("wait 0.2\nclick 100 100\nwait 0.2\nclick 100 100");
        Assert.Equal(["Dialogue", "Dialogue"], clicked);
    }

    class Shots : Component, IPointerDown
    {
        public int Count { get; private set; }

        public void OnPointerDown(PointerEvent pointer) => Count += pointer.IsStray ? 0 : 1;
    }

    [Theory]
    [InlineData("tap U\nwait 0.8", Key.U, true)]
    [InlineData("tap U\nwait 1.1", Key.U, false)]                // no longer expected
    [InlineData("tap U\nwait 0.1\ntap M", Key.U, false)]         // the player has changed their mind
    [InlineData("tap U\nwait 0.1\nclick 9 9", Key.U, false)]
    [InlineData("tap Enter\nwait 0.1", Key.Enter, false)]        // would answer whatever comes
    [InlineData("tap E\nwait 0.1", Key.E, false)]                // would use whatever is near
    [InlineData("tap D\nwait 0.1", Key.D, false)]                // was meant for steering
    public void A_letter_pressed_just_before_its_button_appears_still_presses_it_once(string before, Key key, bool isPressed)
    {
        game.Play(before);
        Add("Late", key, 0);
        game.Play("wait 1");
        Assert.Equal(isPressed ? ["Late"] : [], clicked);
    }

    [Fact]
    public void A_key_that_moves_to_another_item_in_view_presses_it_at_once()
    {
        var (first, second) = (Add("First", Key.Enter, -500), Add("Second", Key.None, 500));
        game.Play("wait 1");
        (first.Key, second.Key) = (Key.None, Key.Enter);
        game.Play("wait 0.1\ntap Enter");
        Assert.Equal(["Second"], clicked);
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
        var caps = new[] { -1200f, -200, 200 }.Select(x => AddCap(Add($"{x}", Key.Enter, x, list.GetChild(0)))).ToArray();

        game.Play("tap Enter");
        Assert.Equal(["-200"], clicked);
        Assert.Equal([false, true, false], caps.Select(cap => cap.sceneObject.ActiveSelf));

        caps[1].Show(Key.None);   // as while the tutorial's hand shows the key
        game.Frames();
        Assert.DoesNotContain(caps, cap => cap.sceneObject.ActiveSelf);
    }

    static KeyCap AddCap(Button button)
    {
        var cap = Ui.Add<KeyCap>(button.transform, "Key", 0, 0, 50, 50);
        cap.Label = Ui.Add<Label>(cap.transform, "Name", 0, 0, 50, 50);
        cap.Show(button.Key);
        return button.KeyCap = cap;
    }

    [Fact]
    public void A_key_is_pale_while_it_does_nothing()
    {
        Add("Sell", Key.Enter, 0);
        game.Play("wait 1");
        var cap = AddCap(Add("Buy", Key.Enter, 0));
        game.Play("wait 0.4");
        Assert.True(cap.Label.Tint.A < 0.5f);
        game.Play("tap Enter\nwait 0.4");
        Assert.True(cap.Label.Tint.A < 0.5f, "An early press needs another pause.");
        game.Play("wait 0.2");
        Assert.Equal(1, cap.Label.Tint.A);

        var upgrade = Add("Upgrade", Key.Digit1, 0);
        cap = AddCap(upgrade);
        upgrade.IsInteractable = false;
        game.Play("wait 2 frames");
        Assert.True(cap.Label.Tint.A < 0.5f, "The button is disabled.");
        upgrade.IsInteractable = true;
        game.Play("wait 2 frames");
        Assert.Equal(1, cap.Label.Tint.A);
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
