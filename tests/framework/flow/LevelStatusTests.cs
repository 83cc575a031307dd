/*
 * Checks which child states run while a level's status changes, for several kinds of follower. The
 * test builds one actor whose component type comes from the row, fills the fields that this type
 * has, and changes the marks in the shared level data step by step through Set. After each step
 * Running advances the game and lists the states that run. No level machine takes part, so the
 * marks can be combined freely.
 */
namespace Norvane.Tests;

/// <summary>States that follow the level's status without receiving its events.</summary>
public class LevelStatusTests : GameTest
{
    readonly GameModeDataSet level = new();

    /// <summary>
    /// The expected text has one entry more than the steps, for the look before the first step. A
    /// mark stays set until a step with a minus clears it: in the first row running returns after
    /// -paused because IsRunning is still true.
    /// </summary>
    [Theory]
    [InlineData("GameModeStatusFSM", "greet running paused -paused stopped -stopped ended",
        "prepared greet running paused running stopped running ended")]
    [InlineData("GameModeStatusFSM", "greet stopped ended", "prepared greet greet ended")]                 // the level never ran
    [InlineData("GameModeStatusStateMachine", "greet running -running stopped ended", "initial greet running greet greet ended")]
    [InlineData("GameModeStatusAdditiveStates", "prepared greet running paused -running stopped ended",
        "- prepared prepared+greet prepared+greet+running prepared+greet+running prepared+greet prepared+greet+stopped prepared+greet+stopped+ended")]
    [InlineData("GameModeEndedBranch", "running ended -ended", "notEnded notEnded ended notEnded")]
    [InlineData("GameModeOutcomeBranch", "ended win lose", "inconclusive inconclusive win lose")]
    public void Each_phase_of_a_level_runs_its_states(string kind, string steps, string expected)
    {
        string[] all = ["initial", "notEnded", "prepared", "greet", "running", "paused", "stopped", "ended", "inconclusive", "win", "lose"];
        var own = typeof(Actor).Assembly.GetType("Norvane." + kind)!;
        // The kinds differ in their fields, so only those found on the type are written into the
        // content. The other states exist as children, but no field refers to them.
        var fields = all.Where(name => FieldTable.Find(own, Field(name)) is not null)
            .Select(name => $"\"{Field(name)}\": \"States/{name}\"");
        Content.Load(
            [GameFiles.ReadSignals("signals/Application.json"), GameFiles.Read("startup/Outcomes.json"),
                GameFiles.Read("startup/OutcomeDefaults.json"),
             ContentFile.FromText("Follower.json", $$"""
                { "blueprint": {
                    "components": [{ "type": "CoreActor", "running": "{{kind}}" }, { "type": "{{kind}}", {{string.Join(", ", fields)}} }],
                    "children": [{ "name": "States", "children": [{{string.Join(", ", all.Select(name => $$"""{ "name": "{{name}}", "components": ["EmptyState"] }"""))}}] }] } }
                """)], typeof(Actor).Assembly);
        var application = new MainFlowDataSet { IsApplicationInjected = true };
        GlobalDataSets.SetDataSet(application);
        GlobalDataSets.SetDataSet(level);
        var follower = Objects.Clone(Assets.Find<SceneObject>("Follower")!).GetComponent<CoreActor>()!;
        follower.InitializeIfNot();
        follower.BeginIfNot();

        var seen = new List<string> { Running() };
        foreach (var step in steps.Split(' '))
        {
            // The sign decides the value: -paused sets IsPaused to false. For win and lose the
            // value is not used.
            Set(step.TrimStart('-'), step[0] != '-');
            seen.Add(Running());
        }
        Assert.Equal(expected, string.Join(' ', seen));
        follower.StopIfNot();
        Assert.Equal("-", Running());

        // Two frames pass before each look, so that a change has time to take effect. An empty
        // result becomes a dash, which keeps one entry for each look.
        string Running()
        {
            game.Frames(2);
            var running = follower.GetComponentsInChildren<EmptyState>().Where(state => state.IsRunning).Select(state => state.name);
            return string.Join('+', running) is { Length: > 0 } names ? names : "-";
        }
    }

    static string Field(string name) => name == "initial" ? "branchingInitial" : name;

    void Set(string what, bool value)
    {
        if (what == "prepared") level.IsPrepared = value;
        else if (what == "greet") level.IsGreet = value;
        else if (what == "running") level.IsRunning = value;
        else if (what == "paused") level.IsPaused = value;
        else if (what == "stopped") level.IsStopped = value;
        else if (what == "ended") level.IsEnded = value;
        else level.OutcomeKey = Assets.Find<GenericKey>(what == "win" ? "Win" : "Lose");
    }
}
