namespace Blastrix;

/// <summary>A bomb in the world: how it explodes, and which item it belongs to.</summary>
public class DS_Bomb : DataSet
{
    public Color ExplosionColor = Color.White;
    /// <summary>If true, uses the properties set here instead of the item's. For bombs that are not items.</summary>
    public bool HasOwnProperties;
    public ItemKeyProvider? ItemKey;
    [Authored] BombProperties _ownBombProperties;
    /// <summary>Index of the blast's shape in the map's list.</summary>
    public int ExplosionShapeIndex;
    /// <summary>
    /// If above 0, the share of the radius within which the blast breaks ore. Large blasts need more than the default, or ore would be left
    /// hanging in their holes.
    /// </summary>
    public float InnerShare;
    /// <summary>Seconds from the request to the blast, varied by the randomness below.</summary>
    public float ExplosionDelay;
    public float ExplosionDelayRandomness;
    DS_BombItem? _bombItem;

    /// <summary>The direction in which the unit aimed when it threw the bomb.</summary>
    public Vector3 SpawnedDirection { get; set; }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (HasOwnProperties) return;
        ItemKey = context!.GetDataSet<IVar<ItemKeyProvider>>().Value;
        _bombItem = ItemKey.GetDataSet<DS_BombItem>();
    }

    public BombProperties GetBombProperties(float blastrixPower) =>
        HasOwnProperties ? _ownBombProperties : _bombItem!.GetBombProperties(blastrixPower);

    /// <summary>Returns the share of the bomb's radius that is left under the pressure at a position.</summary>
    public float GetRadiusMultiplierAtDepth(Vector3 position, float blastrixPower)
    {
        var properties = GetBombProperties(blastrixPower);
        return DS_MapLoad.GlobalSingle.ActiveMapItem!.GetRadiusMultiplierAtDepth(-position.Y, properties.PressureResistance,
            properties.EffectedByOverPowerRadiusIncrement);
    }

    /// <summary>A bomb that another one has thrown gets the pressure resistance of that one.</summary>
    public void SetPressureResistanceIfHasOwnProperties(float pressureResistance)
    {
        if (HasOwnProperties) _ownBombProperties.PressureResistance = pressureResistance;
    }
}
