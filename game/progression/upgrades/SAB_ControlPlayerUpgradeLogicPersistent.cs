/*
 * Maintains saved counters of how many rebases have passed without a change of the Power item. The
 * rebase event drives OnPreBase, which counts up, and the inventory drives OnPowerChanged, which
 * starts the counts again; both save at once. The second pair of counters only moves while
 * IsUpgradeNeededAfterUpgrade is set.
 */
namespace Blastrix;

/// <summary>Counts the completed runs since the last Power upgrade, and those since the player first needed one.</summary>
public class SAB_ControlPlayerUpgradeLogicPersistent : AmbrelApplicationBehaviour
{
    [Authored] AsyncEventField _rebaseRequested = new();
    DS_PlayerUpgradeLogicPersistent _upgradeLogicPersistent = null!;
    IInventory? _inventory;
    ItemKeyProvider _powerKey = null!;
    DS_PlayerLogic _playerLogic = null!;

    public IntSyncVar CurrentRebaseCountWithoutPowerUpgrade => _upgradeLogicPersistent.CurrentRebaseCountWithoutPowerUpgrade;
    public IntSyncVar MaxRebaseCountWithoutPowerUpgrade => _upgradeLogicPersistent.MaxRebaseCountWithoutPowerUpgrade;
    public IntSyncVar CurrentRebaseCountAfterLimitWithoutPowerUpgrade =>
        _upgradeLogicPersistent.CurrentRebaseCountAfterLimitWithoutPowerUpgrade;
    public IntSyncVar MaxRebaseCountAfterLimitWithoutPowerUpgrade => _upgradeLogicPersistent.MaxRebaseCountAfterLimitWithoutPowerUpgrade;
    public BoolSyncVar IsUpgradeNeededAfterUpgrade => _upgradeLogicPersistent.IsUpgradeNeededAfterUpgrade;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _upgradeLogicPersistent = DS_PlayerUpgradeLogicPersistent.GlobalSingle;
        _playerLogic = DS_PlayerLogic.GlobalSingle;
        _powerKey = DS_BlastrixAttributes.GlobalSingle.GetAttribute(BlastrixAttributeType.Power)!;
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        _inventory.RegisterItemChange(_powerKey.Key, OnPowerChanged);
        _rebaseRequested.TryRegisterEvent(null, OnPreBase, PreBaseDelegationPriorities.Stats, null);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        // The inventory is null if OnApplicationPrepare never ran; the call is then skipped
        // together with its arguments, so the missing _powerKey does no harm.
        _inventory?.UnregisterItemChange(_powerKey.Key, OnPowerChanged);
        _rebaseRequested.TryUnregisterEvent(null);
    }

    /// <summary>
    /// Runs for a change of the Power item in either direction, as the levels are not compared. The
    /// maxima are kept.
    /// </summary>
    void OnPowerChanged(string itemKey, int oldLevel, int newLevel)
    {
        CurrentRebaseCountWithoutPowerUpgrade.Value = CurrentRebaseCountAfterLimitWithoutPowerUpgrade.Value = 0;
        IsUpgradeNeededAfterUpgrade.Value = false;
        _upgradeLogicPersistent.SaveData(null);
    }

    void OnPreBase(IEventContext? context)
    {
        // The flag latches: once a run has needed Power it stays set through later runs, until
        // OnPowerChanged clears it. It is updated before the check below, so the run that sets it
        // is already counted as 1.
        IsUpgradeNeededAfterUpgrade.Value |= _playerLogic.PowerUpgradeEverNeededInLastRun;
        Count(CurrentRebaseCountWithoutPowerUpgrade, MaxRebaseCountWithoutPowerUpgrade);
        if (IsUpgradeNeededAfterUpgrade.Value)
            Count(CurrentRebaseCountAfterLimitWithoutPowerUpgrade, MaxRebaseCountAfterLimitWithoutPowerUpgrade);
        _upgradeLogicPersistent.SaveData(null);
        // Ends this handler's part of the event only after the counters have been saved.
        _rebaseRequested.FinishOperation();
    }

    /// <summary>
    /// Increments before comparing: 3 of at most 3 becomes 4 of 4, and after a reset the next call
    /// gives 1 of 4.
    /// </summary>
    static void Count(IntSyncVar current, IntSyncVar max) => max.Value = Math.Max(max.Value, ++current.Value);
}
