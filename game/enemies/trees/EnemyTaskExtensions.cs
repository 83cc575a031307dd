namespace Blastrix;

/// <summary>Finds the enemy that a task controls.</summary>
public static class EnemyTaskExtensions
{
    /// <summary>The actor on the tree's object.</summary>
    public static IActor? TreeActor(this BehaviourTask task) => task.Tree.sceneObject.RecallComponent<IActor>();

    /// <summary>Like <see cref="TreeActor"/>, but logs an error under the given name if there is none.</summary>
    public static IActor? RequireTreeActor(this BehaviourTask task, string logName)
    {
        var actor = task.TreeActor();
        if (actor is null) Log.Error($"[{logName}] Missing Actor component.", task.Tree);
        return actor;
    }

    /// <summary>The enemy: the final user of the tree's actor.</summary>
    public static IActor? Owner(this BehaviourTask task) => task.TreeActor()?.FinalUser;

    public static IActor? ClosestTarget(this BehaviourTask task) => task.Owner()?.TryGetDataSet<DS_ActorTargeting>()?.ClosestTarget;

    public static IAbilityControllerService? AbilityService(this BehaviourTask task) =>
        task.Owner() is { } owner && owner.TryGetService<IAbilityControllerService>(out var service) ? service : null;
}
