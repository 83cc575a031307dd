/*
 * Plays written input against widgets and checks who hears it: buttons, touches, canvases, scroll
 * lists, toggles, sliders and text fields. Each test opens its own HeadlessHost, builds widgets on
 * a canvas, and runs scripts with game.Play, one command a line. State carries over from one
 * script to the next, so a press can stay held while the test changes the scene. A place is given
 * as numbers or as the name of an object. A widget at 0, 0 lies at 2150, 1344, the centre of the
 * canvas, and of two siblings the one added later is on top.
 */
namespace Engine.Tests;

public class PointerTests
{
    /// <summary>
    /// Writes down the events in the order in which they arrive, so that one string shows both
    /// which came and when.
    /// </summary>
    class Witness : Component, IPointerDown, IPointerUp, IPointerEnter, IPointerExit
    {
        public string Heard = "";
        public void OnPointerDown(PointerEvent pointer) => Heard += "down ";
        public void OnPointerUp(PointerEvent pointer) => Heard += "up ";
        public void OnPointerEnter(PointerEvent pointer) => Heard += "enter ";
        public void OnPointerExit(PointerEvent pointer) => Heard += "exit ";
    }

    /// <summary>
    /// The returned function reads the same variable that the handler raises, so it gives the count
    /// at the time of the call and not at the time of counting up.
    /// </summary>
    static (Button, Func<int>) Counted(Button button)
    {
        var clicks = 0;
        button.Clicked += () => clicks++;
        return (button, () => clicks);
    }

    [Fact]
    public void A_click_is_press_and_release_on_one_usable_widget()
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas().transform;
        var (button, clicks) = Counted(Ui.Button(canvas, "Play", 0, 0));
        Ui.Button(canvas, "Other", 0, 500);

        game.Play("click Play");
        Assert.Equal(1, clicks());
        // Neither direction may count: the press and the release are on different buttons, and
        // both scripts touch Play once.
        game.Play("press Play\nwait 2 frames\nmove Other\nwait 2 frames\nrelease");
        game.Play("press Other\nwait 2 frames\nmove Play\nwait 2 frames\nrelease");
        button.IsInteractable = false;
        game.Play("click Play");
        // The button becomes usable between press and release. That is too late, because the press
        // itself was refused.
        game.Play("press Play\nwait 2 frames");
        button.IsInteractable = true;
        game.Play("release");
        Assert.Equal(1, clicks());

        // A parent group can disable it too, unless a closer group ignores that.
        var group = canvas.sceneObject.AddComponent<CanvasGroup>();
        group.IsInteractable = false;
        game.Play("click Play");
        Assert.Equal(1, clicks());
        // The group on the canvas is still off here. The closer group makes the button ignore it,
        // which brings the count to 2.
        button.sceneObject.AddComponent<CanvasGroup>().IgnoresParentGroups = true;
        game.Play("click Play");
        Assert.Equal(2, clicks());
    }

    [Fact]
    public void A_button_that_moves_while_it_is_pressed_is_clicked_unless_something_covers_it_now()
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas().transform;
        var (button, clicks) = Counted(Ui.Button(canvas, "Use", 0, 0));
        // Moves the button and leaves the pointer where it pressed, so the release happens away
        // from the button's new place.
        void Slide(float way)
        {
            game.Play("press Use\nwait 3 frames");
            button.transform.Position += new Vector3(way, 0, 0);
            game.Play("release");
        }

        Slide(600);
        Assert.Equal(1, clicks());
        // The panel lies at the centre, and the second slide brings the button back there from 600
        // to the right. It is under the panel when the release comes, so the count stays at 1.
        Ui.Button(canvas, "Panel", 0, 0);
        Slide(-600);
        Assert.Equal(1, clicks());
    }

    /// <summary>
    /// The sound has to outlast the script that starts it, because the tests count the voices that
    /// are still playing afterwards.
    /// </summary>
    static AudioClip LongSound(string name) =>
        new(name, SoundPatch.Read(ContentFile.FromText($"{name}.json", """{ "layers": [{ "pitch": [440], "volume": [1, 1, 0] }] }""")));

    [Fact]
    public void A_disabled_button_refuses_clicks_and_its_key_but_not_the_second_half_of_a_double_click()
    {
        using var game = new HeadlessHost();
        var button = Ui.Button(Ui.Canvas().transform, "Buy", 0, 0);
        (button.RefusalSound, button.Key) = (LongSound("Refusal"), Key.B);
        // The first click disables the button, so the click that follows at once meets a disabled
        // one.
        button.Clicked += () => button.IsInteractable = false;

        game.Play("click Buy\nclick Buy");
        // The second click came right after the first and is taken for the rest of a double click,
        // so it is not answered with the refusal sound.
        Assert.Equal(0, Sound.Mixer.Voices);
        // After a pause the click is meant as a new one and is refused aloud.
        game.Play("wait 1\nclick Buy");
        Assert.Equal(1, Sound.Mixer.Voices);
        game.Play("tap B");
        // The key is refused like a click. The count is 2 because the first refusal is still
        // playing.
        Assert.Equal(2, Sound.Mixer.Voices);
    }

    [Fact]
    public void A_click_is_heard_to_the_end_even_if_it_closes_its_panel()
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas().transform;
        var button = Ui.Button(canvas, "Close", 0, 0);
        button.ClickSound = LongSound("Click");
        // The whole canvas goes inactive during the click, and the button with it. The sound must
        // not depend on the button staying active.
        button.Clicked += () => canvas.sceneObject.SetActive(false);

        button.IsInteractable = false;
        game.Play("click Close");
        // No RefusalSound is set, and a refused click must not play the ClickSound instead.
        Assert.Equal(0, Sound.Mixer.Voices);
        button.IsInteractable = true;
        game.Play("click Close");
        Assert.False(button.IsActiveAndEnabled);
        Assert.Equal(1, Sound.Mixer.Voices);
    }

    [Fact]
    public void The_topmost_graphic_takes_the_press_and_the_nearest_handler_hears_it()
    {
        using var game = new HeadlessHost();
        void Click() => game.Play("wait 1\nclick 2150 1344"); // what has just appeared ignores clicks
        var canvas = Ui.Canvas().transform;
        var (_, below) = Counted(Ui.Button(canvas, "Below", 0, 0, 600, 600));
        var (_, clicks) = Counted(Ui.Button(canvas, "Button", 0, 0));
        // The icon is the topmost graphic but has no handler, so the press goes up to the button
        // that is its parent.
        var icon = Ui.Add<Image>(canvas.Find("Button")!, "Icon", 0, 0, 50, 50);
        Click();
        Assert.Equal((1, 0), (clicks(), below()));

        icon.Alpha = 0; // can still be pressed
        // The cover lies over both buttons. TakesPresses has not been set and nothing on it
        // listens, so it lets the click through. Click waits first, so this is not just because
        // the cover is new.
        var cover = Ui.Add<Image>(canvas, "Cover", 0, 0, 2000, 3000);
        Click();
        Assert.Equal((2, 0), (clicks(), below()));

        // Now the cover takes the press although nobody hears it, and neither count changes.
        cover.TakesPresses = true;
        Click();
        Assert.Equal((2, 0), (clicks(), below()));

        cover.TakesPresses = false;
        Click();
        Assert.Equal((3, 0), (clicks(), below()));

        var group = canvas.Find("Button")!.sceneObject.AddComponent<CanvasGroup>();
        // The group takes the button and its icon out of the search, so the press reaches the
        // button below for the first time.
        group.BlocksInput = false;
        Click();
        Assert.Equal((3, 1), (clicks(), below()));
    }

    /// <summary>
    /// The release is owed to whoever heard the press, even if the canvas or a group has stopped
    /// taking input since. A disabled or inactive component hears nothing more. Losing the focus
    /// ends the press at once, while the pointer is still over the area, and so "up" comes before
    /// "exit" there.
    /// </summary>
    [Theory]
    [InlineData("nothing", "enter down exit up ")]
    [InlineData("canvas off", "enter down exit up ")]
    [InlineData("group blocks", "enter down exit up ")]
    [InlineData("disabled", "enter down ")]
    [InlineData("inactive", "enter down ")]
    [InlineData("focus lost", "enter down up exit ")]
    public void A_release_reaches_whoever_was_pressed(string meanwhile, string heard)
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas();
        var witness = Ui.Add<Image>(canvas.transform, "Area", 0, 0, 500, 500).sceneObject.AddComponent<Witness>();
        game.Play("move Area\nwait 3 frames"); // hovering raises no events
        Assert.Equal("", witness.Heard);
        game.Play("press Area\nwait 2 frames");

        switch (meanwhile)
        {
            case "canvas off": canvas.TakesInput = false; break;
            case "group blocks": witness.sceneObject.AddComponent<CanvasGroup>().BlocksInput = false; break;
            case "disabled": witness.enabled = false; break;
            case "inactive": witness.sceneObject.SetActive(false); break;
            case "focus lost": game.SetFocus(false); break;
        }
        // The area reaches 250 from the centre to each side, so 100, 100 is well outside it and
        // causes the exit before the release.
        game.Play("move 100 100\nwait 2 frames\nrelease");
        Assert.Equal(heard, witness.Heard);
    }

    [Fact]
    public void A_button_can_be_destroyed_or_disabled_by_its_own_click()
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas().transform;
        // Five ways to end a button from inside its own click: its object at once, its object with
        // Destroy, inactive, not interactable, or only the component at once.
        foreach (var end in new Action<Button>[]
        {
            button => Objects.DestroyNow(button.sceneObject), button => Objects.Destroy(button.sceneObject),
            button => button.sceneObject.SetActive(false), button => button.IsInteractable = false, button => Objects.DestroyNow(button),
        })
        {
            var page = Ui.Rect(canvas, "Page", 0, 0, 1000, 1000);
            var (_, below) = Counted(Ui.Button(page, "Below", 0, 0));
            var button = Ui.Button(page, "Gone", 0, 0);
            var heard = "";
            button.Clicked += () => { heard += "first "; end(button); };
            // Added after the handler that ends the button, so it proves that the remaining
            // handlers still run.
            button.Clicked += () => heard += "second ";
            // The wait comes first because a button that has just appeared ignores clicks.
            game.Play("wait 1\nclick 2150 1344\nwait 3 frames");
            Assert.Equal(("first second ", 0), (heard, below()));
            // A second click at the same place must not reach the handlers of the button that is
            // gone.
            game.Play("click 2150 1344");
            Assert.Equal("first second ", heard);
            // The next round uses the same names and the same place, so the page has to be gone by
            // then.
            Objects.DestroyNow(page.sceneObject);
        }
    }

    [Fact]
    public void A_press_does_not_reach_what_is_under_a_button_that_disappears_meanwhile()
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas().transform;
        var (_, below) = Counted(Ui.Button(canvas, "Below", 0, 0));
        var witness = canvas.Find("Below")!.sceneObject.AddComponent<Witness>();
        var button = Ui.Button(canvas, "Gone", 0, 0);
        game.Play("press Gone\nwait 2 frames");
        // The press is still held here. Its release belongs to the destroyed button and must not
        // be passed on, so the witness below hears neither a press nor a release.
        Objects.Destroy(button.sceneObject);
        game.Play("wait 2 frames\nrelease");
        Assert.Equal((0, ""), (below(), witness.Heard));
    }

    [Fact]
    public void A_touch_is_marked_as_taken_if_it_began_on_a_widget()
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas().transform;
        var area = Ui.Add<Image>(canvas, "Area", 0, 300, 1242, 1000).sceneObject;
        area.AddComponent<PlayArea>();
        var (_, clicks) = Counted(Ui.Button(canvas, "Button", 0, 300));
        // The area reaches from 1529 to 2771 across and from 1144 to 2144 upwards. The first place
        // is in it but beside the button, the second is on the button, and the third is outside
        // both.
        foreach (var (place, taken) in new[] { ("1630 1644", false), ("Button", true), ("100 100", false) })
        {
            game.Play($"press {place}\nwait 2 frames");
            Assert.Equal(taken, Touches.At(0).IsTaken);
            game.Play("release");
        }
        // Keys press in the centre of the play area, where a panel would block them.
        game.Play("down W\nwait 1 frames");
        // The centre of the area is 2150, 1644, exactly where the button lies, so the key's touch
        // begins on a widget.
        Assert.True(Touches.At(0).IsTaken);
        Assert.Equal(2150, Touches.At(0).Position.X, 0.01f);
        // The button of a gate in the world does not.
        game.Play("up W");
        // From here on the button counts as part of the world, and a touch made by a key passes it
        // by. A press of the pointer is still taken, as the next steps show.
        canvas.Find("Button")!.sceneObject.AddComponent<WorldSign>();
        game.Play("down W\nwait 1 frames");
        Assert.False(Touches.At(0).IsTaken);
        // Nor does it take a press that is dragged, which was meant to steer.
        var before = clicks();
        // W is let go first so that touch 0 is the pointer's. The click adds the only 1 that is
        // expected below, and the pause keeps the following press apart from it.
        game.Play("up W\nclick Button\nwait 1\npress Button\nwait 1 frames");
        Assert.True(Touches.At(0).IsTaken);
        // A drag of 40 is enough to give the touch back, although the button was pressed.
        game.Play("move 2190 1644\nwait 1 frames");
        Assert.False(Touches.At(0).IsTaken);
        // The release after the drag adds no click.
        game.Play("release\nwait 1 frames");
        Assert.Equal(before + 1, clicks());
        // The play area can define another position for them.
        game.Play("up W");
        area.GetComponent<PlayArea>()!.KeyPlace = Ui.Rect(area.transform, "Corner", -400, -300, 200, 200);
        game.Play("down W\nwait 1 frames");
        Assert.False(Touches.At(0).IsTaken);
        // The corner is 400 to the left of the area's centre: 2150 - 400. No button is there, so
        // the touch is free.
        Assert.Equal(1750, Touches.At(0).Position.X, 0.01f);
    }

    [Fact]
    public void Canvases_with_an_order_of_their_own_come_first()
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas().transform;
        var inner = Ui.Rect(canvas, "Inner", 0, 0, 400, 400).sceneObject.AddComponent<Canvas>();
        var (_, raised) = Counted(Ui.Button(inner.transform, "Raised", 0, 0));
        var (_, plain) = Counted(Ui.Button(canvas, "Plain", 0, 0));
        // The script clicks the place of Plain, whatever lies on top there. Both buttons share
        // that place, and Plain was added later, so it wins as long as the inner canvas has no
        // order of its own.
        game.Play("wait 1\nclick Plain");
        Assert.Equal((0, 1), (raised(), plain()));
        (inner.HasOwnOrder, inner.Order) = (true, 1);
        game.Play("wait 1\nclick Plain");
        Assert.Equal((1, 1), (raised(), plain()));
        // With its canvas disabled, Raised no longer takes presses, and the same click falls to
        // Plain again.
        inner.enabled = false;
        game.Play("wait 1\nclick Plain");
        Assert.Equal((1, 2), (raised(), plain()));
    }

    [Fact]
    public void A_canvas_in_the_world_is_pressed_where_its_camera_shows_it()
    {
        using var game = new HeadlessHost();
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.transform.Position = new(0, 0, -10);
        var sign = Ui.Canvas("Sign");
        (sign.IsInWorld, sign.Camera) = (true, camera);
        (sign.Rect.SizeDelta, sign.Rect.Position, sign.Rect.LocalScale) = (new(200, 100), new(1, 2, 0), new(0.01f));
        var (_, clicks) = Counted(Ui.Button(sign.transform, "Shop", 0, 0, 200, 100));
        // A canvas of 200 by 100 at a scale of 0.01 is 2 by 1 in the world. Around 1, 2 it covers
        // 0 to 2 across and 1.5 to 2.5 upwards, so the first and last places hit and the two
        // between miss. The hits are running totals.
        foreach (var (place, hits) in new[] { (new Vector3(1.9f, 2.4f, 0), 1), (new(2.1f, 2, 0), 1), (new(1, 1.4f, 0), 1),
            (new(0.1f, 1.6f, 0), 2) })
        {
            var point = camera.WorldToScreenPoint(place);
            // The script needs a decimal point in its numbers in any culture.
            game.Play(FormattableString.Invariant($"click {point.X} {point.Y}"));
            Assert.Equal(hits, clicks());
        }
    }

    [Fact]
    public void Dragging_a_list_clicks_nothing_in_it_and_the_mask_cuts_presses()
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas().transform;
        var list = Ui.Add<Image>(canvas, "List", 0, 0, 600, 600).sceneObject.AddComponent<ScrollList>();
        list.sceneObject.AddComponent<Mask>();
        list.Content = Ui.Rect(list.transform, "Content", 0, 0, 600, 1600);
        var (_, clicks) = Counted(Ui.Button(list.Content, "Item", 0, 0));
        var (_, hidden) = Counted(Ui.Button(list.Content, "Hidden", 0, -700));
        list.VerticalPosition = 1;
        // At 1 the upper edges meet. The content is 1600 high in a view of 600, so its centre is
        // at 300 - 800.
        Assert.Equal(-500, list.Content.LocalPosition.Y, 0.01f);

        // The drag goes up by 400 of the 1000 that do not fit, which takes the position from 1 to
        // about 0.6. The pointer rests before it lets go, and the list must still be there a
        // second later.
        game.Play("press 2030 1300\nmove 2030 1700 0.2\nwait 0.3\nrelease\nwait 1");
        Assert.Equal(0, clicks());
        Assert.Equal(0.6f, list.VerticalPosition, 0.1f);
        // Halfway, the middle of the content is in the middle of the view, and the item can be
        // clicked.
        list.VerticalPosition = 0.5f;
        game.Play("click Item");
        Assert.Equal(1, clicks());
        // Hidden is 700 below the centre and the view ends at 300, so the mask cuts the click off.
        game.Play("click Hidden");
        Assert.Equal(0, hidden());

        // Far more than the list has left to move, so the position has to stop at 1.
        game.Play("move List\nwheel 20\nwait 1");
        Assert.Equal(1, list.VerticalPosition, 0.01f);

        // Content that fits is aligned to the top.
        list.Content.SizeDelta = new(600, 200);
        game.Seconds(2);
        Assert.Equal(1, list.VerticalPosition);
        // The upper edge of the view is at 300 and half of the content is 100.
        Assert.Equal(200, list.Content.LocalPosition.Y, 0.1f);
    }

    /// <summary>
    /// The content is as wide as the list, so x stays 0 although MovesAcross is on. With a height
    /// of 400 nothing moves at all. The drag goes from 1344 to 1600, which is 256, and one step of
    /// the wheel is about 240.
    /// </summary>
    [Theory]
    [InlineData(400, "press List\nmove 2350 1600 0.2", 0, 0)]
    [InlineData(400, "move List\nwheel -1", 0, 0)]
    [InlineData(1600, "press List\nmove 2350 1600 0.2", 0, 256)]   // only on the axis on which it is too long
    [InlineData(1600, "move List\nwheel -1", 0, 240)]
    public void A_list_moves_only_where_its_content_does_not_fit(float height, string input, float x, float y)
    {
        using var game = new HeadlessHost();
        var list = Ui.Add<Image>(Ui.Canvas().transform, "List", 0, 0, 600, 600).sceneObject.AddComponent<ScrollList>();
        list.MovesAcross = true;
        list.Content = Ui.Rect(list.transform, "Content", 0, 0, 600, height);
        var track = Ui.Rect(list.transform, "Track", 290, 0, 20, 600);
        list.Thumb = Ui.Rect(track, "Thumb", 0, 0, 0, 0);
        list.Position = new(0, 1);
        // Read after the list was put at its upper end, so that this jump is not measured as
        // movement.
        var start = list.Content.LocalPosition;

        game.Play(input);

        Assert.Equal(x, list.Content.LocalPosition.X - start.X, 0.01f);
        // Exact where nothing may move, and loose where a drag or the wheel moves the list.
        Assert.Equal(y, list.Content.LocalPosition.Y - start.Y, y == 0 ? 0.01f : 30);
        // The track is shown only while there is something to scroll.
        Assert.Equal(height > 600, track.sceneObject.ActiveSelf);
    }

    [Fact]
    public void The_scroll_bar_is_dragged_from_where_it_is_grabbed()
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas().transform;
        var list = Ui.Add<Image>(canvas, "List", 0, 0, 600, 600).sceneObject.AddComponent<ScrollList>();
        list.Content = Ui.Rect(list.transform, "Content", 0, 0, 600, 1200);
        var track = Ui.Add<Image>(canvas, "Track", 350, 0, 40, 600);
        track.sceneObject.AddComponent<ScrollBar>().List = list;
        list.Thumb = Ui.Rect(track.transform, "Thumb", 0, 0, 0, 0);
        list.VerticalPosition = 1;
        game.Frames();

        // Half of the content fits, so the thumb is 300 of the track's 600 long and reaches from
        // 1344 to 1644. The press is on it but not at its middle, and must not move the list.
        game.Play("press 2500 1400");
        Assert.Equal(1, list.VerticalPosition, 0.01f);
        // 150 down out of the 300 that the thumb can travel, hence 0.5.
        game.Play("move 2500 1250");
        Assert.Equal(0.5f, list.VerticalPosition, 0.01f);
        // Far below the track, so the position stops at 0.
        game.Play("move 2500 0");
        Assert.Equal(0, list.VerticalPosition, 0.01f);
    }

    [Fact]
    public void A_bar_of_a_list_that_moves_across_lies_flat()
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas().transform;
        var list = Ui.Add<Image>(canvas, "List", 0, 0, 600, 600).sceneObject.AddComponent<ScrollList>();
        (list.MovesAcross, list.MovesDown) = (true, false);
        list.Content = Ui.Rect(list.transform, "Content", 0, 0, 1200, 600);
        var track = Ui.Add<Image>(canvas, "Track", 0, -350, 600, 40);
        track.sceneObject.AddComponent<ScrollBar>().List = list;
        list.Thumb = Ui.Rect(track.transform, "Thumb", 0, 0, 0, 0);
        list.HorizontalPosition = 0;
        game.Frames();
        // Half of the width fits, so the thumb covers the left half of the track and its full
        // height.
        Assert.Equal((new Vector2(0, 0), new Vector2(0.5f, 1)), (list.Thumb.AnchorMin, list.Thumb.AnchorMax));

        var (left, y) = (track.transform.Position.X - 300, track.transform.Position.Y);
        // Grabs the thumb at its middle and drags it 150 of its 300 to the right. The numbers are
        // written without decimals.
        game.Play($"press {left + 150:0} {y:0}\nmove {left + 300:0} {y:0}");
        Assert.Equal(0.5f, list.HorizontalPosition, 0.01f);
    }

    [Fact]
    public void Widgets_tell_of_a_change_once_whoever_made_it()
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas().transform;
        var heard = new List<object>();
        var toggle = Ui.Add<Image>(canvas, "Toggle", 0, 0, 200, 200).sceneObject.AddComponent<Toggle>();
        toggle.Changed += on => heard.Add(on);
        var slider = Ui.Add<Image>(canvas, "Slider", 0, 300, 500, 100).sceneObject.AddComponent<Slider>();
        (slider.Maximum, slider.IsWhole) = (10, true);
        slider.Changed += value => heard.Add(value);

        // Sets the same value twice, which may be told only once.
        toggle.IsOn = toggle.IsOn = true;
        toggle.SetQuietly(false);
        slider.Value = 3;
        // Rounds to 3, which the slider already has, so nothing is told.
        slider.Value = 3.2f;
        slider.SetQuietly(4);
        Assert.Equal([true, 3f], heard);

        heard.Clear();
        // The toggle was quietly switched off, so this click turns it on. The slider reaches from
        // 1900 to 2400: its middle gives 5, 2329 gives 8.58 and so 9, and 5000 is held at the
        // maximum of 10.
        game.Play("click Toggle\npress Slider\nwait 2 frames\nmove 2329 1644\nwait 2 frames\nmove 5000 1644\nwait 2 frames\nrelease");
        Assert.Equal([true, 5f, 9f, 10f], heard);
    }

    [Fact]
    public void A_text_field_owns_the_keys_until_the_player_turns_away()
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas().transform;
        var heard = "";
        var field = Ui.Add<Image>(canvas, "Field", 0, 0, 600, 100).sceneObject.AddComponent<TextField>();
        field.Label = Ui.Add<Label>(field.transform, "Text", 0, 0, 600, 100);
        field.Changed += text => heard += text + " ";
        field.EditEnded += text => heard += "end:" + text + " ";
        Ui.Button(canvas, "Button", 0, 500).Clicked += () => heard += "click ";

        game.Play("click Field\ntype ab\ntap Left\ntype W\ndown D\nwait 2 frames");
        // The Replace puts in the step after the first letter, which gives "a ab aWb ". W goes in
        // before the b because of the Left key, and the held D changes nothing.
        Assert.Equal("ab aWb ".Replace("ab ", "a ab "), heard);
        // While the field has the keys, the held D must not become a touch either.
        Assert.Equal(0, Touches.Count);
        game.Play("up D\ntap End\ntap Backspace\nclick Button");
        // The edit ends before the button hears its click, so a handler of the button can rely on
        // the finished text.
        Assert.EndsWith("aW end:aW click ", heard);
        Assert.False(Keyboard.IsWriting);

        heard = "";
        field.Text = "code";
        field.Focus();
        // Hiding the field gives the keys back but raises no EditEnded. Only the "code " from
        // setting the text is heard.
        field.sceneObject.SetActive(false);
        game.Frames(2);
        Assert.Equal("code ", heard);
        Assert.False(Keyboard.IsWriting);
    }
}
