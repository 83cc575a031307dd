namespace Blastrix;

/// <summary>A chest in the ground, with its parts and how it jumps if it dodges.</summary>
public class DS_TerrainSpawnedItemBox : DataSet
{
    public ParticleSystem OpenParticle;
    public SpriteRenderer? ItemIcon;
    /// <summary>The probability that the chest dodges its first hit.</summary>
    public float ThrowPossibility;
    /// <summary>The area for landing positions, relative to its intact model.</summary>
    public Rect ThrowArea;
    /// <summary>The tags of damage that it cannot dodge.</summary>
    public GenericKey[] ThrowBlockedDamageTypes = [];
    public float ThrowDuration;
    /// <summary>During the jump from 0 to 1: the share of the way, the height above it, the scale, and the angle in degrees.</summary>
    public AnimationCurve ThrowMovementCurve = new(), ThrowParabolicCurve = new(), ThrowScaleCurve = new(), ThrowRotationCurve = new();
    /// <summary>How much the distance from the start and the direction away from the unit count when choosing a landing position.</summary>
    public float ThrowDistanceWeight = 1, ThrowDirectionWeight = 3;
    /// <summary>Cloned for each jump. Has a <see cref="TerrainSpawnedItemBoxStabAnimation"/>.</summary>
    public SceneObject? StabAnimationBlueprint;
    /// <summary>The hole around the chest, hidden during a jump.</summary>
    public SceneObject? CavityVisual;
}

public class MNF_TerrainSpawnedItemBox : MBDataSetManifest
{
    [Authored] DSInstaller<DS_TerrainSpawnedItemBox> _chest = new();
    [Authored] DSInstaller<DS_TerrainSpawned> _terrainSpawned = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _chest.InstallField(actor);
        _terrainSpawned.InstallField(actor);
    }
}
