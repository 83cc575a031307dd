namespace Blastrix;

/// <summary>What the levels of the speed upgrade make of the crawl; the last entry holds for all further levels.</summary>
public class DS_BlastrixMovementAttributeItem : DataSet
{
    /// <summary>Degrees from one feeler to the next: the more, the farther up the unit holds on.</summary>
    public float[] UpgradeLevelRayAngleValue = [];
    public float[] UpgradeLevelVerticalMovementSpeedValue = [];

    /// <summary>Sets the crawl anew; boosts have to be added again.</summary>
    public void ApplyTo(DS_BlastrixMovementModule_Default crawl, int level)
    {
        crawl.ClearModifications();
        crawl.BaseVerticalMovementSpeedMultiplier = At(UpgradeLevelVerticalMovementSpeedValue, level);
        crawl.BaseMovementRayAngle = At(UpgradeLevelRayAngleValue, level);
    }

    static float At(float[] values, int level) => values[Math.Min(level, values.Length - 1)];
}

/// <summary>The item behind the speed of the unit.</summary>
public class SOContext_BlastrixMovementAttributeItem : SOContext_BlastrixAttribute
{
    [Authored] DSInstaller<DS_BlastrixMovementAttributeItem> _blade = new();

    public override IDataSetInstaller[] GetInstallers() => [.. base.GetInstallers(), _blade];
}
