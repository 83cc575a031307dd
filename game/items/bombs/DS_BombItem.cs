namespace Blastrix;

public enum BombPowerBarColor { Red = 0, Blue = 1, Orange = 2, Green = 3 }

/// <summary>The properties of a bomb that upgrades do not change.</summary>
public class DS_BombItem : DataSet
{
    [Authored] float _screenShakeMultiplier = 1;
    /// <summary>Its pressure resistance in addition to that of the unit that throws it.</summary>
    [Authored] float _bombPressureResistanceOffset = 20;
    [Authored] bool _effectedByBlastrixRadiusMultiplier;
    [Authored] bool _effectedByOverPowerRadiusIncrement;
    /// <summary>How many times the pressure shrinks its blasts. A bomb that throws smaller ones can do so itself.</summary>
    public float PressureExponent = 1;
    /// <summary>A video of the bomb for its card in the armory.</summary>
    public LoadableReferenceHandlerVideoClip VideoClipHandle = new();
    /// <summary>The number and the colour of its power bar.</summary>
    public int BombPower;
    public BombPowerBarColor PowerColor;
    public SceneObject? DamageBlueprint;
    public float Damage;

    public float ScreenShakeMultiplier { get => _screenShakeMultiplier; set => _screenShakeMultiplier = value; }

    public BombProperties GetBombProperties(float blastrixPower) => new(_bombPressureResistanceOffset + blastrixPower, DamageBlueprint,
        _effectedByBlastrixRadiusMultiplier, _screenShakeMultiplier, _effectedByOverPowerRadiusIncrement);
}

/// <summary>Properties of a bomb's blast that depend on the unit that throws it.</summary>
public struct BombProperties(float pressureResistance, SceneObject? damageBlueprint, bool effectedByRadiusMultiplier,
    float screenShakeMultiplier, bool effectedByOverPowerRadiusIncrement)
{
    /// <summary>At higher pressure than this, the blast shrinks.</summary>
    public float PressureResistance = pressureResistance;
    /// <summary>The damage effect for everything that the blast hits.</summary>
    public SceneObject? DamageBlueprint = damageBlueprint;
    /// <summary>If true, the unit's radius multiplier applies.</summary>
    public bool EffectedByRadiusMultiplier = effectedByRadiusMultiplier;
    /// <summary>If true, the radius grows with depth while the resistance is above the pressure.</summary>
    public bool EffectedByOverPowerRadiusIncrement = effectedByOverPowerRadiusIncrement;
    public float ScreenShakeMultiplier = screenShakeMultiplier;
}
