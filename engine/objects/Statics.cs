namespace Engine;

/// <summary>Classes with static state register here how to reset it. Tests call <see cref="Reset"/> before they start.</summary>
public static class Statics
{
    static readonly List<Action> _resets = [];
    static readonly Lock _gate = new();

    /// <summary>Call this from the static constructor of the class with the state.</summary>
    public static void OnReset(Action reset)
    {
        lock (_gate) _resets.Add(reset);
    }

    /// <summary>Restores the state from before the first frame.</summary>
    public static void Reset()
    {
        Action[] all;
        lock (_gate) all = [.. _resets];
        foreach (var reset in all) reset();
    }
}
