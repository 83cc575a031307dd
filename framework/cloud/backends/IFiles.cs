namespace Norvane;

/// <summary>Stores whole files. A path starts with the ID of the signed-in player, whose folder it is.</summary>
public interface IFiles
{
    Task Put(string path, byte[] file);
    /// <summary>Replaces all these files of the player's folder, or none of them.</summary>
    Task PutTogether(string folder, IReadOnlyDictionary<string, byte[]> files);
    /// <summary>Returns null if there is no such file, and fails if it is larger than allowed.</summary>
    Task<byte[]?> Get(string path, int mostBytes);
    /// <summary>Also succeeds if there is no such file.</summary>
    Task Delete(string path);
    /// <summary>
    /// Calls "listUsersFiles" or "deleteUsersFiles" for the player's folder. The result is a map with a "statusCode", which is 200 on
    /// success, and a "body" with the paths of the files.
    /// </summary>
    Task<object?> Call(string function);
}
