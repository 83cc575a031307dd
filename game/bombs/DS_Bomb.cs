namespace Blastrix;

/// <summary>One bomb in the world: how it explodes, and from which item it came.</summary>
public class DS_Bomb : DataSet
{
    public Color ExplosionColor = Color.White;
    /// <summary>Whether it goes by the properties written here, as bombs do that are no item.</summary>
    public bool HasOwnProperties;
    public ItemKeyProvider? ItemKey;
    [Authored] BombProperties _ownBombProperties;
    /// <summary>The number under which the map offers the shape that its blast cuts out.</summary>
    public int ExplosionShapeIndex;
    /// <summary>Above 0, replaces the share of the radius within which ore breaks. Great blasts would leave it hanging in their holes.</summary>
    public float InnerShare;
    /// <summary>Seconds from the order to the blast, give or take the randomness.</summary>
    public float ExplosionDelay;
    public float ExplosionDelayRandomness;
    DS_BombItem? _bombItem;

    /// <summary>Where the unit aimed as it threw the bomb.</summary>
    public Vector3 SpawnedDirection { get; set; }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (HasOwnProperties) return;
        ItemKey = context!.GetDataSet<IVar<ItemKeyProvider>>().Value;
        _bombItem = ItemKey.GetDataSet<DS_BombItem>();
    }

    public BombProperties GetBombProperties(float blastrixPower) => HasOwnProperties ? _ownBombProperties : _bombItem!.GetBombProperties(blastrixPower);

    /// <summary>The share of its radius that the pressure leaves the bomb at a place.</summary>
    public float GetRadiusMultiplierAtDepth(Vector3 position, float blastrixPower)
    {
        var properties = GetBombProperties(blastrixPower);
        return DS_MapLoad.GlobalSingle.ActiveMapItem!.GetRadiusMultiplierAtDepth(-position.Y, properties.PressureResistance, properties.EffectedByOverPowerRadiusIncrement);
    }

    /// <summary>A bomb that comes out of another one is as hardy as that one.</summary>
    public void SetPressureResistanceIfHasOwnProperties(float pressureResistance)
    {
        if (HasOwnProperties) _ownBombProperties.PressureResistance = pressureResistance;
    }
}
