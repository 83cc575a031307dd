namespace Blastrix;

/// <summary>Slows or stops the game's clock for several callers at once. The lowest request wins; without any the scale is 1.</summary>
public static class TimeScaleRequests
{
    static readonly Dictionary<object, float> _requests = [];
    static readonly HashSet<object> _pauses = [];
    static readonly List<AudioSource> _silenced = [];

    static TimeScaleRequests() => Statics.OnReset(() =>
    {
        _requests.Clear();
        _pauses.Clear();
        _silenced.Clear();
    });

    /// <summary>Adds the requester's scale or replaces its previous one.</summary>
    public static void Set(object requester, float scale)
    {
        _requests[requester] = scale;
        Apply();
    }

    public static void Release(object requester)
    {
        if (_requests.Remove(requester)) Apply();
    }

    /// <summary>Pauses the game, but not the panels over it, until every requester has resumed it.</summary>
    public static void Pause(object requester)
    {
        _pauses.Add(requester);
        if (Clock.IsSuspended) return;
        Clock.IsSuspended = true;
        // Short sounds may play to their end, but a looping one, such as a saw, would go on during the whole pause.
        foreach (var source in Objects.FindAll<AudioSource>())
            if (source is { Loop: true, IsPlaying: true, transform: not RectTransform } && source.OutputGroup == AudioMixer.Main.Effects
                && source.GetComponentInParent<GoesOnInPause>() is null)
            {
                source.Pause();
                _silenced.Add(source);
            }
    }

    public static void Resume(object requester)
    {
        if (!_pauses.Remove(requester) || _pauses.Count > 0) return;
        Clock.IsSuspended = false;
        foreach (var source in _silenced) source.OrNull()?.UnPause();
        _silenced.Clear();
    }

    static void Apply()
    {
        var lowest = 1f;
        foreach (var scale in _requests.Values) lowest = MathF.Min(lowest, scale);
        Clock.Scale = lowest;
    }
}
