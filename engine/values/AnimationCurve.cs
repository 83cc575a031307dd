namespace Engine;

/// <summary>What a curve does outside its keys.</summary>
public enum WrapMode { Clamp, Loop, PingPong }

/// <summary>A point of a curve with the slopes on both sides; an infinite slope makes a step.</summary>
public record struct Keyframe(float Time, float Value, float InTangent = 0, float OutTangent = 0)
{
    public float Time = Time, Value = Value, InTangent = InTangent, OutTangent = OutTangent;

    /// <summary>How far the slope reaches into the segment, as a share of its length; a third is the plain curve.</summary>
    public float InWeight = AnimationCurve.PlainWeight, OutWeight = AnimationCurve.PlainWeight;
}

/// <summary>
/// A smooth line through keys. Content files write the points: <c>[[0, 0], [0.3, 1], [1, 0]]</c>, with two slopes more
/// where the line shall not run smoothly through a point.
/// </summary>
public sealed class AnimationCurve : IContentValue<AnimationCurve>
{
    internal const float PlainWeight = 1 / 3f;

    [Authored] Keyframe[] _keys = [];

    public WrapMode Before, After;

    public AnimationCurve() { }
    public AnimationCurve(params Keyframe[] keys) => Keys = keys;

    /// <summary>A copy of the keys, in order of time; assign it to change them.</summary>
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

    /// <summary>Adds a key; −1 if there already is one at that time.</summary>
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

    /// <summary>Replaces a key; the result is its new place.</summary>
    public int MoveKey(int index, Keyframe key)
    {
        RemoveKey(index);
        return AddKey(key);
    }

    /// <summary>Lets the line run smoothly through a key; the weight, from −1 to 1, leans it towards the slope before or after.</summary>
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
        if (from.OutWeight != PlainWeight || to.InWeight != PlainWeight) t = ShareAt(t, from.OutWeight, 1 - to.InWeight);

        var leaving = from.Value + from.OutTangent * from.OutWeight * length;
        var arriving = to.Value - to.InTangent * to.InWeight * length;
        return Bezier(from.Value, leaving, arriving, to.Value, t);
    }

    // With weights of their own the slopes bend time as well: search the place on the line that lies at this time.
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

    static AnimationCurve IContentValue<AnimationCurve>.Read(ContentNode node)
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

        var smooth = new List<float>();
        foreach (var point in points.AsList())
        {
            var numbers = point.AsNumbers(2, 4);
            if (numbers.Length == 3) throw point.Wrong("A point of a curve is [time, value] or [time, value, slope before, slope after].");
            if (curve.AddKey(numbers.Length == 2 ? new Keyframe(numbers[0], numbers[1]) : new Keyframe(numbers[0], numbers[1], numbers[2], numbers[3])) < 0)
                throw point.Wrong($"The curve already has a point at {numbers[0]}.");
            if (numbers.Length == 2) smooth.Add(numbers[0]);
        }
        for (var i = 0; i < curve.Length; i++)
            if (smooth.Contains(curve[i].Time)) curve.SmoothTangents(i, 0);
        return curve;
    }
}
