namespace Blastrix;

/// <summary>Whether a new game has tutorials. Tests, benchmarks and play scripts skip them by default.</summary>
public static class Lessons
{
    static bool? _areSkipped;

    static Lessons() => Statics.OnReset(() => _areSkipped = null);

    /// <summary>Set it before the application starts.</summary>
    public static bool AreSkipped { get => _areSkipped ?? Device.IsSimulated; set => _areSkipped = value; }

    [PlayCommand("newcomer")]
    static void BeginAsNewcomer() => AreSkipped = false;
}
