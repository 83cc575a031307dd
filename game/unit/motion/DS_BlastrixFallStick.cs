namespace Blastrix;

/// <summary>The conditions for a unit to stick to the ground after a fall.</summary>
public class DS_BlastrixFallStick : DataSet
{
    /// <summary>While this list has entries, the unit never sticks.</summary>
    public SignalingList<object, object> DisablingMains = new();
    /// <summary>Reports the unit's collisions.</summary>
    public Collision2DEnterCollector Collision2DController;
    /// <summary>The minimum relative speed of the impact, in units per second.</summary>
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
