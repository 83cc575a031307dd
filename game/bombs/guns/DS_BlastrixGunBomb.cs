namespace Blastrix;

/// <summary>Settings of the unit's gun: the fan of shots, their look, and the recoil.</summary>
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

    /// <summary>Added to the recoil by the unit that has the gun.</summary>
    public float ReverseForceModification { get; set; }
}

public class MNF_BlastrixGunBomb : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BlastrixGunBomb> _gunBomb = new();

    public override void OnInstallManifestData(IActor? actor) => _gunBomb.InstallField(actor);
}
