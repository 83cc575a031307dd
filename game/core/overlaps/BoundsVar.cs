namespace Blastrix;

/// <summary>A box as a shared value.</summary>
public class BoundsVar : Var<Bounds>
{
    const float SameWithin = 1e-10f;

    protected override bool DetectChange(Bounds currentValue, Bounds newValue) =>
        !(Vector3.DistanceSquared(currentValue.Center, newValue.Center) < SameWithin
            && Vector3.DistanceSquared(currentValue.Extents, newValue.Extents) < SameWithin);
}

public class MNF_Bounds : MBDataSetManifest
{
    [Authored] DSInstaller<BoundsVar> _bounds = new();

    public override void OnInstallManifestData(IActor? actor) => _bounds.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_bounds];
}
