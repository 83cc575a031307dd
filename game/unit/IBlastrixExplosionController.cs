namespace Blastrix;

/// <summary>Provides the blueprints of a unit's bombs, and pays for them.</summary>
public interface IBlastrixBombBlueprintController
{
    /// <summary>Returns the item's bomb. With <c>consume</c>, pays for one use, and returns false if that is not possible.</summary>
    bool TryGetBombBlueprint(ItemKeyProvider? itemKey, bool consume, [NotNullWhen(true)] out SceneObject? blueprint);
    /// <summary>Returns whether the unit can pay for another bomb of this kind, or gets it for free.</summary>
    bool HasAnother(ItemKeyProvider itemKey);
    /// <summary>Returns whether a boost makes the default bomb free.</summary>
    bool HasInfiniteDefaultBombBoost();
}

/// <summary>Decides whether a unit can fire, and drops its bombs. A unit without this service cannot fire.</summary>
public interface IBlastrixExplosionController
{
    /// <summary>Drops the requested bomb. Does not pay for it: that is done when its blueprint is requested.</summary>
    bool TryExplode(BlastrixUseBombRequestArgs requestArgs, [NotNullWhen(true)] out IActor? explosionInstance);
    /// <summary>Starts the cooldown and raises the event. Called directly by launchers that spawn their own shots.</summary>
    void NotifyUsableItemUsage(BlastrixUseBombRequestArgs requestArgs);
    /// <summary>Aims the spawned bomb, turns the unit a little, and makes the bomb the active one.</summary>
    void SetUsableItemInstanceProperties(Vector2 spawnedDirection, Actor actorInstance);
    bool IsExplosionCapableWithAnyUsable();
    bool IsExplosionCapableWithUsable(ItemKeyProvider? usableItemKey, bool bypassCooldown);
}
