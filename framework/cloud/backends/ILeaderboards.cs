namespace Norvane;

/// <summary>Gives out the leaderboards, which the backend computes and publishes as JSON files, one folder a board.</summary>
public interface ILeaderboards
{
    /// <summary>Returns null if there is no such file, and fails if it is larger than allowed.</summary>
    Task<byte[]?> Get(string path, int mostBytes);
    /// <summary>Returns one of the notes that are kept beside a file, such as its "generationDate"; null if there is none.</summary>
    Task<string?> GetNote(string path, string note);
}
