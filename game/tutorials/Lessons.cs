namespace Blastrix;

/// <summary>Decides whether a new game is taught. Tests, benchmarks and play scripts skip the lessons unless they ask for them.</summary>
public static class Lessons
{
    static bool? _areSkipped;

    static Lessons() => Statics.OnReset(() => _areSkipped = null);

    /// <summary>Set it before the application starts.</summary>
    public static bool AreSkipped { get => _areSkipped ?? Device.IsSimulated; set => _areSkipped = value; }

    [PlayCommand("newcomer")]
    static void BeginAsNewcomer() => AreSkipped = false;
}
