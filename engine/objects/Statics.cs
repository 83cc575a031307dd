namespace Engine;

/// <summary>Every static table registers here how it is emptied; tests call <see cref="Reset"/> before they begin.</summary>
public static class Statics
{
    static readonly List<Action> resets = [];
    static readonly Lock gate = new();

    /// <summary>Call it from the static constructor of the class that holds the table.</summary>
    public static void OnReset(Action reset)
    {
        lock (gate) resets.Add(reset);
    }

    /// <summary>Returns the whole process to where it was before the first frame.</summary>
    public static void Reset()
    {
        Action[] all;
        lock (gate) all = [.. resets];
        foreach (var reset in all) reset();
    }
}
