namespace Norvane;

/// <summary>The groups that most games have.</summary>
public interface IStandardMainGroup
{
    List<IActor>? UIGroup { get; }
    List<IActor>? PlayerGroup { get; }
    IActor Player { get; }
    List<IActor>? EnemyGroup { get; }
    List<IActor>? AliveEnemyGroup { get; }
    List<IActor>? DeadEnemyGroup { get; }
    List<IActor>? ObjectiveGroup { get; }
    List<IActor>? FinishedObjectiveGroup { get; }
    List<IActor>? UnfinishedObjectiveGroup { get; }
    List<IActor>? ObstacleGroup { get; }
    List<IActor>? GameControlGroup { get; }
    IActor GameControl { get; }
    List<IActor>? GroupA { get; }
    List<IActor>? GroupB { get; }
    List<IActor>? GroupC { get; }
    List<IActor>? GroupD { get; }
}

/// <summary>Says which actor groups these are. A group that nobody has joined yet does not exist.</summary>
public class StandardMainGroups : PersistentSingleton<StandardMainGroups>, IStandardMainGroup
{
    [Authored] GenericKey _uiGroup = null!;
    [Authored] GenericKey _playerGroup = null!;
    [Authored] GenericKey _enemyGroup = null!;
    [Authored] GenericKey _aliveEnemyGroup = null!;
    [Authored] GenericKey _deadEnemyGroup = null!;
    [Authored] GenericKey _objectiveGroup = null!;
    [Authored] GenericKey _finishedObjectiveGroup = null!;
    [Authored] GenericKey _unfinishedObjectiveGroup = null!;
    [Authored] GenericKey _obstacleGroup = null!;
    [Authored] GenericKey _gameControlGroup = null!;
    [Authored] GenericKey _groupA = null!;
    [Authored] GenericKey _groupB = null!;
    [Authored] GenericKey _groupC = null!;
    [Authored] GenericKey _groupD = null!;

    public List<IActor>? UIGroup => ActorUtility.GetGlobalList(_uiGroup.ID);
    public List<IActor>? PlayerGroup => ActorUtility.GetGlobalList(_playerGroup.ID);
    public IActor Player => PlayerGroup![0];
    public List<IActor>? EnemyGroup => ActorUtility.GetGlobalList(_enemyGroup.ID);
    public List<IActor>? AliveEnemyGroup => ActorUtility.GetGlobalList(_aliveEnemyGroup.ID);
    public List<IActor>? DeadEnemyGroup => ActorUtility.GetGlobalList(_deadEnemyGroup.ID);
    public List<IActor>? ObjectiveGroup => ActorUtility.GetGlobalList(_objectiveGroup.ID);
    public List<IActor>? FinishedObjectiveGroup => ActorUtility.GetGlobalList(_finishedObjectiveGroup.ID);
    public List<IActor>? UnfinishedObjectiveGroup => ActorUtility.GetGlobalList(_unfinishedObjectiveGroup.ID);
    public List<IActor>? ObstacleGroup => ActorUtility.GetGlobalList(_obstacleGroup.ID);
    public List<IActor>? GameControlGroup => ActorUtility.GetGlobalList(_gameControlGroup.ID);
    public IActor GameControl => GameControlGroup![0];
    public List<IActor>? GroupA => ActorUtility.GetGlobalList(_groupA.ID);
    public List<IActor>? GroupB => ActorUtility.GetGlobalList(_groupB.ID);
    public List<IActor>? GroupC => ActorUtility.GetGlobalList(_groupC.ID);
    public List<IActor>? GroupD => ActorUtility.GetGlobalList(_groupD.ID);

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SingletonInstance<IStandardMainGroup>.Instance = this;
    }
}
