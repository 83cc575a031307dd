namespace Norvane;

/// <summary>Actor groups that most games have.</summary>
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

/// <summary>Provides the standard actor groups. A group is null until its first actor joins.</summary>
[Toolkit]
public class StandardMainGroups : PersistentSingleton<StandardMainGroups>, IStandardMainGroup
{
    [Authored] GenericKey _uiGroup;
    [Authored] GenericKey _playerGroup;
    [Authored] GenericKey _enemyGroup;
    [Authored] GenericKey _aliveEnemyGroup;
    [Authored] GenericKey _deadEnemyGroup;
    [Authored] GenericKey _objectiveGroup;
    [Authored] GenericKey _finishedObjectiveGroup;
    [Authored] GenericKey _unfinishedObjectiveGroup;
    [Authored] GenericKey _obstacleGroup;
    [Authored] GenericKey _gameControlGroup;
    [Authored] GenericKey _groupA;
    [Authored] GenericKey _groupB;
    [Authored] GenericKey _groupC;
    [Authored] GenericKey _groupD;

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
