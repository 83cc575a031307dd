/*
 * Fills the two notification lists of the player logic, which the armory tab and the cards read
 * and clear. On preparation it subscribes to the locks that are still closed and to the count of
 * each bomb's upgrade card. It only adds entries here, so removing them is left to the displays
 * that show them.
 */
namespace Blastrix;

/// <summary>Marks bombs that have just been unlocked, and bombs that now have enough cards for an upgrade.</summary>
public class SAB_ArmoryItemNotifications : AmbrelApplicationBehaviour
{
    [Authored] ItemRepresentationList _armoryItems;
    IInventory _inventory = null!;
    DS_PlayerLogic _playerLogic = null!;
    ItemLock[] _watchedLocks = [];
    string[] _watchedCards = [];

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        _playerLogic = DS_PlayerLogic.GlobalSingle;
        var bombs = _armoryItems.KeyDictionary.Values;
        // The subscribed locks and card keys are kept, because a lock that opens later would be
        // absent from a new query and could not be unsubscribed through it.
        _watchedLocks = [.. bombs.ClosedLocks()];
        // Bombs without upgrades give a null key here, which OfType drops.
        _watchedCards = [.. bombs.Select(bomb => bomb.Upgrades()?.CardCost().RequiredItemKey.Key).OfType<string>()];
        foreach (var bombLock in _watchedLocks) bombLock.OnCompletedFirstTime += OnBombUnlocked;
        foreach (var card in _watchedCards) _inventory.RegisterItemChange(card, OnCardCountChanged);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        foreach (var bombLock in _watchedLocks) bombLock.OnCompletedFirstTime -= OnBombUnlocked;
        foreach (var card in _watchedCards) _inventory.UnregisterItemChange(card, OnCardCountChanged);
    }

    void OnBombUnlocked(string bombKey)
    {
        if (HInventoryExtensions.TryGetItemKeyProviderFromItemKey(bombKey, out var bomb)) _playerLogic.NewUnlockedArmoryItems.Add(bomb);
    }

    void OnCardCountChanged(string cardKey, int oldCount, int newCount)
    {
        if (!HInventoryExtensions.TryGetItemKeyProviderFromItemKey(cardKey, out var card)) return;
        // The card item holds a variable that names its bomb. Cards without one, or whose bomb has
        // no upgrades, are ignored.
        if (!card.TryGetVariable<ItemKeyProvider>(out var owner) || owner.Value?.Upgrades() is not { } upgrades) return;
        var cost = upgrades.CardCost().UpgradeCost(upgrades.GetUpgradeLevel(_inventory), 1);
        // Only the change that crosses the cost adds a notification. With a cost of 10, going from
        // 8 to 12 cards adds one, but going from 12 to 15 does not, so a notification that was
        // already cleared does not return with each further card.
        if (oldCount < cost && newCount >= cost && !upgrades.IsMaxLevel(_inventory))
            _playerLogic.ArmoryUpgradeNotifications.Add(owner.Value);
    }
}
