namespace Blastrix;

/// <summary>Slows or stops the game's clock for several callers at once. The lowest request wins; without any the scale is 1.</summary>
public static class TimeScaleRequests
{
    static readonly Dictionary<object, float> _requests = [];
    static readonly HashSet<object> _pauses = [];

    static TimeScaleRequests() => Statics.OnReset(() =>
    {
        _requests.Clear();
        _pauses.Clear();
    });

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

    /// <summary>Stands the game still, but not the panels over it, until each who has paused it resumes it.</summary>
    public static void Pause(object requester)
    {
        _pauses.Add(requester);
        Clock.IsSuspended = true;
    }

    public static void Resume(object requester)
    {
        if (_pauses.Remove(requester)) Clock.IsSuspended = _pauses.Count > 0;
    }

    static void Apply()
    {
        var lowest = 1f;
        foreach (var scale in _requests.Values) lowest = MathF.Min(lowest, scale);
        Clock.Scale = lowest;
    }
}
