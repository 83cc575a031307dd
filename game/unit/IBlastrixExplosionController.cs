namespace Blastrix;

/// <summary>Turns the bomb items of a unit into the bombs themselves, and takes their price.</summary>
public interface IBlastrixBombBlueprintController
{
    /// <summary>The bomb of the item. To consume means to pay for its use now; whoever can't gets none.</summary>
    bool TryGetBombBlueprint(ItemKeyProvider? itemKey, bool consume, [NotNullWhen(true)] out SceneObject? blueprint);
    /// <summary>Whether a boost makes the default bomb free.</summary>
    bool HasInfiniteDefaultBombBoost();
}

/// <summary>Says whether a unit may fire now, and drops its bombs. A unit without one doesn't fire.</summary>
public interface IBlastrixExplosionController
{
    /// <summary>Drops the requested bomb. It takes nothing from the inventory; that is done by whoever gives the bomb out.</summary>
    bool TryExplode(BlastrixUseBombRequestArgs requestArgs, [NotNullWhen(true)] out IActor? explosionInstance);
    /// <summary>Starts the cooldown and tells of the use; launchers that spawn their shots themselves call it.</summary>
    void NotifyUsableItemUsage(BlastrixUseBombRequestArgs requestArgs);
    /// <summary>Aims the spawned bomb, turns the unit a little, and makes the bomb the one that is alive.</summary>
    void SetUsableItemInstanceProperties(Vector2 spawnedDirection, Actor actorInstance);
    bool IsExplosionCapableWithAnyUsable();
    bool IsExplosionCapableWithUsable(ItemKeyProvider? usableItemKey, bool bypassCooldown);
}
