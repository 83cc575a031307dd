namespace Norvane;

/// <summary>
/// Stores one document of named fields per table for the signed-in player. The document "Shared" is the same for all players and read-only.
/// Values are null, booleans, numbers, strings, lists, and maps with string keys. Whole numbers are read as <see cref="long"/>, others as
/// <see cref="double"/>.
/// </summary>
public interface IDocuments
{
    /// <summary>Returns an empty dictionary if there is no such document.</summary>
    Task<Dictionary<string, object?>> Get(string table);
    /// <summary>Writes the fields and keeps all others, including those in nested maps. Creates the document if needed.</summary>
    Task Set(string table, Dictionary<string, object?> fields);
    /// <summary>Replaces the fields and keeps all others. Fails with <see cref="CloudFailure.Missing"/> if there is no document.</summary>
    Task Update(string table, Dictionary<string, object?> fields);
    /// <summary>Also succeeds if there is no such document.</summary>
    Task Delete(string table);
}
