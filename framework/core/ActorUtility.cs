namespace Norvane;

/// <summary>Global groups of actors, by which events and getters find them.</summary>
public static class ActorUtility
{
    /// <summary>The members in the order of joining, the group's own list; none for a group that does not exist.</summary>
    public static List<IActor>? GetGlobalList(string id) => GetGlobalGroup(id)?.MainList;

    internal static UniqueActorListDataSet? GetGlobalGroup(string id) => DataSetRegistry<UniqueActorListDataSet>.TryGetGlobalData(id);

    public static UniqueActorListDataSet GetOrCreateActorGroupList(string key)
    {
        if (TryGetActorListDataSet(key, out var group)) return group;
        group = new UniqueActorListDataSet(key);
        DataSetRegistry<UniqueActorListDataSet>.SetData(group, key);
        return group;
    }

    public static bool TryGetActorListDataSet(string key, [NotNullWhen(true)] out UniqueActorListDataSet? group) =>
        DataSetRegistry<UniqueActorListDataSet>.TryGetGlobalData(key, out group);

    public static void AddToGroup(string key, IActor actor) => GetOrCreateActorGroupList(key).TryAdd(actor);

    public static void RemoveFromGroup(string key, IActor actor)
    {
        if (TryGetActorListDataSet(key, out var group) && group.Contains(actor)) group.Remove(actor);
    }
}

/// <summary>Tags on any actor that can have them.</summary>
public static class CoreActorExtensions
{
    public static void AddTag(this IActor actor, string tag) => (actor as ITagOwner)?.AddTag(tag);
    public static void RemoveTag(this IActor actor, string tag) => (actor as ITagOwner)?.RemoveTag(tag);
    public static bool ContainsTag(this IActor actor, string tag) => actor is ITagOwner owner && owner.ContainsTag(tag);
}
