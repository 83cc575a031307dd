namespace Blastrix;

/// <summary>How hard a unit must land to stick there, and what keeps it from that.</summary>
public class DS_BlastrixFallStick : DataSet
{
    /// <summary>While anything stands here, landings are only landings.</summary>
    public SignalingList<object, object> DisablingMains = new();
    /// <summary>Tells of the unit's bumps.</summary>
    public Collision2DEnterCollector Collision2DController;
    /// <summary>How much faster than what it hits the unit must be, in units a second.</summary>
    public float MinimumFallSpeed = 7;
    public SceneObject EffectToSpawnOnStick;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        DisablingMains.IsUnique = true;
        DisablingMains.InitializeIfNot();
    }
}

public class MNF_BlastrixFallStick : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BlastrixFallStick> _playerFallExplosionData = new();

    public override void OnInstallManifestData(IActor? actor) => _playerFallExplosionData.InstallField(actor);
}
