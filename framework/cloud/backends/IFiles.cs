namespace Norvane;

/// <summary>Keeps whole files. A path begins with the ID of the signed-in player, whose folder it is.</summary>
public interface IFiles
{
    Task Put(string path, byte[] file);
    /// <summary>Returns null if there is no such file, and fails if it is larger than allowed.</summary>
    Task<byte[]?> Get(string path, int mostBytes);
    /// <summary>Succeeds also if there is no such file.</summary>
    Task Delete(string path);
    /// <summary>
    /// Calls "listUsersFiles" or "deleteUsersFiles" for the player's folder. The answer is a map with a "statusCode", which is 200 if
    /// all went well, and a "body": the paths of the files.
    /// </summary>
    Task<object?> Call(string function);
}
