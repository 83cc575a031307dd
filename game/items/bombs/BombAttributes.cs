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

/// <summary>The numbers of a bomb, those that its upgrades raise.</summary>
public class BombAttributes
{
    /// <summary>Of its blast, before depth and unit have their say.</summary>
    public float Radius = 1;
    /// <summary>How many of it the player can hold.</summary>
    public int MaxStack = 1;
    /// <summary>Seconds that a lasting bomb works.</summary>
    public float Duration = 1;
    /// <summary>How many blasts or smaller bombs come of it.</summary>
    public int SpawnCount = 1;
    public int ProjectileCount = 1;
    /// <summary>How far from the bomb its effect reaches.</summary>
    public float Range = 1;
    /// <summary>What it takes from enemies.</summary>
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
            // Whole things grow by whole steps: half a bomb more is none.
            case BombAttributeType.MaxStack: MaxStack += (int)amount; break;
            case BombAttributeType.SpawnCount: SpawnCount += (int)amount; break;
            case BombAttributeType.ProjectileCount: ProjectileCount += (int)amount; break;
        }
    }
}

/// <summary>What one upgrade step adds to one number.</summary>
public class AttributeUpgrade
{
    public BombAttributeType AttributeType;
    public float UpgradeValue;
}

/// <summary>What one upgrade step adds to the bombs that come out of a bomb, by their generation.</summary>
public class SubBombAttributeUpgrade
{
    public int SubBombIndex;
    public AttributeUpgrade[]? Upgrades = [];
}

/// <summary>One upgrade step of a bomb.</summary>
public class BombAttributeUpgrade
{
    public AttributeUpgrade[]? BaseUpgrades = [];
    public SubBombAttributeUpgrade[]? SubBombUpgrades = [];
}
