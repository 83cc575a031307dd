/*
 * Runs a maze that owns its walls, doors, rewards and rock spawners. OnInitialize adopts the
 * authored parts, then OnBegin spawns the rewards, starts walls and doors, and starts a routine
 * that looks for the unit. That routine updates ActorInsideMaze, raises the entered and exited
 * events, and starts or stops rewards and rocks. Separately, the bottom door's health marks the
 * maze as completed in the persistent data. OnStop stops the parts and clears the reward lists, so
 * that the next begin can spawn rewards afresh.
 */
namespace Blastrix;

/// <summary>
/// A maze between two doors. Its rewards and rocks are only active while the unit is inside. Breaking the bottom door completes it.
/// </summary>
public class Actor_Maze : CoreActor
{
    static readonly Wait _checkInterval = Wait.Seconds(0.1f);
    static readonly int _playerLayer = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Player);

    /// <summary>Resolved on the bottom door.</summary>
    [Authored] DSGetter<INumericAttribute> _healthAttribute = new();
    [Authored] EventField<IActor> _mazeEntered = new(), _mazeExited = new();

    DS_Maze _maze = null!;
    DS_MazePersistent _mazePersistent = null!;
    IGOPool _selfPool = null!;

    IActor[] Doors => [_maze.MazeTopDoorActor, _maze.MazeBottomDoorActor];

    protected override void OnInitialize()
    {
        base.OnInitialize();
        (_maze, _mazePersistent, _selfPool) = (GetDataSet<DS_Maze>(), GetDataSet<DS_MazePersistent>(), GetDataSet<IGOPool>());
        foreach (var (number, wall) in _maze.MazeWalls.Index()) Adopt(wall, $"MazeWall_{number}", number);
        foreach (var part in _maze.MineralRockSpawners.Concat(Doors)) Adopt(part);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        SpawnRewards();
        StartRoutine(CheckInside());
        // The rock spawners are left out, because CheckInside starts them once the unit is inside.
        foreach (var part in _maze.MazeWalls.Concat(Doors)) part.BeginIfNot();
        _healthAttribute.GetDataSet(_maze.MazeBottomDoorActor)!.onCurrentChanged += OnBottomDoorHealthChanged;
    }

    protected override void OnStop()
    {
        base.OnStop();
        foreach (var part in _maze.MazeWalls.Concat(_maze.MazeRewards).Concat(_maze.MineralRockSpawners).Concat(Doors)) part.StopIfNot();
        _healthAttribute.Data?.onCurrentChanged -= OnBottomDoorHealthChanged;
        StopAllRoutines();
        // Forgotten without an exited event, so a unit found inside after the next begin counts as
        // entering.
        _maze.ActorInsideMaze = null;
        if (!IsBeingDestroyed)
        {
            _selfPool.DeleteAllInactive();
            foreach (var entry in _maze.RewardsParent.InstantiateData) entry.DestroyInstance();
        }
        // Cleared after the rewards were stopped through these lists. If the entries stayed, the
        // numbering of the next rewards would continue from the old count.
        _maze.MazeRewardTypes.Clear();
        _maze.MazeRewards.Clear();
    }

    void Adopt(IActor part)
    {
        // Set before initialization, so that the part can already reach the maze while it
        // initializes.
        part.UserContext = this;
        part.InitializeIfNot();
    }

    void Adopt(IActor part, string name, int number)
    {
        Adopt(part);
        part.transform.sceneObject.name = name;
        // A part without an int variable gets just the name.
        if (part.TryGetVariable<int>(out var variable)) variable.Value = number;
    }

    void SpawnRewards()
    {
        foreach (var entry in _maze.RewardsParent.InstantiateData)
        {
            entry.Instantiate(_maze.RewardsParent.transform);
            if (entry.ActorInstance is not { } reward) continue;
            // Looked up by the ID from the blueprint, before the next statement makes it unique.
            // Two rewards with the ID "gem" become "gem_0" and "gem_1", and both are listed under
            // "gem".
            if (!_maze.MazeRewardTypes.TryGetValue(reward.ActorID, out var sameKind)) _maze.MazeRewardTypes[reward.ActorID] = sameKind = [];
            (reward.CategoryID, reward.ActorID) = (CategoryID, $"{reward.ActorID}_{sameKind.Count}");
            Adopt(reward, reward.ActorID, sameKind.Count);
            sameKind.Add(reward);
            _maze.MazeRewards.Add(reward);
            // If nobody is inside, the first pass of CheckInside stops the reward again.
            reward.BeginIfNot();
        }
    }

    IEnumerator CheckInside()
    {
        while (true)
        {
            // Each pass waits at least two frames in addition to the interval, and a paused game
            // holds it here, so nothing is entered or left during a pause.
            yield return Wait.Frame;
            yield return Wait.Frame;
            while (GameModeStatusProvider.IsGameModePaused) yield return Wait.Frame;

            IActor? inside = null;
            var collider = Physics.OverlapBox(_maze.MazeWorldBounds.Center, _maze.MazeWorldBounds.Size, 0, _playerLayer);
            // Raised before ActorInsideMaze is replaced, so listeners can still read who was
            // inside. Listeners to the entered event, in turn, still find it null.
            if (collider is null && _maze.ActorInsideMaze is not null) _mazeExited.Raise(this, this);
            if (collider is not null && InteractionExtension.TryGetActorFrom(collider, out inside) && _maze.ActorInsideMaze is null)
                OnEntered();
            _maze.ActorInsideMaze = inside;
            // Repeated on every pass, but BeginIfNot and StopIfNot act just on parts that are not
            // yet in the wanted state.
            Run(_maze.MazeRewards, inside is not null);
            Run(_maze.MineralRockSpawners, inside is not null);
            yield return _checkInterval;
        }
    }

    void OnEntered()
    {
        // A negative value means that the maze was never entered. Later visits keep the level
        // count and play time of the first one.
        if (_mazePersistent.MazeFirstTimeEnteredAttempt < 0)
        {
            _mazePersistent.MazeFirstTimeEnteredAttempt = GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelCount;
            _mazePersistent.MazeFirstTimeEnterPlayTime =
                GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().ApplicationPlayDuration;
            _mazePersistent.SaveData(null);
        }
        _mazeEntered.Raise(this, this);
    }

    static void Run(List<IActor> actors, bool shouldRun)
    {
        foreach (var actor in actors)
            if (shouldRun) actor.BeginIfNot();
            else actor.StopIfNot();
    }

    void OnBottomDoorHealthChanged(IActor? door, float oldHealth, float health)
    {
        if (health > 0) return;
        // Detached at the first value of 0 or less, so that more damage to the broken door is not
        // handled.
        _healthAttribute.Required.onCurrentChanged -= OnBottomDoorHealthChanged;
        // In a maze completed earlier, the door can be broken again without counting a second
        // completion.
        if (_mazePersistent.IsMazeCompleted) return;
        _mazePersistent.IsMazeCompleted = true;
        _mazePersistent.SaveData(null);
        GlobalDataSets.GetDataSet<DS_MazeStatPersistent>().CompleteMaze(this);
    }
}
