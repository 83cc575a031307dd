namespace Blastrix;

/// <summary>Makes an actor a bomb.</summary>
[ListedAfter(typeof(BrixItemKeyManifest))]
public class MNF_Bomb : MBDataSetManifest
{
    [Authored] DSInstaller<DS_Bomb> _explosionDataset = new();
    [Authored] DSInstaller<RefVar<BombAttributes>> _bombAttributes = new();
    [Authored] DSInstaller<DS_BombExplosionVFX> _explosionVFXDataSet = new();
    [Authored] DSInstaller<BrixSoundDataSet> _explosionSoundDataSet = new();
    [Authored] DSInstaller<DS_BlastrixUsable> _usableItem = new();

    protected override void OnConfigureEditorData(IActor? actor)
    {
        base.OnConfigureEditorData(actor);
        if (actor is null) return;
        _explosionDataset.ConfigureEditorData(actor);
        _explosionSoundDataSet.ConfigureEditorData(actor);
    }

    public override void OnInstallManifestData(IActor? actor)
    {
        _explosionDataset.InstallField(actor);
        _bombAttributes.InstallField(actor);
        _explosionVFXDataSet.InstallField(actor);
        _explosionSoundDataSet.InstallField(actor);
        _usableItem.InstallField(actor);
    }
}

/// <summary>The effects of a bomb's explosion.</summary>
public class DS_BombExplosionVFX : DataSet
{
    /// <summary>Flash, fire and rays.</summary>
    public SceneObject? BaseExplosionVFX;
    public float BaseVFXScaleMultiplier = 1;
    /// <summary>If true, it is rotated towards the unit that threw the bomb.</summary>
    public bool LootAtUser;
    public bool HasRadialSmoke;
    /// <summary>Debris, depending on the ground that was hit.</summary>
    public ExplosionParticleData[] ExplosionParticleDatas = [];
    /// <summary>The smoke that spreads in the open, and the smoke along the rock.</summary>
    public SceneObject? RadialSmokeVFX;
    public SceneObject? TerrainSmokeVFX;
    public float RadialSmokeDistance;
}
