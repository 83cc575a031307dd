/*
 * Displays one attribute of either the bomb itself or one of its sub-bombs. Configure chooses the
 * bomb and the attribute, subscribes to the bomb's upgrade level and draws the row, and each level
 * change draws it again. The shown gain is the difference between the values at the next and the
 * current level, but it appears only if the next upgrade step lists this attribute.
 */
namespace Blastrix;

/// <summary>One row of a bomb's attributes: the current value, and what the next upgrade adds.</summary>
public class ACM_BombAttributeDisplay : Component
{
    const string Nothing = "-";

    [Authored] Label[] _currentAttributeTexts = [];
    [Authored] Label[] _upgradeValueTexts = [];
    [Authored] SceneObject _upgradingIndicator;
    BombAttributeType _representedAttributeType;
    bool _isBaseAttribute;
    int _subBombIndex = -1;
    UpgradeAmountTextType _upgradeAmountTextType;
    UpgradeAbleItemDataset? _upgradeAbleItem;
    DS_BombAttributesItem? _bombAttributes;
    IInventory _inventory = null!;

    /// <summary>
    /// The subscription ends here, so the row follows level changes again only after another call
    /// of Configure.
    /// </summary>
    protected override void WhenDisabled() => StopFollowing();

    public void Configure(ItemKeyProvider displayedBombKey, bool isBaseAttribute, int subBombIndex,
        BombAttributeType representedAttributeType, UpgradeAmountTextType upgradeAmountTextType)
    {
        // Must run before the fields change, because it unsubscribes with the key of the previous
        // bomb.
        StopFollowing();
        (_isBaseAttribute, _subBombIndex) = (isBaseAttribute, subBombIndex);
        (_representedAttributeType, _upgradeAmountTextType) = (representedAttributeType, upgradeAmountTextType);
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        displayedBombKey.TryGetDataSet(out _bombAttributes);
        _upgradeAbleItem = displayedBombKey.Upgrades();
        if (_upgradeAbleItem is not null) _inventory.RegisterItemChange(_upgradeAbleItem.UpgradeKey, OnUpgradeLevelChanged);
        ConsiderUpgradeDisplay();
    }

    public void ConsiderUpgradeDisplay()
    {
        // The upgrade level is the inventory count behind the bomb's upgrade key. Bombs without
        // upgrades are shown at level 0.
        var level = _upgradeAbleItem?.GetUpgradeLevel(_inventory) ?? 0;
        var current = ValueAt(level);
        _currentAttributeTexts.Write(_bombAttributes is null ? Nothing : $"{current:0.##}");

        var isRaised = IsRaisedAfter(level);
        _upgradingIndicator.SetActive(isRaised);
        // Computed even at the maximum level, where isRaised is false and the result is not shown.
        var gain = ValueAt(level + 1) - current;
        // For a value that rises from 4 to 5, Plus writes +1 and the other type writes 25%. A
        // current value of 0 gives 0%, as there is nothing to divide by.
        _upgradeValueTexts.Write(!isRaised ? Nothing
            : _upgradeAmountTextType == UpgradeAmountTextType.Plus ? $"+{gain:0.##}"
            : $"{(current == 0 ? 0 : gain / current * 100):0.##}%");
    }

    /// <summary>A spawn count is shown as the total: the number per bomb times the number of such bombs.</summary>
    public float GetDisplayValue(BombAttributes? attributes, BombAttributes? baseAttributes, int level)
    {
        if (attributes is null) return 0;
        if (_representedAttributeType != BombAttributeType.SpawnCount) return GetAttributeValue(attributes, _representedAttributeType);
        // Both kinds of row multiply, but from opposite sides. If a bomb has a SpawnCount of 2 and
        // its only sub-bomb one of 3, the bomb's row shows 2 * 3 = 6 and the sub-bomb's row 3 * 2
        // = 6. A base count below 1 counts as 1, so that it cannot erase the total.
        return attributes.SpawnCount
            * (_isBaseAttribute ? GetSubBombSpawnCountMultiplier(level) : Math.Max(baseAttributes?.SpawnCount ?? 1, 1));
    }

    /// <summary>
    /// Multiplies the counts of all sub-bombs at this level, each taken as at least 1: counts of 3,
    /// 0 and 2 give 6. Without sub-bombs or attributes the result is 1, which leaves the base count
    /// unchanged.
    /// </summary>
    public int GetSubBombSpawnCountMultiplier(int level) =>
        _bombAttributes?.GetAllSubBombAttributesAtLevel(level).Aggregate(1, (product, subBomb) => product * Math.Max(subBomb.SpawnCount, 1))
        ?? 1;

    public static float GetAttributeValue(BombAttributes attributes, BombAttributeType type) => type switch
    {
        BombAttributeType.Radius => attributes.Radius,
        BombAttributeType.MaxStack => attributes.MaxStack,
        BombAttributeType.Duration => attributes.Duration,
        BombAttributeType.SpawnCount => attributes.SpawnCount,
        BombAttributeType.ProjectileCount => attributes.ProjectileCount,
        BombAttributeType.Range => attributes.Range,
        BombAttributeType.Damage => attributes.Damage,
        _ => 0,
    };

    float ValueAt(int level)
    {
        var bomb = _bombAttributes?.GetBaseBomAttributesAtLevel(level);
        // The bomb's own attributes are passed along in both cases, because a sub-bomb's spawn
        // total needs them.
        return GetDisplayValue(_isBaseAttribute ? bomb : _bombAttributes?.GetSubBombAttributesAtLevel(_subBombIndex, level), bomb, level);
    }

    bool IsRaisedAfter(int level)
    {
        // Comparing with false also rejects a bomb without upgrades, for which the check gives
        // null. The step at index level leads from that level to the next, so index 0 is the first
        // upgrade.
        if (_upgradeAbleItem?.IsMaxLevel(_inventory) != false || _bombAttributes?.Upgrades?.ElementAtOrDefault(level) is not { } step)
            return false;
        // A step may hold several entries for the same sub-bomb, so their upgrades are joined.
        var raised = _isBaseAttribute
            ? step.BaseUpgrades
            : step.SubBombUpgrades?.Where(subBomb => subBomb.SubBombIndex == _subBombIndex).SelectMany(subBomb => subBomb.Upgrades ?? []);
        return raised?.Any(upgrade => upgrade.AttributeType == _representedAttributeType) ?? false;
    }

    void OnUpgradeLevelChanged(string itemKey, int oldLevel, int newLevel) => ConsiderUpgradeDisplay();

    void StopFollowing()
    {
        if (_upgradeAbleItem is not null) _inventory.UnregisterItemChange(_upgradeAbleItem.UpgradeKey, OnUpgradeLevelChanged);
    }
}
