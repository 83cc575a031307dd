/*
 * Tests events whose members take time and report when they have finished. Fields made by Field
 * share one key, so a run started through one field reaches members registered through others.
 * Member registers a callback that logs its name and either finishes at once or leaves the run
 * waiting until the test calls FinishOperation. The log then shows the order of the members, the
 * final callback and what happens when a member or the context goes away.
 */
namespace Norvane.Tests;

public class AsyncEventTests : GameTest
{
    readonly List<string> trace = [];
    readonly Dictionary<string, AsyncEventField> members = [];
    readonly EventKey key = DataAsset.Make<EventKey>("Return");

    AsyncEventField Field()
    {
        var field = new AsyncEventField();
        // The key is set by the name of the field, as there is no constructor argument for it.
        // Without the shared key, starter and members would not meet.
        FieldTable.Find(typeof(AsyncEventField), "key")!.Set(field, key);
        return field;
    }

    AsyncEventField Member(string name, int priority, bool isQuick = false)
    {
        var field = members[name] = Field();
        field.TryRegisterEvent(null, _ =>
        {
            // Logged before the throw, so a broken member still shows that its turn came.
            trace.Add(name);
            if (name == "broken") throw new InvalidOperationException(name);
            if (isQuick) field.FinishOperation();
        }, priority, name);
        return field;
    }

    [Fact]
    public void A_sequence_goes_by_priority_and_the_latest_first_among_equals()
    {
        // The exception of a member is reported as an error and the sequence goes on, so the test
        // has to announce it.
        ExpectError("broken");
        Member("a", 1, isQuick: true);
        Member("b", 5, isQuick: true);
        Member("c", 5);
        Member("d", 0, isQuick: true);
        Member("broken", 3);
        var start = Field();
        Assert.True(start.TryStartSequencedEvent(null, _ => trace.Add("end")));
        // The run is still waiting for c, so a second start is refused and its callback is never
        // kept.
        Assert.False(start.TryStartSequencedEvent(null, _ => trace.Add("never")));
        Assert.Equal(["c"], trace);

        members["a"].FinishOperation(); // not its turn
        Assert.True(start.IsOperating(null));
        members["c"].FinishOperation();
        // The first call has already carried the run through to its end, as b, a and d finish at
        // once and the broken member is passed over. The repeated call must change nothing.
        members["c"].FinishOperation();
        Assert.Equal(["c", "b", "broken", "a", "d", "end"], trace);
        Assert.False(start.IsOperating(null));
    }

    [Fact]
    public void The_end_of_one_run_can_start_the_next()
    {
        Member("a", 0, isQuick: true);
        var start = Field();
        var runs = 0;
        // Each final callback starts the next run from within the last one, until runs is 3. This
        // works only if a run counts as over before its final callback is called; otherwise the
        // nested start would be refused and runs would stay at 1.
        void Again(IEventContext? context) { if (++runs < 3) start.TryStartParallelEvent(null, Again); }
        start.TryStartParallelEvent(null, Again);
        Assert.Equal((3, 3), (runs, trace.Count));
    }

    [Theory]
    [InlineData("leave", "first second end")]      // a member that leaves counts as finished
    [InlineData("stop", "first end")]              // later members don't start
    public void A_member_at_work_can_leave_or_stop_the_sequence(string how, string expected)
    {
        // Not quick, so the run is waiting at this member when it leaves or stops the sequence.
        var first = Member("first", 2);
        Member("second", 1, isQuick: true);
        Field().TryStartSequencedEvent(null, _ => trace.Add("end"));
        if (how == "leave") first.TryUnregisterEvent(null);
        else first.StopSequencedOperationIteration(null);
        Assert.Equal(expected, string.Join(' ', trace));
    }

    [Fact]
    public void A_context_that_goes_cuts_its_runs_short()
    {
        var actor = new SceneObject("actor").AddComponent<StatelessActor>();
        var member = Field();
        member.TryRegisterEvent(actor, _ => trace.Add("began"), "member");
        member.OnOperationForcedToStopCallback += (_, _) => trace.Add("forced");
        Field().TryStartParallelEvent(actor, context => trace.Add(context == actor ? "end" : "?"));
        // Destroying the actor stops the member first and then still calls the final callback,
        // with the destroyed actor as its context, so whoever started the run is not left waiting.
        Objects.DestroyNow(actor.sceneObject);
        Assert.Equal(["began", "forced", "end"], trace);
        Assert.False(Field().IsOperating(actor));
    }

    [Fact]
    public void Both_arguments_are_passed_to_the_members_and_the_final_callback()
    {
        // Events with arguments have their own registry for each set of types, so these fields
        // need their own key setting and cannot use Field.
        AsyncEventField<string, int> member = new(), start = new();
        foreach (var field in new[] { member, start }) FieldTable.Find(field.GetType(), "key")!.Set(field, key);
        member.TryRegisterEvent(null, (_, what, count) => trace.Add($"{count} {what}"), "member");
        Assert.True(start.TryStartSequencedEvent(null, (_, what, count) => trace.Add($"end of {count} {what}"), "bombs", 3));
        // Refused because the member has not finished. The arguments of the first start must
        // survive this, as the final callback below shows.
        Assert.False(start.TryStartParallelEvent(null, null, "never", 0));
        member.FinishOperation();
        Assert.Equal(["3 bombs", "end of 3 bombs"], trace);
        Assert.False(AsyncEventOperationRegistry<string, int>.GetAsyncEvent(key.ID).IsOperating);
    }

    [Fact]
    public void Without_its_context_an_event_fails_instead_of_running_globally()
    {
        // Registered globally under the same key: if a null context fell back to the global event,
        // this member would run and appear in the trace.
        Member("global", 0, isQuick: true);
        Assert.Throws<ArgumentNullException>(() => AsyncEventOperationRegistry.TryStartParallel(null!, key.ID, null));
        Assert.Throws<ArgumentNullException>(() => AsyncEventOperationRegistry.GetAsyncEvent(null!, key.ID));
        Assert.Empty(trace);
    }
}
