namespace Blastrix;

/// <summary>A chest in the ground: its looks, and how it jumps if it dodges.</summary>
public class DS_TerrainSpawnedItemBox : DataSet
{
    public ParticleSystem OpenParticle;
    public SpriteRenderer? ItemIcon;
    /// <summary>The chance, from 0 to 1, that the chest dodges its first hit.</summary>
    public float ThrowPossibility;
    /// <summary>Where it looks for a landing spot, relative to its intact look.</summary>
    public Rect ThrowArea;
    /// <summary>The tags of damage that it cannot dodge.</summary>
    public GenericKey[] ThrowBlockedDamageTypes = [];
    public float ThrowDuration;
    /// <summary>Over the jump's time from 0 to 1: the share of the way, the height above it, the scale, and the angle in degrees.</summary>
    public AnimationCurve ThrowMovementCurve = new(), ThrowParabolicCurve = new(), ThrowScaleCurve = new(), ThrowRotationCurve = new();
    /// <summary>How much a landing spot gains by being far, and by lying away from the unit.</summary>
    public float ThrowDistanceWeight = 1, ThrowDirectionWeight = 3;
    /// <summary>Cloned for each jump; carries a <see cref="TerrainSpawnedItemBoxStabAnimation"/>.</summary>
    public SceneObject? StabAnimationBlueprint;
    /// <summary>The hollow around the chest, hidden during a jump.</summary>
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
