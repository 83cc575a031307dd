using Engine;

namespace Blastrix.Tests;

/// <summary>Actors that run from one stage of a level to another one.</summary>
public class LevelBeginnerTests : GameTest
{
    static readonly List<string> trace = [];

    class Tracer : Actor
    {
        protected override void OnInitialize() => trace.Add(name + " ready");
        protected override void OnStop() => trace.Add(name + " ends");
        protected override void OnBegin()
        {
            trace.Add(name + " begins");
            if (name == "Bully") Objects.FindAll<Tracer>().Find(other => other.name == "Victim")?.sceneObject.SetActive(false);
        }
    }

    /// <summary>"+A 5" adds an actor with that order, or adds it again; "-A" removes it; other words are stages.</summary>
    [Theory]
    [InlineData("+A 5, +B 10, +C 5, Greet, Started, Ended",
        "B ready, C ready, A ready, B begins, C begins, A begins, B ends, C ends, A ends")]
    [InlineData("Prepared, Greet, Started, +A 0", "A ready, A begins")]
    [InlineData("Prepared, Greet, Started, Ending, Ended, +A 0", "A ready, A begins, A ends")]
    // Actors that are added later wait for the next level.
    [InlineData("+A 0, Finalized, +B 0, Greet", "A ready, A begins, A ends, B ready")]
    [InlineData("+A 0, Started, -A, Ended, Finalized, Started, +A", "A ready, A begins, A ends, A begins")]
    [InlineData("+Bully 5, +Victim 0, Greet, Started", "Bully ready, Victim ready, Bully begins")]
    public void Level_stages_run_their_members_by_priority(string steps, string expected)
    {
        trace.Clear();
        GameContent.Load([.. new[] { 0, 5, 10 }.Select(rank => ContentFile.FromText($"Runner{rank}.json",
            $$"""{ "blueprint": { "components": ["Tracer", { "type": "ExtendedGameModeBeginner", "actor": ".", "priority": {{rank}} }] } }"""))]);
        GameModeBeginnerController.CreateIfNotExists();
        var runners = new Dictionary<string, SceneObject>();
        foreach (var step in steps.Split(", "))
        {
            if (step[0] is not ('+' or '-')) EventRegistry.Raise("GameMode" + step);
            else if (step.Split(' ') is [var name, var rank])
            {
                var runner = runners[name[1..]] = Objects.Clone(Assets.Find<SceneObject>("Runner" + rank)!);
                runner.name = name[1..];
            }
            else runners[step[1..]].SetActive(step[0] == '+');
            game.Frames();
        }
        Assert.Equal(expected, string.Join(", ", trace));
    }
}
