namespace Blastrix;

/// <summary>Requirements and rewards of the player's levels. All curves are evaluated at the stored level, which starts at 0.</summary>
public class DS_PlayerExpGlobal : DataSet<DS_PlayerExpGlobal>
{
    /// <summary>The experience needed to complete a level.</summary>
    public AnimationCurve PlayerLevelRequiredExpCurve = new();
    /// <summary>The share of players who have reached a level.</summary>
    public AnimationCurve LevelReachedPlayerPercantageCurve = new();
    /// <summary>The coins of an average haul.</summary>
    public AnimationCurve PlayerLevelBaseCurrencyCurve = new();
    public LevelRewardData LevelRewardData = new();
    bool _isExpGainBlocked;

    public event Action<bool>? OnExpGainBlockedChanged;

    /// <summary>Filled by item locks that wait for a level.</summary>
    public Dictionary<int, List<ItemKeyProvider>> LevelUpUnlockedItems { get; } = [];
    public bool IsExpGainBlocked { get => _isExpGainBlocked; set => Change(ref _isExpGainBlocked, value, OnExpGainBlockedChanged); }

    /// <summary>At least 1, or levelling up would never end.</summary>
    public int GetRequiredExp(int level) => Math.Max(PlayerLevelRequiredExpCurve.Evaluate(level).RoundToInt(), 1);

    public void RegisterUnlockedItem(int level, ItemKeyProvider itemKey)
    {
        if (!LevelUpUnlockedItems.TryGetValue(level, out var items)) LevelUpUnlockedItems[level] = items = [];
        if (!items.Contains(itemKey)) items.Add(itemKey);
    }

    public void RegisterUnlockedItem(int level, string itemKey)
    {
        if (HInventoryExtensions.TryGetItemKeyProviderFromItemKey(itemKey, out var item)) RegisterUnlockedItem(level, item);
    }

    public void UnregisterUnlockedItem(int level, ItemKeyProvider itemKey) =>
        LevelUpUnlockedItems.GetValueOrDefault(level)?.Remove(itemKey);

    public void UnregisterUnlockedItem(int level, string itemKey) =>
        LevelUpUnlockedItems.GetValueOrDefault(level)?.RemoveAll(item => item.Key == itemKey);
}

/// <summary>An item count that scales with the player's level.</summary>
public class PlayerLevelScaledCountProvider : IItemCountProvider
{
    [Authored] AnimationCurve _curve = new();

    public int GetCount(ItemKeyProvider requestedItemKey) =>
        GlobalDataSets.TryGetDataSet<DS_PlayerExpGlobalPersistent>(out var progress)
            ? _curve.Evaluate(progress.PlayerLevel).RoundToInt() : 0;
}

/// <summary>A number of coins as a share of an ordinary haul at the player's level.</summary>
public class HaulShareProvider : IItemCountProvider
{
    const int RoundedTo = 10;

    [Authored] float _share = 1;

    public int GetCount(ItemKeyProvider requestedItemKey) =>
        GlobalDataSets.TryGetDataSet<DS_PlayerExpGlobalPersistent>(out var progress)
            ? (_share * DS_PlayerExpGlobal.GlobalSingle.PlayerLevelBaseCurrencyCurve.Evaluate(progress.PlayerLevel)).RoundToInt(RoundedTo)
            : 0;
}

public class MNF_PlayerExpGlobal : MBDataSetManifest
{
    public DSInstaller<DS_PlayerExpGlobal> PlayerExpGlobal = new();
    public DSInstaller<DS_PlayerExpGlobalPersistent> PlayerExpGlobalPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        PlayerExpGlobal.InstallField(actor);
        PlayerExpGlobalPersistent.InstallField(actor);
    }
}
