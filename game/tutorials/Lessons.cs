namespace Blastrix;

/// <summary>Decides whether a new game is taught. Tests, benchmarks and play scripts skip the lessons unless they ask for them.</summary>
public static class Lessons
{
    static bool? areSkipped;

    static Lessons() => Statics.OnReset(() => areSkipped = null);

    /// <summary>Set it before the application starts.</summary>
    public static bool AreSkipped { get => areSkipped ?? Device.IsSimulated; set => areSkipped = value; }

    [PlayCommand("newcomer")]
    static void BeginAsNewcomer() => AreSkipped = false;
}
