/*
 * Writes the time left until the blast, taken from two timers in turn. In flight it reads the
 * timer that StickyBombExplosionState ticks; once IsStuck is set, it ticks a fuse of its own. The
 * end of the sticky state stops the routine and shows zero.
 */
namespace Blastrix;

/// <summary>Shows the countdown of a sticky bomb in quarter seconds.</summary>
public class BombDynamiteTimerVisualState : MonoStateComponent
{
    const float CountsPerSecond = 4;

    [Authored] StickyBombExplosionState _stickyBombExplosion;
    [Authored, Resolved] DSGetter<DS_Bomb> _explosionDataset = new();
    [Authored, Resolved] DSGetter<DS_StickyBomb> _stickyBomb = new();
    [Authored] WorldText _text;
    Routine? _routine;
    int _shownCount;

    protected override void OnEnter()
    {
        base.OnEnter();
        _stickyBombExplosion.onStateFinish += OnExploded;
        UntilExit(() => _stickyBombExplosion.onStateFinish -= OnExploded);
        this.StartCleanRoutine(CountDown(), ref _routine);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_routine);
    }

    IEnumerator CountDown()
    {
        // The sticky state may enter after this one, and resets its timers then. So wait a frame.
        (_shownCount, _text.Text) = (-1, "");
        yield return Wait.Frame;
        var (bomb, sticky) = (_explosionDataset.Required, _stickyBomb.Required);
        // The flight timer is shared with the sticky state, so it is only read here; ticking it
        // too would shorten the flight.
        var (fuse, flight) = (new Timer(bomb.ExplosionDelay), sticky.ExplosionTimer);
        while (true)
        {
            if (sticky.IsStuck) fuse.Tick();
            Show(sticky.IsStuck
                ? fuse.Duration - fuse.ElapsedTime
                : flight.Duration - flight.ElapsedTime + bomb.ExplosionDelay + bomb.ExplosionDelayRandomness);
            yield return Wait.Frame;
        }
    }

    void OnExploded(IActorState sticky)
    {
        StopRoutine(_routine);
        Show(0);
        FinishIfNot();
    }

    /// <summary>
    /// Rounds to the nearest quarter: 1.3 seconds gives 5.2, shown as "05". The -1 set in CountDown
    /// makes the first count differ, so it is written.
    /// </summary>
    void Show(float seconds)
    {
        var count = (int)MathF.Round(MathF.Max(seconds, 0) * CountsPerSecond);
        if (count != _shownCount) _text.Text = (_shownCount = count).ToString("D2");
    }
}
