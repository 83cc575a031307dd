/*
 * Tests how a BehaviourTree starts, interrupts, repeats and stops its tasks. Plant writes a tree
 * as JSON content, loads it as the blueprint "Deer", and Another clones and plays it. Job tasks
 * note their start as "+name" and their end as "-name" in one static list, and the tests compare
 * that list as a line of text. Set changes a variable of one tree and runs a frame, so that the
 * tree can react.
 */
namespace Engine.Tests;

public class BehaviourTreeTests : IDisposable
{
    /// <summary>
    /// Static because the tasks are created from content and hold no reference to the test. It
    /// outlives a single test, so Plant clears it before the first clone plays.
    /// </summary>
    static readonly List<string> said = [];

    readonly HeadlessHost game = new();

    public void Dispose() => game.Dispose();

    /// <summary>Runs until it is aborted or the flag "Done" is set.</summary>
    class Job : BehaviourTask
    {
        public string Name = "";
        public bool StopsTree = false;

        protected override void WhenStarted() => said.Add("+" + Name);
        protected override void WhenEnded() => said.Add("-" + Name);

        protected override TaskResult Tick()
        {
            // Stops the tree from inside its own tick and still returns Success below, which a
            // sequence would normally answer by starting the next task.
            if (StopsTree) Tree.Stop();
            return StopsTree || Tree.Variable<bool>("Done").Value ? TaskResult.Success : TaskResult.Running;
        }
    }

    class IsSet : ConditionTask
    {
        public Shared<bool> Flag = new();

        /// <summary>
        /// Looks the flag up in the tree that runs the task, so clones of one blueprint read their
        /// own variables.
        /// </summary>
        protected override TaskResult Tick() => SuccessIf(Flag.In(Tree).Value);
    }

    const string Alarm = """{ "type": "IsSet", "flag": { "name": "Alarm" } }""";

    static string Do(string name) => $$"""{ "type": "Job", "name": "{{name}}" }""";

    /// <summary>
    /// The deer flees while the condition holds and grazes otherwise. The guarded sequence comes
    /// first in the selector, and "rechecks" decides when its condition may interrupt what is
    /// running.
    /// </summary>
    static string Guarded(string rechecks = "Always", string condition = Alarm) => $$"""
        { "type": "SelectorTask", "tasks": [
            { "type": "SequenceTask", "rechecks": "{{rechecks}}", "tasks": [{{condition}}, {{Do("flee")}}] }, {{Do("graze")}}] }
        """;

    BehaviourTree Plant(string root, bool repeats = true)
    {
        Content.Load([ContentFile.FromText("Deer.json", $$"""
            { "blueprint": { "components": [{ "type": "BehaviourTree", "root": {{root}}, "repeats": {{(repeats ? "true" : "false")}},
                "variables": [{ "type": "Shared<bool>", "name": "Alarm" }, { "type": "Shared<bool>", "name": "Done" }] }] } }
            """)], GetType().Assembly);
        said.Clear();
        return Another();
    }

    BehaviourTree Another()
    {
        var tree = Objects.Clone(Assets.Find<SceneObject>("Deer")!).GetComponent<BehaviourTree>()!;
        tree.Play();
        game.Frames(2);
        return tree;
    }

    void Set(BehaviourTree tree, string flag, bool value)
    {
        tree.Variable<bool>(flag).Value = value;
        game.Frames();
    }

    /// <summary>
    /// The alarm goes on and then off. "AfterEnd" lets the condition take over from graze but not
    /// end flee; "WhileRunning" does the reverse, so it shows only with the inverted condition,
    /// where flee runs first. "Always" does both.
    /// </summary>
    [Theory]
    [InlineData("Always", Alarm, "+graze -graze +flee -flee +graze")]
    [InlineData("AfterEnd", Alarm, "+graze -graze +flee")]
    [InlineData("WhileRunning", Alarm, "+graze")]
    [InlineData("Always", $$"""{ "type": "InvertTask", "task": {{Alarm}} }""", "+flee -flee +graze -graze +flee")]
    [InlineData("WhileRunning", $$"""{ "type": "InvertTask", "task": {{Alarm}} }""", "+flee -flee +graze")]
    public void A_changed_condition_interrupts_the_running_task(string rechecks, string condition, string expected)
    {
        var tree = Plant(Guarded(rechecks, condition));
        Set(tree, "Alarm", true);
        Set(tree, "Alarm", false);
        Assert.Equal(expected, string.Join(' ', said));
    }

    [Fact]
    public void Stopping_ends_the_running_task_and_a_new_start_begins_at_the_root()
    {
        var tree = Plant($$"""{ "type": "SequenceTask", "tasks": [{ "type": "SucceedTask", "task": {{Guarded()}} }, {{Do("rest")}}] }""");
        tree.Stop();
        game.Frames(3);
        tree.Play();
        // The alarm is set before the restarted tree has had a frame, so a start at the root goes
        // straight to flee. A tree that resumed where it was would show graze or rest.
        Set(tree, "Alarm", true);
        Assert.Equal("+graze -graze +flee", string.Join(' ', said));
    }

    /// <summary>
    /// Three frames run with the flag set: the first ends the graze that Plant started, and the two
    /// others each start and end another if the root repeats.
    /// </summary>
    [Theory]
    [InlineData(true, "+graze -graze +graze -graze +graze -graze")]
    [InlineData(false, "+graze -graze")]
    public void A_finished_root_repeats_once_a_frame_if_it_is_authored_so(bool repeats, string expected)
    {
        Set(Plant(Guarded(), repeats), "Done", true);
        game.Frames(2);
        Assert.Equal(expected, string.Join(' ', said));
    }

    [Fact]
    public void A_task_that_stops_its_tree_ends_once_and_nothing_runs_after_it()
    {
        Plant($$"""{ "type": "SequenceTask", "tasks": [{ "type": "Job", "name": "die", "stopsTree": true }, {{Do("rest")}}] }""");
        Assert.Equal("+die -die", string.Join(' ', said));
    }

    /// <summary>
    /// Shared variables would make the second deer flee as well and add another "-graze +flee".
    /// </summary>
    [Fact]
    public void Clones_share_neither_tasks_nor_variables()
    {
        var first = Plant(Guarded());
        Another();
        Set(first, "Alarm", true);
        Assert.Equal("+graze +graze -graze +flee", string.Join(' ', said));
    }
}
