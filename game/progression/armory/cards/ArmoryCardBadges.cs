/*
 * Holds the two badge states of a bomb's card. The upgrade badge is computed from the inventory
 * and refreshed with each relevant count change, while the new badge follows the list of newly
 * unlocked bombs. Both states also remove their bomb from a list in the player logic, which is
 * what lets the mark on the armory tab disappear once the card has been shown.
 */
namespace Blastrix;

/// <summary>Shows a badge on a bomb's card while the player can afford its next upgrade.</summary>
public class State_BombMarketDisplayUpgradeNotification : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<DS_PlayerLogic> _playerLogic = DSGetter<DS_PlayerLogic>.SingleGlobal();
    [Authored] SceneObject _silentUpgradeNotification;
    IInventory _inventory = null!;
    UpgradeAbleItemDataset? _upgradeAbleItem;

    protected override void OnEnter()
    {
        base.OnEnter();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        // A bomb without upgrades registers nothing, so ShowBadge can rely on the field being set
        // whenever it is called.
        if ((_upgradeAbleItem = _itemKeyDataset.Value.Upgrades()) is not { } upgrades) return;

        // The costs decide whether the upgrade is affordable, and the upgrade key changes both the
        // level and the next price, so a change of any of them must refresh the badge.
        foreach (var key in upgrades.GetUpgradeCostPacksOfGivenAlternative(0).Select(pack => pack.RequiredItemKey.Key)
            .Append(upgrades.UpgradeKey))
        {
            _inventory.RegisterItemChange(key, OnCountChanged);
            UntilExit(() => _inventory.UnregisterItemChange(key, OnCountChanged));
        }
        UntilExit(() => _silentUpgradeNotification.SetActive(false));
        ShowBadge();
        // Clears the entry for the tab once the card is shown. The badge on the card stays,
        // because it does not depend on that list.
        _playerLogic.Required.ArmoryUpgradeNotifications.Remove(_itemKeyDataset.Value);
    }

    void OnCountChanged(string itemKey, int oldCount, int newCount) => ShowBadge();
    void ShowBadge() =>
        _silentUpgradeNotification.SetActive(!_upgradeAbleItem!.IsMaxLevel(_inventory) && _upgradeAbleItem.IsAffordAble(_inventory, 0, 1));
}

/// <summary>Shows a badge on the card of a newly unlocked bomb, during one visit of the armory.</summary>
public class State_ArmoryDisplayNewUnlockedControl : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<DS_PlayerLogic> _playerLogic = DSGetter<DS_PlayerLogic>.SingleGlobal();
    [Authored] SceneObject _newBatch;

    protected override bool RegisterCountChange => true;

    SignalingList<ItemKeyProvider, ItemKeyProvider> NewBombs => _playerLogic.Required.NewUnlockedArmoryItems;
    ItemKeyProvider Bomb => _itemKeyDataset.Value;

    protected override void OnEnter()
    {
        base.OnEnter();
        var wasUsed = GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>().UsedBombDictionary.GetValueOrDefault(Bomb.MinimizedKey) > 0;
        // The list alone is not enough: a bomb that the player already owns or has used is not
        // presented as new. A bomb missing from the usage dictionary counts as used 0 times.
        _newBatch.SetActive(!wasUsed && Bomb.GetCountInDefaultInventory() <= 0 && NewBombs.Contains(Bomb));
        NewBombs.onRemove += OnSeen;
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Removed while OnSeen is still subscribed, so the badge is hidden too. With the two lines
        // swapped, it would stay visible after the exit.
        NewBombs.Remove(Bomb);
        NewBombs.onRemove -= OnSeen;
    }

    /// <summary>
    /// A purchase counts as having seen the bomb. The badge itself is hidden by OnSeen, through the
    /// list's removal signal.
    /// </summary>
    protected override void OnItemCountChangeClean(int newCount) => NewBombs.Remove(Bomb);

    void OnSeen(SignalingList<ItemKeyProvider, ItemKeyProvider> list, ItemKeyProvider bomb)
    {
        if (bomb == Bomb) _newBatch.SetActive(false);
    }
}
