/*
 * Checks how one actor, the boss, starts, tracks and ends other actors through its
 * ActorUserDataSet. The tests begin the boss, start actors from blueprints, and record the events
 * of the data set to compare their order. A running actor appears in three places at once: the
 * running list, a dictionary by main ID and a dictionary by request ID. AssertNobodyRuns closes
 * the tests by checking that an end has cleared all three together.
 */
namespace Norvane.Tests;

public class ActorUserTests : Workshop
{
    [Fact]
    public void A_used_actor_is_known_to_its_user_until_it_ends()
    {
        var boss = Boss();
        var staff = boss.GetDataSet<ActorUserDataSet>();
        List<string> told = [];
        staff.onStartActorConfirmed += args => told.Add($"confirmed {args.EventID} {args.MainID}");
        staff.onDelegatePrepareInstanceDataBeforeStart += args => told.Add("prepare");
        // The count is read inside the event on purpose: the expected "finished Done 0" shows that
        // the worker has already left the list when its listeners are called.
        staff.onMainFinish += args => told.Add($"finished {args.EventID} {staff.RunningList.Count}");
        staff.onActorCancelledOrFinished += args => told.Add("over");
        EventRegistry<AUEventArgs>.Register(boss, "Ended", (_, args) => told.Add("event " + args.MainID));

        boss.BeginIfNot();
        Assert.True(staff.RequestStartAnActor(new()
        {
            RequestID = "Test",
            Blueprint = Blueprint("Short"),
            onBeforeStart = _ => told.Add("before"),
            UserToUsedRelations = [Relation("Worker")],
            UsedToUserRelations = [Relation("Chief")],
        }, out var worker));
        // The relation is checked from both ends: the worker finds the boss as its Chief, and the
        // boss finds the worker as its Worker.
        Assert.Same(boss, worker.GetDataSet<RelationDataSet>().GetRelationRelativeList(Relation("Chief"))[0]);
        Assert.True(boss.GetDataSet<RelationDataSet>().ContainsRelativeInRelation(Relation("Worker"), worker));
        Assert.Same(boss.transform, worker.transform.Parent);
        Assert.Equal((1, 1, 1),
            (staff.RunningList.Count, staff.RunningDictionary["Short"].Count, staff.RequestIDRunningDictionary["Test"].Count));

        Assert.True(game.Until(() => !worker.IsRunning, 1));
        // The order is the rule here. A start is confirmed before its data is prepared,
        // onBeforeStart of the request comes last, and the registered "Ended" event follows the
        // data set's own events.
        Assert.Equal(["confirmed Test Short", "prepare", "before", "finished Done 0", "over", "event Short"], told);
        Assert.False(boss.GetDataSet<RelationDataSet>().ContainsRelativeInRelation(Relation("Worker"), worker));
        AssertNobodyRuns(staff);
        Assert.False(worker.sceneObject.ActiveSelf);
    }

    [Fact]
    public void Stopping_the_user_stops_the_latest_actors_first()
    {
        var boss = Boss();
        var staff = boss.GetDataSet<ActorUserDataSet>();
        boss.BeginIfNot();
        // Also under an ID that is not the actor's own.
        var long1 = boss.StartAnActor(Blueprint("Long"));
        var long2 = boss.StartAnActor(Blueprint("Long"));
        Assert.True(staff.RequestStartAnActor(new() { MainID = "Alias", Blueprint = Blueprint("Short") }, out var alias));
        List<IActor> ended = [];
        staff.onActorCancelled += args =>
        {
            ended.Add(args.Instance);
            // Starting a new actor while stopping is refused.
            if (args.EventID == "UserActorStop") Assert.Null(boss.StartAnActor(Blueprint("Long")));
        };
        boss.StopIfNot();
        Assert.Equal([alias, long1!, long2!], ended);
        // The actor requested as "Alias" comes from the "Short" blueprint, so its entry must also
        // be gone from under the ID it was requested with.
        AssertNobodyRuns(staff);
    }

    [Fact]
    public void Starts_can_be_refused_and_running_actors_cancelled()
    {
        var boss = Boss();
        var staff = boss.GetDataSet<ActorUserDataSet>();
        boss.BeginIfNot();
        // Listeners answer by writing into the shared args object. The delegate is kept in a
        // variable so that the same one can be unsubscribed below.
        Action<AUValidateArgs> refuse = args => args.DelegateObject.DelegateObject = false;
        staff.onValidateMainStart += refuse;
        Assert.Null(boss.StartAnActor(Blueprint("Long")));
        staff.onValidateMainStart -= refuse;
        Assert.Empty(trace);

        var workers = Enumerable.Range(0, 3).Select(_ => boss.StartAnActor(Blueprint("Long"), requestID: "Ask")!).ToArray();
        // Three "Long" workers run, so 3 is out of reach when counting from 0. This and an ID
        // under which nobody runs give false instead of an exception.
        Assert.False(staff.RequestCancelAnActor(new AURequestCancelSendArgs("", "Long", 3)));
        Assert.False(staff.RequestCancelAnActor(new AURequestCancelSendArgs("", "Nobody", 0)));
        boss.RequestCancelAnActor(workers[1].sceneObject);
        Assert.Equal([true, false, true], workers.Select(worker => worker.IsRunning));
        Assert.True(staff.CancelAllRunningInstancesByRequestID("Ask"));
        // The first call has ended the two workers that were left, so the same request now finds
        // nothing and reports false.
        Assert.False(staff.CancelAllRunningInstancesByRequestID("Ask"));
        AssertNobodyRuns(staff);

        // An actor that is cancelled before it starts is returned to its pool without starting.
        trace.Clear();
        // The cancellation comes from inside the start itself. The out value is still filled,
        // which lets the test look at the actor afterwards.
        staff.RequestStartAnActor(Blueprint("Long"), out var early, onBeforeStart: actor => staff.RequestCancelAnActor(actor));
        Assert.Empty(trace);
        Assert.False(early!.sceneObject.ActiveSelf);
        AssertNobodyRuns(staff);
    }

    /// <summary>
    /// The dictionary counts are counts of keys, so an empty list left behind under an ID would
    /// fail here too.
    /// </summary>
    static void AssertNobodyRuns(ActorUserDataSet staff) =>
        Assert.Equal((0, 0, 0), (staff.RunningList.Count, staff.RunningDictionary.Count, staff.RequestIDRunningDictionary.Count));
}
