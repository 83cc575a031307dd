/*
 * Clicks buttons on small actors built from JSON and checks what follows: panels open or close,
 * variables flip, events arrive, clips and vibrations play. Tests get their actor from Unit, whose
 * arguments supply states, components, child objects and further content, then look a button up by
 * path with Find and call Click. Outcomes are read from data sets and components, or from lists
 * that event listeners fill. Several tests click once more after StopIfNot, to show that a
 * reaction ends together with its state.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>The effects of buttons on panels, variables and each other.</summary>
public class ButtonTests : Yard
{
    static Button Find(CoreActor unit, string path) => unit.transform.Find(path)!.GetComponent<Button>()!;

    [Fact]
    public void A_switch_shows_its_variable_and_flips_it()
    {
        // Replace turns "/On/State" into "/On/EmptyState", the path of the EmptyState component on
        // the child "On". The switch button drives which object is active, and the variable's
        // state machine drives which state runs.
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
        // Lists the active objects, then a plus and the name for a running state. "Off+Off"
        // therefore means that only Off is active and only its state runs, so the two mechanisms
        // are checked together.
        string Seen() => string.Join(' ', new[] { "On", "Off" }.Where(name => unit.transform.Find(name)!.sceneObject.ActiveSelf))
            + string.Concat(new[] { "On", "Off" }.Where(name => unit.transform.Find(name)!.GetComponent<EmptyState>()!.IsRunning)
                .Select(name => "+" + name));

        Assert.Equal("Off+Off", Seen());
        Find(unit, "Switch").Click();
        Assert.Equal((true, "On+On"), (isOn.Value, Seen()));
        // Writing the variable directly must have the same effect as a click, since the display
        // follows the variable and not the button.
        isOn.Value = false;
        Assert.Equal("Off+Off", Seen());
        unit.StopIfNot();
        // With the actor stopped, the click must not flip the value back to true.
        Find(unit, "Switch").Click();
        Assert.False(isOn.Value);
    }

    [Fact]
    public void A_state_raises_its_event_and_vibrates_whenever_the_button_is_clicked()
    {
        var (clicks, vibrator) = (0, new NotingVibrator());
        // The device is shared by the whole program, so the noting one has to be in place before
        // the click.
        Vibration.Device = vibrator;
        var unit = Unit("""
            { "type": "EnButtonEventState", "event": { "key": "Clicked", "address": "Context" } }, "EnButtonVibrateState", "BlastrixButtonVibrateState"
            """, """{ "type": "MNF_ButtonVariable", "value": "Bell" },""", """{ "name": "Bell", "components": ["Button"] }""",
            ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Clicked"] }"""));
        // Registered on the unit, because the event's address is "Context".
        EventRegistry.Register(unit, "Clicked", _ => clicks++);
        // Entering the states alone must not vibrate; only the click may.
        Assert.Equal("", vibrator.Playing);
        Find(unit, "Bell").Click();
        Assert.NotEqual("", vibrator.Playing);
        unit.StopIfNot();
        Find(unit, "Bell").Click();
        Assert.Equal(1, clicks);
    }

    /// <summary>
    /// The steps are played in order, and a number is a wait in seconds. With a delay of 0.5, the
    /// panel is still open 0.4 seconds after a click and closed after 0.6. In "click 0.4 click 0.4"
    /// 0.8 seconds have passed since the first click, but only 0.4 since the second. "stop"
    /// disables the component, which drops a pending close.
    /// </summary>
    [Theory]
    [InlineData(0, "click", false)]
    [InlineData(0.5f, "click 0.4", true)]
    [InlineData(0.5f, "click 0.6", false)]
    [InlineData(0.5f, "click 0.4 click 0.4", true)]   // the second click restarts the wait
    [InlineData(0.5f, "click stop 0.6", true)]
    public void A_panel_closes_by_its_button_also_while_the_game_stands_still(float delay, string steps, bool staysOpen)
    {
        var unit = Unit(
            components: $$"""{ "type": "TarvosToggleableManifest", "status": "Opened" }, { "type": "ACM_CloseToggleablePanelButton", "useGroup": false, "button": "Close", "delayBeforeClose": {{delay}} },""",
            children: """{ "name": "Close", "components": ["Button"] }""");
        // Scaled time stands still from here on, so the delay has to run on unscaled time;
        // otherwise the 0.6 row would stay open.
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
        // The listener only notes the request and opens nothing, which keeps asking for a panel
        // apart from the panel being open.
        var tab = unit.GetComponentInChildren<SimplePanelToggleActor>()!;
        var panel = unit.GetComponentInChildren<ToggleableActor>()!;
        // Joins the name of the tab's parent and its animator flag, as in "FrontTrue", so one
        // comparison covers both signs of being selected.
        string Look() => tab.transform.Parent!.name + tab.Animator.GetBool("Toggled");

        // The tab gets its user actor before it is initialized, since the closing of that actor's
        // panel must deselect it later.
        tab.UserActor = unit;
        tab.InitializeIfNot();
        tab.BeginIfNot();
        panel.InitializeIfNot();
        panel.BeginIfNot(); // it is created later than the tab
        Assert.Equal("BackFalse", Look());
        // The click sends the request but leaves the tab's look alone; the look changes only when
        // the panel really opens.
        tab.Button.Click();
        Assert.Equal(("Panel", "BackFalse"), (Assert.Single(requests), Look()));
        panel.TestOpen();
        Assert.Equal("FrontTrue", Look());
        // Closes the toggleable of the surrounding unit, not the panel itself. The tab falls back
        // because `DeactivateOnUserPanelClosed` is set.
        unit.GetDataSet<DS_IToggleable>().CloseIfNot(default);
        Assert.Equal("BackFalse", Look());
    }

    /// <summary>
    /// The delay is 0.5 seconds: a state stopped after 0.4 must never open the panel, while one
    /// that lasted 0.6 has already opened it, and stopping does not close it again.
    /// </summary>
    [Theory]
    [InlineData(0.4f, false)]
    [InlineData(0.6f, true)]
    public void A_timed_toggle_fires_only_if_its_state_lasts(float lasts, bool opens)
    {
        var unit = Unit("""{ "type": "State_TimedToggleMain", "delay": 0.5, "useToggleEvent": false, "toggleableMain": "/Panel" }""",
            children: """{ "name": "Panel", "components": ["ToggleableActor"] }""");
        var panel = unit.GetComponentInChildren<ToggleableActor>()!;
        panel.InitializeIfNot();
        panel.BeginIfNot();
        // The time scale is zero, so the timer must count unscaled time.
        Clock.Scale = 0;
        game.Seconds(lasts);
        unit.StopIfNot();
        // Gives a timer that wrongly outlived its state the time to fire before the check.
        game.Seconds(1);
        Assert.Equal(opens, panel.GetDataSet<DS_IToggleable>().IsOpened);
    }

    [Fact]
    public void A_button_follows_a_global_variable_while_it_is_controlled()
    {
        var unit = Unit(children: """
            { "name": "Buy", "rect": "Fill", "components": [{ "type": "Image", "color": "#ffffff80" }, "Button",
                { "type": "BoolVariableDependentButton", "changeColorOnDisable": true, "images": ["."] }] }
            """);
        // Starts as false, so the button is blocked as soon as it is prepared. The variable has to
        // be installed globally before that, because the component is given no variable in its
        // content.
        var isAllowed = new Var<bool>();
        GlobalDataSets.SetDataSet(isAllowed);
        var (button, control) = (Find(unit, "Buy"), unit.GetComponentInChildren<BoolVariableDependentButton>()!);
        var image = button.GetComponent<Image>()!;
        // Taken before the component tints the image, so that the exact colour can be compared at
        // the end.
        var color = image.Color;

        control.OnApplicationPrepare(false);
        // Blocking greys the colour channels to 0.8 but keeps the alpha, which is half transparent
        // here.
        Assert.Equal(new(0.8f, 0.8f, 0.8f, color.A), image.Color);
        // While control is off, the change to true passes unnoticed. Switching control on again
        // has to catch up with the current value, not wait for the next change.
        control.IsControlling = false;
        isAllowed.Value = true;
        Assert.False(button.IsInteractable);
        control.IsControlling = true;
        Assert.True(button.IsInteractable);
        Assert.Equal(color, image.Color);
    }

    /// <summary>
    /// Two frames lie within the cooldown and four lie beyond it, so the second click is swallowed
    /// in the first row and reported in the second.
    /// </summary>
    [Theory]
    [InlineData(2, 1)]
    [InlineData(4, 2)]
    public void Clicks_within_the_cooldown_are_reported_once(int framesApart, int reports)
    {
        var unit = Unit(children: """
            { "name": "Dig", "components": ["Button",
                { "type": "UIEventButton", "buttonName": "Dig", "uiButtonEventSignal": { "key": "Clicked", "address": "Global" } }] }
            """, others: [ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Clicked"] }""")]);
        ExpectError("no AmbrelApplicationBehaviourController");   // the test prepares the button itself
        var names = new List<string>();
        // Level 7 is passed here and appears in the name padded to three digits, as "Level_007".
        EventRegistry<UIButtonClickEvent>.Register("Clicked", (_, click) => names.Add(click.GetEventName(7)));
        unit.GetComponentInChildren<UIEventButton>()!.OnApplicationPrepare(false);
        game.Seconds(1);
        Find(unit, "Dig").Click();
        game.Frames(framesApart);
        Find(unit, "Dig").Click();
        Assert.Equal(Enumerable.Repeat("UIClickEvent:Dig:Level_007", reports), names);
    }

    /// <summary>
    /// Both ways of playing share the clip "Hop", which scales from 1 to 2 at 0.2 seconds and back
    /// to 1 at 0.4. `playOnStart` is off in the second row, so that only a click can start the
    /// animation.
    /// </summary>
    [Theory]
    [InlineData("""{ "type": "ButtonClickAnimation_AnimationClip", "animationClip": "Hop" }""")]
    [InlineData("""{ "type": "QuickAnimComponent", "playOnStart": false, "anims": [{ "name": "Click", "source": "Hop" }] }, "ButtonClickAnimation_QuickAnim" """)]
    public void Every_click_plays_the_click_animation(string components)
    {
        var button = Find(Unit(children: $$"""{ "name": "Go", "components": ["Button", {{components}}] }""",
            others: [ContentFile.FromText("Hop.json",
                """{ "type": "AnimationClip", "tracks": { "scale": [[0, 1], [0.2, 2], [0.4, 1]] } }""")]), "Go");
        // The second round shows that a finished animation starts again from its beginning.
        for (var click = 0; click < 2; click++)
        {
            button.Click();
            game.Seconds(0.2f);
            // The tolerance is wide at the peak, because the scale changes by 1 within 0.2 seconds
            // and a frame rarely lands exactly on it. At rest, 0.7 seconds after the click, it can
            // be tight.
            Assert.Equal(2, button.transform.LocalScale.X, 0.1f);
            game.Seconds(0.5f);
            Assert.Equal(1, button.transform.LocalScale.X, 0.01f);
        }
    }

    [Fact]
    public void An_item_button_sends_its_item_once_per_click_while_its_actor_runs()
    {
        var unit = Unit(
            components: """
                { "type": "BrixItemKeyManifest", "value": "Gem" },
                { "type": "ACM_ItemKeyProviderEventButton", "button": "Info", "event": { "key": "Details", "address": "Global" } },
                """,
            children: """{ "name": "Info", "components": ["Button"] }""",
            others: [ContentFile.FromText("keys.json",
                """{ "list": "EventKey", "assets": ["Details", { "name": "Gem", "type": "ItemKeyProvider" }] }""")]);
        var sent = new List<string>();
        EventRegistry<ItemKeyProvider>.Register("Details", (_, item) => sent.Add(item.name));
        // The click while stopped must send nothing, and starting again must not register the
        // button twice. Either mistake would put a second "Gem" in the list.
        unit.StopIfNot();
        Find(unit, "Info").Click();
        unit.BeginIfNot();
        Find(unit, "Info").Click();
        Assert.Equal(["Gem"], sent);
    }

    /// <summary>
    /// The rows differ in where the answer comes from: an item set in the state, the item of the
    /// actor's manifest through `getFromVariable`, a key, an actor, a panel opened directly, or a
    /// navigation queue. The expected word is what the matching listener notes.
    /// </summary>
    [Theory]
    [InlineData(
        """{ "type": "EnButtonItemKeyProviderEventState", "itemKeyProvider": "Gem", "event": { "key": "Item", "address": "Global" } }""",
        "Gem")]
    [InlineData(
        """{ "type": "EnButtonItemKeyProviderEventState", "getFromVariable": true, "event": { "key": "Item", "address": "Global" } }""",
        "Coin")]
    [InlineData("""{ "type": "ButtonToggleEventState", "toggleAbleMainGK": "Shop", "toggleMainEventGK": { "key": "Panel", "address": "Global" } }""", "Shop")]
    [InlineData(
        """{ "type": "ButtonToggleEventState", "toggleableMain": "/Panel", "toggleMainEvent": { "key": "Panel", "address": "Global" } }""",
        "Panel")]
    [InlineData("""{ "type": "ButtonToggleMainState", "toggleableMain": "/Panel" }""", "opened")]
    [InlineData("""
        { "type": "State_NavigateRequestWithButton", "button": "/Go", "navigationQueue": ["Shop"], "panelNavigationRequest": { "key": "Way", "address": "Global" } }
        """, "Shop")]
    public void A_click_is_answered_while_the_state_runs(string state, string expected)
    {
        var told = new List<string>();
        var unit = Unit(state,
            """{ "type": "MNF_ButtonVariable", "value": "Go" }, { "type": "BrixItemKeyManifest", "value": "Coin" },""",
            """{ "name": "Go", "components": ["Button"] }, { "name": "Panel", "components": ["ToggleableActor"] }""",
            ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Item", "Panel", "Way"] }"""),
            ContentFile.FromText("words.json", """{ "list": "GenericKey", "assets": ["Shop"] }"""),
            ContentFile.FromText("items.json", """{ "list": "ItemKeyProvider", "assets": ["Gem", "Coin"] }"""));
        EventRegistry<ItemKeyProvider>.Register("Item", (_, item) => told.Add(item.name));
        // "Panel" is heard with two argument types, since one row sends a GenericKey and another
        // an Actor. Listeners are kept per type, so just the fitting one answers.
        EventRegistry<GenericKey>.Register("Panel", (_, panel) => told.Add(panel.name));
        EventRegistry<Actor>.Register("Panel", (_, panel) => told.Add(panel.name));
        // The navigation request is a sequenced event, so it is heard through Hear, which also
        // reports that it is done.
        Hear<PanelNavigationRequest>("Way", request => told.Add(request.TabNavigationQueue.Single().name));
        var panel = unit.GetComponentInChildren<ToggleableActor>()!;
        panel.InitializeIfNot();
        panel.BeginIfNot();
        // Notes only a panel that really opens. The rows that merely send "Panel" leave it closed.
        panel.GetDataSet<DS_IToggleable>().onOpened += _ => told.Add("opened");

        Find(unit, "Go").Click();
        unit.StopIfNot();
        Find(unit, "Go").Click();
        // Exactly one entry proves three things: the state answered, no other listener was
        // reached, and the click after the stop was ignored.
        Assert.Equal([expected], told);
    }

    [Fact]
    public void A_button_without_an_actor_sends_its_item_and_its_presses()
    {
        var told = new List<string>();
        var unit = Unit(children: """
            { "name": "Go", "components": ["Button", "PointerDownUpBehaviour",
                { "type": "AsyncItemKeyEventOnButton", "button": ".", "itemKey": { "itemKeyProviderBuildOnly": "Gem" },
                  "asyncEventField": { "key": "Way", "address": "Global" } },
                { "type": "SendEventOnPointerDownUp", "onPointerDown": { "key": "Down", "address": "Global" },
                  "onPointerUpWithParameter": { "key": "Up", "address": "Global" } }] }
            """, others: [
                ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Way", "Down", "Up"] }"""),
                ContentFile.FromText("Gem.json", """{ "type": "ItemKeyProvider" }""")]);
        Hear<ItemKeyProvider>("Way", item => told.Add(item.name));
        EventRegistry.Register("Down", _ => told.Add("down"));
        // The pointer is null when the release was not seen but inferred, hence the nullable
        // argument type and the word "lost".
        EventRegistry<PointerEvent?>.Register("Up", (_, pointer) => told.Add(pointer is null ? "lost" : "up"));

        var go = Find(unit, "Go");
        go.Click();
        // Called directly, without a real touch, so that the behaviour believes in a press that no
        // finger backs up.
        go.GetComponent<PointerDownUpBehaviour>()!.OnPointerDown(new());
        game.Frames(2); // no finger is down, so the release was lost
        // A click on an inactive button must not send the item again, so "Gem" appears once.
        go.sceneObject.SetActive(false);
        go.Click();
        Assert.Equal(["Gem", "down", "lost"], told);
    }

    /// <summary>Takes part in a sequenced event, and finishes immediately.</summary>
    static void Hear<T>(string key, Action<T> heard)
    {
        // The field is built in code and not from content, so its key is set by name through the
        // field table before registering. The null context means that no actor is bound to it.
        var field = new AsyncEventField<T>();
        FieldTable.Find(typeof(AsyncEventField<T>), "key")!.Set(field, Assets.Find<EventKey>(key)!);
        field.TryRegisterEvent(null, (_, argument) =>
        {
            heard(argument);
            // Reports completion only after the argument was heard, so that the sequence does not
            // go on waiting for this listener.
            field.FinishOperation();
        }, null);
    }
}
