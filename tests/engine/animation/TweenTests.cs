/*
 * Tests tweens, sequences and their callbacks on a single box that the constructor places at the
 * origin. A test starts tweens, lets the HeadlessHost run game time, and reads the box's transform
 * at chosen moments. Callbacks add words to a list, so their order and number can be compared
 * along with the values. Sampled values get a small tolerance because a frame rarely falls on the
 * exact moment, whereas end values are often compared exactly.
 */
namespace Engine.Tests;

public class TweenTests : IDisposable
{
    readonly HeadlessHost game = new();
    readonly Transform box;
    readonly List<string> said = [];

    public TweenTests()
    {
        game.Frames();
        box = new SceneObject("box").transform;
    }

    public void Dispose() => game.Dispose();

    float X => box.Position.X;

    [Fact]
    public void A_tween_starts_from_the_value_after_its_delay_and_ends_exactly_at_the_goal()
    {
        box.MoveXTo(3.3f, 0.5f).Delayed(0.5f).Then(() => said.Add("there"));
        box.MoveYTo(1, 0.5f).Eased(Ease.Linear);
        game.Seconds(0.25f);
        Assert.Equal(new Vector3(0, 0.5f, 0), box.Position);

        // Moved while the x tween still waits, so the tween must read 1.3 as its start when the
        // delay ends, not the 0 it was created at.
        box.Position = new(1.3f, 0, 0);
        game.Seconds(0.5f);
        // 0.75 s have passed, 0.25 of them after the delay, so the tween is halfway: 1 - (1 -
        // 0.5)² = 0.75 of the way from 1.3 to 3.3, which is 2.8.
        Assert.Equal(1.3f + 2 * 0.75f, X, 0.01f);   // quadratic out by default
        Assert.Empty(said);
        game.Seconds(0.25f);
        Assert.Equal(3.3f, X);
        Assert.Equal(["there"], said);

        // A finished tween must let go of its target; one that still wrote its goal would pull the
        // box back to 3.3.
        box.Position = default;
        game.Seconds(1);
        Assert.Equal(default, box.Position);
    }

    /// <summary>
    /// The count is of single passes, so going there and back takes two. With 2 passes back and
    /// forth, 1.25 s is a quarter into the way back, at 0.75, and the end is at 0. After 9.25 s the
    /// tenth pass is running, again backwards, hence 0.75.
    /// </summary>
    [Theory]
    [InlineData(1, false, 0.75f, 0.75f)]
    [InlineData(2, false, 1.25f, 0.25f)]
    [InlineData(2, false, 2.5f, 1)]
    [InlineData(2, true, 1.25f, 0.75f)]
    [InlineData(2, true, 2.5f, 0)]
    [InlineData(3, true, 2.75f, 0.75f)]
    [InlineData(Tween.Endless, false, 8.5f, 0.5f)]
    [InlineData(Tween.Endless, true, 9.25f, 0.75f)]
    public void A_tween_can_repeat_or_go_back_and_forth(int times, bool back, float seconds, float at)
    {
        box.MoveXTo(1, 1).Eased(Ease.Linear).Repeated(times, back);
        game.Seconds(seconds);
        Assert.Equal(at, X, 0.005f);
    }

    [Fact]
    public void A_tween_runs_in_game_time_or_real_time()
    {
        box.MoveXTo(1, 1);
        box.MoveYTo(1, 1).InRealTime();
        Tweens.Call(0.5f, () => said.Add("call")).InRealTime();
        Clock.Scale = 0;
        game.Seconds(1);
        Assert.Equal(new Vector3(0, 1, 0), box.Position);
        Assert.Equal(["call"], said);
    }

    /// <summary>
    /// The target is the component the tween was started on, not its scene object: killing the
    /// transform's tweens leaves the fade of the renderer on the same object running. The killed
    /// tween doesn't call back.
    /// </summary>
    [Fact]
    public void Kill_stops_the_tweens_of_one_target_at_their_current_values()
    {
        var picture = box.sceneObject.AddComponent<SpriteRenderer>();
        box.MoveXTo(1, 1).Eased(Ease.Linear).Then(() => said.Add("moved"));
        picture.FadeTo(0, 1).Then(() => said.Add("faded"));
        game.Seconds(0.5f);
        Tweens.Kill(box);
        game.Seconds(1);
        Assert.Equal(0.5f, X, 0.01f);
        Assert.Equal(0, picture.Color.A);
        Assert.Equal(["faded"], said);
    }

    [Fact]
    public void A_tween_continues_on_an_inactive_target_and_ends_with_a_destroyed_one()
    {
        async Task Follow(Tween tween)
        {
            await tween;
            said.Add("free");
        }
        var move = box.MoveXTo(1, 1).Eased(Ease.Linear).Then(() => said.Add("never"));
        Follow(move).Forget();
        box.sceneObject.SetActive(false);
        game.Seconds(0.5f);
        Assert.Equal(0.5f, X, 0.01f);
        Assert.Empty(said);

        // Destruction ends the tween short of its goal. Whoever awaits it must still be resumed,
        // or would hang forever, but its Then callback must not run.
        Objects.Destroy(box.sceneObject);
        game.Frames(2);
        Assert.True(move.IsDone);
        Assert.Equal(["free"], said);
    }

    /// <summary>
    /// The move and the joined scale share the first second, the scale waiting for half of it. The
    /// call comes at 1 s, the pause lasts until 1.5 s and the second move until 2.5 s. The course
    /// lists time steps, not moments: its fourth row is at 2 s, where x is halfway from 1 to 3.
    /// </summary>
    [Fact]
    public void A_sequence_runs_appended_and_joined_tweens_pauses_and_calls()
    {
        Tweens.Sequence()
            .Append(box.MoveXTo(1, 1).Eased(Ease.Linear))
            .Join(box.ScaleTo(2, 0.5f).Delayed(0.5f).Eased(Ease.Linear))
            .AppendCall(() => said.Add("halfway"))
            .AppendPause(0.5f)
            .Append(box.MoveXTo(3, 1).Eased(Ease.Linear))
            .Then(() => said.Add("end"));

        (float Seconds, float X, float Scale, int Said)[] course = [(0.5f, 0.5f, 1, 0), (0.25f, 0.75f, 1.5f, 0), (0.5f, 1, 2, 1),
            (0.75f, 2, 2, 1), (0.5f, 3, 2, 2)];
        foreach (var (seconds, x, scale, words) in course)
        {
            game.Seconds(seconds);
            Assert.Equal((x, scale), (X, box.LocalScale.X), Near);
            Assert.Equal(words, said.Count);
        }
    }

    /// <summary>
    /// One round takes 0.1 s, so a frame of 0.2 s spans two of them. The calls of the skipped
    /// rounds must still be made, in order, and the end must be reported once.
    /// </summary>
    [Theory]
    [InlineData(1 / 60f)]
    [InlineData(0.2f)]
    public void A_repeated_sequence_starts_from_the_original_values_and_repeats_its_calls(float frame)
    {
        Tweens.Sequence()
            .AppendCall(() => said.Add("go"))
            .Append(box.MoveXTo(1, 0.05f))
            .Append(box.MoveXTo(2, 0.05f))
            .AppendCall(() => said.Add("there"))
            .Repeated(3)
            .Then(() => said.Add("end"));
        for (var time = 0f; time < 0.5f; time += frame) game.Frames(1, frame);
        Assert.Equal(["go", "there", "go", "there", "go", "there", "end"], said);
        Assert.Equal(2, X);
    }

    [Fact]
    public void A_sequence_continues_without_a_killed_tween_and_ends_with_its_last_one()
    {
        var other = new SceneObject("other").transform;
        var sequence = Tweens.Sequence().Append(box.MoveXTo(1, 1)).Join(other.MoveXTo(1, 1).Eased(Ease.Linear)).Then(() => said.Add("end"));
        game.Seconds(0.5f);
        Tweens.Kill(box);
        Assert.False(sequence.IsDone);
        game.Seconds(0.25f);
        Assert.Equal(0.75f, other.Position.X, 0.01f);
        // With box's tween killed and this one's target gone, nothing is left to run. The sequence
        // is then done, but its own callback stays silent because it didn't finish normally.
        Objects.DestroyNow(other.sceneObject);
        game.Frames();
        Assert.True(sequence.IsDone);
        game.Seconds(1);
        Assert.Empty(said);
    }

    [Fact]
    public void Knocks_and_shakes_come_back_and_jumps_arrive()
    {
        var farthest = Vector3.Zero;
        // Runs on the tween's steps, since the test itself looks only after the motion has come
        // back to zero.
        void Watch() => farthest = Vector3.Max(farthest, Vector3.Abs(box.LocalPosition));

        box.PunchPosition(new(1, 0, 0), 0.5f).OnStep(Watch);
        game.Seconds(0.6f);
        Assert.Equal(default, box.LocalPosition);
        Assert.InRange(farthest.X, 0.6f, 1);

        farthest = default;
        box.ShakePosition(new(1, 1, 0), 0.5f).OnStep(Watch);
        game.Seconds(0.6f);
        Assert.Equal(default, box.LocalPosition);
        Assert.InRange(farthest.Length(), 0.3f, 1.5f);

        box.JumpTo(new(4, 1, 0), 2, 1, jumps: 2).OnStep(Watch);
        game.Seconds(0.25f);
        // A quarter of the time is the top of the first of two jumps: x is 4 * 0.25 = 1, and y is
        // the rise to the goal, 0.25, plus the height of 2.
        Assert.Equal((1, 2.25f), (box.Position.X, box.Position.Y), Near);
        game.Seconds(0.75f);
        Assert.Equal(new Vector3(4, 1, 0), box.Position);

        box.TurnBy(720, 1).Eased(Ease.Linear);
        game.Seconds(0.625f);
        // 720 * 0.625 = 450 degrees, which is one full turn and 90.
        Assert.Equal(90, box.Angle, 1);
    }

    [Fact]
    public void A_steady_frame_allocates_nothing()
    {
        var rise = new AnimationCurve(new Keyframe(0, 0), new Keyframe(1, 1));
        for (var i = 0; i < 100; i++)
        {
            var part = new SceneObject("part").transform;
            part.MoveTo(Vector3.One, 100);
            part.ScaleTo(2, 1).Eased(rise).Repeated(Tween.Endless, backAndForth: true);
            part.ShakeRotation(Vector3.One, 100);
            Tweens.Sequence().Append(part.sceneObject.AddComponent<SpriteRenderer>().FadeTo(0, 1)).AppendPause(1).Repeated(Tween.Endless);
        }
        // Runs the tweens in first, so that allocations made at their start don't count.
        // Afterwards Advance is called directly, which keeps the rest of a frame out of the
        // measurement.
        game.Frames(120);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 60; i++) Tweens.Advance();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    static bool Near((float, float) a, (float, float) b) => MathF.Abs(a.Item1 - b.Item1) < 0.02f && MathF.Abs(a.Item2 - b.Item2) < 0.02f;
}
