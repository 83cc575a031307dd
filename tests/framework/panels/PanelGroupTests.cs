/*
 * Checks how a group keeps one panel open among several and remembers the way back. Build makes a
 * screen with panels named by letters, Do turns a short text of steps into requests, and Situation
 * writes the group's state as text to compare. Animated panels here have no clips, so they stay
 * opening or closing until a step reports the end. Build must run first, as it sets the screen
 * that the other helpers read.
 */
namespace Norvane.Tests;

public class PanelGroupTests : GameTest
{
    CoreActor screen = null!;

    public PanelGroupTests()
    {
        PanelTests.Trace.Clear();
        PanelTests.ListenForErrors();
    }

    /// <summary>
    /// Looked up from the current screen at each use, so it is valid once Build has run.
    /// </summary>
    ToggleableGroupDataSet Group => screen.GetDataSet<ToggleableGroupDataSet>();

    /// <summary>Creates a screen with panels named by letters. Lower-case ones are animated, upper-case ones are not.</summary>
    void Build(string letters, string group = "\"openFirstMemberAtEnter\": false", string children = "")
    {
        // Lower-case letters get the animated modes, and upper-case ones keep the defaults and
        // change at once. The letter is both object name and id, so requests, the map and the
        // printed situation all use it.
        var panels = letters.Select(letter => $$"""
            { "name": "{{letter}}", "components": [{ "type": "SheetActor", "open": "Open", "close": "Close", "toggleableData":
                { {{(char.IsLower(letter) ? "\"openingMode\": \"Animation\", \"closingMode\": \"Animation\"" : "")}} } }, { "type": "GOIDDefiner", "id": "{{letter}}" }] }
            """);
        Content.Load([GameFiles.ReadSignals("signals/Panels.json"),
            ContentFile.FromText("Screen.json", $$"""
            { "blueprint": {
                "components": [{ "type": "CoreActor", "running": "Run" }, { "type": "ToggleableGroupManifest", {{group}}, "toggleables": [{{string.Join(", ", letters.Select(letter => $"\"{letter}\""))}}] }],
                "children": [{ "name": "Run", "components": ["ToggleableGroupControlState"] }, {{string.Join(", ", panels)}} {{children}}] } }
            """)], typeof(Actor).Assembly, typeof(PanelTests).Assembly);
        // The group's control state sits on the actor's "Run" child, so the screen must be
        // initialized and begun before requests have an effect.
        screen = Objects.Clone(Assets.Find<SceneObject>("Screen")!).GetComponent<CoreActor>()!;
        screen.InitializeIfNot();
        screen.BeginIfNot();
    }

    Sheet Panel(string letter) => ((SheetActor)Group.ToggleableMap[letter]).Sheet;

    /// <summary>Returns the opened, opening, closing and previously closed panels: "B, a, c; ab".</summary>
    string Situation()
    {
        // An absent panel prints as nothing, so ", a, ; " means that a is opening and all else is
        // empty.
        return $"{Group.Opened?.ActorID}, {Group.Opening?.ActorID}, {Name(Group.Closing)}; {Name(Group.PreviousToggleableList)}";
        static string Name(List<IActor> panels) => string.Concat(panels.Select(panel => panel.ActorID));
    }

    /// <summary>open:a opens a, open:a1 waits for the other one first, up:a ends its opening animation.</summary>
    void Do(string steps)
    {
        foreach (var step in steps.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            // The word before the colon is the request, and the first character after it is the
            // id. "open!:b1" gives "open!", "b" and handling 1.
            var (what, id) = (step.Split(':')[0], step.Split(':')[1][..1]);
            // A last character from 1 to 3 is cast to the handling enum; anything else leaves its
            // default. Ids are letters, so they are not mistaken for a number.
            var handling = step[^1] is >= '1' and <= '3' and var number ? (OtherToggleableGroupHandling)(number - '0') : default;
            if (what == "open") ToggleableRequestProvider.OpenToggleable(id, handling);
            else if (what == "open!") ToggleableRequestProvider.OpenToggleable(id, handling, immediate: true);
            else if (what == "close") ToggleableRequestProvider.CloseToggleable(id);
            else if (what == "close!") ToggleableRequestProvider.CloseToggleable(id, immediate: true);
            else if (what == "toggle") ToggleableRequestProvider.Toggle(id, handling);
            else if (what == "back") ToggleableRequestProvider.OpenPreviousOfGivenToggleable(id, handling);
            else if (what == "up") Panel(id).CheckoutOpeningFinished();
            else if (what == "down") Panel(id).CheckoutClosingFinished();
        }
    }

    /// <summary>
    /// With open:b1, a moves to closing and b stays out of the situation until down:a, when b
    /// starts opening. In the longest row, reopening A takes it out of the remembered list, leaving
    /// BCabc, and a, b and c still count as closing because no down step ended them.
    /// </summary>
    [Theory]
    [InlineData("open:a", ", a, ; ")]
    [InlineData("open:a up:a", "a, , ; ")]
    [InlineData("open:x", ", , ; ")]
    // The other one closes while the new one opens, before it opens, or immediately.
    [InlineData("open:a up:a open:b", ", b, a; a")]
    [InlineData("open:a up:a open:b1", ", , a; a")]
    [InlineData("open:a up:a open:b1 down:a", ", b, ; a")]
    [InlineData("open:a up:a open:b2", ", b, ; a")]
    [InlineData("open:a up:a open:b3", ", b, ; a")]
    // The same applies to one that is still opening; nothing waits for that.
    [InlineData("open:a open:b1", ", b, a; a")]
    [InlineData("open:a open:b2", ", b, ; a")]
    [InlineData("open:a up:a open:b open:c", ", c, ab; ab")]
    // One that is closing is closed immediately and opened again; one that is open does not change.
    [InlineData("open:a up:a close:a open:a", ", a, ; a")]
    [InlineData("open:a up:a open:a", "a, , ; ")]
    // A later request replaces the one that is waiting.
    [InlineData("open:a up:a open:b1 open:c down:a", ", c, ; a")]
    [InlineData("open:a up:a open!:b", "b, , a; a")]
    [InlineData("open:a up:a open!:b1", ", , a; a")]
    [InlineData("open:a up:a open!:b1 down:a", "b, , ; a")]
    [InlineData("open:a up:a close!:a", ", , ; a")]
    [InlineData("toggle:a", ", a, ; ")]
    [InlineData("toggle:a toggle:a", ", , a; a")]
    [InlineData("toggle:a toggle:a toggle:a", ", a, ; a")]
    // Back through A, B and C; panels that are closed on the way back are not remembered.
    [InlineData("open:A open:B open:C", "C, , ; AB")]
    [InlineData("open:A open:B open:C back:C", "B, , ; A")]
    [InlineData("open:A open:B open:C back:C back:B", "A, , ; ")]
    [InlineData("open:A open:B open:C back:C back:B back:A", "A, , ; ")]
    [InlineData("open:A open:B open:C open:a up:a open:b up:b open:c up:c open:A", "A, , abc; BCabc")]
    public void Requests(string steps, string situation)
    {
        Build("abcABC");
        Do(steps);
        Assert.Equal(situation, Situation());
        // Immediate requests must not change the animation settings of the panels, so these hold
        // after every row.
        Assert.True(Panel("a").IsAnimatedClosing && Panel("b").IsAnimatedOpening);
        // Entries that start with an exclamation mark are not allowed in any row, not even for
        // open:x, whose id belongs to no panel.
        Assert.DoesNotContain(PanelTests.Trace, told => told.StartsWith('!'));
    }

    [Fact]
    public void The_first_member_can_be_open_from_the_start()
    {
        Build("aBC", "\"openFirstMemberAtEnter\": true");
        // The first member is already named as opened while its opening animation runs, so a
        // appears twice. Opened alone therefore does not prove that the animation has ended.
        Assert.Equal("a, a, ; ", Situation());
        Assert.True(Panel("a").IsOpening && Panel("B").IsClosed && Panel("C").IsClosed);
    }

    [Fact]
    public void A_panel_without_a_way_back_is_never_returned_to()
    {
        Build("ABC");
        // Set before B is opened, so that B is not remembered when C replaces it. Going back from
        // C then leads past B to A.
        Panel("B").DoNotIncludeInPreviousOpenedList = true;
        Do("open:A open:B open:C back:C");
        Assert.Equal("A, , ; ", Situation());
    }

    [Fact]
    public void States_link_prepare_close_and_stop_the_members()
    {
        // G is left out of the group's own toggleables and can join through "Link" alone. The text
        // begins with a comma because Build pastes it behind the panels.
        Build("aB", children: """
            , { "name": "G", "components": [{ "type": "SheetActor", "open": "Open", "close": "Close" }, { "type": "GOIDDefiner", "id": "G" }] },
            { "name": "Link", "components": [{ "type": "ToggleableGroupLink", "linked": ["G"] }] },
            { "name": "First", "components": [{ "type": "State_InitializeToggleableGroups", "groupDatas": [{}] }] },
            { "name": "Leave", "components": [{ "type": "OnExitSendToggleableRequestEvent", "args": { "MainIDAsString": "G" } }] },
            { "name": "Last", "components": [{ "type": "State_StopToggleableGroups", "groupDatas": [{}] }] }
            """);
        MonoStateComponent State(string name) => screen.transform.Find(name)!.GetComponent<MonoStateComponent>()!;
        var guest = screen.transform.Find("G")!.GetComponent<IActor>()!;

        // G has to be linked before the group's members are prepared; after that its user actor is
        // the screen, as for a regular member.
        State("Link").CheckoutEnter(screen);
        State("First").CheckoutInstant(screen);
        Assert.Same(screen, guest.UserActor);
        Do("open:B open:G");
        Assert.Equal("G, , ; B", Situation());
        State("Leave").CheckoutInstant(screen);
        // Leaving the state closes G by its id. G is then remembered behind B, and nothing is
        // open.
        Assert.Equal(", , ; BG", Situation());

        Do("open:B");
        // Stopping ends the member actors themselves, the linked guest included, and clears what
        // was opened.
        State("Last").CheckoutInstant(screen);
        Assert.Null(Group.Opened);
        Assert.False(guest.IsRunning || Panel("B").Actor!.IsRunning);
        // Leaving the link state takes G out of the map again.
        State("Link").CheckoutExit();
        Assert.False(Group.ToggleableMap.ContainsKey("G"));
    }

    [Fact]
    public void Members_come_and_go_while_the_group_runs()
    {
        Build("aB");
        // The copy still carries the id "B", so it needs its own id before it joins; ids are the
        // keys of the map.
        var guest = Objects.Clone(Panel("B").Actor!.sceneObject);
        guest.GetComponent<GOIDDefiner>()!.ID = "G";
        Group.AddToggleable(guest);
        Do("open:B open:G");
        Assert.Equal("G, , ; B", Situation());
        // Adding the same member twice is refused with an exception.
        Assert.Throws<ArgumentException>(() => Group.AddToggleable(guest));
        Group.RemoveToggleable(guest);
        // Removing the open panel empties Opened and stops its actor. Unlike a panel closed by
        // request, it is not remembered, so the list still holds just B.
        Assert.Equal(", , ; B", Situation());
        Assert.False(guest.GetComponent<IActor>()!.IsRunning);
        Assert.Equal(2, Group.Toggleables.Count);

        // A group that is not running ignores its members, and continues from their state when it starts again.
        Do("open:a");
        screen.StopIfNot();
        // Stopping the screen freezes the situation: a stays in Opening, and the following request
        // for B changes nothing.
        Assert.Equal(", a, ; B", Situation());
        Do("open:B");
        Assert.Equal(", a, ; B", Situation());
        screen.BeginIfNot();
        // No up step was given, yet a is now opened: on restart the group takes over the panel
        // that was on its way and clears Opening.
        Assert.Equal("a, , ; B", Situation());
    }
}
