namespace Engine;

/// <summary>A clip, and the parameter value at which only this clip is visible.</summary>
public sealed class MixPoint<T>
{
    [Authored("clip")] public AnimationClip Clip = null!;
    [Authored("at")] public T At = default!;
}

/// <summary>
/// Plays several clips in step and blends them by a parameter, as from walking to running. It loops if one of the clips does.
/// </summary>
public abstract class MixerState<T> : AnimationState
{
    readonly ClipState[] _clips;
    readonly float[] _shares;
    float _length;

    private protected MixerState(IReadOnlyList<MixPoint<T>> points)
    {
        if (points.Count == 0) throw new ArgumentException("A mixer needs at least one clip.", nameof(points));
        _clips = [.. points.Select(point => new ClipState(point.Clip))];
        foreach (var clip in _clips) clip.OnEvent = name => OnEvent?.Invoke(name);
        _shares = new float[_clips.Length];
        Positions = [.. points.Select(point => point.At)];
        IsLooping = Array.Exists(_clips, static clip => clip.IsLooping);
        Parameter = default!;
    }

    private protected T[] Positions { get; }

    /// <summary>Decides the weights of the clips.</summary>
    public T Parameter
    {
        get;
        set
        {
            field = value;
            Share(value, _shares);
            _length = 0;
            for (var i = 0; i < _clips.Length; i++) _length += _clips[i].Length * _shares[i];
        }
    }

    public override float Length => _length;
    public override bool IsLooping { get; }

    /// <summary>Sets the weight of each clip. The sum must be 1.</summary>
    private protected abstract void Share(T parameter, Span<float> shares);

    internal override void Sample(ClipPose pose, float weight)
    {
        for (var i = 0; i < _clips.Length; i++)
        {
            if (_shares[i] <= 0) continue;
            _clips[i].NormalizedTime = NormalizedTime;
            _clips[i].Sample(pose, weight * _shares[i]);
        }
    }

    /// <summary>Only the clip with the highest weight raises events, or each footstep would be heard twice.</summary>
    internal override void TellEvents(SceneObject root, double from, double to, bool isFresh)
    {
        var loudest = 0;
        for (var i = 1; i < _shares.Length; i++)
            if (_shares[i] > _shares[loudest]) loudest = i;
        _clips[loudest].Speed = Speed;
        _clips[loudest].TellEvents(root, from, to, isFresh);
    }

    internal override (Vector3 Way, Vector3 Turn) MotionBetween(double from, double to)
    {
        var (way, turn) = (Vector3.Zero, Vector3.Zero);
        for (var i = 0; i < _clips.Length; i++)
        {
            if (_shares[i] <= 0) continue;
            var motion = _clips[i].MotionBetween(from, to);
            way += motion.Way * _shares[i];
            turn += motion.Turn * _shares[i];
        }
        return (way, turn);
    }
}

/// <summary>Blends the two neighbouring clips on a line.</summary>
public sealed class LineMixer(IReadOnlyList<MixPoint<float>> points) : MixerState<float>([.. points.OrderBy(point => point.At)])
{
    private protected override void Share(float parameter, Span<float> shares)
    {
        shares.Clear();
        var at = 0;
        while (at < shares.Length - 1 && Positions[at + 1] <= parameter) at++;
        if (at == shares.Length - 1 || parameter <= Positions[at])
        {
            shares[at] = 1;
            return;
        }
        shares[at + 1] = (parameter - Positions[at]) / (Positions[at + 1] - Positions[at]);
        shares[at] = 1 - shares[at + 1];
    }
}

/// <summary>
/// Blends clips that are placed on a plane: the closer the parameter is to a clip, the higher its weight. At another clip's place, the
/// weight is 0.
/// </summary>
public sealed class PlaneMixer(IReadOnlyList<MixPoint<Vector2>> points) : MixerState<Vector2>(points)
{
    private protected override void Share(Vector2 parameter, Span<float> shares)
    {
        var sum = 0f;
        for (var i = 0; i < shares.Length; i++)
        {
            shares[i] = 1;
            foreach (var other in Positions)
            {
                var way = other - Positions[i];
                if (way != Vector2.Zero)
                    shares[i] = Math.Min(shares[i], 1 - Vector2.Dot(parameter - Positions[i], way) / way.LengthSquared());
            }
            sum += shares[i] = Math.Max(0, shares[i]);
        }
        if (sum == 0) shares[0] = sum = 1;
        foreach (ref var share in shares) share /= sum;
    }
}
