namespace Norvane;

/// <summary>
/// Keeps one document of named fields per table for the signed-in player. "Shared" is the same for everybody and can only be read.
/// Values are null, booleans, numbers, texts, lists, and maps with text keys. Whole numbers are read as <see cref="long"/>, others as
/// <see cref="double"/>.
/// </summary>
public interface IDocuments
{
    /// <summary>Returns no fields if there is no such document.</summary>
    Task<Dictionary<string, object?>> Get(string table);
    /// <summary>Writes the fields and keeps all others, also inside nested maps. Creates the document if needed.</summary>
    Task Set(string table, Dictionary<string, object?> fields);
    /// <summary>Replaces the fields and keeps all others. Fails with <see cref="CloudFailure.Missing"/> if there is no document.</summary>
    Task Update(string table, Dictionary<string, object?> fields);
    /// <summary>Succeeds also if there is no such document.</summary>
    Task Delete(string table);
}
