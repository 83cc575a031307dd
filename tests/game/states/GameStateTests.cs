/*
 * Walks one game state through a whole round and records what the provider raises at each step.
 * The five handlers write into one shared list, so the joined text proves the order of the events
 * as well as their values. Each row starts from the state the row before it left, so the rows
 * cannot be reordered.
 */
using Engine;

namespace Blastrix.Tests;

public sealed class GameStateTests : IDisposable
{
    readonly HeadlessHost game = new();

    /// <summary>
    /// The test runner disposes the class after each test, which shuts the host down.
    /// </summary>
    public void Dispose() => game.Dispose();

    [Fact]
    public void Events_for_the_old_state_are_raised_before_those_for_the_new_one()
    {
        var state = new DS_BlastrixGameState();
        // The provider has to know the state object before its changes are raised as events.
        BrixGameStateProvider.InsertGameStateData(state);
        var told = new List<string>();
        BrixGameStateProvider.onGameStateChanged += (old, now) => told.Add($"{old}>{now}");
        BrixGameStateProvider.onPlayerInBaseChanged += value => told.Add($"base {value}");
        BrixGameStateProvider.onPlayerInPreBaseChanged += value => told.Add($"home {value}");
        BrixGameStateProvider.onPlayerInPreReleaseChanged += value => told.Add($"out {value}");
        BrixGameStateProvider.onPlayerReleasedChanged += value => told.Add($"run {value}");

        // The second Base expects no event, as nothing changes. From PreRelease to Release, the
        // general event comes first, then "out False" for the state that is left and "run True"
        // for the one that is entered.
        foreach (var (next, expected) in new[]
        {
            (BlastrixGameState.Base, "None>Base"), // the player is at the base from the start
            (BlastrixGameState.Base, ""),
            (BlastrixGameState.PreRelease, "Base>PreRelease, base False, out True"),
            (BlastrixGameState.Release, "PreRelease>Release, out False, run True"),
            (BlastrixGameState.PreBase, "Release>PreBase, run False, home True"),
            (BlastrixGameState.Base, "PreBase>Base, home False, base True"),
            (BlastrixGameState.None, "Base>None, base False"),
        })
        {
            told.Clear();
            state.GameState = next;
            Assert.Equal(expected, string.Join(", ", told));
        }
        BrixGameStateProvider.RemoveGameStateData(state);
        Assert.Equal((BlastrixGameState.None, false), (BrixGameStateProvider.GameState, BrixGameStateProvider.PlayerInBase));
    }
}
