namespace Engine;

/// <summary>
/// Detects presses of a mouse button that the window missed, by comparing its reports with those of <see cref="RawClicks"/>. They use
/// different connections, so either can be one poll ahead of the other.
/// </summary>
struct MissedClicks
{
    int _onlyRaw, _onlyWindow;

    /// <summary>
    /// Takes the number of presses that each source reported in this poll. Returns how many presses the window has definitely missed.
    /// </summary>
    public int Poll(int raw, int window)
    {
        // Match the unmatched presses of the last poll first, and then those of this one.
        Pair(ref _onlyRaw, ref window);
        Pair(ref raw, ref _onlyWindow);
        Pair(ref raw, ref window);

        var missed = _onlyRaw;
        (_onlyRaw, _onlyWindow) = (raw, window);
        return missed;
    }

    static void Pair(ref int one, ref int other)
    {
        var pairs = Math.Min(one, other);
        (one, other) = (one - pairs, other - pairs);
    }
}
