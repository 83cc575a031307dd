using Backend;

namespace Norvane;

/// <summary>Reads the leaderboards, which the backend calculates and publishes as JSON files, in one folder for each board.</summary>
public interface ILeaderboards
{
    /// <summary>Returns null if there is no such file, and fails if it is larger than allowed.</summary>
    Task<byte[]?> Get(string path, int mostBytes);
    /// <summary>Returns a metadata value of a file, such as its "generationDate"; null if there is none.</summary>
    Task<string?> GetNote(string path, string note);
    /// <summary>Adds made-up miners. Only local leaderboards support this.</summary>
    void Invite(IReadOnlyList<PracticeMiner> miners) { }
}
