namespace Norvane;

/// <summary>Redirects hits on this actor to another one, such as from a body part to its character.</summary>
public class TarvosWeaponTargetableObjectData : DataSet
{
    [Authored] ContextAddress _mainTargetAddress = new();

    public IActor? GetMainTarget => _mainTargetAddress.GetAddressMain(Actor!);
}

public class TarvosWeaponTargetableObjectManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<TarvosWeaponTargetableObjectData> _data = new();

    public override void OnInstallManifestData(IActor? actor) => _data.InstallField(actor);
}

public class TarvosPositionalHittableObjectDataManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<PositionalHittableObjectData> _data = new();

    public override void OnInstallManifestData(IActor? actor) => _data.InstallField(actor);
}
