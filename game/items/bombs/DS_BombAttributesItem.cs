namespace Blastrix;

/// <summary>The initial attributes of a bomb, and what each upgrade adds.</summary>
public class DS_BombAttributesItem : DataSet
{
    public BombAttributes BaseAttributes = new();
    /// <summary>The attributes of the bombs that it throws, one entry for each generation.</summary>
    public BombAttributes[]? SubBombBaseAttributes = [];
    /// <summary>The rows on the bomb's page in the armory.</summary>
    public PanelShownBombAttribute[] PanelShownAttributeTypes = [];
    public BombAttributeUpgrade[]? Upgrades = [];

    public float BaseRadius => BaseAttributes.Radius;
    public int BaseMaxStack => BaseAttributes.MaxStack;
    public float BaseDuration => BaseAttributes.Duration;
    public int BaseSpawnCount => BaseAttributes.SpawnCount;
    public int BaseProjectileCount => BaseAttributes.ProjectileCount;
    public float BaseRange => BaseAttributes.Range;
    public float BaseDamage => BaseAttributes.Damage;

    /// <summary>Returns a copy that the caller may change. Levels above the last upgrade add nothing.</summary>
    public BombAttributes GetBaseBomAttributesAtLevel(int upgradeLevel) =>
        Upgraded(BaseAttributes, upgradeLevel, step => step.BaseUpgrades);

    /// <summary>The same for the bombs that this one throws; null if there is no such generation.</summary>
    public BombAttributes? GetSubBombAttributesAtLevel(int spawnedBombIndex, int upgradeLevel)
    {
        if (spawnedBombIndex < 0 || spawnedBombIndex >= (SubBombBaseAttributes?.Length ?? 0)) return null;
        return Upgraded(SubBombBaseAttributes![spawnedBombIndex], upgradeLevel,
            step => step.SubBombUpgrades?.FirstOrDefault(upgrade => upgrade.SubBombIndex == spawnedBombIndex)?.Upgrades);
    }

    public IEnumerable<BombAttributes> GetAllSubBombAttributesAtLevel(int upgradeLevel)
    {
        for (var i = 0; i < (SubBombBaseAttributes?.Length ?? 0); i++) yield return GetSubBombAttributesAtLevel(i, upgradeLevel)!;
    }

    BombAttributes Upgraded(BombAttributes start, int level, Func<BombAttributeUpgrade, AttributeUpgrade[]?> contribution)
    {
        var upgraded = start.Clone();
        foreach (var step in (Upgrades ?? []).Take(level))
            foreach (var upgrade in contribution(step) ?? []) upgraded.Add(upgrade.AttributeType, upgrade.UpgradeValue);
        return upgraded;
    }
}

/// <summary>How the armory displays what an upgrade adds.</summary>
public enum UpgradeAmountTextType { Plus = 0, Percentage = 1 }

/// <summary>One row on a bomb's page in the armory.</summary>
public class PanelShownBombAttribute
{
    public BombAttributeType AttributeType;
    public UpgradeAmountTextType UpgradeAmountTextType;
    public int SubBombIndex = -1;

    public bool IsSubBomb => SubBombIndex >= 0;
}
