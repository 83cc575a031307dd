/*
 * Shows the unlocked panel along two paths. Locks that are closed at preparation are watched, and
 * the first opening of one during a run shows its bomb once the gain animation is over. Other code
 * can request the panel through the async event, which is finished when the panel closes. Either
 * path first stops the routines still running here, so a newer bomb replaces one that is still
 * waiting.
 */
namespace Blastrix;

/// <summary>Opens a panel for a bomb that is found during a run, or that a sequence such as the level-up wants to show.</summary>
public class SAB_BombUnlockedPanelRequester : AmbrelApplicationBehaviour
{
    [Authored] AsyncEventField<ItemKeyProvider> _unlockPanelShowRequested = new();
    [Authored] GenericKey _panelKey;
    /// <summary>Bombs without a panel.</summary>
    [Authored] ItemKeyProvider[] _excludedBombs = [];
    DS_PlayerLogic _playerLogic = null!;
    /// <summary>
    /// Kept from preparation until destruction, because a lock that has opened since would no
    /// longer be among the closed ones and would keep its handler.
    /// </summary>
    ItemLock[] _watchedLocks = [];

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _playerLogic = DS_PlayerLogic.GlobalSingle;
        var closedLocks = _playerLogic.ArmoryItems.KeyDictionary.Values.Except(_excludedBombs).ClosedLocks();
        // Level locks are left out, so a bomb unlocked by a player level gets its panel only by
        // request.
        _watchedLocks = [.. closedLocks.Where(bombLock => bombLock is not EquipmentLock_PlayerLevel)];
        foreach (var bombLock in _watchedLocks) bombLock.OnCompletedFirstTime += OnFirstUnlock;
        _unlockPanelShowRequested.TryRegisterEvent(null, OnShowRequested, 0, "Bomb Unlocked Panel");
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _unlockPanelShowRequested.TryUnregisterEvent(null);
        foreach (var bombLock in _watchedLocks) bombLock.OnCompletedFirstTime -= OnFirstUnlock;
    }

    void OnFirstUnlock(string bombKey)
    {
        StopAllRoutines();
        if (BrixGameStateProvider.IsPlayerReleased && HInventoryExtensions.TryGetItemKeyProviderFromItemKey(bombKey, out var bomb))
            StartRoutine(ShowAfterGainAnimation(bomb));
    }

    IEnumerator ShowAfterGainAnimation(ItemKeyProvider bomb)
    {
        while (GlobalServices.TryGetService<IBlastrixOverlayUIItemAnimation>(out var overlay) && overlay.IsPlayingAnimation)
            yield return Wait.Frame;
        UnlockedPanelShowing.Begin(_panelKey, bomb, this, LogClosed);
    }

    void OnShowRequested(IEventContext? context, ItemKeyProvider item)
    {
        StopAllRoutines();
        // An item outside the armory gets no panel, but its request must still be finished here,
        // as no closing panel will do it.
        if (!_playerLogic.ArmoryItems.KeyDictionary.ContainsKey(item.Key)) _unlockPanelShowRequested.FinishOperation();
        else UnlockedPanelShowing.Begin(_panelKey, item, this, (Action)LogClosed + _unlockPanelShowRequested.FinishOperation);
    }

    static void LogClosed() => Log.Info("Bomb unlocked panel closed");
}
