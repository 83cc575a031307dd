/*
 * Pins down the order of lifecycle callbacks, routines, waits and awaited tasks by writing them
 * down as words. Components and routines call Mark, which appends to one static list; Trace clears
 * that list, plays a scenario and joins the words for comparison with an expected sentence. The
 * rows of Lives feed the lifecycle theory, while Clockwork and Body together play the waits. Phase
 * marks come from actions that the static constructor adds to the loop, and they are silent unless
 * marksPhases is set.
 */
using System.Collections;

namespace Engine.Tests;

/// <summary>The order of all callbacks, routines and waits, on which the game relies.</summary>
public class OrderTests
{
    static readonly List<string> trace = [];
    /// <summary>
    /// Switched on only while waits are recorded. Otherwise the phase actions, which stay in the
    /// loop, would add words to the traces of the other tests.
    /// </summary>
    static bool marksPhases;

    /// <summary>
    /// Runs once for the class, so the actions are added once however many hosts the tests open.
    /// Adding them in a test would repeat "animate" and "draw" in later ones.
    /// </summary>
    static OrderTests()
    {
        Loop.Add(Phase.Animation, () => { if (marksPhases) Mark("animate"); });
        Loop.Add(Phase.Draw, () => { if (marksPhases) Mark("draw"); });
    }

    static void Mark(string what) => trace.Add(what);
    /// <summary>
    /// Clears before it plays, so marks made during preparation are dropped. A scenario may clear
    /// the list again to hide its own setup.
    /// </summary>
    static string Trace(Action what)
    {
        trace.Clear();
        what();
        return string.Join(" ", trace);
    }

    class Witness : Component
    {
        public Action<string>? React;
        /// <summary>
        /// Marks first and reacts afterwards, so a reaction that throws or destroys something still
        /// leaves its own callback in the trace. The clone suffix is removed to let a cloned "new"
        /// read like its blueprint.
        /// </summary>
        void Say(string what)
        {
            Mark($"{name.Replace("(Clone)", "")}.{what}");
            React?.Invoke(what);
        }
        protected internal override void WhenCreated() => Say("created");
        protected internal override void WhenEnabled() => Say("enabled");
        protected internal override void WhenStarted() => Say("started");
        protected internal override void WhenDisabled() => Say("disabled");
        protected internal override void WhenDestroyed() => Say("destroyed");
        protected internal override void WhenPaused(bool paused) => Say(paused ? "paused" : "resumed");
        protected internal override void WhenQuitting() => Say("quitting");
    }

    /// <summary>
    /// Deactivates the object before adding the witness; on an active object "created" would be
    /// heard before React is assigned. The caller decides when to activate it.
    /// </summary>
    static SceneObject Make(string name, SceneObject? parent = null, Action<string>? react = null)
    {
        var made = new SceneObject(name, parent?.transform);
        made.SetActive(false);
        made.AddComponent<Witness>().React = react;
        return made;
    }

    /// <summary>Creates an inactive parent "a" with the children "b" and "c".</summary>
    static SceneObject Family(Action<string>? reactOfB = null)
    {
        var a = Make("a");
        // The child is active by its own flag but silent under the inactive parent. Activating "a"
        // later therefore brings all three to life in one go.
        Make("b", a, reactOfB).SetActive(true);
        Make("c", a).SetActive(true);
        return a;
    }

    /// <summary>
    /// A row consists of a description, a scenario and the expected words. Descriptions are part of
    /// the comparison, and one of them also decides whether an error is expected. A "|" marked by a
    /// scenario separates what happens at once from what follows.
    /// </summary>
    public static TheoryData<string, Action<HeadlessHost>, string> Lives => new()
    {
        { "born inactive, nothing is heard", game => { Family(); game.Frames(2); }, "" },
        { "all created, then all enabled, started with the next frame", game => { Family().SetActive(true); Mark("|"); game.Frames(); },
            "a.created b.created c.created a.enabled b.enabled c.enabled | a.started b.started c.started" },
        { "a disabled component is created, and enabled later", game =>
            {
                var a = Make("a");
                // Disabled while the object is still inactive, so the first activation creates the
                // component without enabling it. Its start waits too, although a frame passes
                // before the "|".
                a.GetComponent<Witness>()!.enabled = false;
                a.SetActive(true);
                game.Frames();
                Mark("|");
                a.GetComponent<Witness>()!.enabled = true;
                game.Frames();
            }, "a.created | a.enabled a.started" },
        { "one that hides itself when created is not enabled", game =>
            {
                // Declared ahead of its value because the reaction captures the variable. The
                // reaction first runs on activation, when Make has returned and the variable is
                // set.
                SceneObject a = null!;
                a = Make("a", null, what => { if (what == "created") a.SetActive(false); });
                a.SetActive(true);
                game.Frames();
                Mark("|");
                a.SetActive(true);
            }, "a.created | a.enabled" },
        { "one that ends a sibling when created", game =>
            {
                SceneObject a = null!;
                // Child 1 is "c". It is destroyed before its turn to be created, so it stays
                // silent to the end, without even a disabled or destroyed.
                a = Family(what => { if (what == "created") Objects.DestroyNow(a.transform.GetChild(1).sceneObject); });
                a.SetActive(true);
            }, "a.created b.created a.enabled b.enabled" },
        { "one whose callbacks fail stops nobody", game =>
            {
                // "b" throws in each of its callbacks. Its words still appear because they are
                // marked before the reaction, and the words of "a" and "c" show that the failure
                // does not spread.
                var a = Family(_ => throw new InvalidOperationException("on purpose"));
                a.SetActive(true);
                game.Frames();
                Objects.DestroyNow(a);
            }, "a.created b.created c.created a.enabled b.enabled c.enabled a.started b.started c.started " +
               "a.disabled b.disabled c.disabled a.destroyed b.destroyed c.destroyed" },
        { "destruction waits for the end of the frame", game =>
            {
                var a = Family();
                a.SetActive(true);
                game.Frames();
                trace.Clear();
                Objects.Destroy(a);
                // Reads "present" because Destroy has only made a request; the callbacks and the
                // end come with the following frame.
                Mark(a.IsAlive() ? "present" : "absent");
                game.Frames();
                Mark(a.IsAlive() ? "present" : "absent");
            }, "present a.disabled b.disabled c.disabled a.destroyed b.destroyed c.destroyed absent" },
        { "a tree stays whole until its last callback", game =>
            {
                SceneObject a = null!;
                a = Family(what =>
                {
                    // Runs inside the callback of "b", after that of "a". The parent must still be
                    // alive, active, in its scene and complete with three witnesses, so a callback
                    // can rely on its relatives whatever their order.
                    if (what == "destroyed")
                        Mark($"{a.IsAlive()} {a.IsActive} {a.Scene!.Name} {a.GetComponentsInChildren<Witness>().Length}");
                });
                a.SetActive(true);
                trace.Clear();
                Objects.DestroyNow(a);
            }, "a.disabled b.disabled c.disabled a.destroyed b.destroyed True True Main 3 c.destroyed" },
        { "never active, it ends without a word", game => Objects.DestroyNow(Family()), "" },
        { "a replacing load ends the old scene first", game =>
            {
                Family().SetActive(true);
                var blueprint = SceneObject.Unplaced("new");
                blueprint.AddComponent<Witness>();
                blueprint.MakeBlueprint();
                trace.Clear();
                Assets.Add(new SceneAsset { name = "Next", Roots = [blueprint] });
                // Completed is raised after the new objects are enabled and before they are
                // started, so a handler finds them ready but not yet started.
                Scenes.Load("Next").Completed += () => Mark("done");
                game.Frames();
            }, "a.disabled b.disabled c.disabled a.destroyed b.destroyed c.destroyed new.created new.enabled done new.started" },
        { "a scene can end another one as it goes, and what is kept stays", game =>
            {
                foreach (var name in new[] { "First", "Second" }) Assets.Add(new SceneAsset { name = name });
                Scenes.Load("First");
                game.Frames(2);
                Scenes.Load("Second", SceneLoad.Add);
                game.Frames(2);
                var kept = new SceneObject("kept");
                // Takes the object out of its scene. If it still counted as a root of "First", the
                // call to Single below would throw.
                Scenes.Keep(kept);
                // Unloads the second scene from a callback that runs while the first is being
                // unloaded. The marked True shows that the nested request is accepted, and the
                // count of 0 that both are gone afterwards.
                Make("a", null, what => { if (what == "destroyed") Mark(Scenes.Unload("Second").ToString()); }).SetActive(true);
                trace.Clear();
                Mark(Scenes.Find("First")!.Roots.Single().name);
                Scenes.Unload("First");
                Mark($"{Scenes.Loaded.Count} {kept.IsAlive()}");
            }, "a a.disabled a.destroyed True 0 True" },
        { "the end of the program: pause, quitting, scenes, then what was kept, the first one last", game =>
            {
                foreach (var name in new[] { "updater", "pool" })
                {
                    var made = Make(name);
                    made.SetActive(true);
                    // The order of these calls matters at the end: "updater" is kept first and
                    // therefore destroyed last, after "pool".
                    Scenes.Keep(made);
                }
                Make("a").SetActive(true);
                trace.Clear();
                // Losing the focus and being minimised each announce a pause, hence two rounds of
                // "paused" before quitting. In each round the scene's object comes before the kept
                // ones.
                game.SetFocus(false);
                game.SetMinimised(true);
                game.Quit();
            }, "a.paused updater.paused pool.paused a.paused updater.paused pool.paused a.quitting updater.quitting pool.quitting " +
               "a.disabled a.destroyed pool.disabled pool.destroyed updater.disabled updater.destroyed" },
    };

    [Theory]
    [MemberData(nameof(Lives))]
    public void Lifecycle_methods_are_called_in_order(string what, Action<HeadlessHost> play, string expected)
    {
        // Depends on the wording of the row's description, so renaming that row means changing
        // this test as well.
        if (what.Contains("callbacks fail")) ExpectError("on purpose");
        using var game = new HeadlessHost();
        // The description stands on both sides; it cannot change the outcome, but a failure then
        // shows which row it belongs to.
        Assert.Equal($"{what}: {expected}", $"{what}: {Trace(() => play(game))}");
    }

    /// <summary>
    /// Marks its ticks and starts one routine at the moment named by Begin. The routine runs up to
    /// its first wait inside StartRoutine, which is why "(" follows directly after that moment's
    /// word.
    /// </summary>
    class Clockwork : Component
    {
        public string Begin = "";
        public Func<IEnumerator> Body = null!;
        void At(string moment)
        {
            Mark(moment);
            if (Begin != moment) return;
            // Cleared before the start so that the routine begins once. With "step" the same
            // moment comes again within the frame and would start a second one.
            Begin = "";
            StartRoutine(Body());
        }
        protected internal override void WhenFixedTicked() => At("step");
        protected internal override void WhenTicked() => At("tick");
        protected internal override void WhenLateTicked() => At("late");
    }

    // Frames with two steps. "(" is the start of the wait, ")" its end, and "|" the end of a frame.
    [Theory]
    [InlineData("frame", "tick", "step step tick ( animate late draw | step step tick ) animate late draw |")]
    [InlineData("frame", "step", "step ( step tick animate late draw | step step tick ) animate late draw |")]
    [InlineData("no seconds", "tick", "step step tick ( animate late draw | step step tick ) animate late draw |")]
    [InlineData("0.05 seconds", "tick",
        "step step tick ( animate late draw | step step tick animate late draw | step step tick ) animate late draw |")]
    [InlineData("before late", "tick", "step step tick ( animate late draw | step step tick animate ) late draw |")]
    [InlineData("end", "tick", "step step tick ( animate late draw ) |")]
    [InlineData("two ends", "tick", "step step tick ( animate late draw | step step tick animate late draw ) |")]
    [InlineData("step", "tick", "step step tick ( animate late draw | step ) step tick animate late draw |")]
    [InlineData("step", "step", "step ( ) step tick animate late draw |")]
    [InlineData("two steps", "tick", "step step tick ( animate late draw | step step ) tick animate late draw |")]
    [InlineData("condition", "late", "step step tick animate late ( draw | step step tick ) animate late draw |")]
    [InlineData("routine of a frame", "tick", "step step tick ( animate late draw | step step tick ) animate late draw |")]
    [InlineData("finished routine", "tick", "step step tick ( ) animate late draw |")]
    [InlineData("stopped routine", "tick", "step step tick ( ) animate late draw |")]
    [InlineData("failed routine", "tick", "step step tick ( ) animate late draw |")]
    [InlineData("finished task", "tick", "step step tick ( ) animate late draw |")]
    [InlineData("scene", "tick", "step step tick ( animate late draw | step step tick ) animate late draw |")]
    public void Waits_end_exactly_when_they_say(string wait, string begin, string expected)
    {
        if (wait == "failed routine") ExpectError("on purpose");
        using var game = new HeadlessHost();
        Assets.Add(new SceneAsset { name = "Extra" });
        var clockwork = new SceneObject("clockwork").AddComponent<Clockwork>();
        // Lets the new component pass its first frame unrecorded, since that frame lacks the usual
        // steps. The recorded ones then have two steps of 0.02 in their 0.04 seconds.
        game.Frames(1, 0.04f);
        marksPhases = true;
        clockwork.Begin = begin;
        // A function and not a finished enumerator, so the body is made when the chosen moment
        // arrives.
        clockwork.Body = () => Body(clockwork, wait);
        var heard = Trace(() =>
        {
            do
            {
                game.Frames(1, 0.04f);
                // The limit below ends the test if a wait never does. A full frame adds seven
                // words, so with "(" the count is 57 after eight frames and 64 after nine, where
                // the loop gives up and the comparison fails.
                Mark("|");
            } while (!trace.Contains(")") && trace.Count < 60);
        });
        marksPhases = false;
        Assert.Equal(expected, heard);
    }

    /// <summary>
    /// Marks "(" at once and ")" when the chosen wait lets it continue, so the words between them
    /// are what the wait lasted through.
    /// </summary>
    static IEnumerator Body(Component owner, string wait)
    {
        Mark("(");
        switch (wait)
        {
            case "frame": yield return null; break;
            // Zero seconds still cost one frame; the wait does not end within the tick that began
            // it.
            case "no seconds": yield return Wait.Seconds(0); break;
            // With frames of 0.04 seconds, one frame is too short and the second reaches 0.08, so
            // the wait ends in the second tick after its start.
            case "0.05 seconds": yield return Wait.Seconds(0.05f); break;
            case "before late": yield return Wait.BeforeLateTick; break;
            case "end": yield return Wait.EndOfFrame; break;
            // The second wait begins when the frame has already ended, so it lasts until the end
            // of the next one.
            case "two ends": yield return Wait.EndOfFrame; yield return Wait.EndOfFrame; break;
            // Begun in a tick, it ends after the first step of the next frame. Begun in a step, it
            // ends right after that same step, before the second one.
            case "step": yield return Wait.Step; break;
            case "two steps": yield return Wait.Step; yield return Wait.Step; break;
            // A condition that is already true is not tested on the spot, but at the routines'
            // usual place after the tick.
            case "condition": yield return Wait.Until(() => true); break;
            case "routine of a frame": yield return owner.StartRoutine(Inner(Wait.Frame)); break;
            // The inner routine ends inside StartRoutine, so the outer one waits for something
            // finished and goes on without losing a frame.
            case "finished routine": yield return owner.StartRoutine(Inner(null, 0)); break;
            case "stopped routine":
                var inner = owner.StartRoutine(Inner(Wait.Frame));
                // Stopped before anyone waits for it. The outer routine must continue at once and
                // not hang on a routine that will not run again.
                owner.StopRoutine(inner);
                yield return inner;
                break;
            case "failed routine": yield return owner.StartRoutine(Inner(null, -1)); break;
            case "finished task": yield return Task.CompletedTask; break;
            // Added beside the current scene; a replacing load would destroy the owner and this
            // routine with it.
            case "scene": yield return Scenes.Load("Extra", SceneLoad.Add); break;
        }
        Mark(")");
    }

    /// <summary>
    /// Waits as often as told: zero ends at once and a negative number fails. As an iterator it
    /// runs nothing until it is first advanced, so the exception arises inside StartRoutine and not
    /// where Inner is called.
    /// </summary>
    static IEnumerator Inner(object? wait, int times = 1)
    {
        if (times < 0) throw new InvalidOperationException("on purpose");
        for (; times > 0; times--) yield return wait;
    }

    [Fact]
    public void A_routine_lives_as_long_as_its_component_works()
    {
        using var game = new HeadlessHost();
        var warnings = 0;
        Log.Written += entry => warnings += entry.Kind == LogKind.Warning ? 1 : 0;
        IEnumerator Count(string end)
        {
            // Has no end of its own. The finally block runs when the engine disposes of the
            // stopped enumerator, so the end word shows both that and when the routine was
            // stopped.
            try { for (var i = 1; ; i++) { Mark(i.ToString()); yield return null; } }
            finally { Mark(end); }
        }

        var owner = Make("a", null, what => { if (what == "created") Objects.FindFirst<Witness>(); });
        var witness = owner.GetComponent<Witness>()!;
        witness.React = what => { if (what is "created" or "destroyed") witness.StartRoutine(Count("over")); };
        // The routine started in "created" runs before the component is enabled, counts on in the
        // next frame and is stopped before "disabled". The one started in "destroyed" gets as far
        // as its first wait and is then stopped too.
        Assert.Equal("a.created 1 a.enabled a.started 2 over a.disabled a.destroyed 1 over", Trace(() =>
        {
            owner.SetActive(true);
            game.Frames();
            Objects.DestroyNow(owner);
            game.Frames();
        }));

        witness = new SceneObject("b").AddComponent<Witness>();
        witness.enabled = false;
        // A disabled component returns an ended routine and not null. The body does not run, and
        // the refusal accounts for the one warning of the whole test.
        Assert.True(witness.StartRoutine(Count("")).IsEnded);
        Assert.Equal(1, warnings);
    }

    [Fact]
    public void StopRoutine_accepts_the_routine_or_its_enumerator()
    {
        using var game = new HeadlessHost();
        var owner = new SceneObject("owner").AddComponent<Witness>();
        Routine? own = null;
        IEnumerator Count(string name, bool stopsItself = false)
        {
            for (; ; )
            {
                // Waits before marking, so starting leaves no words. It also gives the test time
                // to assign own before the routine uses it to stop itself.
                yield return null;
                Mark(name);
                if (stopsItself) owner.StopRoutine(own);
            }
        }

        var body = Count("body");
        var handle = owner.StartRoutine(Count("handle"));
        owner.StartRoutine(body);
        own = owner.StartRoutine(Count("self", stopsItself: true));
        owner.StartRoutine(Count("rest"));
        Assert.Equal("owner.started handle body self rest", Trace(() => game.Frames()));
        owner.StopRoutine(handle);
        // Stopping a routine a second time has no effect, neither an error nor a change to the
        // others.
        owner.StopRoutine(handle);
        // "self" is missing because it stopped itself during the previous frame, which did not
        // keep "rest" from running after it.
        Assert.Equal("body rest", Trace(() => game.Frames()));
        owner.StopRoutine(body);
        Assert.Equal("rest", Trace(() => game.Frames()));
        owner.StopAllRoutines();
        Assert.Equal("", Trace(() => game.Frames()));
    }

    [Fact]
    public void An_error_that_nobody_awaits_is_logged()
    {
        ExpectError("on purpose");
        using var game = new HeadlessHost();
        // Puts log messages into the trace, so the comparison also covers their wording: the type
        // of the exception and then its message.
        Log.Written += entry => Mark(entry.Message);
        async Task Fail()
        {
            // The condition holds in a single frame, so the test also relies on the condition
            // being asked in that frame. The error then arises when Forget has long returned.
            await Wait.Until(() => Clock.Frame == 2).For();
            throw new InvalidOperationException("on purpose");
        }
        Assert.Equal("InvalidOperationException: on purpose", Trace(() =>
        {
            Fail().Forget();
            game.Frames(3);
        }));
    }

    [Fact]
    public void Awaited_work_outlives_its_object_and_ends_by_its_token()
    {
        using var game = new HeadlessHost();
        var owner = new SceneObject("owner").AddComponent<Witness>();
        // Marks its name once per wait that it survives. Two entries mean that the work was
        // finished, one that the token ended it in between.
        async Task Work(string name, CancellationToken token)
        {
            await Wait.Frame.For(token);
            Mark(name);
            await Wait.Seconds(0).For(token);
            Mark(name);
        }
        Assert.Equal("free bound owner.disabled owner.destroyed free", Trace(() =>
        {
            Work("free", default).Forget();
            Work("bound", owner.DestroyToken).Forget();
            game.Frames();
            // The start is not the subject here, and removing it spares the expected words a
            // dependence on its place.
            trace.Remove("owner.started");
            // Destruction cancels the token of "bound" between its two marks. "free" has no token
            // and goes on in the next frames, though the object that stood beside it is gone.
            Objects.DestroyNow(owner);
            game.Frames(2);
        }));
    }
}
