namespace Blastrix;

/// <summary>How the unit's gun shoots: its fan of shots, what they look like, and how they push the unit back.</summary>
public class DS_BlastrixGunBomb : DataSet
{
    public RadialHelper.RadialDirectionInfo RadialDirectionInfo;
    public float SpawnPositionRandomness;
    public float DirectionRandomness;
    public SceneObject? MissileParticle;
    public SceneObject? MuzzleParticle;
    public float MinMuzzleTime;
    public float MissileSpeed;
    public SceneObject? AmmoParticle;
    public Vector2 AmmoParticleSpeedOffset;
    public DSGetter<BrixSoundDataSet> AmmoSoundDataset = new();
    public bool ControlParticleParameters;
    public float MissileTrailWidth = 0.2f;
    public float ImpulseStrength;
    public EventField<CameraRigImpulseArgs> ImpulseEvent = new();
    public float ReverseForce;
    public bool DontExplodeIfDontHit;
    public float InitialDelay;
    public Vector2 BlastrixInitialVelocity;
    public bool FollowPlayer;
    public bool EndInputOnEnd;
    public int IterationCount = 1;
    public float IterationDelay;
    public bool ReleaseBombSlotAfterFirstIteration;

    /// <summary>Added to the push by whatever carries the gun.</summary>
    public float ReverseForceModification { get; set; }
}

public class MNF_BlastrixGunBomb : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BlastrixGunBomb> _gunBomb = new();

    public override void OnInstallManifestData(IActor? actor) => _gunBomb.InstallField(actor);
}
