namespace Blastrix;

/// <summary>Commands for play scripts, and the simple player behind them.</summary>
public static class PinballPlayCommands
{
    /// <summary>The height on the table below which the ball is about to reach the flippers.</summary>
    const float FlipperZone = -1.4f;
    const float RestingSpeed = 0.1f;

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

    /// <summary>
    /// Waits until the ball comes down to the flippers, rests on one, or is lost. With this, a person can play step by step.
    /// </summary>
    [PlayCommand("pinball-near")]
    static bool IsNearFlippers()
    {
        var table = Objects.FindAll<PinballActor>().Find(table => table.IsRunning)!;
        var ball = BRIXPlayerHelper_Blastrix.MovementTransform.GetComponent<Body>()!;
        var height = ball.Position.Y - table.transform.Position.Y;
        return table.IsWaitingForLaunch || height < FlipperZone && ball.Velocity.Y < RestingSpeed || ball.Type == BodyType.Kinematic;
    }

    [PlayCommand("pinball-score")]
    static void SetScore(double score) => DS_PinballGlobal.GlobalSingle.TotalScore = score;

    /// <summary>Loses all balls but that many.</summary>
    [PlayCommand("pinball-balls")]
    static void SetBalls(int count) => DS_PinballGlobal.GlobalSingle.CurrentBallCount = count;
}

/// <summary>
/// Plays like a person who knows the table: catches the ball on a raised flipper, lets it roll, and shoots it at a target by the moment of
/// the flip. Its timing is as imprecise as a person's.
/// </summary>
public sealed class PinballPlayer(PinballActor table)
{
    const float LongestPull = 1.6f, FlipSeconds = 0.2f;
    /// <summary>The standard deviation of its flips, in seconds.</summary>
    const float Imprecision = 0.04f;
    /// <summary>The share of balls that it doesn't see in time.</summary>
    const float Misses = 0.045f;

    readonly PinballYellowBlockBouncer[] _targets = table.GetComponentsInChildren<PinballYellowBlockBouncer>(includeInactive: true);
    readonly Side[] _sides = [.. table.GetComponentsInChildren<PinballFlipper>().OrderBy(flipper => flipper.transform.Position.X)
        .Select(flipper => new Side(flipper))];
    double _pullingSince;
    float _pull;

    /// <summary>Call this every frame.</summary>
    public void Play()
    {
        if (table.IsWaitingForLaunch)
        {
            if (!Keyboard.IsHeld(Key.Space)) (_pullingSince, _pull) = (Clock.Now, Chance.Range(0.3f, LongestPull));
            Devices.Set(Key.Space, Clock.Now - _pullingSince < _pull);
            return;
        }
        Devices.Set(Key.Space, false);
        var ball = BRIXPlayerHelper_Blastrix.MovementTransform.GetComponent<Body>()!;
        Devices.Set(Key.A, _sides[0].IsHeld(ball, 1, _targets));
        Devices.Set(Key.D, _sides[1].IsHeld(ball, -1, _targets));
    }

    public void LetGo()
    {
        foreach (var key in (ReadOnlySpan<Key>)[Key.A, Key.D, Key.Space]) Devices.Set(key, false);
    }

    class Side(PinballFlipper flipper)
    {
        /// <summary>How far from the hinge it hits the ball for each of these targets.</summary>
        static readonly (string Target, float HitAt)[]
            _leftShots = [("BridgeStar", 0.33f), ("Lit", 0.33f), ("Block2", 0.53f)], _rightShots = [("Block3", 0.32f), ("Block1", 0.41f)];

        double _heldUntil;
        float? _aim;
        float _lateness;
        bool _isAsleep;

        public bool IsHeld(Body ball, int sign, PinballYellowBlockBouncer[] targets)
        {
            // As seen from the hinge of a left flipper.
            var (way, velocity) = (ball.Position - flipper.transform.Position.XY(), ball.Velocity);
            (way.X, velocity.X) = (way.X * sign, velocity.X * sign);
            if (way.Y > 2) _isAsleep = Chance.Value < Misses;
            if (Clock.Now < _heldUntil) return true;
            if (way.Y is < -0.7f or > 1.6f || way.X is < -0.5f or > 1.4f)
            {
                _aim = null;
                return false;
            }
            if (_aim is { } aim) return way.X > aim + velocity.X * _lateness && Flip();
            if (_isAsleep) return false;
            if (velocity.Length() < 0.5f && way.X < 0.35f)
            {
                // At one that is still there, if possible.
                var shots = sign > 0 ? _leftShots : _rightShots;
                var open = shots.Where(shot => targets.Any(target => target.name == shot.Target && target.IsToggleActive)).ToArray();
                if (open.Length == 0) open = shots;
                _aim = open[Chance.Range(0, open.Length)].HitAt;
                // The sum of four random numbers is roughly normally distributed, with a deviation of 0.58.
                _lateness = (Chance.Value + Chance.Value + Chance.Value + Chance.Value - 2) / 0.58f * Imprecision;
                return false;
            }
            if (way.X + velocity.X * 0.1f < 0.75f) return velocity.Y < 2 || way.Y < 0.8f;
            // It would roll off a raised flipper, so hit it on its way down.
            return velocity.Y < 0 && way.Y + velocity.Y * 0.04f < 0.45f - 0.53f * way.X && Flip();
        }

        bool Flip()
        {
            _aim = null;
            _heldUntil = Clock.Now + FlipSeconds;
            return true;
        }
    }
}
