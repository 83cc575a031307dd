/*
 * Subscribes to the minimap's lock only if it is still locked at the start, so a player who
 * already has the minimap does not get the panel again.
 */
namespace Blastrix;

/// <summary>Opens its actor's panel when the minimap is unlocked.</summary>
public class ACM_MiniMapFoundNotification : ActorBehaviour
{
    DS_LockedItem? _lockedItem;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _lockedItem = DS_MiniMapGlobal.GlobalSingle.MiniMapLock;
        if (!_lockedItem.IsUnlocked) _lockedItem.Lock!.OnCompletedFirstTime += OnUnlocked;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        // Also runs if nothing was subscribed; removing an absent handler does nothing.
        _lockedItem?.Lock?.OnCompletedFirstTime -= OnUnlocked;
    }

    void OnUnlocked(string itemKey) => ToggleableRequestProvider.OpenToggleable(Actor.ActorID);
}
