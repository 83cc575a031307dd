namespace Blastrix;

/// <summary>Requests a unit to fire its selected bomb.</summary>
/// <param name="Direction">The player's aim; zero to keep the launcher's direction.</param>
public record struct FireRequest(Vector2 Direction);
