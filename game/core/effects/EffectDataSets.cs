namespace Blastrix;

/// <summary>Gives an actor one of the data sets that effects are made of.</summary>
public abstract class EffectManifest<TDataSet> : MBDataSetManifest where TDataSet : DataSet
{
    [Inlined] public DSInstaller<TDataSet> EffectDataset = new();

    public override void OnInstallManifestData(IActor? actor) => EffectDataset.InstallField(actor);
}

/// <summary>By how much an effect changes an attribute; whoever deals damage writes minus the damage here.</summary>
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
    /// <summary>Whether they keep one rotation, in degrees, however the target turns.</summary>
    public bool LockRotation;
    public Vector3 LockedRotation;
}

public class ParticleEffectApplierManifest : EffectManifest<ParticleEffectDataset>;

/// <summary>What an effect makes of its target's body: each value times one number plus another.</summary>
public class RigidbodyEffectDataset : DataSet
{
    public float MassMultiply = 1, MassAddition;
    public float DragMultiply = 1, DragAddition;
    public float AngularDragMultiply = 1, AngularDragAddition;
    public bool SetStatic;
}

public class RigidbodyEffectApplierManifest : EffectManifest<RigidbodyEffectDataset>;

/// <summary>The tags and global groups that an effect lends to an actor.</summary>
public class DS_TagEffectApplier : DataSet
{
    public List<GenericKey> AppliedTags = [];
    public List<GenericKey> AppliedGlobalTags = [];
}

public class MNF_TagEffectApplier : EffectManifest<DS_TagEffectApplier>;
