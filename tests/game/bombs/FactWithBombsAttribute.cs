namespace Blastrix.Tests;

/// <summary>A measurement that takes minutes. It only runs if BLASTRIX_BOMBS is "all" or the names of some bombs.</summary>
sealed class FactWithBombsAttribute : FactAttribute
{
    public FactWithBombsAttribute() => Skip = Chosen is null ? "Run it with BLASTRIX_BOMBS=all." : null;

    public static string? Chosen { get; } = Environment.GetEnvironmentVariable("BLASTRIX_BOMBS");
}
