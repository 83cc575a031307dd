namespace Norvane;

/// <summary>
/// Starts and stops other actors for an actor. The code that starts a transient actor must also stop it, because nothing else keeps a
/// reference.
/// </summary>
public static partial class ActorExtensions
{
    public static IVar<T> GetVariable<T>(this IDataSetContext context) => context.GetDataSet<IVar<T>>();
    public static bool TryGetVariable<T>(this IDataSetContext context, [NotNullWhen(true)] out IVar<T>? variable) =>
        context.TryGetDataSet(out variable);

    /// <summary>Starts the actor of an object, or a pooled copy of a blueprint. Returns null if there is no actor.</summary>
    public static IActor? StartTransientUsedActor(this IActor contextActor, SceneObject blueprintOrInstance, out Transform? oldParent,
        bool setParentOnEnter = true,
        bool snapPosRotToParent = true, RelationKey? relationKey = null, Action<IActor>? onBeforeStartActor = null)
    {
        oldParent = null;
        return TakeActor(contextActor, blueprintOrInstance) is { } instance
            ? contextActor.StartTransientUsedActor(instance, out oldParent, setParentOnEnter, snapPosRotToParent, relationKey,
                onBeforeStartActor)
            : null;
    }

    public static IActor StartTransientUsedActor(this IActor contextActor, IActor instanceActor, out Transform? oldParent,
        bool setParentOnEnter = true,
        bool snapPosRotToParent = true, RelationKey? relationKey = null, Action<IActor>? onBeforeStartActor = null)
    {
        SetUser(instanceActor, contextActor);
        oldParent = instanceActor.transform.Parent;
        if (setParentOnEnter) SetParent(instanceActor, contextActor, snapPosRotToParent);
        instanceActor.InitializeIfNot();
        if (relationKey.IsAlive()) Relate(contextActor, relationKey, instanceActor);
        onBeforeStartActor?.Invoke(instanceActor);
        instanceActor.BeginIfNot();
        return instanceActor;
    }

    /// <summary>Without changing its parent.</summary>
    public static IActor? StartTransientUsedActor(this IActor contextActor, SceneObject blueprintOrInstance,
        RelationKey? relationKey = null, Action<IActor>? onBeforeStartActor = null) =>
        contextActor.StartTransientUsedActor(blueprintOrInstance, out _, false, false, relationKey, onBeforeStartActor);

    public static IActor StartTransientUsedActor(this IActor contextActor, IActor instanceActor, RelationKey? relationKey = null,
        Action<IActor>? onBeforeStartActor = null) =>
        contextActor.StartTransientUsedActor(instanceActor, out _, false, false, relationKey, onBeforeStartActor);

    public static void StopTransientUsedActor(this IActor contextActor, IActor runningUsedActor, RelationKey? relationKey = null)
    {
        if (relationKey.IsAlive()) Unrelate(contextActor, runningUsedActor);
        runningUsedActor.StopIfNot();
    }

    /// <summary>Starts an actor that is managed by the main actor's <see cref="ActorUserDataSet"/>. Returns null if that refuses.</summary>
    public static IActor? StartAnActor(this IActor main, SceneObject blueprintOrInstance, string requestID = "StandardStartActor",
        bool doNotParentToUser = false, List<RelationKey>? usedToUserRelations = null, List<RelationKey>? userToUsedRelations = null)
    {
        main.GetDataSet<ActorUserDataSet>().RequestStartAnActor(new()
        {
            RequestID = requestID,
            Blueprint = blueprintOrInstance,
            DoNotParentToUser = doNotParentToUser,
            UserToUsedRelations = userToUsedRelations,
            UsedToUserRelations = usedToUserRelations,
        }, out var startedActor);
        return startedActor;
    }

    public static void CancelAnActorByID(this IActor main, string usedMainID, int mainIndex = 0, string? requestID = null) =>
        main.GetDataSet<ActorUserDataSet>().RequestCancelAnActor(new AURequestCancelSendArgs(requestID, usedMainID, mainIndex));

    /// <summary>Cancels the actor of this object, if the main actor has started it.</summary>
    public static void RequestCancelAnActor(this IActor main, SceneObject instance, string? requestID = null)
    {
        if (instance.GetComponent<IActor>() is { } actor) main.GetDataSet<ActorUserDataSet>().RequestCancelAnActor(actor, requestID);
    }

    /// <summary>Returns the default ID with which an object is run.</summary>
    internal static string GetMainID(SceneObject blueprintOrInstance) =>
        blueprintOrInstance.GetComponent<IIDDefiner>()?.ID ?? blueprintOrInstance.name;

    /// <summary>Returns the ID that all copies of a blueprint have in common.</summary>
    internal static string GetBlueprintID(SceneObject blueprint) =>
        blueprint.GetComponent<IGOPoolMember>()?.BlueprintID ?? GetMainID(blueprint);

    /// <summary>Returns the object's own actor, or that of a copy from the user's pool.</summary>
    internal static IActor? TakeActor(IActor user, SceneObject blueprintOrInstance)
    {
        var taken = blueprintOrInstance.IsBlueprint ? user.GOPool?.Retrieve(blueprintOrInstance) : blueprintOrInstance;
        if (taken?.GetComponent<IActor>() is { } actor) return actor;
        Log.Error(taken is null
            ? $"{user.name} has no pool from which to take {blueprintOrInstance.name}."
            : $"{user.name} cannot start {blueprintOrInstance.name}, which carries no actor.", user as EngineObject);
        return null;
    }

    /// <summary>Sets the actor's user, and its update slots to those of the user if there are any.</summary>
    internal static void SetUser(IActor instance, IActor user)
    {
        if (user.ConfiguredUpdateHandler is { } slots) instance.ConfiguredUpdateHandler = slots;
        instance.UserActor = user;
    }

    internal static void SetParent(IActor instance, IActor user, bool snap)
    {
        instance.transform.SetParent(user.transform);
        if (!snap) return;
        instance.transform.LocalPosition = Vector3.Zero;
        instance.transform.LocalRotation = Quaternion.Identity;
    }

    internal static void Relate(IActor actor, RelationKey key, IActor relative)
    {
        if (actor.TryGetDataSet<RelationDataSet>(out var relations)) relations.TryAddRelation(key, relative);
        else Log.Error($"{actor.name} has no relation data and cannot know {relative.name} as its {key.name}.", actor as EngineObject);
    }

    internal static void Unrelate(IActor actor, IActor relative)
    {
        if (actor.TryGetDataSet<RelationDataSet>(out var relations)) relations.TryRemoveRelative(relative);
    }
}
