namespace Engine;

/// <summary>Moves three numbers of a target along a path that depends on the start value.</summary>
sealed class PathTween<TTarget>(TTarget target, Func<TTarget, Vector3> get, Action<TTarget, Vector3> set, IWay way, float seconds)
    : Tween(target, seconds, Ease.Linear) where TTarget : class
{
    Vector3 _start;

    internal override bool IsAbandoned => base.IsAbandoned || target is EngineObject { IsGone: true };

    private protected override void Begin() => _start = get(target);
    private protected override void Show(float share, int pass) => set(target, way.At(_start, share));
}

interface IWay
{
    Vector3 At(Vector3 start, float share);
}

/// <summary>Moves straight by a distance.</summary>
sealed class Step(Vector3 way) : IWay
{
    public Vector3 At(Vector3 start, float share) => start + way * share;
}

/// <summary>Moves out and back past the start, and gets weaker each time.</summary>
sealed class Punch(Vector3 punch, float seconds, float vibrato, float elasticity) : IWay
{
    readonly float _swings = Math.Max(1, MathF.Round(vibrato * seconds));

    public Vector3 At(Vector3 start, float share)
    {
        if (share is <= 0 or >= 1) return start;
        var swing = MathF.Sin(share * _swings * MathF.PI);
        return start + punch * (swing * (1 - share) * (swing < 0 ? elasticity : 1));
    }
}

/// <summary>Moves back and forth in changing directions.</summary>
sealed class Shake(Vector3 strength, float seconds, float vibrato, float randomness, bool fadesOut) : IWay
{
    readonly int _steps = Math.Max(2, (int)MathF.Round(vibrato * seconds));
    readonly int _seed = Chance.Range(0, int.MaxValue);

    public Vector3 At(Vector3 start, float share)
    {
        if (share is <= 0 or >= 1) return start;
        var place = share * _steps;
        var step = (int)place;
        var between = Easing.At(Ease.InOutSine, place - step);
        return start + Vector3.Lerp(Corner(step), Corner(step + 1), between) * (fadesOut ? 1 - share : 1);
    }

    // The same step must always give the same corner, so that the path also works backwards.
    Vector3 Corner(int step)
    {
        if (step == 0 || step == _steps) return default;
        var mixed = (uint)(_seed + step) * 2654435761u;
        var dice = ((mixed ^ mixed >> 15) * 2246822519u >> 8) / (float)(1 << 24);
        var angle = (_seed % 360 + step * 180 + (dice * 2 - 1) * randomness) * MathF.PI / 180;
        return strength * new Vector3(MathF.Cos(angle), MathF.Sin(angle), step % 2 == 0 ? dice : -dice);
    }
}

/// <summary>Moves to the target in one or more jumps.</summary>
sealed class Jumps(Vector3 goal, float height, int count) : IWay
{
    public Vector3 At(Vector3 start, float share)
    {
        if (share == 1) return goal;
        var place = share * count;
        place -= MathF.Floor(place);
        return start + (goal - start) * share + new Vector3(0, height * 4 * place * (1 - place), 0);
    }
}
