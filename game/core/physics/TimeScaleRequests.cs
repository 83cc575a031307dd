namespace Blastrix;

/// <summary>Slows or stops the game's clock for several callers at once. The lowest request wins; without any the scale is 1.</summary>
public static class TimeScaleRequests
{
    static readonly Dictionary<object, float> _requests = [];

    static TimeScaleRequests() => Statics.OnReset(_requests.Clear);

    /// <summary>Adds the requester's scale, or replaces its last one.</summary>
    public static void Set(object requester, float scale)
    {
        _requests[requester] = scale;
        Apply();
    }

    public static void Release(object requester)
    {
        if (_requests.Remove(requester)) Apply();
    }

    static void Apply()
    {
        var lowest = 1f;
        foreach (var scale in _requests.Values) lowest = MathF.Min(lowest, scale);
        Clock.Scale = lowest;
    }
}
