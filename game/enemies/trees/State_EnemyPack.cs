/*
 * Mirrors the fighting enemies of all posts under this actor's parent into one spawner data set
 * each update, and empties it on exit.
 */
namespace Blastrix;

/// <summary>Makes the enemies of several posts fight as a group, as if one spawner had created them.</summary>
public class State_EnemyPack : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_EnemySpawner> _spawnerData = new();
    State_EnemyPost[] _posts = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        _posts = Actor.transform.Parent!.GetComponentsInChildren<State_EnemyPost>();
        RegisterUpdate(UpdateMode.Update, Count);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _spawnerData.Required.SpawnedActors.Clear();
        _spawnerData.Required.AliveEnemyCount = 0;
    }

    void Count()
    {
        var spawner = _spawnerData.Required;
        spawner.SpawnedActors.Clear();
        foreach (var post in _posts)
            if (post.Enemy is Actor enemy && DS_EnemySpawner.IsFighting(enemy)) spawner.SpawnedActors.Add(enemy);
        // Set only after the list is filled, because EnemyGroupFightController reads SpawnedActors
        // as soon as it hears of a new count.
        spawner.AliveEnemyCount = spawner.SpawnedActors.Count;
    }
}
