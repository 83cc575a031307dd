/*
 * Tests small states that branch on a value, log, raise events or set values, and buttons that
 * send events to their actor. Boss builds the actor from JSON, and the tests drive it with
 * BeginIfNot, StopIfNot and changes to its variables. Mark components and event handlers write to
 * trace, and Traced returns the entries since it was last asked, joined by spaces, so the expected
 * texts show order as well as number.
 */
namespace Norvane.Tests;

public class SmallStateTests : Workshop
{
    class Mark : MonoStateComponent
    {
        protected override void OnEnter() => trace.Add("+" + name);
        protected override void OnExit() => trace.Add("-" + name);
    }

    /// <summary>
    /// Installs a text, a flag and a number on the actor. The JSON names a field without its
    /// underscore, as "text" does for _text.
    /// </summary>
    class Values : MBDataSetManifest
    {
        [Authored] DSInstaller<StringVar> _text = new();
        [Authored] DSInstaller<BoolVar> _flag = new();
        [Authored] DSInstaller<FloatVar> _number = new();

        public override void OnInstallManifestData(IActor? actor)
        {
            _text.InstallField(actor);
            _flag.InstallField(actor);
            _number.InstallField(actor);
        }
    }

    /// <summary>
    /// The comma at the end is needed because more components follow in the list; marks begins with
    /// one because it continues the list of children.
    /// </summary>
    const string values = """{ "type": "Values", "text": { "value": "calm" } },""";
    const string marks = """, { "name": "A", "components": ["Mark"] }, { "name": "B", "components": ["Mark"] }""";

    [Fact]
    public void A_branch_can_depend_on_a_text_variable_or_the_finish_status()
    {
        ExpectError("unheard of");
        var boss =
            Boss("""{ "type": "DictionaryBranchState", "setup": [{ "Key": "calm", "State": "A" }, { "Key": "angry", "State": "B" }] }""",
                marks, values);
        boss.BeginIfNot();
        var text = boss.GetVariable<string?>();
        // Setting "calm" again at first changes nothing. The unknown text leaves B without
        // entering another state and logs the announced error, and the next "calm" enters A again.
        foreach (var mood in new[] { "calm", "angry", "unheard of", "calm" }) text.Value = mood;
        boss.StopIfNot();
        Assert.Equal("+A -A +B -B +A -A", Traced());

        boss = Boss("""{ "type": "FinishedStatusBranchState", "notFinished": "A", "finished": "B" }""", marks);
        // Otherwise finishing would stop the boss, and B could not be seen to run. After the
        // restart the boss counts as not finished, so A is entered again.
        boss.StopOnFinish = false;
        boss.BeginIfNot();
        boss.CheckoutFinished("Done");
        boss.StopIfNot();
        boss.BeginIfNot();
        Assert.Equal("+A -A +B -B +A", Traced());
    }

    [Fact]
    public void The_first_true_variable_chooses_the_state()
    {
        var boss = Boss("""
            { "type": "OrderedVariableBooleanFSM", "setup": [{ "StateField": "A", "Variable": "Starting" }, { "StateField": "B", "Variable": "Ended" }] }
            """, marks);
        BoolVar starting = new(), ended = new();
        // Both variables have the same type, so the key tells them apart; it must match the name
        // in the setup.
        boss.SetDataSet<IVar<bool>>(starting, "Starting");
        boss.SetDataSet<IVar<bool>>(ended, "Ended");
        boss.BeginIfNot();
        // With just the second true B runs. With both true the first in the setup wins, so B gives
        // way to A.
        foreach (var (first, second) in new[] { (false, true), (true, true), (false, false) })
        {
            (starting.Value, ended.Value) = (first, second);
            game.Frames();
        }
        boss.StopIfNot();
        Assert.Equal("+B -B +A -A", Traced());
    }

    [Fact]
    public void Messages_are_logged_on_entry_and_exit()
    {
        var boss = Boss("""
            "GOMultiState", { "type": "OnEnterDebugState", "message": "Here!", "finishAfterMessage": true }, { "type": "OnExitDebugState", "message": "Gone!" }
            """);
        // Added after the boss is built, so that only messages from its run are recorded.
        Log.Written += entry => trace.Add(entry.Message);
        boss.BeginIfNot();
        boss.StopIfNot();
        Assert.Equal("Here! Gone!", Traced());
    }

    [Fact]
    public void Values_are_set_on_entry_and_restored_on_exit()
    {
        var boss = Boss("""
            "GOMultiState",
            { "type": "OnEnterSetBoolState", "value": true, "revertOnExit": true },
            { "type": "OnEnterSetFloatState", "value": 3 },
            { "type": "OnEnterSetActiveSceneObjectList", "sceneObjects": ["A"] },
            { "type": "OnEnterRaiseActorEventState", "event": "Starting" },
            { "type": "OnEnterRaiseEventState", "event": "Clicked" },
            { "type": "OnExitRaiseEventState", "event": "Ended" }
            """, marks, values);
        // The handlers must be in place before the start, since two of the events are raised on
        // entry.
        EventRegistry<IActor>.Register(boss, "Starting", (_, actor) => trace.Add("starting " + actor.name));
        EventRegistry.Register(boss, "Clicked", args => trace.Add("entered"));
        EventRegistry.Register(boss, "Ended", args => trace.Add("exited"));
        boss.BeginIfNot();
        var flag = boss.GetVariable<bool>();
        Assert.Equal((true, 3f), (flag.Value, boss.GetVariable<float>().Value));
        Assert.False(boss.transform.Find("A")!.sceneObject.ActiveSelf);
        boss.StopIfNot();
        // Only the flag was told to revert, so just this one is checked after the exit.
        Assert.False(flag.Value);
        Assert.Equal("starting Boss(Clone) entered exited", Traced());
    }

    [Fact]
    public void A_panel_fades_and_a_purse_is_filled_on_entry()
    {
        var boss = Boss("""
            "GOMultiState", { "type": "OnEnterSetItemCountState", "mainCurrencyKey": "Coin", "initialMainCurrencyAmount": 7 },
            { "type": "OnEnterSetValuesCanvasGroupList", "canvasGroups": ["Panel"], "alpha": { "CanChange": true, "Value": 0.5 } }
            """, """, { "name": "Panel", "components": ["RectTransform", "CanvasGroup"] }""", "",
            ContentFile.FromText("words.json", """{ "list": "GenericKey", "assets": ["Name"] }"""),
            ContentFile.FromText("Coin.json", """{ "type": "ItemKeyProvider", "keywords": [{ "Key": "Name", "StringValue": "Coin" }] }"""));
        var purse = new InventoryData();
        GlobalDataSets.SetDataSet(purse);
        boss.BeginIfNot();
        // The item's key is made up of the provider's keyword and its text, Name and Coin.
        Assert.Equal((7, 0.5f), (purse.GetItemCount("Name=Coin"), boss.GetComponentInChildren<CanvasGroup>()!.Alpha));
    }

    [Fact]
    public void States_run_by_how_full_an_attribute_is()
    {
        var boss = Boss(
            """{ "type": "NumericAttributeFSM", "setups": [{ "range": [0, 0.5], "state": "A" }, { "range": [0.1, 1], "state": "B" }] }""",
            marks, """{ "type": "NumericAttributeListManifest", "attributeList": [{ "current": 100, "max": 100 }] },""");
        var health = boss.GetDataSet<NumericAttributeDataSet>();
        boss.BeginIfNot();
        // The ranges apply to current divided by max, and their ends belong to them. From 100,
        // where B runs, 50 gives 0.5 and adds A; 5 gives 0.05 and ends B; 50 brings B back; 80
        // gives 0.8 and ends A. States whose ranges overlap run side by side.
        foreach (var value in new[] { 50f, 5, 50, 80 })
        {
            health.Current = value;
            game.Frames(1);
        }
        Assert.Equal("+B +A -B +B -A", Traced());

        // A state that runs when the actor stops keeps running, and is not entered twice.
        boss.StopIfNot();
        boss.BeginIfNot();
        Assert.Equal("", Traced());
    }

    [Fact]
    public void An_event_changes_only_what_is_ticked_of_a_group()
    {
        var boss = Boss("""
            { "type": "OnEventSetValuesCanvasGroupList", "event": "Clicked", "canvasGroups": ["Panel"], "alpha": { "CanChange": true, "Value": 0.5 } }
            """, """, { "name": "Panel", "components": ["RectTransform", { "type": "CanvasGroup", "isInteractable": false }] }""");
        var group = boss.GetComponentInChildren<CanvasGroup>()!;
        // Raised before the boss runs, the event must have no effect.
        EventRegistry.Raise(boss, "Clicked");
        boss.BeginIfNot();
        Assert.Equal(1, group.Alpha);
        EventRegistry.Raise(boss, "Clicked");
        // Only alpha is marked as changeable, so the group keeps its own isInteractable of false
        // and the other two values.
        Assert.True(group is { Alpha: 0.5f, IsInteractable: false, BlocksInput: true, IgnoresParentGroups: false });
    }

    [Fact]
    public void A_button_raises_its_event_on_its_actor_only_while_that_runs()
    {
        // The three senders use the same event name with no, one and two arguments. They do not
        // mix: each handler hears just the form it was registered for.
        var boss = Boss(children: """
            , { "name": "Button", "components": ["RectTransform", "Button",
                { "type": "TarvosButtonEventSender", "button": ".", "eventToSend": "Clicked" },
                { "type": "TarvosButtonEventArg1Sender<int>", "button": ".", "eventToSend": "Clicked", "arg1": 7 },
                { "type": "TarvosButtonEventArg1Arg2Sender<int, string>", "button": ".", "eventToSend": "Clicked", "arg1": 8, "arg2": "nine" }] }
            """);
        EventRegistry.Register(boss, "Clicked", args => trace.Add("click"));
        EventRegistry<int>.Register(boss, "Clicked", (_, number) => trace.Add(number.ToString()));
        EventRegistry<int, string>.Register(boss, "Clicked", (_, number, text) => trace.Add(number + text));
        var button = boss.GetComponentInChildren<Button>()!;
        button.Click();
        boss.BeginIfNot();
        button.Click();
        boss.StopIfNot();
        button.Click();
        boss.BeginIfNot();
        // The senders work again after a restart, and a single time per click, so nothing is left
        // registered from the first run.
        button.Click();
        Assert.Equal("click 7 8nine click 7 8nine", Traced());
    }
}
