/*
 * Sets the enabled flag of the season pass from the player's level, once at preparation and then
 * on level changes while the pass is still closed. The first sufficient level ends the
 * subscription, so a later drop in level does not close the pass until preparation runs again.
 */
namespace Blastrix;

/// <summary>Opens the season pass when the player has reached its level.</summary>
public class SAB_BattlePassActivate : AmbrelApplicationBehaviour
{
    DS_PlayerExpGlobalPersistent? _playerExpGlobalPersistent;
    DS_BattlePassGlobal _battlePassGlobal = null!;

    public int ActivatedPlayerLevel => BlastrixFeatureUnlockLevels.BattlePass;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _playerExpGlobalPersistent = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        _battlePassGlobal = DS_BattlePassGlobal.GlobalSingle;
        _battlePassGlobal.IsBattlePassEnabled = BlastrixFeatureUnlockLevels.IsBattlePassUnlocked(_playerExpGlobalPersistent.PlayerLevel);
        if (!_battlePassGlobal.IsBattlePassEnabled) _playerExpGlobalPersistent.OnPlayerLevelChanged += OnPlayerLevelChanged;
    }

    /// <summary>
    /// Preparation may not have run, hence the null check. Removing a handler that is not
    /// subscribed has no effect.
    /// </summary>
    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _playerExpGlobalPersistent?.OnPlayerLevelChanged -= OnPlayerLevelChanged;
    }

    void OnPlayerLevelChanged(int oldLevel, int newLevel)
    {
        _battlePassGlobal.IsBattlePassEnabled = newLevel >= ActivatedPlayerLevel;
        if (_battlePassGlobal.IsBattlePassEnabled) _playerExpGlobalPersistent!.OnPlayerLevelChanged -= OnPlayerLevelChanged;
    }
}
