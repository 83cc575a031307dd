namespace Blastrix;

/// <summary>Commands for play scripts, and the simple player behind them.</summary>
public static class PinballPlayCommands
{
    /// <summary>Plays with the keys for that many seconds or until the game is over. A launch is always finished.</summary>
    [PlayCommand("pinball")]
    static IEnumerator Play(float seconds = 600)
    {
        var table = Objects.FindAll<PinballActor>().Find(table => table.IsRunning)!;
        var player = new PinballPlayer(table);
        for (var end = Clock.Now + seconds; (Clock.Now < end || table.IsWaitingForLaunch) && table.PinballGlobal.CurrentBallCount > 0;)
        {
            player.Play();
            yield return null;
        }
        player.LetGo();
    }

    [PlayCommand("pinball-score")]
    static void SetScore(double score) => DS_PinballGlobal.GlobalSingle.TotalScore = score;

    /// <summary>Loses all balls but that many.</summary>
    [PlayCommand("pinball-balls")]
    static void SetBalls(int count) => DS_PinballGlobal.GlobalSingle.CurrentBallCount = count;
}

/// <summary>Pulls the spring all the way, and flips when the ball is over a flipper.</summary>
public sealed class PinballPlayer(PinballActor table)
{
    const float PullSeconds = 1.6f, ShortestFlip = 0.15f;
    const float LookAhead = 0.04f;
    /// <summary>The height above a resting flipper at which it flips is as imprecise as a person's.</summary>
    const float LeastHeight = -0.05f, GreatestHeight = 0.25f;
    /// <summary>The share of balls that it misses.</summary>
    const float Misses = 0.15f;

    readonly PinballFlipper[] _flippers = [.. table.GetComponentsInChildren<PinballFlipper>().OrderBy(flipper => flipper.transform.Position.X)];
    readonly double[] _releaseAt = new double[2];
    readonly float[] _heights = new float[2];
    double _pullingSince;

    /// <summary>Call this every frame.</summary>
    public void Play()
    {
        if (table.IsWaitingForLaunch)
        {
            if (!Keyboard.IsHeld(Key.Space)) _pullingSince = Clock.Now;
            Devices.Set(Key.Space, Clock.Now - _pullingSince < PullSeconds);
            return;
        }
        Devices.Set(Key.Space, false);
        Flip(0, Key.A);
        Flip(1, Key.D);
    }

    public void LetGo()
    {
        foreach (var key in (ReadOnlySpan<Key>)[Key.A, Key.D, Key.Space]) Devices.Set(key, false);
    }

    void Flip(int index, Key key)
    {
        var ball = BRIXPlayerHelper_Blastrix.MovementTransform.GetComponent<Body>()!;
        var way = ball.Position + ball.Velocity * LookAhead - _flippers[index].transform.Position.XY();
        if (index == 1) way.X = -way.X;
        // A ball that lies on the flipper is this high.
        var lowest = 0.46f - 0.53f * way.X;
        var isNear = way.X is > 0.35f and < 1.25f && way.Y > lowest - 0.4f && way.Y < lowest + _heights[index];
        if (isNear) _releaseAt[index] = Clock.Now + ShortestFlip;
        else if (Clock.Now > _releaseAt[index] && way.Y > 1) _heights[index] = Chance.Value < Misses ? -1 : Chance.Range(LeastHeight, GreatestHeight);
        Devices.Set(key, Clock.Now < _releaseAt[index]);
    }
}
