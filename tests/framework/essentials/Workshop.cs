/*
 * Sets up the game in which tests of actors and pools run. Boss replaces the host, loads the pool,
 * the workers and the boss as content, installs the pool globally and returns an initialized actor
 * for the test to start. The workers Flash, Short and Long differ only in how long their Job
 * lasts. Jobs write "+" or "-" with their actor's ID into a shared static trace, which a test
 * reads through Traced.
 */
namespace Norvane.Tests;

/// <summary>A headless game with pools, a user called Boss and small actors that it can run.</summary>
public abstract class Workshop : IDisposable
{
    protected HeadlessHost game = new();
    /// <summary>
    /// Static because the jobs are created from content and have no reference to the test. The
    /// constructor empties it, so that nothing is left from the test before.
    /// </summary>
    protected static readonly List<string> trace = [];

    protected Workshop() => trace.Clear();

    public void Dispose() => game.Dispose();

    /// <summary>Finishes its actor after some seconds; immediately if 0, never if negative.</summary>
    protected class Job : MonoStateComponent
    {
        public float Lasts;
        float left;

        protected override void OnEnter()
        {
            trace.Add("+" + Actor.ActorID);
            // Set on each entry and not once, so an actor that comes back from the pool gets its
            // full time again.
            left = Lasts;
            // With 0 the actor is finished while its state is still being entered. A negative
            // value registers no update either, so such a job ends only from outside.
            if (Lasts == 0) Actor.CheckoutFinished("Done");
            else if (Lasts > 0)
                RegisterUpdate(UpdateMode.Update, () => { if ((left -= Clock.Delta) <= 0) Actor.CheckoutFinished("Done"); });
        }

        protected override void OnExit() => trace.Add("-" + Actor.ActorID);
    }

    /// <summary>
    /// The text of lasts goes into the JSON as it is, so it must be a valid number, such as "0.05".
    /// </summary>
    static string Worker(string name, string lasts) => $$"""
        { "blueprint": {
            "components": [ { "type": "CoreActor", "running": "Work", "stopActions": "ReturnPool", "poolMember": "." }, "GOPoolMember", "CoreManifest" ],
            "children": [ { "name": "Work", "components": [{ "type": "Job", "Lasts": {{lasts}} }] } ] } }
        """;

    /// <summary>Creates the boss in a new game, with the given states. It has not been started yet.</summary>
    protected CoreActor Boss(string states = """ "EmptyState" """, string children = "", string components = "",
        params ContentFile[] others)
    {
        // The host made with the test is disposed of before its successor exists, so content must
        // be loaded after this call and not before.
        game.Dispose();
        game = new();
        Content.Load(
            [ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Ended", "Starting", "Clicked", "Hire", "Dismiss"] }"""),
             ContentFile.FromText("Pools.json", """{ "blueprint": { "components": [{ "type": "PMDefaultHandledSceneObjectPool", "useDefaultInstanceAsClone": true }] } }"""),
             ContentFile.FromText("relations.json", """{ "list": "RelationKey", "assets": ["Worker", "Chief"] }"""),
             ContentFile.FromText("Flash.json", Worker("Flash", "0")),
             ContentFile.FromText("Short.json", Worker("Short", "0.05")),
             ContentFile.FromText("Long.json", Worker("Long", "-1")),
             ContentFile.FromText("Boss.json", $$"""
                { "blueprint": { "components": [{ "type": "CoreActor", "running": "Run" }, "CoreManifest", {{components}}
                    { "type": "ActorUserManifest", "actorUserData": { "eventOnCancelOrFinish": "Ended", "requestStartMain": "Hire", "requestCancelMain": "Dismiss" } } ],
                  "children": [{ "name": "Run", "components": [{{states}}] } {{children}}] } }
                """), .. others], typeof(Actor).Assembly, typeof(Workshop).Assembly);
        // The pool is in place before the boss is cloned and initialized, so it can be found from
        // then on.
        GlobalDataSets.SetDataSet<IGOPool>(Objects.Clone(Blueprint("Pools")).GetComponent<PMDefaultHandledSceneObjectPool>()!);
        var boss = Objects.Clone(Assets.Find<SceneObject>("Boss")!).GetComponent<CoreActor>()!;
        boss.InitializeIfNot();
        return boss;
    }

    protected static SceneObject Blueprint(string name) => Assets.Find<SceneObject>(name)!;
    protected static RelationKey Relation(string name) => Assets.Find<RelationKey>(name)!;

    protected static string Traced()
    {
        var text = string.Join(' ', trace);
        // Emptied on each reading, so the next call returns only what has happened since.
        trace.Clear();
        return text;
    }
}
