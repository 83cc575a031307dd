namespace Blastrix;

/// <summary>Decides whether a new game is taught. Tests, benchmarks and play scripts skip the lessons unless they ask for them.</summary>
public static class Lessons
{
    static Lessons() => Statics.OnReset(() => AreWanted = false);

    /// <summary>Set it before the application starts.</summary>
    public static bool AreWanted { get; set; }

    public static bool AreSkipped => !AreWanted;

    [PlayCommand("newcomer")]
    static void BeginAsNewcomer() => AreWanted = true;
}
