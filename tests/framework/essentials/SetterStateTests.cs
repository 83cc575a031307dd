/*
 * Tests states that set something when they are entered and, if told to, put it back when they are
 * left, along with states that measure, end or pause what runs. Boss builds an actor from the JSON
 * of its states, children and components; BeginIfNot and StopIfNot then cause entry and exit. Flag
 * gives such an actor a boolean and a number, which the tests reach through GetVariable.
 */
namespace Norvane.Tests;

public class SetterStateTests : Workshop
{
    /// <summary>
    /// Named in a boss's components, it installs both variables on the actor, so that states and
    /// test share the same ones. Without values in the JSON, the flag starts as false.
    /// </summary>
    class Flag : MBDataSetManifest
    {
        [Authored] DSInstaller<BoolVar> _flag = new();
        [Authored] DSInstaller<FloatVar> _number = new();

        public override void OnInstallManifestData(IActor? actor)
        {
            _flag.InstallField(actor);
            _number.InstallField(actor);
        }
    }

    /// <summary>
    /// Without an exit option the object keeps what entry gave it. The opposite value is the
    /// reverse of isActive, the default value is what the object had before entry. With both
    /// options the default wins: isActive is true, its opposite would be false, yet the door ends
    /// active.
    /// </summary>
    [Theory]
    [InlineData("OnEnterSetActiveSceneObject", "", false)]
    [InlineData("OnEnterSetActiveSceneObject", """, "onExitReturnOppositeValue": true """, true)]
    [InlineData("OnEnterSetActiveSceneObject", """, "isActive": true, "onExitReturnOppositeValue": true """, false)]
    [InlineData("OnEnterSetActiveSceneObject",
        """, "isActive": true, "onExitReturnOppositeValue": true, "onExitReturnDefaultValue": true """, true)]
    [InlineData("OnEnterSetActiveSceneObjectVariable", "", false)]
    public void An_object_is_activated_on_entry_and_restored_on_exit(string state, string options, bool isActiveAfterwards)
    {
        // The object itself is active, whether or not its parents are.
        var boss = Boss($$"""{ "type": "{{state}}", "sceneObject": "Home/Door" {{options}} }""",
            """, { "name": "Home", "active": false, "children": [{ "name": "Door" }] }""");
        var door = boss.transform.Find("Home/Door")!.sceneObject;
        boss.BeginIfNot();
        // The option is true wherever it occurs in the cases, so its mere presence tells the
        // expected value.
        Assert.Equal(options.Contains("isActive"), door.ActiveSelf);
        boss.StopIfNot();
        Assert.Equal(isActiveAfterwards, door.ActiveSelf);
    }

    [Fact]
    public void Colliders_pictures_sounds_and_animators_are_set_on_entry()
    {
        var boss = Boss("""
            "SequencedMultiState",
            { "type": "OnEnterSetEnableCollider", "collider": "Thing", "onExitReturnDefaultValue": true, "finishAfter": true },
            { "type": "OnEnterPlayAudioState", "audioSource": "Thing", "clip": "Beep" },
            { "type": "OnEnterSetTriggerAnimatorState", "animator": "Thing", "trigger": "Open" },
            { "type": "OnEnterSetValuesImageList", "images": ["Picture"], "color": { "CanChange": true, "Value": "#ff000080" }, "alpha": { "CanChange": true, "Value": 0.25 } }
            """, """
            , { "name": "Thing", "components": ["CircleCollider", "AudioSource", "Animator"] }, { "name": "Picture", "components": ["RectTransform", "Image"] }
            """, others: ContentFile.FromText("sounds/Beep.json", """{ "layers": [{ "pitch": [440], "volume": [0, 0.1, 1, 0.5, 0] }] }"""));
        var thing = boss.transform.Find("Thing")!;
        // No frame is run, so the sequence has to get through all its states within this call. The
        // collider's state has finished by then but is not undone: that waits for the stop.
        boss.BeginIfNot();
        Assert.False(thing.GetComponent<Collider>()!.enabled);
        Assert.True(thing.GetComponent<AudioSource>()!.IsPlaying);
        Assert.True(thing.GetComponent<Animator>()!.GetBool("Open"));
        // The colour brings an alpha of about 0.5 of its own; the separate alpha of 0.25 prevails.
        Assert.Equal(new Color(1, 0, 0, 0.25f), boss.GetComponentInChildren<Image>()!.Color);
        boss.StopIfNot();
        Assert.True(thing.GetComponent<Collider>()!.enabled);
    }

    /// <summary>
    /// The flag starts as false and becomes true while the state runs. Read once, it leaves the
    /// animator at false; registered, it carries the change over. In the last case both are
    /// reversed: false gives true on entry, then true gives false.
    /// </summary>
    [Theory]
    [InlineData(""" "onEnter": true, "boolValue": true, "onExit": true, "oppositeOnExit": true """, true, true, false)]
    [InlineData(""" "onEnter": true, "getBoolFromData": true """, false, false, false)]
    [InlineData(""" "onEnter": true, "getBoolFromData": true, "registerValueChange": true """, false, true, true)]
    [InlineData(""" "onEnter": true, "oppositeOnEnter": true, "getBoolFromData": true, "registerValueChange": true, "oppositeOnValueChange": true """,
        true, false, false)]
    public void An_animators_flag_follows_a_value(string options, bool entered, bool changed, bool left)
    {
        var boss = Boss($$"""{ "type": "State_SetAnimatorBool", "animator": "/", "propertyName": "Lit", {{options}} }""",
            components: """ "Flag", "Animator", """);
        var (animator, flag) = (boss.GetComponent<Animator>()!, boss.GetVariable<bool>());
        boss.BeginIfNot();
        Assert.Equal(entered, animator.GetBool("Lit"));
        flag.Value = true;
        Assert.Equal(changed, animator.GetBool("Lit"));
        boss.StopIfNot();
        // Changed after the stop, to show that the state no longer listens: the animator keeps its
        // last value.
        flag.Value = false;
        Assert.Equal(left, animator.GetBool("Lit"));
    }

    [Fact]
    public void The_frame_rate_is_measured_in_real_time()
    {
        var boss = Boss("""{ "type": "FPSTrackingState", "resetSignal": "Starting" }""", components: """ "Flag", """);
        var rate = boss.GetVariable<float>();
        boss.BeginIfNot();
        var times = 0;
        rate.onValueChanged += (_, _, _) => times++;
        Clock.Scale = 0.5f;
        game.Seconds(0.3f);
        // Time runs at half speed, so frames counted against game time would give about twice the
        // true rate, well outside this range.
        Assert.InRange(rate.Value, 55, 65);

        // It reports nothing if it is restarted before each measurement is complete.
        times = 0;
        // The pauses of 0.2 are shorter than the 0.3 that yielded a value above. Together they
        // last a whole second, enough for a report if the signal did not discard what was counted.
        for (var i = 0; i < 5; i++)
        {
            EventRegistry.Raise(boss, "Starting");
            game.Seconds(0.2f);
        }
        Assert.Equal(0, times);
    }

    [Fact]
    public void Time_and_events_end_what_runs()
    {
        var boss = Boss("""{ "type": "StopMainAfterTimerState", "timer": { "duration": 0.5 } }""");
        // The second run shows that the timer starts afresh: with time left over from the first,
        // the boss would have stopped before 0.4 seconds.
        for (var run = 0; run < 2; run++)
        {
            boss.BeginIfNot();
            game.Seconds(0.4f);
            Assert.True(boss.IsRunning);
            game.Seconds(0.2f);
            Assert.False(boss.IsRunning);
        }

        boss = Boss("""{ "type": "EventBasedCustomSceneMode", "finishEvent": "Ended" }""");
        var mode = boss.GetComponentInChildren<EventBasedCustomSceneMode>()!;
        boss.BeginIfNot();
        Assert.False(mode.IsFinished);
        EventRegistry.Raise(boss, "Ended");
        Assert.True(mode.IsFinished);
    }

    [Fact]
    public void A_level_is_paused_until_the_last_who_wants_it_has_left()
    {
        var boss = Boss(children: """, { "name": "Map", "components": ["State_PauseGameModeWhileRunning"] }, { "name": "Letter", "components": ["State_PauseGameModeWhileRunning"] }""");
        var level = new GameModeDataSet();
        GlobalDataSets.SetDataSet(level);
        var pauses = boss.GetComponentsInChildren<State_PauseGameModeWhileRunning>();
        // The states are entered and left by hand, so that they can overlap and leave one by one.
        foreach (var pause in pauses) pause.CheckoutEnter(boss);
        pauses[0].CheckoutExit();
        Assert.Equal([pauses[1]], level.GameModePauseRequesters.ToArray());
        pauses[1].CheckoutExit();
        Assert.Empty(level.GameModePauseRequesters);
    }
}
