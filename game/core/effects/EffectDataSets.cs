namespace Blastrix;

/// <summary>Base class for manifests that give an actor one of the data sets of effects.</summary>
public abstract class EffectManifest<TDataSet> : MBDataSetManifest where TDataSet : DataSet
{
    [Inlined] public DSInstaller<TDataSet> EffectDataset = new();

    public override void OnInstallManifestData(IActor? actor) => EffectDataset.InstallField(actor);
}

/// <summary>The amount by which an effect changes an attribute. For damage it is negative.</summary>
public class FloatEffectDataset : DataSet
{
    public float Value;
}

public class FloatEffectApplierManifest : EffectManifest<FloatEffectDataset>;

/// <summary>A change in steps: a burn, a cure.</summary>
public class FloatOverTimeEffectDataset : DataSet
{
    public float ValueAdditionPerSecond = 1;
    public float AdditionInterval = 1;
    public float InitialDelay;
}

public class FloatOverTimeEffectApplierManifest : EffectManifest<FloatOverTimeEffectDataset>;

public class ParticleEffectDataset : DataSet
{
    public ParticleSystem[] ParticleSystems = [];
    /// <summary>If true, they keep one rotation, in degrees, however the target turns.</summary>
    public bool LockRotation;
    public Vector3 LockedRotation;
}

public class ParticleEffectApplierManifest : EffectManifest<ParticleEffectDataset>;

/// <summary>How an effect changes its target's body: each value is multiplied, then added to.</summary>
[Toolkit]
public class RigidbodyEffectDataset : DataSet
{
    public float MassMultiply = 1, MassAddition;
    public float DragMultiply = 1, DragAddition;
    public float AngularDragMultiply = 1, AngularDragAddition;
    public bool SetStatic;
}

[Toolkit]
public class RigidbodyEffectApplierManifest : EffectManifest<RigidbodyEffectDataset>;

/// <summary>The tags and global groups that an actor has while the effect runs.</summary>
public class DS_TagEffectApplier : DataSet
{
    public List<GenericKey> AppliedTags = [];
    public List<GenericKey> AppliedGlobalTags = [];
}

public class MNF_TagEffectApplier : EffectManifest<DS_TagEffectApplier>;
