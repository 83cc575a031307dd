/*
 * Checks the one-way Timer, the two-way UpdateTimer, and helpers for routines and cancellation
 * tokens. Timers don't advance by themselves: a test gives the Ticker component an action that
 * ticks them, and game.Frames then runs a number of frames of a given length. The frames last 0.25
 * s, which a float holds exactly, so the sums can be compared without a tolerance.
 */
namespace Norvane.Tests;

public class TimerTests : GameTest
{
    readonly Ticker ticker;

    class Ticker : Component
    {
        /// <summary>
        /// Replaceable, so that a test can create its timers first and hook them up afterwards.
        /// </summary>
        public Action? OnTick;
        protected override void WhenTicked() => OnTick?.Invoke();
    }

    public TimerTests()
    {
        ticker = new SceneObject("ticker").AddComponent<Ticker>();
        game.Frames();
    }

    [Fact]
    public void A_timer_finishes_once_and_exactly()
    {
        var timer = new Timer();
        var finishes = 0;
        timer.onFinishAny += _ => finishes++;
        ticker.OnTick = () => timer.Tick();

        game.Frames(3, 0.25f);
        Assert.Equal(0.75f, timer.Percentage);
        // The first of these frames reaches the duration of 1. The other two must neither raise
        // the event again nor push the time beyond it.
        game.Frames(3, 0.25f);
        Assert.Equal((1, 1, true), (finishes, timer.Percentage, timer.IsFinishedForward));
        // Reading the trigger clears it, so the second read gives false.
        Assert.True(timer.IsFinishedTrigger && !timer.IsFinishedTrigger);
        Assert.False(timer.Rewind());
        Assert.Equal(1, timer.ElapsedTime);
    }

    [Fact]
    public void A_listener_may_start_the_timer_anew()
    {
        var timer = new Timer(0);
        timer.onFinishAny += finished => finished.Reset();
        // Tick still reports the finish, although the listener has reset the timer by the time it
        // returns. The reset also clears the trigger.
        Assert.True(timer.Tick());
        Assert.Equal((0, false, false), (timer.ElapsedTime, timer.IsFinished, timer.IsFinishedTrigger));
    }

    /// <summary>
    /// The first case would be 0 / 0, which is not a number, if the share were simply divided.
    /// </summary>
    [Theory]
    [InlineData(0, false, 1)]   // a duration of 0 counts as finished
    [InlineData(2, true, 1)]
    [InlineData(2, false, 0)]
    public void The_share_of_the_way_is_a_number(float duration, bool beginFinished, float share) =>
        Assert.Equal(share, new Timer(duration, beginFinished).Percentage);

    [Fact]
    public void Setting_times_finishes_and_unfinishes_in_silence()
    {
        var timer = new Timer(1);
        timer.onFinishAny += _ => Assert.Fail("no event");
        timer.ElapsedTime = 0.5f;
        // A negative duration becomes 0, and the elapsed time is cut from 0.5 to fit it. That
        // finishes the timer without an event or a trigger.
        timer.Duration = -3;
        Assert.Equal((0, 0, true, false), (timer.Duration, timer.ElapsedTime, timer.IsFinished, timer.IsFinishedTrigger));
        // A longer duration sets the finished timer running again.
        timer.Duration = 2;
        Assert.True(timer.IsRunning);
        timer.ElapsedTime = 2;
        // Unlike a shortened duration, an elapsed time set to the full 2 s does not finish the
        // timer.
        Assert.True(timer.IsRunning);
    }

    [Fact]
    public void Real_time_passes_while_the_game_stands_still()
    {
        Clock.Scale = 0;
        Timer scaled = new(), real = new() { isUnscaled = true };
        ticker.OnTick = () => { scaled.Tick(); real.Tick(); };
        game.Frames(4, 0.25f);
        // The scaled timer gets steps of 0, the unscaled one 4 x 0.25 = 1.
        Assert.Equal((0, 1), (scaled.Percentage, real.Percentage));
    }

    [Fact]
    public void A_clone_keeps_a_timer_that_began_finished()
    {
        var owner = new SceneObject("owner").AddComponent<Owner>();
        Assert.True(Objects.Clone(owner).Cooldown.IsFinished);
    }

    class Owner : Component { public Timer Cooldown = new(2, beginFinished: true); }

    [Fact]
    public void Routines_follow_their_handle_and_their_timer()
    {
        var told = "";
        Routine? handle = null;
        ticker.StartCleanRoutine(Forever('a'), ref handle);
        // A routine runs to its first yield when it is started, which gives "ab". Reusing the
        // handle stops the first routine, so the next frame adds only a "b", and after the stop
        // nothing follows.
        ticker.StartCleanRoutine(Forever('b'), ref handle);
        game.Frames();
        ticker.StopRoutineIfNotNull(ref handle);
        game.Frames();
        Assert.Equal("abb", told);

        told = "";
        game.Frames(1, 0.25f);
        ticker.DoWhileTimerTicking(new Timer(0.5f), timer => told += timer.Percentage + ";");
        game.Frames(5, 0.25f);
        // The callback gets the shares 0 and 0.5. The step that completes the timer is no longer
        // reported.
        Assert.Equal("0;0.5;", told);

        told = "";
        var interval = ticker.SetInterval(() => told += 'i', 0.5f);
        ticker.SetTimeout(() => told += 't', 0.75f);
        game.Frames(4, 0.25f);
        ticker.ClearInterval(interval);
        game.Frames(4, 0.25f);
        // The interval fires at 0.5 s and 1 s, the timeout once at 0.75 s in between. Nothing
        // comes after the interval is cleared.
        Assert.Equal("iti", told);

        IEnumerator Forever(char letter)
        {
            while (true)
            {
                told += letter;
                yield return null;
            }
        }
    }

    [Fact]
    public void RefreshToken_cancels_the_previous_token()
    {
        // An extension method can be called on null, and here that simply gives a new source.
        var old = ((CancellationTokenSource?)null).RefreshToken();
        // Fetched before the refresh, because a disposed source throws when asked for its token,
        // while a token already handed out can still be queried.
        var token = old.Token;
        var fresh = old.RefreshToken();
        Assert.True(token.IsCancellationRequested && !fresh.IsCancellationRequested);
        Assert.Null(fresh.CancelAndDispose());
        // A source that is already disposed must be accepted as well.
        Assert.False(fresh.RefreshToken().IsCancellationRequested);
    }

    [Fact]
    public void A_two_way_timer_raises_an_event_for_each_change()
    {
        var told = "";
        var timer = new UpdateTimer();
        timer.OnForwardFinished = _ => told += "forward ";
        timer.OnBackwardFinished = _ => told += "backward ";
        timer.OnPaused = _ => told += "paused ";
        timer.OnUnpaused = _ => told += "on ";
        timer.OnReset = _ => told += "reset ";
        ticker.OnTick = timer.Update;

        timer.BeginForward();
        game.Frames(4, 0.25f);
        Assert.False(timer.IsFinished);     // reached, but not exceeded
        // The fifth frame exceeds the duration and raises the forward event.
        game.Frames(2, 0.25f);
        // Beginning forward again at the end raises nothing, and neither does the second Pause
        // below. The eight frames in the pause don't move the timer.
        timer.BeginForward();
        timer.BeginBackward();
        timer.Pause();
        timer.Pause();
        game.Frames(8, 0.25f);
        timer.Continue();
        // The way back needs four frames of 0.25 s for the duration of 1.
        game.Frames(4, 0.25f);
        Assert.Equal("forward paused on backward ", told);

        told = "";
        timer.ResetAndBegin(isBackward: false);
        timer.ElapsedTime = 0.5f;
        // The elapsed 0.5 s now exceeds the duration, so the event comes at once without a frame.
        // Timer stays silent in the same case.
        timer.Duration = 0;
        Assert.Equal("reset forward ", told);
    }
}
