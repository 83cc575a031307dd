namespace Engine;

/// <summary>What a curve does outside its keys.</summary>
public enum WrapMode { Clamp, Loop, PingPong }

/// <summary>The sides on which a key's own weights are used.</summary>
[Flags]
public enum WeightedSides { None = 0, In = 1, Out = 2, Both = 3 }

/// <summary>A point of a curve with the tangents on both sides. An infinite tangent makes a step.</summary>
public record struct Keyframe(float Time, float Value, float InTangent = 0, float OutTangent = 0)
{
    public float Time = Time, Value = Value, InTangent = InTangent, OutTangent = OutTangent;

    /// <summary>
    /// How far the tangent extends into the segment, as a share of its length. One third is the default, as on a side without weight.
    /// </summary>
    public float InWeight = AnimationCurve.PlainWeight, OutWeight = AnimationCurve.PlainWeight;
    public WeightedSides Weighted;
}

/// <summary>
/// A smooth curve through keys. Content files contain the points: <c>[[0, 0], [0.3, 1], [1, 0]]</c>. A point can also have two tangents, if
/// the curve should not be smooth there, or the ease that leads to it.
/// </summary>
public sealed class AnimationCurve : IContentValue<AnimationCurve>
{
    internal const float PlainWeight = 1 / 3f;

    [Authored] Keyframe[] _keys = [];

    public WrapMode Before, After;

    public AnimationCurve() { }
    public AnimationCurve(params Keyframe[] keys) => Keys = keys;

    /// <summary>A copy of the keys, sorted by time. Set it to change them.</summary>
    public Keyframe[] Keys
    {
        get => [.. _keys];
        set => _keys = [.. value.OrderBy(key => key.Time)];
    }

    public int Length => _keys.Length;
    public Keyframe this[int index] => _keys[index];

    public static AnimationCurve Linear(float fromTime, float from, float toTime, float to)
    {
        var slope = toTime == fromTime ? 0 : (to - from) / (toTime - fromTime);
        return new(new Keyframe(fromTime, from, slope, slope), new Keyframe(toTime, to, slope, slope));
    }

    public static AnimationCurve EaseInOut(float fromTime, float from, float toTime, float to) =>
        new(new Keyframe(fromTime, from), new Keyframe(toTime, to));

    public static AnimationCurve Constant(float fromTime, float toTime, float value) => Linear(fromTime, value, toTime, value);

    /// <summary>Adds a key. Returns −1 if there already is one at that time.</summary>
    public int AddKey(Keyframe key)
    {
        var place = 0;
        while (place < _keys.Length && _keys[place].Time < key.Time) place++;
        if (place < _keys.Length && _keys[place].Time == key.Time) return -1;
        _keys = [.. _keys[..place], key, .. _keys[place..]];
        return place;
    }

    public int AddKey(float time, float value)
    {
        var place = AddKey(new Keyframe(time, value));
        if (place >= 0) SmoothTangents(place, 0);
        return place;
    }

    public void RemoveKey(int index) => _keys = [.. _keys[..index], .. _keys[(index + 1)..]];

    /// <summary>Replaces a key and returns its new index.</summary>
    public int MoveKey(int index, Keyframe key)
    {
        RemoveKey(index);
        return AddKey(key);
    }

    /// <summary>Makes the curve smooth at a key. A weight from −1 to 1 moves the tangent towards the slope before or after it.</summary>
    public void SmoothTangents(int index, float weight)
    {
        ref var key = ref _keys[index];
        var before = index > 0 ? Slope(_keys[index - 1], key) : float.NaN;
        var after = index + 1 < _keys.Length ? Slope(key, _keys[index + 1]) : float.NaN;
        if (float.IsNaN(before)) before = after;
        if (float.IsNaN(after)) after = before;
        var slope = float.IsNaN(before) ? 0 : before * (0.5f - weight / 2) + after * (0.5f + weight / 2);
        key.InTangent = key.OutTangent = slope;
    }

    static float Slope(Keyframe from, Keyframe to) => to.Time == from.Time ? 0 : (to.Value - from.Value) / (to.Time - from.Time);

    public float Evaluate(float time)
    {
        var keys = _keys;
        if (keys.Length == 0) return 0;
        if (keys.Length == 1) return keys[0].Value;
        time = Wrap(time, keys[0].Time, keys[^1].Time);
        if (time <= keys[0].Time) return keys[0].Value;
        if (time >= keys[^1].Time) return keys[^1].Value;

        int low = 0, high = keys.Length - 1;
        while (high - low > 1)
        {
            var middle = (low + high) / 2;
            if (keys[middle].Time <= time) low = middle;
            else high = middle;
        }
        return Between(keys[low], keys[high], time);
    }

    float Wrap(float time, float first, float last)
    {
        var mode = time < first ? Before : time > last ? After : WrapMode.Clamp;
        var length = last - first;
        if (mode == WrapMode.Clamp || length <= 0) return time;
        var offset = time - first;
        var turns = MathF.Floor(offset / length);
        offset -= turns * length;
        return mode == WrapMode.PingPong && (int)turns % 2 != 0 ? last - offset : first + offset;
    }

    static float Between(in Keyframe from, in Keyframe to, float time)
    {
        if (float.IsInfinity(from.OutTangent) || float.IsInfinity(to.InTangent)) return from.Value;
        var length = to.Time - from.Time;
        var t = (time - from.Time) / length;
        var outWeight = (from.Weighted & WeightedSides.Out) != 0 ? from.OutWeight : PlainWeight;
        var inWeight = (to.Weighted & WeightedSides.In) != 0 ? to.InWeight : PlainWeight;
        if (outWeight != PlainWeight || inWeight != PlainWeight) t = ShareAt(t, outWeight, 1 - inWeight);

        var leaving = from.Value + from.OutTangent * outWeight * length;
        var arriving = to.Value - to.InTangent * inWeight * length;
        return Bezier(from.Value, leaving, arriving, to.Value, t);
    }

    // With weights, the curve is parametric in time as well, so search for the parameter at this time.
    static float ShareAt(float time, float leaving, float arriving)
    {
        float low = 0, high = 1;
        for (var i = 0; i < 24; i++)
        {
            var middle = (low + high) / 2;
            if (Bezier(0, leaving, arriving, 1, middle) < time) low = middle;
            else high = middle;
        }
        return (low + high) / 2;
    }

    static float Bezier(float a, float b, float c, float d, float t)
    {
        var u = 1 - t;
        return u * u * u * a + 3 * u * u * t * b + 3 * u * t * t * c + t * t * t * d;
    }

    static AnimationCurve IContentValue<AnimationCurve>.Read(ContentNode node) => ReadFrom(node);

    internal static AnimationCurve ReadFrom(ContentNode node)
    {
        var curve = new AnimationCurve();
        var points = node;
        if (node.Kind == NodeKind.Record)
        {
            points = node.Required("keys");
            foreach (var (name, value) in node.Members)
                if (name == "before") curve.Before = value.AsEnum<WrapMode>();
                else if (name == "after") curve.After = value.AsEnum<WrapMode>();
                else if (name != "keys") throw value.Wrong($"A curve has no {name}, only keys, before and after.");
        }

        foreach (var point in points.AsList())
        {
            var parts = point.AsList();
            if (parts.Count == 3) curve.AddEased(parts[0].AsFloat(), parts[1].AsFloat(), parts[2].AsEnum<Ease>(), point);
            else curve.Add(Read(point.AsNumbers(2, 6), point), point);
        }
        curve.Settle();
        return curve;
    }

    static Keyframe Read(float[] numbers, ContentNode point) => numbers.Length switch
    {
        2 => new(numbers[0], numbers[1], float.NaN, float.NaN),
        4 => new(numbers[0], numbers[1], numbers[2], numbers[3]),
        6 => new(numbers[0], numbers[1], numbers[2], numbers[3])
        {
            InWeight = numbers[4], OutWeight = numbers[5], Weighted = WeightedSides.Both
        },
        _ => throw point.Wrong("A point of a curve is [time, value], with an ease, or with the slopes before and after and their weights."),
    };

    // While a curve is being read, unknown tangents are NaN.

    internal void Add(Keyframe key, ContentNode place)
    {
        if (_keys.Length > 0 && key.Time <= _keys[^1].Time) throw place.Wrong("The points of a curve must be in time order.");
        _keys = [.. _keys, key];
    }

    /// <summary>
    /// Adds a point with the ease that leads to it. For simple eases, two tangents are sufficient; for others, points are added in between.
    /// </summary>
    internal void AddEased(float time, float value, Ease ease, ContentNode place)
    {
        if (_keys.Length == 0) throw place.Wrong("The first point of a curve cannot have an ease.");
        var from = _keys[^1];
        var (length, rise) = (time - from.Time, value - from.Value);
        var steps = ease switch
        {
            Ease.Linear or Ease.InQuad or Ease.OutQuad or Ease.InCubic or Ease.OutCubic or Ease.InSine or Ease.OutSine or Ease.InBack
                or Ease.OutBack => 1,
            Ease.InOutQuad or Ease.InOutCubic or Ease.InOutSine or Ease.InOutBack => 2,
            _ => 24,
        };
        _keys[^1].OutTangent = SlopeAfter(0);
        for (var i = 1; i <= steps; i++)
        {
            var share = (float)i / steps;
            var way = i == steps ? 1 : Easing.At(ease, share);
            Add(new(from.Time + length * share, from.Value + rise * way, SlopeBefore(share), i == steps ? float.NaN : SlopeAfter(share)),
                place);
        }

        const float near = 1e-2f;
        float SlopeAfter(float at) =>
            (4 * Easing.At(ease, at + near) - 3 * Easing.At(ease, at) - Easing.At(ease, at + 2 * near)) / (2 * near) * rise / length;
        float SlopeBefore(float at) =>
            (3 * Easing.At(ease, at) - 4 * Easing.At(ease, at - near) + Easing.At(ease, at - 2 * near)) / (2 * near) * rise / length;
    }

    /// <summary>Makes the curve smooth wherever no tangent is defined.</summary>
    internal void Settle()
    {
        for (var i = 0; i < _keys.Length; i++)
        {
            var said = _keys[i];
            if (!float.IsNaN(said.InTangent) && !float.IsNaN(said.OutTangent)) continue;
            SmoothTangents(i, 0);
            if (!float.IsNaN(said.InTangent)) _keys[i].InTangent = said.InTangent;
            if (!float.IsNaN(said.OutTangent)) _keys[i].OutTangent = said.OutTangent;
        }
    }
}
