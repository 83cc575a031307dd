namespace Blastrix;

/// <summary>The settings of the crawl for each level of the speed upgrade. The last entry is also used for higher levels.</summary>
public class DS_BlastrixMovementAttributeItem : DataSet
{
    /// <summary>The angle between two rays, in degrees. The larger it is, the steeper the unit can climb.</summary>
    public float[] UpgradeLevelRayAngleValue = [];
    public float[] UpgradeLevelVerticalMovementSpeedValue = [];

    /// <summary>Resets the crawl's settings. Boosts have to be added again afterwards.</summary>
    public void ApplyTo(DS_BlastrixMovementModule_Default crawl, int level)
    {
        crawl.ClearModifications();
        crawl.BaseVerticalMovementSpeedMultiplier = At(UpgradeLevelVerticalMovementSpeedValue, level);
        crawl.BaseMovementRayAngle = At(UpgradeLevelRayAngleValue, level);
    }

    static float At(float[] values, int level) => values[Math.Min(level, values.Length - 1)];
}

/// <summary>The item of the speed attribute.</summary>
public class SOContext_BlastrixMovementAttributeItem : SOContext_BlastrixAttribute
{
    [Authored] DSInstaller<DS_BlastrixMovementAttributeItem> _blade = new();

    public override IDataSetInstaller[] GetInstallers() => [.. base.GetInstallers(), _blade];
}
