/*
 * Checks in which order a toggleable panel raises events, runs its states and shows its objects.
 * Make builds a panel from JSON, Play sends it a row of steps, and Sheet, the Phase components,
 * the log listener and the handlers set by Listen write what happens as words to the static list
 * Trace. Play returns these words joined by spaces, to be compared with one expected string. Trace
 * is shared by all of these writers, so it has to be empty when a case starts.
 */
namespace Norvane.Tests;

/// <summary>A panel whose animations end when the test says so.</summary>
class Sheet : DS_ToggleableBaseImplementation
{
    /// <summary>
    /// Records the start and leaves the animation pending: the status stays Opening until the "up"
    /// step calls CheckoutOpeningFinished.
    /// </summary>
    protected override void ExecuteAnimatedOpening() => PanelTests.Trace.Add("rises");
    protected override void ExecuteAnimatedClosing() => PanelTests.Trace.Add("sinks");
    protected override void OnExecuteOpenedView() { }
    protected override void OnExecuteClosedView() { }
    protected override void OnExecuteToggleableStopView() { }
}

class SheetActor : PanelActor<Sheet>
{
    [Authored] EventField _open = new();
    [Authored] EventField _close = new();
    [Authored] bool _endsWhenClosed;

    public Sheet Sheet => _toggleableData;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _open.Register(this, Sheet.OpenIfNot);
        _close.Register(this, Sheet.CloseIfNot);
    }

    protected override void OnStatusStateEntered()
    {
        // Finishes the actor in the middle of a status change. In the last row of
        // States_run_while_the_panel_has_their_status, Closed has been entered but visible has not
        // yet been left, so Runs and Closed exit before it.
        if (_endsWhenClosed && Sheet.IsClosed) CheckoutFinished("Closed");
    }
}

/// <summary>Records when it runs.</summary>
class Phase : MonoStateComponent
{
    protected override void OnEnter() => PanelTests.Trace.Add("+" + name);
    protected override void OnExit() => PanelTests.Trace.Add("-" + name);
}

public class PanelTests : GameTest
{
    internal static readonly List<string> Trace = [];

    public PanelTests()
    {
        // xUnit builds a new object for each case but the list is static, so words left by an
        // earlier case are dropped here.
        Trace.Clear();
        ListenForErrors();
    }

    internal static void ListenForErrors()
    {
        Log.Written += entry =>
        {
            // An entry of another kind than Log becomes a word of the trace, so an unexpected one
            // makes the comparison with the expected string fail.
            if (entry.Kind != LogKind.Log) Trace.Add("! " + entry.Message);
        };
    }

    /// <summary>
    /// The actor text stands before "toggleableData", so it must be empty or end with a comma. The
    /// data and children texts fill their brackets alone and carry no comma at the end.
    /// </summary>
    static SheetActor Make(string data, string actor = "", string children = "")
    {
        Content.Load([ContentFile.FromText("Panel.json", $$"""
            { "blueprint": { "components": [{ "type": "SheetActor", {{actor}} "toggleableData": { {{data}} } }],
              "children": [{{children}}] } }
            """)], typeof(Actor).Assembly, typeof(PanelTests).Assembly);
        var panel = Objects.Clone(Assets.Find<SceneObject>("Panel")!).GetComponent<SheetActor>()!;
        panel.InitializeIfNot();
        return panel;
    }

    static string Traced()
    {
        var text = string.Join(' ', Trace);
        // Emptying the list lets a second Play on the same panel report just the events that came
        // after the first.
        Trace.Clear();
        return text;
    }

    /// <summary>Runs the steps on the panel and returns the events, with status changes shortened to their first letters.</summary>
    static string Play(SheetActor panel, string steps)
    {
        foreach (var step in steps.Split(' ')) Do(panel, step);
        return Traced();
    }

    /// <summary>
    /// The first four steps go through the actor, while "up" and "down" tell the Sheet directly
    /// that its animation has ended. An unknown word does nothing, so a misspelt step shows up as
    /// missing events.
    /// </summary>
    static void Do(SheetActor panel, string step)
    {
        if (step == "begin") panel.BeginIfNot();
        else if (step == "stop") panel.StopIfNot();
        else if (step == "open") panel.TestOpen();
        else if (step == "close") panel.TestClose();
        else if (step == "up") panel.Sheet.CheckoutOpeningFinished();
        else if (step == "down") panel.Sheet.CheckoutClosingFinished();
    }

    const string animated = "\"openingMode\": \"Animation\", \"closingMode\": \"Animation\"";

    /// <summary>
    /// The words tell what a step caused, and a step without effect adds none. In "begin open close
    /// open up up" the close interrupts the opening, the first "up" ends the second opening and the
    /// last "up" finds nothing to end. For a stop during the opening, the finished view leads to
    /// Opened, both flags together lead to Closed, and the closed flag alone adds nothing.
    /// </summary>
    [Theory]
    [InlineData("", "begin open open", "opening =Opening opened =Opened")]
    [InlineData("", "begin open close close", "opening =Opening opened =Opened closing =Closing closed =Closed")]
    [InlineData(animated, "begin open up", "opening =Opening rises opened =Opened")]
    [InlineData(animated, "begin open close open up up",
        "opening =Opening rises closing =Closing sinks opening =Opening rises opened =Opened")]
    [InlineData("\"openingMode\": \"Custom\"", "begin open up", "opening =Opening opened =Opened")]
    // Only a running panel responds to requests, and it starts without raising events.
    [InlineData("", "open begin stop open", "")]
    [InlineData("\"status\": \"Opening\"", "begin close", "closing =Closing closed =Closed")]
    [InlineData("\"status\": \"Closing\"", "begin open", "opening =Opening opened =Opened")]
    // The effect of stopping the panel.
    [InlineData(animated, "begin open stop", "opening =Opening rises")]
    [InlineData(animated + ", \"executeFinishedViewsOnActorStop\": true", "begin open stop", "opening =Opening rises opened =Opened")]
    [InlineData(animated + ", \"executeFinishedViewsOnActorStop\": true, \"status\": \"Opened\"", "begin close stop",
        "closing =Closing sinks closed =Closed")]
    [InlineData(animated + ", \"executeFinishedViewsOnActorStop\": true, \"executeClosedViewOnActorStop\": true", "begin open stop",
        "opening =Opening rises closed =Closed")]
    [InlineData(animated + ", \"executeClosedViewOnActorStop\": true", "begin open stop", "opening =Opening rises")]
    public void The_events_of_a_panel_are_raised_in_order(string data, string steps, string told)
    {
        var panel = Make(data);
        Listen(panel.Sheet);
        Assert.Equal(told, Play(panel, steps));
    }

    /// <summary>
    /// The answer runs nested inside the event that caused it. When "opening" is answered with a
    /// close, the panel goes all the way to Closed before the outer call raises its own status
    /// change. That handler reads the status at that moment, hence the second "=Closed" where
    /// "=Opening" would otherwise stand.
    /// </summary>
    [Theory]
    [InlineData("opening", "close", "open", "opening closing =Closing closed =Closed =Closed")]
    [InlineData("=Opening", "close", "open", "opening =Opening closing =Closing closed =Closed")]
    [InlineData("opened", "close", "open", "opening =Opening opened closing =Closing closed =Closed =Closed")]
    [InlineData("closing", "open", "open close", "opening =Opening opened =Opened closing opening =Opening opened =Opened =Opened")]
    public void A_listener_can_reverse_a_panel_that_is_opening_or_closing(string moment, string answer, string steps, string told)
    {
        var panel = Make("");
        panel.BeginIfNot();
        var isAnswered = false;
        Listen(panel.Sheet, said =>
        {
            if (said != moment || isAnswered) return;
            // Set before the answer is given, because the answer raises further events through
            // this same listener before Do returns.
            isAnswered = true;
            Do(panel, answer);
        });
        Assert.Equal(told, Play(panel, steps));
    }

    static void Listen(Sheet sheet, Action<string>? answer = null)
    {
        sheet.onBeginOpening += _ => Say("opening");
        sheet.onOpened += _ => Say("opened");
        sheet.onBeginClosing += _ => Say("closing");
        sheet.onClosed += _ => Say("closed");
        // Reads the status when the event arrives, so a nested change is visible in the word that
        // is written.
        sheet.onStatusChanged += panel => Say("=" + panel.Status);

        void Say(string what)
        {
            // The word is added before the answer runs, so the trace shows a cause ahead of its
            // consequences.
            Trace.Add(what);
            answer?.Invoke(what);
        }
    }

    [Theory]
    [InlineData("", true, false)]
    [InlineData("\"doNotChangeCanvasEnabled\": true", true, true)]
    public void Object_and_canvas_are_there_while_it_is_visible(string data, bool isOnWhileOpen, bool isOnWhileClosed)
    {
        // With empty data the joined text would begin with a comma, which TrimStart removes. Both
        // settings point to the same child, so one object shows the two effects.
        var panel = Make((data + ", \"toggleObject\": \"Look\", \"canvas\": \"Look\"").TrimStart(',', ' '),
            children: """{ "name": "Look", "components": ["Canvas"] }""");
        var canvas = panel.GetComponentInChildren<Canvas>()!;
        Play(panel, "begin");
        // The object is switched off while closed in both cases; the setting decides just whether
        // the canvas is disabled as well.
        Assert.Equal((false, isOnWhileClosed), (canvas.sceneObject.ActiveSelf, canvas.enabled));
        Play(panel, "open");
        Assert.Equal((true, isOnWhileOpen), (canvas.sceneObject.ActiveSelf, canvas.enabled));
    }

    const string phases = """
        { "name": "Runs", "components": ["Phase"] }, { "name": "Closed", "components": ["Phase"] }, { "name": "Closing", "components": ["Phase"] },
        { "name": "Opened", "components": ["Phase"] }, { "name": "Opening", "components": ["Phase"] }, { "name": "visible", "components": ["Phase"] },
        { "name": "gone", "components": ["Phase"] }, { "name": "there", "components": ["Phase"] }
        """;

    /// <summary>
    /// Ends with a comma because it is passed to Make as actor text. The last three entries cover
    /// several statuses: visible lasts from Opening until Closed is reached.
    /// </summary>
    const string states = """
        "running": "Runs", "closed": "Closed", "closing": "Closing", "opened": "Opened", "opening": "Opening",
        "visible": "visible", "closingAndClosed": "gone", "openingAndOpened": "there",
        """;

    const string each = """ "closed": "Closed", "closing": "Closing", "opened": "Opened", "opening": "Opening" """;

    /// <summary>
    /// The branch is the actor's running state, so it is entered on begin and left on stop. The
    /// adapter also has states for pairs of statuses: going from Closed to Opening, it swaps the
    /// single states first and then leaves gone and enters there. The parameter states hides the
    /// constant of the same name.
    /// </summary>
    [Theory]
    [InlineData("ToggleableBranchState", each, "+Closed -Closed +Opening rises -Opening +Opened -Opened")]
    [InlineData("State_ToggleableAdapter", each + """, "openingOrOpened": "there", "closingOrClosed": "gone" """,
        "+Closed +gone -Closed +Opening -gone +there rises -Opening +Opened -Opened -there")]
    public void A_branch_follows_the_status_of_its_actors_panel(string type, string states, string told) =>
        Assert.Equal(told, Play(Make(animated, "\"running\": \"Branch\",",
            $$"""{{phases}}, { "name": "Branch", "components": [{ "type": "{{type}}", {{states}} }] }"""), "begin open up stop"));

    /// <summary>
    /// A panel authored as Opening begins in Opened, without an animation. With both stop flags
    /// set, an open panel passes through Closed before Runs exits, so the closed states still run
    /// briefly.
    /// </summary>
    [Theory]
    [InlineData(animated, "", "begin", "+Runs +Closed +gone")]
    [InlineData(animated + ", \"status\": \"Opening\"", "", "begin stop", "+Runs +Opened +visible +there -Runs -Opened -visible -there")]
    [InlineData(animated, "", "begin open up close down",
        "+Runs +Closed +gone -Closed +Opening +visible -gone +there rises -Opening +Opened -Opened +Closing +gone -there sinks -Closing +Closed -visible")]
    [InlineData("\"status\": \"Opened\", \"executeFinishedViewsOnActorStop\": true, \"executeClosedViewOnActorStop\": true", "",
        "begin stop",
        "+Runs +Opened +visible +there -Opened +Closed -visible +gone -there -Runs -Closed -gone")]
    // A panel that stops when it closes leaves no state active, and can run again.
    [InlineData("\"status\": \"Opened\"", "\"endsWhenClosed\": true,", "begin close begin",
        "+Runs +Opened +visible +there -Opened +Closing +gone -there -Closing +Closed -Runs -Closed -visible -gone +Runs +Closed +gone")]
    public void States_run_while_the_panel_has_their_status(string data, string actor, string steps, string told) =>
        Assert.Equal(told, Play(Make(data, states + actor, phases), steps));

    [Fact]
    public void A_panel_is_found_by_its_ID_while_it_exists()
    {
        var panel = Make("");
        panel.name = "GamePlay";
        var getter = new CG_ToggleableActor();
        Assert.Equal(panel, getter.GetAddressMain(panel));
        // Destroys the panel at once, so the next lookup runs when it no longer exists and must
        // give null.
        Objects.DestroyNow(panel.sceneObject);
        Assert.Null(getter.GetAddressEventContext(panel));
    }
}
