namespace Blastrix;

/// <summary>The mazes that the player has solved.</summary>
public class DS_MazeStatPersistent : DS_CloudSaveFileContent
{
    public int CompletedMazesCount;
    public List<string> CompletedMazesByID = [];

    /// <summary>Raised once per maze, with its actor and its ID.</summary>
    public event Action<IActor, string>? OnMazeCompleted;

    public void CompleteMaze(IActor mazeActor)
    {
        var id = mazeActor.CategoryID + "_" + mazeActor.ActorID;
        if (CompletedMazesByID.Contains(id)) return;
        CompletedMazesByID.Add(id);
        CompletedMazesCount++;
        OnMazeCompleted.InvokeSafe(mazeActor, id);
        SaveData(null);
    }
}
