namespace Blastrix;

/// <summary>Asks a unit to fire its selected bomb.</summary>
/// <param name="Direction">Where the player points; zero leaves the launcher as it is aimed.</param>
public record struct FireRequest(Vector2 Direction);
