namespace Blastrix;

/// <summary>The parts of a maze, and the actor inside it.</summary>
public class DS_Maze : DataSet
{
    public Transform MazeWallsParent, MineralRockSpawnersParent;
    public Tilemap Tilemap;
    public Grid Grid;
    public Actor MazeTopDoorActor, MazeBottomDoorActor;
    /// <summary>Rewards are saved by their index among those of the same kind: append new ones, never reorder.</summary>
    public BlueprintInstantiateSetup RewardsParent;

    /// <summary>Arguments: maze, old actor, new actor.</summary>
    public event Action<IActor?, IActor?, IActor?>? onActorInsideMazeChanged;

    public List<IActor> MazeWalls { get; private set; } = [];
    public List<IActor> MineralRockSpawners { get; private set; } = [];
    public Rect MazeLocalBounds { get; private set; }
    public Rect MazeWorldBounds { get; private set; }
    public List<IActor> MazeRewards { get; } = [];
    /// <summary>The spawned rewards by their blueprint's actor ID.</summary>
    public Dictionary<string, List<IActor>> MazeRewardTypes { get; } = [];

    public IActor? ActorInsideMaze
    {
        get;
        set
        {
            (var old, field) = (field, value);
            if (old != value) onActorInsideMazeChanged?.Invoke(Actor, old, value);
        }
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        (MazeWalls, MineralRockSpawners) = (ActorsBelow(MazeWallsParent), ActorsBelow(MineralRockSpawnersParent));
        MazeLocalBounds = Tilemap.LocalBounds;
        MazeWorldBounds = RectUtility.GetWorldRect(MazeLocalBounds, Tilemap.transform);
    }

    static List<IActor> ActorsBelow(Transform parent) =>
        [.. parent.Children.Select(child => child.GetComponent<IActor>()).OfType<IActor>()];
}

public class DS_MazePersistent : DS_CloudSaveFileContent
{
    public bool IsMazeCompleted;
    /// <summary>The total play time in seconds at the first entry; -1 until then.</summary>
    public double MazeFirstTimeEnterPlayTime = -1;
    /// <summary>The run count at the first entry; -1 until then.</summary>
    public int MazeFirstTimeEnteredAttempt = -1;
}

public class MNF_Maze : MBDataSetManifest
{
    [Authored] DSInstaller<DS_Maze> _maze = new();
    [Authored] DSInstaller<DS_MazePersistent> _mazePersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _maze.InstallField(actor);
        _mazePersistent.InstallField(actor);
    }
}
