namespace Blastrix;

public enum BombPowerBarColor { Red = 0, Blue = 1, Orange = 2, Green = 3 }

/// <summary>What a kind of bomb is, apart from the numbers that can be upgraded.</summary>
public class DS_BombItem : DataSet
{
    [Authored] float _screenShakeMultiplier = 1;
    /// <summary>How much more pressure it withstands than the unit that throws it.</summary>
    [Authored] float _bombPressureResistanceOffset = 20;
    [Authored] bool _effectedByBlastrixRadiusMultiplier;
    [Authored] bool _effectedByOverPowerRadiusIncrement;
    /// <summary>The film of it at work, for its card in the armory.</summary>
    public LoadableReferenceHandlerVideoClip VideoClipHandle = new();
    /// <summary>The figure and the colour of its power bar.</summary>
    public int BombPower;
    public BombPowerBarColor PowerColor;
    public SceneObject? DamageBlueprint;
    public float Damage;

    public float ScreenShakeMultiplier { get => _screenShakeMultiplier; set => _screenShakeMultiplier = value; }

    public BombProperties GetBombProperties(float blastrixPower) => new(_bombPressureResistanceOffset + blastrixPower, DamageBlueprint,
        _effectedByBlastrixRadiusMultiplier, _screenShakeMultiplier, _effectedByOverPowerRadiusIncrement);
}

/// <summary>How a bomb's blast behaves in the hands of whoever threw it.</summary>
public struct BombProperties(float pressureResistance, SceneObject? damageBlueprint, bool effectedByRadiusMultiplier, float screenShakeMultiplier,
    bool effectedByOverPowerRadiusIncrement)
{
    /// <summary>Where the pressure is higher, the blast narrows.</summary>
    public float PressureResistance = pressureResistance;
    /// <summary>The damage effect for what the blast hits.</summary>
    public SceneObject? DamageBlueprint = damageBlueprint;
    /// <summary>Whether the unit's blasts are wider than the bomb alone makes them.</summary>
    public bool EffectedByRadiusMultiplier = effectedByRadiusMultiplier;
    /// <summary>Whether the bomb blasts wider in the depth if it is stronger than the pressure there.</summary>
    public bool EffectedByOverPowerRadiusIncrement = effectedByOverPowerRadiusIncrement;
    public float ScreenShakeMultiplier = screenShakeMultiplier;
}
