/*
 * Checks who is called in a tick, in which order, and when an added or removed callback takes
 * effect. The subjects are the global events of StaticUpdater, the bare CallbackList, the named
 * slots of ConfiguredUpdateHandler and a behaviour bound to an actor. Apart from the CallbackList
 * test, each one makes its own HeadlessHost, advances it with Frames and compares what the
 * callbacks wrote down.
 */
namespace Norvane.Tests;

public class UpdaterTests
{
    [Fact]
    public void A_tick_runs_over_the_list_as_it_was_and_survives_errors()
    {
        ExpectError("broken");
        using var game = new HeadlessHost();
        List<string> trace = [];
        Action removed = () => trace.Add("removed"), added = () => trace.Add("added");
        // Throws in both frames. The error is reported, and the callbacks behind it still run.
        StaticUpdater.onUpdate += () => throw new InvalidOperationException("broken");
        StaticUpdater.onUpdate += () =>
        {
            trace.Add("first");
            // Both changes are made in the middle of a tick and count from the next one: removed
            // still runs in this frame, and added does not.
            StaticUpdater.onUpdate -= removed;
            StaticUpdater.onUpdate += added;
        };
        StaticUpdater.onUpdate += removed;
        game.Frames();
        Assert.Equal(["first", "removed"], trace);

        trace.Clear();
        // In this frame the callback adds a second copy of added, but the tick uses the list from
        // before, which holds one.
        game.Frames();
        Assert.Equal(["first", "added"], trace);
    }

    [Fact]
    public void A_callback_added_twice_is_removed_once_from_the_end()
    {
        var list = new CallbackList();
        List<int> trace = [];
        Action one = () => trace.Add(1), two = () => trace.Add(2);
        list.Add(one);
        list.Add(two);
        list.Add(one);
        // Takes out the last copy and leaves one, two. Removing the first copy would have given 2,
        // 1.
        list.Remove(one);
        list.Invoke();
        Assert.Equal([1, 2], trace);
        list.Remove(one);
        // No copy is left by now, so this call changes nothing. The 40 additions then make 41
        // entries, and the trace grows from 2 to 43.
        list.Remove(one);
        for (var i = 0; i < 40; i++) list.Add(two);
        list.Invoke();
        Assert.Equal((41, 43), (list.Count, trace.Count));
    }

    [Fact]
    public void Plain_objects_tick_with_steps_and_late_updates_while_they_are_registered()
    {
        using var game = new HeadlessHost();
        List<string> trace = [];
        FixedUpdateListener step = new();
        LateUpdateListener late = new();
        step.onInvoked += () => trace.Add("step");
        late.onInvoked += () => trace.Add("late");
        StaticUpdater.CreateIfNotExists();
        // Nothing is registered yet, so this frame must leave the trace empty.
        game.Frames(1, Clock.FixedStep);
        // Registering a second time has no effect: the next frame calls each listener once.
        for (var i = 0; i < 2; i++)
        {
            step.RegisterTry(StaticUpdater.Instance);
            late.RegisterTry(StaticUpdater.Instance);
        }
        game.Frames(1, Clock.FixedStep);
        step.UnregisterTry();
        late.UnregisterTry();
        game.Frames(1, Clock.FixedStep);
        Assert.Equal(["step", "late"], trace);
    }

    [Fact]
    public void Pause_and_quit_reach_every_listener_once()
    {
        ExpectError("broken");
        using var game = new HeadlessHost();
        StaticUpdater.CreateIfNotExists();
        var pauses = 0;
        var quits = 0;
        StaticUpdater.onApplicationPause += () => throw new InvalidOperationException("broken");
        StaticUpdater.onApplicationPause += () => pauses++;
        StaticUpdater.onApplicationQuit += () => quits++;
        game.Frames();
        // Losing the focus brings the one pause. Minimising the game when it has already lost
        // focus adds none, and neither does coming back.
        game.SetFocus(false);
        game.SetMinimised(true);
        game.SetFocus(true);
        game.SetMinimised(false);
        Assert.Equal(1, pauses);
        game.Quit();
        // Quitting raises the pause event again, which makes 2, and the quit event once.
        Assert.Equal((2, 1), (pauses, quits));
        Assert.Null(StaticUpdater.instance);
    }

    [Fact]
    public void Named_slots_tick_in_their_authored_order_and_change_between_ticks()
    {
        ExpectError("on purpose");
        using var game = new HeadlessHost();
        Content.Load([
            ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Think", "Move", "Solve", "Look", "Ask"] }"""),
            ContentFile.FromText("Handler.json", """
                { "blueprint": { "components": [{ "type": "ConfiguredUpdateHandler", "initializeAtAwake": true, "updateConfiguration": ["Think", "Move"],
                    "fixedUpdateConfiguration": ["Solve"], "lateUpdateConfiguration": ["Look"], "triggeredUpdateConfiguration": ["Ask"] }] } }
                """)], typeof(Actor).Assembly);
        var handler = Objects.Clone(Assets.Find<SceneObject>("Handler")!).GetComponent<ConfiguredUpdateHandler>()!;
        List<string> trace = [];
        // Runs one frame and returns only what was written during it.
        string Frame()
        {
            trace.Clear();
            game.Frames(1, 0.02f);
            return string.Join(' ', trace);
        }

        Frame();
        Action never = () => trace.Add("never"), move = () => trace.Add("Move");
        // Look, Move and Think are registered in another order than they tick in, so the result
        // shows that the configuration decides.
        handler.RegisterConfiguredUpdate("Look", default, () => trace.Add("Look"));
        handler.RegisterConfiguredUpdate("Move", default, move);
        handler.RegisterConfiguredUpdate("Think", default, () => throw new InvalidOperationException("on purpose"));
        handler.RegisterConfiguredUpdate("Think", default, () =>
        {
            trace.Add("Think");
            // Move still ticks in the frame in which it is removed and is gone from the next one.
            handler.UnregisterConfiguredUpdate("Move", move);
        });
        handler.RegisterConfiguredUpdate("Solve", default, () => trace.Add("Solve"));
        handler.RegisterConfiguredUpdate("Ask", default, () => trace.Add("Ask"));
        handler.RegisterConfiguredUpdate("Think", default, never);
        handler.UnregisterConfiguredUpdate("Think", never);
        // No slot has this name: the call does not throw, and the callback is not run.
        handler.RegisterConfiguredUpdate("Nowhere", default, never);
        Assert.Equal("Solve Think Move Look", Frame());
        Assert.Equal("Solve Think Look", Frame());
        handler.TriggerUpdate("Ask");
        Assert.Equal("Ask", trace[^1]);
        // Think is an update slot and not a triggered one, so it cannot be set off by hand.
        Assert.Throws<KeyNotFoundException>(() => handler.TriggerUpdate("Think"));

        // Another handler takes over the slots from a shared list.
        var shared = DataAsset.Make<UpdateHandlerConfig>("Shared");
        handler.SaveToConfig(shared);
        var other = new SceneObject("other").AddComponent<ConfiguredUpdateHandler>();
        // The slots must be in place before a callback can go into Move, so the configuration
        // comes first, then the initialization, then the registration.
        other.ApplyFromConfig(shared);
        other.InitializeIfNot();
        other.RegisterConfiguredUpdate("Move", default, () => trace.Add("moves too"));
        Assert.Contains("moves too", Frame());
    }

    /// <summary>
    /// Registers its tick anew at each begin and does not remove it itself; the base class ends the
    /// ticking when the actor stops.
    /// </summary>
    class Pulse : ActorBehaviour
    {
        [RunTime] public List<string> Told = [];
        protected override void OnActorBegin()
        {
            Told.Add("begin");
            RegisterUpdate(UpdateMode.Update, () => Told.Add("tick"));
        }
        protected override void OnUnregisterOrStopAfterActorBegin() => Told.Add("over");
    }

    [Fact]
    public void A_behaviour_ticks_while_its_actor_runs_and_it_is_enabled_itself()
    {
        using var game = new HeadlessHost();
        var home = new SceneObject("actor");
        // Pulse is added while there is no actor above it. It is switched off and on again once
        // CoreActor is there.
        var pulse = new SceneObject("pulse", home.transform).AddComponent<Pulse>();
        home.AddComponent<CoreActor>();
        pulse.enabled = false;
        pulse.enabled = true;
        var actor = home.GetComponent<CoreActor>()!;
        string Frame()
        {
            pulse.Told.Clear();
            game.Frames();
            return string.Join(' ', pulse.Told);
        }

        actor.InitializeIfNot();
        Assert.Equal("", Frame());
        actor.BeginIfNot();
        Assert.Equal("begin", pulse.Told[^1]);
        Assert.Equal("tick", Frame());
        actor.StopIfNot();
        Assert.Equal("over", pulse.Told[^1]);
        Assert.Equal("", Frame());

        pulse.enabled = false;
        actor.BeginIfNot();
        // The actor runs, but a disabled behaviour gets no tick. Enabling it is enough to join the
        // running actor, which need not begin again.
        Assert.Equal("", Frame());
        pulse.enabled = true;
        // Frame clears the list first, so whatever enabling wrote is gone and only the tick
        // remains.
        Assert.Equal("tick", Frame());
        Objects.DestroyNow(home);
        // Destroying the parent object ends the behaviour just as a stop does, so "over" follows
        // the last tick.
        Assert.Equal(["tick", "over"], pulse.Told);
    }
}
