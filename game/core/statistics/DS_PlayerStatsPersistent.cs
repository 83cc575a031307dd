/*
 * Holds running totals in fields and exposes them through properties that serve the stat
 * interfaces, so code that counts can work against an interface instead of this class. The
 * properties only read and write their fields: no check, event or save happens here. Totals and
 * their dictionaries by key are stored separately, so whoever records something must update both.
 */
namespace Blastrix;

/// <summary>The player's totals on all maps. The field names are part of the save format.</summary>
public class DS_PlayerStatsPersistent : DS_CloudSaveFileContent, IDeformationStat, IMineCollectStat, IBombUsageStat, IMaxDepthStat,
    ITotalEarnedCurrencyStat, IAbilityUsageStat, IDefaultBombUsageStat, IEnemyStat
{
    [Authored] float _deformedTerrain;
    [Authored] int _collectedMineCount;
    [Authored] int _collectedMineValue;
    /// <summary>
    /// Starts empty, and a key that was never recorded has no entry, so a reader needs a default.
    /// </summary>
    [Authored] Dictionary<string, int> _collectedMines = [];
    [Authored] int _usedBombCount;
    [Authored] int _usedSpecialBombCount;
    [Authored] int _usedSpecialBombValue;
    [Authored] Dictionary<string, int> _usedBombDictionary = [];
    [Authored] float _maxDepth;
    [Authored] int _usedAbilityCount;
    [Authored] Dictionary<string, int> _usedAbilityDictionary = [];
    [Authored] Dictionary<string, int> _totalEarnedCurrency = [];
    [Authored] Dictionary<string, int> _releaseWithDefaultBombCount = [];
    [Authored] int _killedEnemiesCount;
    [Authored] Dictionary<string, int> _killedEnemiesByType = [];
    [Authored] int _completedAttackZonesCount;
    [Authored] Dictionary<string, int> _completedAttackZonesByType = [];
    [Authored] Dictionary<string, int> _killingToolByType = [];

    /// <summary>
    /// A float holds every whole number only up to 16,777,216; at that total, adding 1 leaves it
    /// unchanged.
    /// </summary>
    public float DeformedTerrain { get => _deformedTerrain; set => _deformedTerrain = value; }
    public int CollectedMineCount { get => _collectedMineCount; set => _collectedMineCount = value; }
    public int CollectedMineValue { get => _collectedMineValue; set => _collectedMineValue = value; }
    /// <summary>
    /// Returns the live dictionary, so adding 3 under a key changes the stat but leaves
    /// CollectedMineCount as it was.
    /// </summary>
    public Dictionary<string, int> CollectedMines { get => _collectedMines; set => _collectedMines = value; }
    public int UsedBombCount { get => _usedBombCount; set => _usedBombCount = value; }
    public int UsedSpecialBombCount { get => _usedSpecialBombCount; set => _usedSpecialBombCount = value; }
    public int UsedSpecialBombValue { get => _usedSpecialBombValue; set => _usedSpecialBombValue = value; }
    public Dictionary<string, int> UsedBombDictionary { get => _usedBombDictionary; set => _usedBombDictionary = value; }
    /// <summary>
    /// Keeps no maximum itself: with 120 stored, assigning 80 lowers it to 80, so compare before
    /// writing.
    /// </summary>
    public float MaxDepth { get => _maxDepth; set => _maxDepth = value; }
    public int UsedAbilityCount { get => _usedAbilityCount; set => _usedAbilityCount = value; }
    public Dictionary<string, int> UsedAbilityDictionary { get => _usedAbilityDictionary; set => _usedAbilityDictionary = value; }
    public Dictionary<string, int> TotalEarnedCurrency { get => _totalEarnedCurrency; set => _totalEarnedCurrency = value; }
    public Dictionary<string, int> ReleaseWithDefaultBombCount
    {
        get => _releaseWithDefaultBombCount;
        set => _releaseWithDefaultBombCount = value;
    }

    public int KilledEnemiesCount { get => _killedEnemiesCount; set => _killedEnemiesCount = value; }
    /// <summary>
    /// Without a setter, callers can change the entries but not replace the dictionary.
    /// </summary>
    public Dictionary<string, int> KilledEnemiesByType => _killedEnemiesByType;
    public int CompletedAttackZonesCount { get => _completedAttackZonesCount; set => _completedAttackZonesCount = value; }
    public Dictionary<string, int> CompletedAttackZonesByType => _completedAttackZonesByType;
    public Dictionary<string, int> KillingToolByType => _killingToolByType;
}
