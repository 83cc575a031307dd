namespace Engine;

/// <summary>
/// Finds the presses of one mouse button that the window missed, by comparing its reports with those of
/// <see cref="RawClicks"/>. The two come over different connections, so either may be one poll ahead of the other.
/// </summary>
struct MissedClicks
{
    int onlyRaw, onlyWindow;

    /// <summary>Takes the presses that each side reported in this poll, and returns how many the window has now surely missed.</summary>
    public int Poll(int raw, int window)
    {
        // First the leftovers of the last poll find their twins, then this poll's presses find theirs.
        Pair(ref onlyRaw, ref window);
        Pair(ref raw, ref onlyWindow);
        Pair(ref raw, ref window);

        var missed = onlyRaw;
        (onlyRaw, onlyWindow) = (raw, window);
        return missed;
    }

    static void Pair(ref int one, ref int other)
    {
        var pairs = Math.Min(one, other);
        (one, other) = (one - pairs, other - pairs);
    }
}
