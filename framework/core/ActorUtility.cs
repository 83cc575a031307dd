namespace Norvane;

/// <summary>Named global groups of actors, which events and getters can address.</summary>
public static class ActorUtility
{
    /// <summary>Returns the group's live member list, in joining order, or null if the group does not exist.</summary>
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

/// <summary>Tag helpers for actors that support tags.</summary>
public static class CoreActorExtensions
{
    public static void AddTag(this IActor actor, string tag) => (actor as ITagOwner)?.AddTag(tag);
    public static void RemoveTag(this IActor actor, string tag) => (actor as ITagOwner)?.RemoveTag(tag);
    public static bool ContainsTag(this IActor actor, string tag) => actor is ITagOwner owner && owner.ContainsTag(tag);
}
