/*
 * Checks when a step acts, using a subclass that counts its actions; the constructor inserts the
 * game state, which the test later switches to Release, before any step exists.
 */
using Blastrix.VideoAd;
using Engine;
using Engine.Tests;

namespace Blastrix.Tests;

public sealed class CaptureStepTests : GameTest
{
    readonly DS_BlastrixGameState state = new();

    public CaptureStepTests() => BrixGameStateProvider.InsertGameStateData(state);

    [Fact]
    public void A_step_acts_once_after_the_release_unless_it_was_disabled()
    {
        var step = new SceneObject("Step").AddComponent<CountingStep>();
        game.Frames(2);
        step.Play(); // replaces the pending start
        game.Frames(2);
        step.enabled = false;
        state.GameState = BlastrixGameState.Release;
        game.Frames(3);
        Assert.Equal(0, step.Actions);

        step.enabled = true;
        // Enabling does not act at once; the action follows in later frames, and only once despite
        // the earlier starts.
        Assert.Equal(0, step.Actions);
        game.Frames(3);
        Assert.Equal(1, step.Actions);
    }

    sealed class CountingStep : VideoAdBaseClass
    {
        public int Actions { get; private set; }

        protected override Task PlayAction(CancellationToken end)
        {
            Actions++;
            return Task.CompletedTask;
        }
    }
}
