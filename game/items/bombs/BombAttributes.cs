namespace Blastrix;

public enum BombAttributeType
{
    Radius = 0,
    MaxStack = 1,
    Duration = 2,
    SpawnCount = 3,
    ProjectileCount = 4,
    Range = 5,
    Damage = 6,
}

/// <summary>The attributes of a bomb that upgrades can raise.</summary>
public class BombAttributes
{
    /// <summary>The blast radius, before depth and unit change it.</summary>
    public float Radius = 1;
    /// <summary>The maximum number that the player can hold.</summary>
    public int MaxStack = 1;
    /// <summary>How long the bomb works, in seconds.</summary>
    public float Duration = 1;
    /// <summary>The number of blasts or smaller bombs.</summary>
    public int SpawnCount = 1;
    public int ProjectileCount = 1;
    /// <summary>The reach of its effect, from the bomb.</summary>
    public float Range = 1;
    /// <summary>The damage to enemies.</summary>
    public float Damage = 1;

    public BombAttributes Clone() => (BombAttributes)MemberwiseClone();

    internal void Add(BombAttributeType type, float amount)
    {
        switch (type)
        {
            case BombAttributeType.Radius: Radius += amount; break;
            case BombAttributeType.Duration: Duration += amount; break;
            case BombAttributeType.Range: Range += amount; break;
            case BombAttributeType.Damage: Damage += amount; break;
            // Counts only grow by whole numbers, so fractions are cut off.
            case BombAttributeType.MaxStack: MaxStack += (int)amount; break;
            case BombAttributeType.SpawnCount: SpawnCount += (int)amount; break;
            case BombAttributeType.ProjectileCount: ProjectileCount += (int)amount; break;
        }
    }
}

/// <summary>What one upgrade adds to one attribute.</summary>
public class AttributeUpgrade
{
    public BombAttributeType AttributeType;
    public float UpgradeValue;
}

/// <summary>What one upgrade adds to the bombs that a bomb throws, by their generation.</summary>
public class SubBombAttributeUpgrade
{
    public int SubBombIndex;
    public AttributeUpgrade[]? Upgrades = [];
}

/// <summary>One upgrade of a bomb.</summary>
public class BombAttributeUpgrade
{
    public AttributeUpgrade[]? BaseUpgrades = [];
    public SubBombAttributeUpgrade[]? SubBombUpgrades = [];
}
