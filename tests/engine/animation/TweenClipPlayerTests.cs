/*
 * Tests when a TweenClipPlayer calls back and where it leaves its object, by running a short
 * script of steps against a clip that moves x from 0 to 1 in one second.
 */
namespace Engine.Tests;

public class TweenClipPlayerTests : IDisposable
{
    readonly HeadlessHost game = new();

    public void Dispose() => game.Dispose();

    /// <summary>
    /// Interrupting a running clip puts x back to 0 and drops the callback, while a clip that has
    /// ended keeps x at 1 even if stopped. In "play 0.8 play 2" the second play starts over and
    /// ends, so one call is counted, not two.
    /// </summary>
    [Theory]
    [InlineData("play 0.5", 0.5f, 0, true)]
    [InlineData("play 3", 1, 1, false)]
    [InlineData("play 0.5 stop 2", 0, 0, false)]
    [InlineData("play 0.5 disable 2", 0, 0, false)]
    [InlineData("play 0.8 play 0.5", 0.5f, 0, true)]
    [InlineData("play 0.8 play 2", 1, 1, false)]    // the first callback is dropped
    [InlineData("play 2 stop", 1, 1, false)]        // an open panel must not jump back to the first pose of its opening clip
    public void The_callback_runs_once_unless_the_clip_is_interrupted(string steps, float x, int expectedCalls, bool isPlaying)
    {
        var clip = new AnimationClip();
        clip.Add("position.x", AnimationCurve.Linear(0, 0, 1, 1));
        var player = new SceneObject("Mover").AddComponent<TweenClipPlayer>();
        player.Clip = clip;
        var calls = 0;

        foreach (var step in steps.Split(' '))
            if (step == "play") player.Play(() => calls++);
            else if (step == "stop") player.Stop();
            else if (step == "disable") player.enabled = false;
            else game.Seconds(float.Parse(step, System.Globalization.CultureInfo.InvariantCulture));

        Assert.Equal(x, player.transform.Position.X, 0.03f);
        Assert.Equal(expectedCalls, calls);
        Assert.Equal(isPlaying, player.IsPlaying);
    }
}
